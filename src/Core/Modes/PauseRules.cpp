#include "Core/Modes/PauseRules.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Net/BotSpans.h"
#include "Core/Net/Rating.h"
#include "Core/Race/RaceSim.h"

namespace Tornik::Core::Modes::PauseRules
{
namespace
{
struct Caption
{
    std::string_view Mode;
    std::string_view Consequence;
};

constexpr Caption FriendlySeriesCaption = {
    "DOSTLUK TURNUVASI", "Bu yarıştan 0 puan alırsın, yerine bot koşar. Odada beklersin, sonraki yarışa katılırsın."};

Caption CaptionOf(RaceKind kind)
{
    switch (kind)
    {
    case RaceKind::Story:
        return {"MACERA", "Çıkarsan bu yarış sayılmaz: yıldız, coin ve görev ilerlemesi kazanılmaz."};
    case RaceKind::Practice:
        return {"SERBEST YARIŞ", "Çıkarsan bu yarış sayılmaz: coin ve görev ilerlemesi kazanılmaz."};
    case RaceKind::WeeklyCup:
        return {"HAFTALIK KUPA", "Bu deneme sayılmaz; rekorun değişmez."};
    case RaceKind::League:
        return {"LİG YARIŞI", "Ayrılırsan sonuncu sayılırsın: {0} lig puanı. Yerine bot koşar, coin kazanılmaz."};
    case RaceKind::Friendly:
        return {"DOSTLUK YARIŞI",
                "Yerine bot koşar; puan da ceza da yok. Odada beklersin, yarış bitince birlikte devam edersiniz."};
    case RaceKind::LiveCup:
        return {"HAFTALIK KUPA", "Ayrılırsan sonuncu sayılırsın: 0 puan, hakkın geri gelmez. Yerine bot koşar."};
    default:
        return FriendlySeriesCaption;
    }
}
}

RaceKind KindOf(const Facts& race)
{
    if (!race.IsOnline)
        return race.IsCup ? RaceKind::WeeklyCup : race.IsStory ? RaceKind::Story : RaceKind::Practice;
    if (race.IsPublicRoom)
        return RaceKind::League;
    return race.IsCupRoom ? RaceKind::LiveCup : race.HasSeries ? RaceKind::FriendlySeries : RaceKind::Friendly;
}

bool IsOnline(RaceKind kind)
{
    return kind >= RaceKind::League && kind <= RaceKind::LiveCup;
}
bool Freezes(RaceKind kind)
{
    return !IsOnline(kind);
}
bool CanRestart(RaceKind kind, bool finished)
{
    return !IsOnline(kind) && !finished;
}
bool StaysInRoom(RaceKind kind)
{
    return kind == RaceKind::Friendly || kind == RaceKind::FriendlySeries;
}

bool CountsAsFinished(bool finished, bool leftBeforeFinish, bool botFinished)
{
    return finished && !leftBeforeFinish && !botFinished;
}

bool BotFinished(const Net::BotSpans* spans, std::int32_t slot, bool finished, std::int32_t finishRaceTick)
{
    // The relay counts from the first tick of the preview, the race from the first one that moves a runner.
    return spans && finished && slot >= 0 && slot < spans->Slots() &&
           spans->BotAt(slot, finishRaceTick + RaceSim::StartTick);
}

std::int32_t LeaguePenalty()
{
    return Net::Rating::Delta(Net::Rating::LastPlace, Net::Rating::LastPlace);
}
std::string_view ExitLabel(RaceKind kind)
{
    return IsOnline(kind) ? "AYRIL" : "ÇIK";
}
std::string_view ModeLabel(RaceKind kind)
{
    return CaptionOf(kind).Mode;
}

std::string_view Consequence(RaceKind kind, bool finished)
{
    return finished ? "Yarışı bitirdin: sıran ve ödülün yazılır." : CaptionOf(kind).Consequence;
}

std::string SignedPoints(std::int32_t delta)
{
    return FormatNumber(std::int64_t{delta}, "+0;−0;+0");
}
}
