#include "UI/Home/HomeSets.h"

#include <algorithm>
#include <string>

#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Template.h"
#include "Services/PlayerSettings.h"
#include "Track/BiomeEnvironment.h"
#include "Track/BiomeProfile.h"

namespace Tornik::UI
{
namespace
{
constexpr std::array<const char*, HomeSets::Worlds> Names = {"Alps", "North", "Sea", "Iceland", "Istanbul"};
constexpr Vec3 StagePlace{-0.88f, 0, 1.4f};

Object& Build(Object& parent, const std::string& name)
{
    Object& set = parent.AddChild(name);
    if (const auto scenery = Template::Find("stages/" + name))
        scenery->Place(set);
    if (const auto stage = Template::Find("stages/" + name + "Stage"))
        stage->Place(set).SetLocalPosition(StagePlace);
    return set;
}
}

void HomeSets::Show(std::int32_t world)
{
    _world = std::clamp(world, 0, Worlds - 1);
    const auto index = static_cast<std::size_t>(_world);
    if (!_sets[index])
        _sets[index] = &Build(Owner(), Names[index]);
    for (std::size_t i = 0; i < _sets.size(); ++i)
        if (_sets[i])
            _sets[i]->SetActive(i == index);
    const auto look = Track::BiomeProfile::Find(std::string("Home_") + Names[index]);
    Track::BiomeEnvironment::Apply(look.get(), Owner().Scene(), _sun.Get());
    SetStill(Services::MotionSettings::Reduced());
}

void HomeSets::ShowDawn(float day)
{
    const auto dawn = Track::BiomeProfile::Find("Home_Alps_dawn");
    const auto own = Track::BiomeProfile::Find("Home_Alps");
    if (!_dawnSky && own && own->Sky)
        _dawnSky = own->Sky->Copy("Dawn");
    Track::BiomeEnvironment::Blend(dawn.get(), own.get(), day, Owner().Scene(), _sun.Get(), _dawnSky);
}

void HomeSets::Frame()
{
    if (Services::MotionSettings::Reduced() != _isStill)
        SetStill(!_isStill);
}

void HomeSets::SetStill(bool isStill)
{
    _isStill = isStill;
    for (Animator* const animator : Owner().GetAllBelow<Animator>())
        animator->PlaybackSpeed = isStill ? 0.0f : 1.0f;
    for (ParticleSystem* const particles : Owner().GetAllBelow<ParticleSystem>())
        particles->SetEnabled(!isStill);
}
}
