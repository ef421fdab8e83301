/*
 * Turns the backend's JSON about ads into plain values that the rest of the game can rely on.
 * AdView::From reads the part that all three answers share, while each parser works out the on and
 * test flags, which stand outside that part. Where an offer or status reply lacks such a flag, the
 * last known view helps to fill it in. Counts, lists and outcomes are limited to expected values
 * on the way in.
 */
#include "Core/Meta/Wallet/AdView.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Season/WeeklyGoals.h"
#include "Core/Meta/Wallet/WalletCodec.h"

namespace Tornik::Core::Meta
{
namespace
{
std::int32_t CountOf(const MiniJson::Value& ads, AdKind kind)
{
    // Kept between 0 and the kind's cap, so that a count of 9 for doubles reads as 5.
    return std::clamp(MiniJson::Int(ads, AdRules::Wire(kind), 0), 0, AdRules::Cap(kind));
}

// The goals of a list by their numbers, as bits.
std::int32_t GoalMask(const MiniJson::List& goals)
{
    std::int32_t mask = 0;
    // The range is checked before the shift, so a negative or too large number sets no bit. Goals
    // 0 and 2 give 1 + 4 = 5, and a repeated goal changes nothing.
    for (const MiniJson::Value& goal : goals)
        if (const double* number = goal.AsNumber(); number && *number >= 0 && *number < WeeklyGoals::Count)
            mask |= 1 << TruncateToInt(*number);
    return mask;
}

std::vector<std::string> FirstTexts(const MiniJson::List& list, std::size_t most)
{
    std::vector<std::string> texts;
    // Items that are empty or not text are skipped and don't use up the limit.
    for (const MiniJson::Value& item : list)
        if (const std::string* text = item.AsText(); text && !text->empty() && texts.size() < most)
            texts.push_back(*text);
    return texts;
}
}

AdView AdView::From(const MiniJson::Value& ads, bool on, bool test)
{
    AdView view;
    view.On = on;
    view.Test = test;
    view.Counts = {MiniJson::Int(ads, "day", -1), CountOf(ads, AdKind::Road), CountOf(ads, AdKind::Double),
                   CountOf(ads, AdKind::Refresh), CountOf(ads, AdKind::Swap)};
    view.Season = MiniJson::Int(ads, "season", -1);
    view.SwappedMask = GoalMask(ads["swapped"].Items());
    view.Doubled = FirstTexts(ads["doubled"].Items(), MaxDoubled);
    return view;
}

std::optional<AdView> AdView::TryParseGet(std::string_view json)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    if (!root["ads"].IsObject())
        return {};
    AdView view = From(root["ads"], root["on"].IsTrue(), root["test"].IsTrue());
    view.FromGet = true;
    view.Off = FirstTexts(root["off"].Items(), MaxOff);
    // RegionOff compares with the codes of AdConsent, which are in capitals.
    std::ranges::transform(view.Off, view.Off.begin(), Text::ToUpperInvariant);
    return view;
}

bool AdView::WasDoubled(std::string_view raceId) const
{
    return !raceId.empty() && Lists::Contains(Doubled, raceId);
}
bool AdView::RegionOff(AdRegion region) const
{
    return Lists::Contains(Off, AdConsent::Code(region));
}

std::optional<AdOfferReply> AdOfferReply::Parse(std::string_view json, const std::optional<AdView>& last)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    if (!root)
        return {};
    AdOfferReply reply;
    reply.Ok = root["ok"].IsTrue();
    reply.Why = MiniJson::Str(root, "why");
    reply.Ticket = MiniJson::Str(root, "ticket");
    const bool* test = root["test"].AsBool();
    // Settled before the view below, which takes over this flag. A test flag in the reply wins
    // over the last known one, even when it is false.
    reply.Test = test ? *test : last && last->Test;
    if (root["ads"].IsObject())
        reply.View = AdView::From(root["ads"], reply.Ok || (last && last->On), reply.Test);
    // A granted offer without a well-formed ticket voids the whole reply; a refusal needs no
    // ticket.
    if (reply.Ok && !IsTicket(reply.Ticket))
        return {};
    return reply;
}
bool AdOfferReply::IsTicket(std::string_view text)
{
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

std::optional<AdStatusReply> AdStatusReply::Parse(std::string_view json, const std::optional<AdView>& last)
{
    const MiniJson::Value root = MiniJson::ParseObject(json);
    if (!root)
        return {};
    AdStatusReply reply;
    // A reply that leaves out "found" counts as found.
    reply.Found = !root.Find("found") || root["found"].IsTrue();
    reply.Coins = std::max(0, MiniJson::Int(root, "coins", 0));
    reply.Gems = std::max(0, MiniJson::Int(root, "gems", 0));
    reply.Kind = AdRules::TryParse(MiniJson::Str(root, "kind")).value_or(AdKind::Road);
    // Any other outcome leaves the default, "refused".
    if (const std::string outcome = MiniJson::Str(root, "outcome"); outcome == "done" || outcome == "wait")
        reply.Outcome = outcome;
    // With no earlier view, ads count as on and not as a test.
    if (root["ads"].IsObject())
        reply.View = AdView::From(root["ads"], !last || last->On, last && last->Test);
    reply.State = WalletCodec::State(root["state"]);
    return reply;
}
}
