#include "Runner/Menu/CharacterRoomSet.h"

#include <string>

#include "Runner/RunnerParticles.h"

namespace Tornik::Runner
{
void CharacterRoomSet::TakeParts()
{
    Anchor = Owner().Find("Anchor");
    SkillFx = Owner().Find("SkillFx");
    for (std::size_t i = 0; i < Looks.size(); ++i)
        Looks[i] = Owner().Find("Look" + std::string(Core::ElementNames[i]));
    if (Object* burst = Owner().Find("Burst"))
        Burst = burst->GetBelow<ParticleSystem>(Object::Which::All);
}

void CharacterRoomSet::Show(Core::Element element, Color burstColor, bool bursts)
{
    Owner().SetActive(true);
    for (std::size_t i = 0; i < Looks.size(); ++i)
        if (Object* look = Looks[i].Get())
            look->SetActive(i == static_cast<std::size_t>(element));
    if (!bursts || !Burst)
        return;
    RunnerParticles::SetColors(*Burst, burstColor, burstColor);
    Burst->Clear();
    Burst->Play();
}

void CharacterRoomSet::Close()
{
    Owner().SetActive(false);
}
}
