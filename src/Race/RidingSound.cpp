#include "Race/RidingSound.h"

#include <algorithm>

#include "Engine/Math/Vectors.h"
#include "Services/Audio/SfxPlayer.h"

namespace Tornik::Race
{
RidingSound::Kind RidingSound::Of(std::string_view vehicle)
{
    struct Row
    {
        std::string_view Vehicle;
        Kind Sound;
    };
    constexpr Row Rows[] = {
        {"Kart_Red", Kind::Engine}, {"Moto_Orange", Kind::Engine}, {"Scooter_Wave", Kind::Engine},
        {"Ferry", Kind::Engine},    {"Hover_Violet", Kind::Jet},   {"Rocket_Pink", Kind::Jet},
        {"JetSki", Kind::Water},    {"Tub_Foam", Kind::Water},     {"Swan_White", Kind::Water},
        {"Ostrich", Kind::Legs},    {"Sheep_White", Kind::Legs},   {"Tram_Red", Kind::Rails},
        {"Train_Tea", Kind::Rails},
    };
    const auto* const found = std::ranges::find(Rows, vehicle, &Row::Vehicle);
    return found == std::end(Rows) ? Kind::Wheels : found->Sound;
}

void RidingSound::Step(std::string_view vehicle, float speed, float dt)
{
    constexpr float Loudness = 0.5f;
    constexpr float Fade = 4; // a second
    const auto kind = static_cast<std::size_t>(Of(vehicle));
    const ClipPtr clip = vehicle.empty() || kind >= _bank.Riding.size() ? nullptr : _bank.Riding[kind];
    if (clip && (_source.Clip() != clip || !_source.IsPlaying()))
    {
        _source.SetClip(clip);
        _source.SetLoop(true);
        _source.SetVolume(0);
        _source.Play();
    }
    const float wanted = clip ? Loudness * Services::Audio::SfxPlayer::UserVolume : 0;
    _source.SetVolume(MoveTowards(_source.Volume(), wanted, Fade * dt));
    if (clip && speed > 0)
        _source.SetPitch(std::clamp(0.85f + speed / 40, 0.85f, 1.2f));
    if (!clip && _source.Clip() && _source.Volume() <= 0)
        _source.SetClip(nullptr);
}
}
