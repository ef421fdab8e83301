#include "Core/Track/RouteCards.h"
#include "Base/Errors.h"
#include "Base/Format.h"
#include "Core/Track/TrackProfile.h"

// The Mediterranean coast: piers, pools, boats, surf, a drawbridge and donkeys.
namespace Tornik::Core
{
namespace
{
// A shelf above the beach with two holes: one box between them, and a pair on the beach below the first.
struct Shelf
{
    DeckKind Kind;
    float Lead; // from either end of the segment
    Stretch Holes[2];
    float Shortest; // metres that the shelf must be longer than
    std::string_view TooShort;
};
constexpr Shelf StonePier = {DeckKind::Pier, 12, {{18, 24}, {40, 49}}, 57, "Tas iskele karti cok kisa: "};
constexpr Shelf RockPools = {DeckKind::RockShelf, 14, {{16, 21}, {38, 44}}, 52, "Kaya havuzlari karti cok kisa: "};

float AddShelf(const Shelf& shelf, const CardSite& site, RouteBuild& b)
{
    const float start = site.X + shelf.Lead;
    const float end = site.End - shelf.Lead;
    Require(end > start + shelf.Shortest, shelf.TooShort, site.Length);

    b.AddKeys({{site.End, site.Y}});
    LedgeSpan deck = DeckOver(shelf.Kind, start, end, site.Y + site.Height, site.Y);
    CutHoles(deck, shelf.Holes[0], shelf.Holes[1]);
    b.Spans.Ledges.push_back(deck);
    b.AddPair((deck.Gap0Start + deck.Gap0End) / 2, 0, site.Low);
    b.AddBox((deck.Gap0End + deck.Gap1Start) / 2, site.Height, site.High);
    return site.Y;
}

// A wharf, and a harbour below it that is crossed on three boats. Who misses the second boat finds a sandbar, who
// misses the third a shoal. The boats are as far apart as the segment is long, within what can be jumped.
float AddBoats(const CardSite& site, RouteBuild& b)
{
    constexpr float Boat = 17.2f;
    constexpr float AllBoats = 51.6f; // to the last bit: three times the above is a little more
    constexpr std::int32_t PeriodTicks = 180;
    const float x = site.X;
    const float low = site.Y - site.Height;
    const float top = low + 0.9f;
    const float harbour = x + 12;
    const float first = x + 11.5f;
    const float quay = site.End - 12;
    const float wharfEnd = site.End - 2;
    const float water = (quay + 0.5f - first - AllBoats) / 2; // between two boats
    if (water < 5.5f || water > 7)
        throw ArgumentError(
            Format("Tekneler karti: tekne araligi {0} m (kart boyu {1})", ToText(water), ToText(site.Length)));

    const float pitch = water + Boat;
    const float second = first + pitch + 0.5f;
    const float third = first + pitch * 2 + 0.5f;
    const float fork = AddForkStep(b, x, x + 2, site.Y);
    b.AddKeys({{harbour, top}, {harbour + 0.6f, low}});
    b.AddKeys(
        {{second - water - 1.6f, low}, {second - water - 1, low + 0.7f}, {second, low + 0.7f}, {second + 0.6f, low}});
    b.AddKeys({{third - 7, low}, {third, top}, {third + 0.6f, low}});
    b.AddKeys({{quay - 1.5f, low}, {quay, top}, {wharfEnd, site.Y}, {site.End, site.Y}});

    b.Spans.Ledges.push_back(DeckOver(DeckKind::Wharf, fork, wharfEnd, site.Y, low));
    for (int i = 0; i < 3; ++i)
    {
        const float start = first + pitch * static_cast<float>(i);
        b.Spans.Ferries.push_back({.Start = start,
                                   .End = start + Boat,
                                   .DeckLength = Boat,
                                   .TopY = top,
                                   .Bob = 0.2f,
                                   .PeriodTicks = PeriodTicks,
                                   .PhaseTicks = PhaseOf(x * 19, PeriodTicks, 60 * i)});
    }
    b.Spans.Waves.push_back(WaveSpan::Always(harbour, second - water - 1.6f));
    b.Spans.Waves.push_back(WaveSpan::Always(second, third - 6.4f));
    b.Spans.Waves.push_back(WaveSpan::Always(third, quay));
    b.AddPair((wharfEnd + fork) / 2, site.Height, site.High);
    return site.Y;
}

// Three crests that carry runners along above the beach.
float AddSurf(const CardSite& site, RouteBuild& b)
{
    constexpr std::int32_t PeriodTicks = 240;
    const float x = site.X;
    Require(site.End - 10 > x + 60, "Sorf dalgasi karti cok kisa: ", site.Length);

    b.AddKeys({{site.End, site.Y}});
    for (int crest = 0; crest < 3; ++crest)
    {
        b.Spans.Ferries.push_back({.Start = x + 5,
                                   .End = x + 57,
                                   .DeckLength = 7,
                                   .TopY = site.Y + site.Height,
                                   .PeriodTicks = PeriodTicks,
                                   .PhaseTicks = PhaseOf(x * 23, PeriodTicks, 80 * crest),
                                   .Surf = true});
    }
    b.AddPair((x + 57 + site.End - 10) / 2, 0, site.Low);
    return site.Y;
}

// A drawbridge over a ditch. It ends where runners in the ditch need the room to get out.
float AddDrawbridge(const CardSite& site, RouteBuild& b)
{
    constexpr float Ramp = TrackProfile::DrawRamp;
    const float ditch = site.X + 12;
    const float floor = ditch + Ramp;
    const float floorEnd = site.X + 37;
    const float ditchEnd = site.X + 44;
    const float low = site.Y - site.Height;
    Require(site.End >= ditchEnd + 8, "Asma kopru karti cok kisa: ", site.Length);
    Require(site.Height >= 2.9f, "Asma kopru hendegi cikis boslugu icin cok sig: ", site.Height);

    b.AddKeys({{ditch, site.Y}, {floor, low}, {floorEnd, low}, {ditchEnd, site.Y}, {site.End, site.Y}});
    const float start = ditch - 0.5f;
    const float end = ditchEnd - TrackProfile::DrawExitGap(site.Height);
    b.Spans.Ferries.push_back({.Start = start,
                               .End = end,
                               .DeckLength = end - start,
                               .TopY = site.Y,
                               .PeriodTicks = FerrySpan::DrawPeriodTicks,
                               .PhaseTicks = PhaseOf(site.X * 19, FerrySpan::DrawPeriodTicks),
                               .Draw = true});
    b.Spans.Crowds.push_back({floor - 1, floorEnd + 1});
    b.AddBox((floor + floorEnd) / 2, 0, site.Low);
    return site.Y;
}

// A path on which a donkey caravan pushes past, like a gust of wind.
float AddDonkeyPath(const CardSite& site, RouteBuild& b)
{
    constexpr float Beside = 6, Shortest = 2; // metres before and behind the caravan, and of its way
    Require(site.Length >= 2 * Beside + Shortest, "Esek yolu karti cok kisa: ", site.Length);
    b.AddKeys({{site.End, site.Y}});
    b.Spans.Donkeys.push_back(static_cast<int>(b.Spans.Winds.size()));
    b.Spans.Winds.push_back(Gust(site.X + Beside, site.End - Beside));
    return site.Y;
}
}

float AddSahilCard(const CardSite& site, RouteBuild& b)
{
    switch (site.Kind)
    {
    case TrackSegmentKind::PierCard:
        return AddShelf(StonePier, site, b);
    case TrackSegmentKind::RockPoolCard:
        return AddShelf(RockPools, site, b);
    case TrackSegmentKind::BoatCard:
        return AddBoats(site, b);
    case TrackSegmentKind::SurfCard:
        return AddSurf(site, b);
    case TrackSegmentKind::DrawbridgeCard:
        return AddDrawbridge(site, b);
    default:
        return AddDonkeyPath(site, b);
    }
}
}
