#include "UI/Story/StoryReveal.h"

#include <algorithm>
#include <cmath>

#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMapLayout.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "UI/Story/StoryMapLayer.h"
#include "UI/Story/StoryRoad.h"
#include "UI/Story/StoryText.h"

namespace Tornik::UI
{
namespace Map = Core::Meta::StoryMapLayout;
namespace StoryGates = Core::Meta::StoryGates;
using Services::PlayerProgress::WorldStars;

namespace
{
// Seconds from its beginning.
constexpr float FirstStarAt = 0.35f;
constexpr float StarEvery = 0.22f;
constexpr float RoadAt = 0.9f;
constexpr float RoadSeconds = 0.8f;
constexpr float HopAt = 1.25f;
constexpr float HopSeconds = 0.7f;
constexpr float MoveOnAt = 2.05f;
constexpr float SayAt = 2.2f;
constexpr float EndAt = 2.6f;
constexpr float HopHeight = 150; // map units

float GoldTo(std::int32_t next)
{
    return Map::NodeX(next > 0 ? next : StoryMapLayer::Levels);
}
}

float StoryReveal::DoneTarget(const StoryPlace& place)
{
    return place.IsStory() && place.IsOpen() ? GoldTo(place.CurrentLevelShown()) : 0;
}

void StoryReveal::Begin(const StoryPlace& place, const Race& race, double now)
{
    _place = place;
    _race = race;
    _isRunning = true;
    _startedAt = now;
    _popped = 0;
    _isSaid = _hasMovedOn = false;
    _next = place.CurrentLevelShown();
    _before = race.From > 0 ? _next : race.Level;
    for (std::int32_t star = race.From; star < race.To; ++star)
        _stage.Layer.HideStar(race.Level, star, true);
    _stage.Road.SetDone(GoldTo(_before));
    _stage.Layer.IsPinBusy = HasMoved();
    if (HasMoved())
        _stage.Layer.PlacePin(StoryMapLayer::PinAnchor(place.World, _before));
    if (Services::MotionSettings::Reduced())
        Finish();
}

void StoryReveal::Tick(double now)
{
    if (!_isRunning)
        return;
    const auto seconds = static_cast<float>(now - _startedAt);
    PopStars(seconds);
    const float left = 1 - std::clamp((seconds - RoadAt) / RoadSeconds, 0.0f, 1.0f);
    _stage.Road.SetDone(Lerp(GoldTo(_before), GoldTo(_next), 1 - left * left * left));
    HopPin(seconds);
    if (seconds >= MoveOnAt)
        MoveOn(true);
    if (seconds >= SayAt)
        SayWhatIsNew();
    if (seconds >= EndAt)
        Finish();
}

void StoryReveal::PopStars(float seconds)
{
    for (; _popped < _race.To - _race.From && seconds >= FirstStarAt + StarEvery * static_cast<float>(_popped);
         ++_popped)
    {
        _stage.Layer.HideStar(_race.Level, _race.From + _popped, false);
        UiSound::Click();
    }
}

void StoryReveal::HopPin(float seconds)
{
    if (!_stage.Layer.IsPinBusy)
        return;
    const float part = std::clamp((seconds - HopAt) / HopSeconds, 0.0f, 1.0f);
    const Vec2 from = StoryMapLayer::PinAnchor(_place.World, _before);
    const Vec2 to = StoryMapLayer::PinAnchor(_place.World, _next);
    _stage.Layer.PlacePin(from + (to - from) * part - Vec2{0, HopHeight * std::sin(Pi * part)});
    _stage.Layer.IsPinBusy = part < 1;
}

void StoryReveal::MoveOn(bool glide)
{
    if (!std::exchange(_hasMovedOn, true) && _next > 0 && _next != _race.Level)
        _stage.Select(_next, glide);
}

void StoryReveal::SayWhatIsNew()
{
    if (!std::exchange(_isSaid, true))
        _stage.Toast(Line());
}

// The greatest of what is new; empty when nothing is.
std::string StoryReveal::Line() const
{
    const auto* const world = _place.Definition();
    if (_race.Trophy && world)
        return L::F("{0} SENİN! + {1}", L::Upper(L::T(world->TrophyName())), StoryText::WorldFlyerName(_place.World));
    const std::int32_t stars = WorldStars(_place.World);
    const std::int32_t before = stars - std::max(0, _race.To - _race.From);
    if (_place.Next() && stars >= StoryGates::WorldGateStars && before < StoryGates::WorldGateStars)
        return L::F("{0} AÇILDI!", L::Upper(TrackText::World(_place.World + 1)));
    const bool hasFinished = _next == 0 && _race.From == 0 && _race.To > 0; // this very race
    if (const auto prize = StoryText::CharacterOf(_place.World); prize && hasFinished)
        return L::F("{0} açıldı!", StoryText::CharacterName(*prize));
    return _race.From < _race.To ? L::F("+{0} yıldız · {1}/{2}", _race.To - _race.From, stars, StoryGates::AllStars)
                                 : std::string();
}

void StoryReveal::Finish()
{
    _isRunning = false;
    for (std::int32_t star = 0; star < StoryMapLayer::StarsOfLevel; ++star)
        _stage.Layer.HideStar(_race.Level, star, false);
    _stage.Layer.IsPinBusy = false;
    if (_next > 0)
        _stage.Layer.PlacePin(StoryMapLayer::PinAnchor(_place.World, _next));
    _stage.Road.SetDone(DoneTarget(_place));
    SayWhatIsNew();
    MoveOn(!Services::MotionSettings::Reduced());
}
}
