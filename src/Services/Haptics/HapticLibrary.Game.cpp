/*
 * Holds the game's haptics as data: a small vocabulary of words, a table that places one or two of
 * them in each cue, and a flavour for each element. OfTheGame joins them into a library, first the
 * words, then the cues of the table, then three skill cues per element. Most changes of feel are
 * therefore edits of a table. Offsets are in milliseconds and fitted to the lengths of the words,
 * so a change to a word's length touches every cue that places another word behind it.
 */
#include <array>
#include <utility>

#include "Services/Haptics/HapticLibrary.h"

// What the game's cues feel like.
namespace Tornik::Services
{
namespace
{
using Id = HapticCueId;
using W = HapticWord;
using P = HapticPrimitive;
using Part = HapticWordPart;

// Each word is drawn twice, as taps and envelopes and as Android primitives, and the times of both
// agree: Catirti has its four beats at 0, 30, 65 and 100 in either. Change them together, or the
// same word will feel different from one device to another.
std::vector<HapticWordDef> AllWords()
{
    const auto word = [](W id, const char* meaning, std::vector<HapticTransient> taps,
                         std::vector<HapticContinuous> envelopes, std::vector<HapticPrimitiveHit> primitives)
    {
        // The name is taken from NameOf, so a word must have its entry there too or it goes
        // nameless.
        return HapticWordDef{.Word = id,
                             .Name = std::string(NameOf(id)),
                             .Meaning = meaning,
                             .Transients = std::move(taps),
                             .Continuous = std::move(envelopes),
                             .Android = std::move(primitives)};
    };
    // Kabarma is the one envelope that doesn't fall to zero: it climbs from 0.05 to 0.8 in 220 ms
    // and stops at its peak, which leads into a blow placed right behind it, as in OwnUltimate.
    return {
        word(W::Tik, "a small thing took place", {{0, 0.5f, 0.9f}}, {}, {{P::Tick, 0, 0.6f}}),
        word(W::Dokunus, "a touch that answers", {{0, 0.7f, 0.55f}}, {}, {{P::Click, 0, 0.7f}}),
        word(W::Darbe, "a blow with weight", {{0, 1, 0.4f}}, {{0, {{0, 0.8f, 0.3f}, {110, 0, 0.15f}}}},
             {{P::Thud, 0, 1}}),
        word(W::Catirti, "something breaks", {{0, 0.8f, 0.9f}, {30, 0.5f, 0.8f}, {65, 0.7f, 1}, {100, 0.35f, 0.7f}}, {},
             {{P::Click, 0, 0.8f}, {P::Tick, 30, 0.5f}, {P::Click, 65, 0.7f}, {P::Tick, 100, 0.4f}}),
        word(W::Simsek, "a strike that echoes", {{0, 1, 1}, {45, 0.6f, 0.9f}},
             {{70, {{0, 0.7f, 0.7f}, {110, 0, 0.5f}}}},
             {{P::Click, 0, 1}, {P::Click, 45, 0.6f}, {P::QuickFall, 70, 0.7f}}),
        word(W::Sallanti, "the ground gives way", {},
             {{0, {{0, 0.2f, 0.3f}, {70, 0.6f, 0.3f}, {140, 0.2f, 0.25f}, {210, 0.5f, 0.25f}, {280, 0, 0.2f}}}},
             {{P::QuickRise, 0, 0.6f}, {P::QuickFall, 140, 0.5f}}),
        word(W::Gumburtu, "something huge is near", {}, {{0, {{0, 0.3f, 0.1f}, {90, 0.75f, 0.05f}, {340, 0, 0}}}},
             {{P::LowTick, 0, 0.6f}, {P::QuickFall, 90, 0.75f}}),
        word(W::Kabarma, "strength gathers", {}, {{0, {{0, 0.05f, 0.3f}, {220, 0.8f, 0.6f}}}},
             {{P::SlowRise, 0, 0.8f}}),
        word(W::KalpAtisi, "dazed", {{0, 0.8f, 0.15f}, {120, 0.5f, 0.1f}}, {},
             {{P::Thud, 0, 0.8f}, {P::LowTick, 120, 0.5f}}),
    };
}

// Places only the taps of a word and drops its envelope. Landing uses it to keep the knock of
// Darbe without the 110 ms that fade after it.
constexpr HapticPlacement Taps(W word, float offsetMs, float scale)
{
    return {.Word = word, .OffsetMs = offsetMs, .Scale = scale, .Part = Part::Transients};
}
// Places a word with its time reversed, so the rise of Kabarma serves as a release in WindLaunch
// and BalloonEnd. The sharpness shift can't be given here and keeps its default.
constexpr HapticPlacement Backwards(W word, float offsetMs, float scale, float stretch = 1)
{
    return {.Word = word, .OffsetMs = offsetMs, .Scale = scale, .Stretch = stretch, .Reverse = true};
}

// The ranks: 0 is never to be missed, 1 strikes the player, 2 is what the player does, 3 comes all the time. A warning
// that repeats mustn't be of rank 0, since that silences everything else for a moment.
struct Row
{
    Id Cue;
    // Becomes the cue's Priority, where a lower number wins.
    std::int32_t Rank;
    HapticClass Class;
    HapticPlacement First;
    // The zero has to be written out, since Definition tells a missing second word by its scale
    // alone.
    HapticPlacement Second{.Scale = 0}; // none without a scale
};
constexpr auto Received = HapticClass::Received;
constexpr auto Dealt = HapticClass::Dealt;
constexpr auto Self = HapticClass::Self;

// The numbers after a word are its offset, scale, sharpness shift and stretch. A second word
// starts once the envelope of the first is over: Darbe lasts 110 ms, so Gumburtu follows at 115 in
// MissileHit. In SwapHit, Kabarma at a stretch of 0.5 takes 110 of its 220 ms, and Dokunus comes
// at 125. Skills of the elements aren't listed here, as OfTheGame adds them.
constexpr Row Rows[] = {
    {Id::UiTap, 3, Self, {W::Tik, 0, 0.8f}},
    {Id::UiTouch, 3, Self, {W::Dokunus, 0, 0.8f}},
    {Id::UiHeavy, 2, Self, {W::Darbe, 0, 0.9f}},
    {Id::UiSuccess, 2, Self, {W::Dokunus, 0, 0.7f}, {W::Dokunus, 90, 1, 0.2f}},

    {Id::SawHit, 1, Received, {W::Catirti, 0, 1}, {W::Darbe, 130, 0.8f}},
    {Id::MissileHit, 1, Received, {W::Darbe, 0, 1}, {W::Gumburtu, 115, 0.9f}},
    {Id::LightningHit, 1, Received, {W::Simsek, 0, 1}},
    {Id::Landing, 3, Self, Taps(W::Darbe, 0, 0.7f)},
    {Id::PerfectLanding, 3, Self, {W::Dokunus, 0, 0.9f, 0.2f}},
    {Id::MissileWarning, 1, Received, {W::Tik, 0, 1}},

    {Id::TrapHit, 1, Received, {W::Catirti, 0, 1}},
    {Id::RockShove, 1, Received, {W::Darbe, 0, 1, -0.2f, 1.3f}},
    {Id::SnowmanHit, 1, Received, {W::Darbe, 0, 0.8f, -0.2f}},
    {Id::BeachBallHit, 1, Received, {W::Darbe, 0, 0.6f}, {W::Tik, 150, 0.6f}},
    {Id::BalloonPop, 1, Received, {W::Dokunus, 0, 1, 0.4f}, {W::Tik, 40, 0.6f}},
    {Id::OilSlip, 1, Received, {W::Sallanti, 0, 0.9f}},
    {Id::BirdHit, 1, Received, {W::Catirti, 0, 0.6f, -0.3f}},
    {Id::GumStick, 1, Received, {W::Sallanti, 0, 0.6f, -0.2f, 0.8f}},
    {Id::HourglassRewind, 1, Received, Backwards(W::Simsek, 0, 0.9f, 1.4f)},
    {Id::GullHit, 1, Received, {W::Dokunus, 0, 0.8f}, {W::Catirti, 60, 0.5f}},
    {Id::MagnetPull, 1, Received, {W::Kabarma, 0, 0.8f}},
    {Id::MagnetRelease, 2, Received, Backwards(W::Kabarma, 0, 0.6f, 0.6f)},
    {Id::SwapHit, 1, Received, {W::Kabarma, 0, 0.7f, 0, 0.5f}, {W::Dokunus, 125, 1}},
    {Id::ShieldAbsorb, 1, Received, {W::Dokunus, 0, 1, 0.3f}, {W::Tik, 60, 0.7f}},
    {Id::AshBlind, 1, Received, {W::Gumburtu, 0, 0.6f}},
    {Id::IcicleHit, 1, Received, {W::Catirti, 0, 0.9f, 0.1f}},
    {Id::BoulderHit, 1, Received, {W::Darbe, 0, 1, -0.2f}, {W::Gumburtu, 115, 0.7f}},
    {Id::AvalancheRumble, 3, Received, {W::Gumburtu, 0, 0.7f}},
    {Id::AvalancheHit, 1, Received, {W::Gumburtu, 0, 1, 0, 1.4f}},
    {Id::LavaBurn, 1, Received, {W::Catirti, 0, 0.9f, -0.3f}, {W::Sallanti, 120, 0.5f}},
    {Id::CrabPinch, 1, Received, {W::Dokunus, 0, 1, 0.3f}, {W::Dokunus, 70, 0.7f, 0.3f}},
    {Id::CoconutHit, 1, Received, {W::Darbe, 0, 0.9f, 0.2f, 0.6f}},
    {Id::TramGrab, 2, Self, {W::Dokunus, 0, 0.8f}, {W::Sallanti, 40, 0.4f}},
    {Id::WaterFall, 1, Received, {W::Gumburtu, 0, 0.9f, 0.2f}},
    {Id::ObstacleCrash, 1, Received, {W::Darbe, 0, 0.9f}},

    {Id::SlamStart, 2, Self, {W::Kabarma, 0, 0.5f, 0, 0.4f}},
    {Id::SlamLand, 2, Self, {W::Darbe, 0, 0.9f, -0.1f}},
    {Id::SlamPerfect, 2, Self, {W::Darbe, 0, 1}, {W::Dokunus, 120, 0.9f, 0.3f}},
    {Id::Combo2, 3, Self, {W::Dokunus, 0, 0.9f, 0.2f}, {W::Tik, 60, 0.8f}},
    {Id::Combo3, 3, Self, {W::Dokunus, 0, 1, 0.25f}, {W::Dokunus, 60, 0.8f, 0.3f}},
    {Id::Combo4, 3, Self, {W::Dokunus, 0, 1, 0.3f}, {W::Catirti, 60, 0.9f}},
    {Id::Pickup, 3, Self, {W::Tik, 0, 0.9f}},
    {Id::ItemThrow, 2, Self, {W::Dokunus, 0, 0.8f}},
    {Id::Boost, 2, Self, {W::Kabarma, 0, 0.8f}},
    {Id::SpringLaunch, 2, Self, {W::Dokunus, 0, 0.8f}, Backwards(W::Kabarma, 30, 0.8f, 0.7f)},
    {Id::RockForm, 2, Self, {W::Darbe, 0, 0.8f, -0.2f}},
    {Id::RockLanding, 3, Self, {W::Darbe, 0, 1, -0.3f, 1.2f}},
    {Id::BalloonForm, 2, Self, {W::Kabarma, 0, 0.5f, -0.2f}},
    {Id::BalloonLanding, 3, Self, {W::Tik, 0, 0.6f, -0.4f}},
    {Id::BalloonEnd, 2, Self, Backwards(W::Kabarma, 0, 0.4f)},
    {Id::GhostForm, 2, Self, {W::Sallanti, 0, 0.4f, 0.3f}},
    {Id::SledStart, 2, Self, {W::Sallanti, 0, 0.6f}},
    {Id::SledTick, 3, Self, {W::Tik, 0, 0.7f, -0.3f}},
    {Id::DealtHit, 2, Dealt, {W::Dokunus, 0, 0.9f, 0.2f}},
    {Id::OwnUltimate, 2, Self, {W::Kabarma, 0, 1}, {W::Darbe, 225, 1}},
    {Id::CountdownTick, 2, Self, {W::Dokunus, 0, 0.8f}},
    {Id::Go, 0, Self, {W::Darbe, 0, 1, 0.2f}},

    {Id::FinishFirst, 1, Self, {W::Darbe, 0, 1}, {W::Catirti, 150, 1}},
    {Id::FinishOther, 1, Self, {W::Darbe, 0, 0.8f}},
    {Id::Heartbeat, 1, Received, {W::KalpAtisi, 0, 0.9f}},
    {Id::UltimateWarning, 1, Received, {W::Catirti, 0, 1, 0, 0.6f}},

    {Id::WindPull, 2, Self, {W::Kabarma, 0, 0.7f, -0.2f}},
    {Id::WindLaunch, 2, Self, Backwards(W::Kabarma, 0, 0.9f)},
    {Id::MirrorArm, 2, Self, {W::Tik, 0, 0.7f}, {W::Tik, 70, 0.9f}},
    {Id::MirrorCopy, 2, Self, {W::Tik, 0, 0.9f}, {W::Dokunus, 70, 0.9f, 0.2f}},
    {Id::DoorPass, 2, Self, {W::Dokunus, 0, 0.7f, -0.2f}, {W::Dokunus, 110, 0.7f}},
};

// What an element adds to every skill of it.
struct Flavour
{
    W Word;
    // Applies to the flavour word only. The Darbe or Dokunus that opens the skill doesn't get it.
    float SharpnessShift;
};
// The place in the array is the element's number, so the order must be that of Core::Element. A
// swap of two lines compiles and gives both elements the wrong feel.
constexpr std::array<Flavour, 10> Flavours = {{
    {W::Sallanti, 0},     // Water
    {W::Catirti, -0.3f},  // Fire
    {W::Sallanti, -0.2f}, // Poison
    {W::Simsek, 0},       // Lightning
    {W::Catirti, 0.1f},   // Ice
    {W::Gumburtu, 0},     // Stone
    {W::Kabarma, 0.2f},   // Wind
    {W::Gumburtu, 0.2f},  // Shadow
    {W::Dokunus, 0.4f},   // Metal
    {W::KalpAtisi, 0.2f}, // Nature
}};

// Name, cooldown and UI fallback stay at their defaults, because a row has no columns for them.
// With a cooldown of 0, the director spaces these cues by their length and the restart gap.
HapticCueDef Definition(const Row& row)
{
    HapticCueDef cue{.Id = row.Cue, .Priority = row.Rank, .Class = row.Class, .Words = {row.First}};
    if (row.Second.Scale > 0)
        cue.Words.push_back(row.Second);
    return cue;
}
}

// Looks the word up by its number, so the names must stand in the order of HapticWord. A number
// past the end gives an empty view instead of a read outside the array.
std::string_view NameOf(HapticWord word)
{
    constexpr std::string_view Names[] = {"Tik",      "Dokunus",  "Darbe",   "Catirti",  "Simsek",
                                          "Sallanti", "Gumburtu", "Kabarma", "KalpAtisi"};
    const auto index = static_cast<std::size_t>(word);
    return index < std::size(Names) ? Names[index] : std::string_view();
}

// Builds a new library on every call and keeps none, so a caller that needs it again should hold
// on to the pointer. It can be changed only in here, since it is handed out as const.
std::shared_ptr<const HapticLibrary> HapticLibrary::OfTheGame()
{
    auto library = std::make_shared<HapticLibrary>();
    library->Words = AllWords();
    // The order of the cues isn't that of their numbers: DoorPass, the highest, comes before all
    // skills of the elements. Find a cue by its Id, not by its number as an index.
    for (const Row& row : Rows)
        library->Cues.push_back(Definition(row));
    // Ten flavours give thirty cues. One more would need a number in each of the three blocks of
    // HapticCueId, which have no room left.
    for (std::size_t i = 0; i < Flavours.size(); ++i)
    {
        const auto element = static_cast<Core::Element>(i);
        const auto [word, shift] = Flavours[i];
        // The second word waits for the first here too. Darbe ends at 110 in Single, so the
        // flavour starts at 115. In Ultimate a stretch of 1.5 makes that 165, and it starts at
        // 170. Cast opens with a single tap and needs only 40. Ultimate has rank 0, as Go has, so
        // it holds back all lower ranks while it plays and for the guard time after it.
        for (const Row& row :
             {Row{HapticCueIds::Single(element), 1, Received, {W::Darbe, 0, 0.9f}, {word, 115, 0.8f, shift}},
              Row{HapticCueIds::Ultimate(element), 0, Received, {W::Darbe, 0, 1, -0.2f, 1.5f}, {word, 170, 1, shift}},
              Row{HapticCueIds::Cast(element), 2, Self, {W::Dokunus, 0, 0.8f}, {word, 40, 0.5f, shift}}})
            library->Cues.push_back(Definition(row));
    }
    return library;
}
}
