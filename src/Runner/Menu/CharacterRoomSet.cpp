#include "Runner/Menu/CharacterRoomSet.h"

#include <string>

#include "Engine/Scene/Template.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerParticles.h"

namespace Tornik::Runner
{
CharacterRoomSet& CharacterRoomSet::Place(Object& parent)
{
    Object& object = parent.AddChild("Room");
    object.SetActive(false);
    auto& room = object.Add<CharacterRoomSet>();
    if (const TemplatePtr made = Template::Find("stages/Room"))
        made->Place(object);
    room.Anchor = object.Find("Anchor");
    room.SkillFx = object.Find("SkillFx");
    for (std::size_t i = 0; i < room.Looks.size(); ++i)
        room.Looks[i] = object.Find("Look" + std::string(Core::ElementNames[i]));
    if (Object* burst = object.Find("Burst"))
        room.Burst = burst->Get<ParticleSystem>();
    while (const Object* spot = object.Find("Dummy" + std::to_string(room.Dummies.size())))
    {
        MenuMascot& dummy = MenuMascot::Place(object);
        dummy.StandAt(spot->Position());
        dummy.Owner().SetActive(false);
        room.Dummies.emplace_back(&dummy);
    }
    return room;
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
