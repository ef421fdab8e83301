#include "Kit/Texts/ClanText.h"

#include <algorithm>
#include <array>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Core/Clan/ClanFeedTime.h"
#include "Core/Clan/ClanMessages.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"

namespace Tornik::UI::ClanText
{
using Core::Clan::ClanEntry;
using Dates::HourMs;
using Dates::MinuteMs;

namespace
{
constexpr std::array<std::string_view, 4> Pins = {"Her akşam 21:00 Klan Odası", "Bu hafta hedef 5. seviye",
                                                  "Haftada en az 5 yarış", "Yeni üyelere hoş geldin"};
static_assert(Pins.size() == Core::Clan::ClanMessages::PinCount);

constexpr int EveningFromHour = 17;

struct Reason
{
    std::string_view Code;
    std::string_view Text;
};

constexpr std::array Plain = std::to_array<Reason>({
    {"busy", "Biraz bekle, sonra yeniden gönder."},
    {"slow", "Biraz bekle, sonra yeniden gönder."},
    {"full", "Bu klan dolu."},
    {"gone", "Bu klan artık yok."},
    {"role", "Bunu yalnız klan lideri yapar."},
    {"not_member", "Bunu yalnız klan lideri yapar."},
    {"closed", "Bu klana yalnız davetle girilir."},
    {"league", "Bu klan daha üst bir lig istiyor."},
    {"member", "Zaten bir klandasın."},
    {"in_clan", "Zaten bir klandasın."},
    {"request", "İstek gönderildi."},
    {"tag_taken", "Bu etiket alınmış."},
    {"name_taken", "Bu ad alınmış."},
    {"tag_blocked", "Bu etiket uygun değil."},
    {"tag_invalid", "Bu etiket uygun değil."},
    {"name_blocked", "Bu ad uygun değil."},
    {"name_invalid", "Bu ad uygun değil."},
    {"own", "Kendi kartına tepki veremezsin."},
    {"old", "Bu özellik henüz açık değil."},
    {"time", "Bu saat geçti. Başka bir saat seç."},
    {"meet_open", "Açık bir randevu var. Önce o bitsin."},
    {"deputies_full", "Yardımcı yerleri dolu."},
});

// Those that end with a wait.
constexpr std::array Waits = std::to_array<Reason>({
    {"pin_limit", "Duyuruyu {0} yeniden değiştirebilirsin."},
    {"tag_limit", "Bu saatlik etiket hakkın bitti. {0} yeniden etiketleyebilirsin."},
    {"kick_limit", "Bugünkü çıkarma hakkın bitti. {0} yeniden çıkarabilirsin."},
    {"meet_limit", "Bu saat yeterince randevu açıldı. {0} yeniden açabilirsin."},
});

constexpr std::array RoomReasons = std::to_array<Reason>({
    {"full", "Oda doldu."},
    {"racing", "Oda yarışa geçti."},
    {"no_room", "Bu oda kapandı."},
});

constexpr std::array InviteReasons = std::to_array<Reason>({
    {"in_clan", "Bu arkadaşın zaten bir klanda."},
    {"member", "Bu arkadaşın zaten klanında."},
    {"league", "Bu arkadaşın klanın şartını henüz karşılamıyor."},
    {"invites_full", "Bekleyen davet sınırı doldu. Biri katılınca yeniden dene."},
    {"no_player", "Bu oyuncu artık yok."},
});

template <std::size_t N>
std::string_view Find(const std::array<Reason, N>& reasons, std::string_view code)
{
    const auto found = std::ranges::find(reasons, code, &Reason::Code);
    return found == reasons.end() ? std::string_view() : found->Text;
}

std::string MeetKind(std::int32_t kind)
{
    return kind < 1 || kind > std::ssize(MeetKinds) ? std::string()
                                                    : L::T(MeetKinds[static_cast<std::size_t>(kind) - 1]);
}
std::string ClockOf(std::int64_t atMs)
{
    return Core::Clan::ClanFeedTime::Clock(atMs, Dates::Zone::Local, L::English());
}
bool IsTomorrow(std::int64_t atMs, std::int64_t nowMs)
{
    const auto day = [](std::int64_t ms) { return Dates::ToText(ms, "yyyyMMdd", Dates::Zone::Local); };
    return day(atMs) > day(nowMs);
}

std::int64_t RoundUp(std::int64_t ms, std::int64_t unit)
{
    return std::max<std::int64_t>((ms + unit - 1) / unit, 1);
}
}

std::string Why(std::string_view reason, std::int64_t leftMs)
{
    if (const auto text = Find(Plain, reason); !text.empty())
        return L::T(text);
    if (const auto format = Find(Waits, reason); !format.empty())
        return L::F(format, WaitText(leftMs));
    if (reason == "funds")
        return L::F("Coin yetmiyor: {0} gerekiyor.", Services::LiveConfigService::Config().ClanCreateCoins);
    if (reason == "cooldown")
        return L::F("Yeni bir klana {0} sa sonra girebilirsin.", RoundUp(leftMs, HourMs));
    if (reason == "name_wait")
        return L::F("Adı {0} gün sonra yeniden değiştirebilirsin.", WaitDays(leftMs));
    return L::T("Bağlantı yok. Birazdan yeniden dene.");
}

std::string RoomWhy(std::string_view reason)
{
    const auto text = Find(RoomReasons, reason);
    return text.empty() ? Why(reason) : L::T(text);
}

std::string InviteWhy(std::string_view reason)
{
    const auto text = Find(InviteReasons, reason);
    return text.empty() ? Why(reason) : L::T(text);
}

std::string FormWhy(const Core::Clan::ClanReply* reply)
{
    const std::string_view reason = reply ? std::string_view(reply->Why) : "";
    if (reason.starts_with("flag") || reason == "similar")
        return L::T("Bayrak başka bir klana çok benziyor. Paletle değiştir.");
    return Why(reason, reply ? reply->LeftMs : 0);
}

std::string WaitText(std::int64_t ms)
{
    const std::int64_t minutes = RoundUp(ms, MinuteMs);
    return minutes > 59 ? L::F("{0} sa sonra", RoundUp(minutes, 60)) : L::F("{0} dk sonra", minutes);
}

std::int64_t WaitDays(std::int64_t ms)
{
    return ms < 1 ? 0 : RoundUp(ms, Dates::DayMs);
}

std::string Number(std::int64_t count)
{
    return L::Number(count);
}

std::string Entry(ClanEntry entry)
{
    return L::T(entry == ClanEntry::Open ? "Herkese açık" : entry == ClanEntry::Request ? "İstekle" : "Yalnız davetle");
}

std::string Members(std::int32_t count)
{
    return L::F("{0} / {1} üye", count, Services::LiveConfigService::Config().ClanMembers);
}

std::string CountLine(const Core::Clan::ClanCard& clan)
{
    return Members(clan.Count) + " · " + Entry(clan.Entry);
}

std::string LeagueLine(std::int32_t league)
{
    return league < 0 ? std::string() : L::F("{0} ve üstü", LeagueText::Name(league));
}

std::string PinText(std::int32_t notice)
{
    return notice < 1 || notice > std::ssize(Pins) ? std::string() : L::T(Pins[static_cast<std::size_t>(notice) - 1]);
}

// ---- The feed

std::string Bold(std::string_view name)
{
    constexpr std::string_view Nothing = "\u2060"; // takes no room, and what follows isn't a mark any more
    return "<b>" + Text::Replace(name, "<", "<" + std::string(Nothing)) + "</b>";
}

std::string Spoken(const Core::Clan::ClanFeedCard& card)
{
    if (card.Kind != Core::Clan::ClanFeedKind::Tip)
        return L::T(Core::Clan::ClanMessages::Text(card.Message));
    switch (card.Message)
    {
    case 13:
        return L::N("Son {0} puan!", card.Value);
    case 14:
        return L::T("Geliyorum!");
    case 15:
        return L::T("Sandığı topladın mı?");
    default:
        return {};
    }
}

std::string MeetTitle(std::int32_t kind, std::int64_t startMs, std::int64_t nowMs)
{
    const bool isEvening = Dates::Split(startMs, Dates::Zone::Local).Hour >= EveningFromHour;
    return L::F(IsTomorrow(startMs, nowMs) ? "Yarın {0} {1}"
                : isEvening                ? "Bu akşam {0} {1}"
                                           : "Bugün {0} {1}",
                ClockOf(startMs), MeetKind(kind));
}

std::string FeedLine(const Core::Clan::ClanFeedCard& card, std::int64_t nowMs)
{
    using Core::Clan::ClanFeedKind;
    const std::string nick = Bold(card.Nick);
    switch (card.Kind)
    {
    case ClanFeedKind::League:
        return L::F("{0} {1}'ne çıktı", nick, LeagueText::Name(card.League));
    case ClanFeedKind::Room:
        return L::F("{0} Klan Odası kurdu", nick);
    case ClanFeedKind::Chest:
        return L::F("Sandık {0}. seviyeye ulaştı", card.Level);
    case ClanFeedKind::Goal:
        return L::F("Haftanın hedefi tamam: sandık {0}. seviyede", card.Level);
    case ClanFeedKind::Join:
        return L::F("{0} klana katıldı", nick);
    case ClanFeedKind::Say:
    case ClanFeedKind::Tip:
        return nick + ": " + Spoken(card);
    case ClanFeedKind::Meet:
        return L::F("{0} randevu açtı: {1} · {2}", nick, MeetKind(card.Message),
                    IsTomorrow(card.TimeMs, nowMs) ? L::F("Yarın {0}", ClockOf(card.TimeMs)) : ClockOf(card.TimeMs));
    case ClanFeedKind::Pin:
        return card.Message < 1 ? L::F("{0} duyuruyu kaldırdı", nick)
                                : L::F("{0} duyuruyu sabitledi: {1}", nick, PinText(card.Message));
    case ClanFeedKind::Kick:
        return card.ToNick.empty() ? L::F("{0} bir üyeyi klandan çıkardı", nick)
                                   : L::F("{0}, {1} tarafından klandan çıkarıldı", Bold(card.ToNick), nick);
    }
    return {};
}
}
