/*
 * Writes the requests for invite codes, reads the replies into InviteState and InviteEnterReply,
 * and picks the texts and steps to show for them. ParseState fills the state through the field
 * tables, and the functions that take a state or a row only read it. ParseEnter sorts an answer
 * into a failure with its reason, a bond with one player, or a list of candidates. Texts with {0}
 * and {1} are returned as patterns that still need their values.
 */
#include "Core/Social/InviteRules.h"

#include <algorithm>

#include "Base/Crypto.h"
#include "Base/Format.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Meta/Save/WireFields.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Core/Social/FriendCode.h"
#include "Core/WebOrigin.h"

namespace Tornik::Core::Social::InviteRules
{
namespace
{
using namespace Meta::MiniJson;
using Meta::InviteRewards::BroughtRaces;

// Each table binds a key of the reply to a member, so a key renamed by the sender must change here
// too.
constexpr std::tuple StateFields = {
    Field("code", &InviteState::Code), Field("now", &InviteState::NowMs), Field("lad", &InviteState::Ladder),
    Field("pal", &InviteState::Pal),   Field("gone", &InviteState::Gone),
};
constexpr std::tuple WindowFields = {
    Field("open", &InviteState::WindowOpen),
    Field("until", &InviteState::WindowUntil),
};
// Window and by are nested objects in the reply, but their values land in the same flat
// InviteState.
constexpr std::tuple ByFields = {
    Field("c", &InviteState::ByCounts),
    Field("n", &InviteState::ByRaces),
    Field("j", &InviteState::ByJoint),
};
constexpr std::tuple RowFields = {
    Field("id", &InviteRow::Id),    Field("nick", &InviteRow::Nick), Field("at", &InviteRow::At),
    Field("c", &InviteRow::Counts), Field("g", &InviteRow::Coins),   Field("l", &InviteRow::Ladder),
    Field("p", &InviteRow::Paid),   Field("n", &InviteRow::Races),   Field("j", &InviteRow::Joint),
};
constexpr std::tuple NewsFields = {
    Field("k", &InviteNews::Kind),
    Field("c", &InviteNews::Coins),
    Field("u", &InviteNews::Other),
    Field("at", &InviteNews::At),
};

template <typename Record, typename Fields>
std::vector<Record> Rows(const Value& list, const Fields& fields)
{
    std::vector<Record> rows;
    // Entries that aren't objects are skipped, so one bad entry doesn't cost the rest.
    for (const Value& raw : list.Items())
        if (raw.IsObject())
            Fill(rows.emplace_back(), raw, fields);
    return rows;
}

std::optional<InviteCandidate> Candidate(const Value& raw)
{
    InviteCandidate candidate{Str(raw, "id"), Str(raw, "nick")};
    if (candidate.Id.empty())
        return {};
    return candidate;
}

// Offline and Error aren't here: no word of a reply gives Offline, and Error stands for words not
// listed.
constexpr std::pair<std::string_view, InviteWhy> Reasons[] = {
    {"format", InviteWhy::Format},   {"self", InviteWhy::Self},   {"none", InviteWhy::NoCode},
    {"expired", InviteWhy::Expired}, {"taken", InviteWhy::Taken}, {"full", InviteWhy::Full},
    {"slow", InviteWhy::Slow},
};
}

std::string GetJson(std::string_view trace, std::int64_t ackMs)
{
    Body body = Body().Add("dev", trace);
    return ackMs >= 1 ? body.Add("ack", ackMs) : body;
}

std::optional<InviteState> ParseState(std::string_view json)
{
    const Value reply = ParseObject(json);
    // The window key tells a state from another answer; without it even a valid object gives no
    // state.
    if (!reply.Find("window"))
        return {};
    InviteState state;
    Fill(state, reply, StateFields);
    Fill(state, reply["window"], WindowFields);
    Fill(state, reply["by"], ByFields);
    // By stays empty when the object has no id, even if ByFields found values, so By has to be
    // tested before they are used.
    state.By = Candidate(reply["by"]);
    state.Rows = Rows<InviteRow>(reply["rows"], RowFields);
    state.News = Rows<InviteNews>(reply["news"], NewsFields);
    return state;
}

std::string EnterJson(std::string_view code, std::string_view pickedId, std::string_view trace)
{
    return Body().Add("code", code).AddIfAny("pick", pickedId).Add("dev", trace);
}

InviteEnterReply ParseEnter(std::string_view json)
{
    InviteEnterReply reply;
    const Value raw = ParseObject(json);
    if (!raw["ok"].IsTrue())
    {
        reply.Why = WhyOf(Str(raw, "why"));
        return reply;
    }
    // An answer that names one player returns from this block, so its cands are never read.
    if (raw["by"].IsObject())
    {
        reply.By = Candidate(raw["by"]);
        if (!reply.By)
            return reply;
        reply.Counts = raw["c"].IsTrue();
        reply.Again = raw["again"].IsTrue();
        reply.Gift = Int(raw, "gift", 0);
        reply.Why = InviteWhy::None;
        return reply;
    }
    for (const Value& item : raw["cands"].Items())
        if (auto candidate = Candidate(item))
            reply.Cands.push_back(std::move(*candidate));
    // An ok answer with no usable candidate still means that the code leads to nobody.
    reply.Why = reply.Cands.empty() ? InviteWhy::NoCode : InviteWhy::None;
    return reply;
}

std::string Trace(std::string_view installId)
{
    // An empty id would otherwise hash the prefix alone and give every such install the same
    // trace.
    if (installId.empty())
        return {};
    return Crypto::Hex(Crypto::Sha256(Crypto::Bytes(std::string(TracePrefix) + std::string(installId))));
}

InviteWhy WhyOf(std::string_view reason)
{
    for (const auto& [word, why] : Reasons)
        if (word == reason)
            return why;
    return InviteWhy::Error;
}

std::string_view WhyText(InviteWhy why, bool firstRun)
{
    // No default case, so compilers can warn when a new InviteWhy has no text; until then it falls
    // to the general text below.
    switch (why)
    {
    case InviteWhy::None:
        return "";
    case InviteWhy::Format:
        return "Bu kod eksik. 6 karakter olmalı.";
    case InviteWhy::Self:
        return "Bu senin kodun. Arkadaşının kodunu yaz.";
    case InviteWhy::NoCode:
        return "Bu kodla oyuncu yok. Kodu kontrol et.";
    case InviteWhy::Expired:
        return "Davet kodu yalnız ilk haftanda girilir.";
    case InviteWhy::Taken:
        return "Seni zaten bir arkadaşın davet etti.";
    case InviteWhy::Full:
        return "Bu kod şu an kullanılamıyor.";
    case InviteWhy::Slow:
        return "Biraz bekle, sonra yeniden dene.";
    case InviteWhy::Offline:
        return firstRun ? "Bağlantı yok. Kodu sonra Arkadaşlar'dan da girebilirsin."
                        : "Bağlantı yok. Biraz sonra yeniden dene.";
    case InviteWhy::Error:
        break;
    }
    return firstRun ? "Şu an olmadı. Kodu sonra Arkadaşlar'dan da girebilirsin."
                    : "Şu an olmadı. Biraz sonra yeniden dene.";
}

std::string_view BondText(const InviteEnterReply& reply)
{
    return reply.Gift > 0 ? "{0} ile arkadaş oldunuz. Hediyen: {1} coin" : "{0} ile arkadaş oldunuz.";
}

bool NeedsChoice(std::span<const InviteCandidate> candidates)
{
    return candidates.size() > 1;
}
std::string DefaultPick(std::span<const InviteCandidate> candidates)
{
    // Empty for none as well as for several, so nothing is picked while NeedsChoice holds.
    return candidates.size() == 1 ? candidates.front().Id : std::string();
}
bool IsCandidate(std::span<const InviteCandidate> candidates, std::string_view id)
{
    return !id.empty() && std::ranges::find(candidates, id, &InviteCandidate::Id) != candidates.end();
}

InviteEntrySlot EntrySlotOf(const InviteState* state)
{
    if (!state)
        return InviteEntrySlot::Hidden;
    // Tested before the window, so a player who is already invited sees that even while the window
    // is open.
    if (state->By)
        return InviteEntrySlot::Invited;
    return state->WindowOpen ? InviteEntrySlot::Open : InviteEntrySlot::Closed;
}
bool EntryOpen(const InviteState* state)
{
    return EntrySlotOf(state) == InviteEntrySlot::Open;
}
bool IsCode(std::string_view code)
{
    return FriendCode::IsValid(code);
}

InviteStep StepOf(const InviteRow& row)
{
    if (row.Races < 1)
        return InviteStep::Entered;
    return row.Races < BroughtRaces ? InviteStep::Racing : InviteStep::Brought;
}
std::int32_t Pips(const InviteRow& row)
{
    // Built on the numeric value of InviteStep, so reordering that enum changes the pips; rows off
    // the ladder get 1.
    return row.Ladder ? static_cast<std::int32_t>(StepOf(row)) + 1 : 1;
}
std::string_view RaceLine(const InviteRow& row)
{
    if (!row.Ladder)
        return "arkadaş oldunuz";
    switch (StepOf(row))
    {
    case InviteStep::Entered:
        return "kodu girdi";
    case InviteStep::Racing:
        // The 10 is written out here and doesn't follow BroughtRaces, so both have to change
        // together.
        return "{0} / 10 yarış";
    default:
        return "getirildi";
    }
}
std::string_view JointLine(const InviteRow& row)
{
    // Zero joint races are told only once a ladder row has its races done; before that the line
    // stays empty.
    const bool isTold = row.Joint > 0 || (row.Ladder && row.Races >= BroughtRaces);
    return row.Counts && isTold ? "birlikte {0}/3 yarış" : "";
}

std::int32_t LadderEnd()
{
    // The last rung is taken as the end, so Ladder must not be empty and its highest Brought must
    // stand last.
    return Meta::InviteRewards::Ladder.back().Brought;
}
std::int32_t Brought(const InviteState& state)
{
    const auto listed =
        std::ranges::count_if(state.Rows, [](const InviteRow& row) { return row.Ladder && row.Races >= BroughtRaces; });
    // Gone adds to those still listed: 2 gone and 3 listed make 5, unless the ladder ends earlier.
    // A negative Gone counts as 0.
    return std::min(LadderEnd(), SaturatingAdd(std::max(0, state.Gone), Saturate<std::int32_t>(listed)));
}
bool StepDone(const InviteState& state, std::int32_t step)
{
    const auto& ladder = Meta::InviteRewards::Ladder;
    if (step < 0 || step >= static_cast<std::int32_t>(ladder.size()))
        return false;
    // With state.Ladder at 2, steps 0 and 1 are done even if Brought is lower; later steps need
    // the number of their own rung.
    return step < state.Ladder || Brought(state) >= ladder[static_cast<std::size_t>(step)].Brought;
}

std::vector<InviteNews> Fresh(const InviteState& state, std::int64_t mark)
{
    std::vector<InviteNews> fresh;
    // News at the mark itself is left out, and so are kinds without a text, which would show as an
    // empty line.
    std::ranges::copy_if(state.News, std::back_inserter(fresh),
                         [mark](const InviteNews& news) { return news.At > mark && !NewsText(news).empty(); });
    return fresh;
}
std::string_view NewsText(const InviteNews& news)
{
    if (news.Kind == "first")
        return "{0} ilk yarışını bitirdi: +{1} coin";
    if (news.Kind == "ten")
        return "{0} 10 yarışı tamamladı: +{1} coin";
    if (news.Kind == "guest_ten")
        return "10 yarışı tamamladın: +{1} coin";
    if (news.Kind == "pal")
        return "{0} ile Yol Arkadaşı rozetini kazandın";
    // For ladder news Coins holds the number of friends brought, not coins.
    return news.Kind == "ladder" ? LadderText(news.Coins) : "";
}
std::string_view LadderText(std::int32_t brought)
{
    const auto& ladder = Meta::InviteRewards::Ladder;
    // Only an exact rung has a text; a number between two rungs gives an empty one.
    const auto step = std::ranges::find(ladder, brought, &Meta::InviteRewards::Step::Brought);
    return step == ladder.end() ? "" : step->Text;
}
std::string NickOf(const InviteState& state, std::string_view id)
{
    if (id.empty())
        return {};
    if (state.By && state.By->Id == id)
        return state.By->Nick;
    const auto row = std::ranges::find(state.Rows, id, &InviteRow::Id);
    return row == state.Rows.end() ? std::string() : row->Nick;
}

std::string ShareLink(std::string_view code)
{
    // No slash is added in between, so Address has to end with one.
    return std::string(WebOrigin::Address) + "i/" + std::string(code);
}
std::string ShareText(std::string_view code)
{
    return code.empty() ? std::string() : Format(ShareFormat, code, ShareLink(code));
}
}
