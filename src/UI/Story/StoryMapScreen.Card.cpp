/*
 * Fills the card of the level in _selected from _place and the saved progress. RefreshCard is the
 * way in: it writes the lines that both uses of the map share, switches the parts that only one of
 * them has, and goes on to the voice and the ladder only in the story. A place card, where there
 * is one, takes over the title and stands in for the quote. Both _place and _selected must be set
 * before the call.
 */
#include <algorithm>
#include <array>

#include "Core/Meta/Story/PlaceInfo.h"
#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMap.h"
#include "Core/Results/RaceTime.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/TrackInfo.h"
#include "Kit/WorldArt.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Track/Story/LevelHours.h"
#include "UI/Story/PlaceText.h"
#include "UI/Story/StoryMapScreen.h"
#include "UI/Story/StoryText.h"

// The card of the chosen level: where it is, what it is like, and what a good race brings.
namespace Tornik::UI
{
using Core::Meta::PlaceInfo::TryGet;
namespace LevelHours = Track::LevelHours;
namespace PlayerProgress = Services::PlayerProgress;
namespace StoryGates = Core::Meta::StoryGates;
namespace StoryMap = Core::Meta::StoryMap;

namespace
{
constexpr std::int32_t Final = StoryGates::Levels;
constexpr float FlagHeight = 34; // panel units
// Best times are counted in ticks, so 3690 of them make 61.5 seconds.
constexpr float TicksPerSecond = 60;
}

void StoryMapScreen::RefreshCard()
{
    auto* const card = Find("smap-card");
    // Done before the early return, so that a card from an open world does not stay over a closed
    // one.
    SetHidden("smap-card", !_place.IsOpen());
    if (!card || !_place.IsOpen())
        return;
    const auto* const level = _place.Level(_selected);
    const auto hour = LevelHours::Of(level, _selected);
    WorldArt::Swap(Find("smap-card-hour"), _hourClass, "hour--" + std::string(LevelHours::Icon(hour)));

    const float metres = LengthOf(level);
    // Without a known length the text stays empty, and no zero distance is shown.
    const std::string length = metres > 0 ? TrackInfo::Km(metres) + " · " + TrackInfo::Minutes(metres) : std::string();
    const bool isFinal = _place.IsStory() && _selected == Final;
    // The prize takes the lower line of a final, so its length moves up here in place of the
    // difficulty. A missing level counts as easy.
    const std::string kind =
        isFinal ? length : TrackInfo::DifficultyName(level ? level->Difficulty() : Track::LevelDifficulty::Easy);
    SetText("smap-card-meta", L::T(LevelHours::Label(hour)) + (kind.empty() ? "" : " · " + kind));
    SetText("smap-card-best", isFinal ? PrizeLine() : length);
    if (auto* const best = Find("smap-card-best"))
        best->SetClass("smap__card-best--prize", isFinal);

    const auto* const place = TryGet(_place.World, _selected);
    SetText("smap-card-title", place ? PlaceText::Title(*place, _selected)
                                     : Format("{0} · {1}", _selected, level ? L::Upper(L::T(level->Title())) : ""));
    SetText("smap-start-text", L::T(_place.IsStory() ? "BAŞLA" : "SEÇ"));
    for (const auto name : {"smap-random", "smap-card-note"})
        SetHidden(name, _place.IsStory());
    for (const auto name : {"smap-ladder", "smap-card-face"})
        SetHidden(name, !_place.IsStory());
    // The quote appears only in the story and only where no place card is found, as the place box
    // is shown otherwise.
    SetHidden("smap-quote", !_place.IsStory() || place != nullptr);
    // Outside the story null hides the place box, although the title above may still come from the
    // place.
    RefreshPlace(_place.IsStory() ? place : nullptr);
    if (!_place.IsStory())
        return;
    RefreshVoice(level);
    BuildLadder();
}

// To know it, the whole course is built: once is enough.
float StoryMapScreen::LengthOf(const Track::LevelDefinition* level)
{
    // Lengths are kept by the address of the definition, so a definition must stay where it is
    // while they are in use. A length of 0 is remembered too and not measured again.
    const auto found = _lengths.find(level);
    return found != _lengths.end() ? found->second : _lengths[level] = TrackInfo::Meters(level);
}

// Who waits there, and what they say where no place is told about.
void StoryMapScreen::RefreshVoice(const Track::LevelDefinition* level) const
{
    const auto* const world = _place.Definition();
    const bool isRival = _selected == Final && world;
    // The final speaks with the world's rival, other levels with their own speaker. If there is no
    // level, the player's chosen character stands in.
    const Core::Element voice = isRival ? world->Rival()
                                : level ? StoryText::SpeakerFor(level->Speaker())
                                        : PlayerProgress::SelectedElement();
    Portrait::SetFace(Find("smap-card-face-art"), static_cast<std::int32_t>(voice));
    if (auto* const face = Find("smap-card-face"))
        face->SetClass("smap__card-face--rival", isRival);
    // Written even when the quote is hidden; a missing level leaves only the name and a colon.
    SetText("smap-quote-text",
            StoryText::CharacterName(voice) + ": " + (level ? L::T(level->IntroLine()) : std::string()));
}

// Null is a valid argument and hides the whole box.
void StoryMapScreen::RefreshPlace(const Core::Meta::PlaceCard* place) const
{
    SetHidden("smap-place", place == nullptr);
    if (!place)
        return;
    const std::string fact = PlaceText::Fact(*place);
    PlaceText::Flags(Find("smap-place-flags"), *place, FlagHeight);
    SetText("smap-place-name", place->Place);
    SetText("smap-place-region", L::T(place->Region));
    SetHidden("smap-place-region", place->Region.empty());
    SetText("smap-place-fact", fact);
    SetHidden("smap-place-fact", fact.empty());
}

// What the world's final is raced for.
std::string StoryMapScreen::PrizeLine() const
{
    const auto* const world = _place.Definition();
    const std::string trophy = world ? L::T(world->TrophyName()) : std::string();
    // A trophy already held is named as the player's own; until then the line offers it together
    // with the world's flyer.
    return StoryGates::HasTrophy(Services::SaveService::State(), _place.World)
               ? L::F("{0} senin", trophy)
               : L::F("1. ol: {0} + {1}", trophy, StoryText::WorldFlyerName(_place.World));
}

void StoryMapScreen::BuildLadder() const
{
    auto* const ladder = Find("smap-ladder");
    if (!ladder)
        return;
    ladder->Clear();
    const std::int32_t stars = _place.Stars(_selected);
    const std::int32_t next = StoryMap::NextTier(stars);
    const std::int32_t ticks = PlayerProgress::BestTicks(_place.World, _selected);
    // The rungs run from three stars down to one. With 1 star and a next tier of 2, the lowest
    // rung is marked as got, and the middle one as next with "+1".
    for (std::int32_t tier = StoryMapLayer::StarsOfLevel; tier > 0; --tier)
    {
        auto* const rung = Kit::Box(*ladder, "smap__rung");
        // Only the rung that was reached exactly is marked, not those below it.
        rung->SetClass("smap__rung--got", stars == tier);
        rung->SetClass("smap__rung--next", next == tier);
        const std::int32_t rank = StoryMap::RankFor(tier);
        // A tier without a rank asks for no position, so its label just says to finish.
        Kit::Text(*rung, L::T(rank > 0 ? Format("{0}.", rank) : "Bitir"), "smap__rung-label", true);
        for (std::int32_t i = 0; i < tier; ++i)
            Kit::Box(*rung, "smap__rung-star");
        if (_selected == Final && tier == StoryMapLayer::StarsOfLevel)
        {
            rung->AddClass("smap__rung--cup");
            Kit::Box(*rung, "smap__rung-cup");
        }
        if (next == tier)
        {
            auto* const more = Kit::Box(*rung, "smap__rung-more fit-ok");
            // A negative star count is taken as 0, so that the number does not ask for more stars
            // than the tier has.
            Kit::Text(*more, Format("+{0}", next - std::max(0, stars)), "smap__rung-moretext fit-ok", true);
            Kit::Box(*more, "smap__rung-morestar fit-ok");
        }
        // The time stands on the rung it earned; 0 ticks mean that there is none to show.
        if (stars == tier && ticks > 0)
            Kit::Number(*rung, Core::Results::RaceTime::Clock(static_cast<float>(ticks) / TicksPerSecond),
                        "smap__rung-best");
    }
}
}
