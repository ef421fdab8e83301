#pragma once

#include <array>

#include "Core/Race/Element.h"
#include "Engine/Render/Particles.h"

namespace Tornik::Runner
{
class MenuMascot;

// The room in which players choose their character: its scenery is that of the character's element.
class CharacterRoomSet final : public Component
{
public:
    Ref<Object> Anchor;                                       // where the character stands
    std::array<Ref<Object>, Core::ElementNames.size()> Looks; // by element
    Ref<ParticleSystem> Burst;
    Ref<Object> SkillFx;                  // where abilities are shown
    std::vector<Ref<MenuMascot>> Dummies; // to try abilities on; inactive at rest

    // The one of the assets, closed.
    static CharacterRoomSet& Place(Object& parent);

    void Show(Core::Element element, Color burstColor, bool bursts);
    void Close();
};
}
