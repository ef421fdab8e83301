/*
 * Keeps the places behind the menu as child objects, makes them when they are first needed, and
 * switches between the worlds and the places indoors. Show() notes the world even while indoors,
 * and GoIndoors(No) calls it again, so a choice made meanwhile takes effect on the way out. Both
 * also set the light through the one sun and end in SetStill(), because what has just been made
 * doesn't know yet whether it may move.
 */
#include "UI/Home/HomeSets.h"

#include <algorithm>
#include <string>

#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Loading.h"
#include "Engine/Scene/Template.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Services/PlayerSettings.h"
#include "Track/Look/AirLook.h"
#include "Track/Look/BiomeEnvironment.h"
#include "Track/Look/BiomeProfile.h"

namespace Tornik::UI
{
namespace
{
// In the order of the world numbers. A name serves three times: as the template, as the start of
// its grounds' names ("AlpsLobby") and in its look ("Home_Alps").
constexpr std::array<const char*, HomeSets::Worlds> Names = {"Alps", "North", "Sea", "Iceland", "Istanbul"};
constexpr std::int32_t WorldWithDawn = 0;
constexpr Vec3 StagePlace{-0.88f, 0, 1.4f};

// Null when there is no such template, so callers have to check before they use the result.
Object* Place(Object& set, const std::string& name)
{
    const auto thing = Template::Find("stages/" + name);
    return thing ? &thing->Place(set) : nullptr;
}
}

void HomeSets::Show(std::int32_t world)
{
    _world = std::clamp(world, 0, Worlds - 1);
    // The copied sky belongs to the world before. It goes even while indoors, or ShowDawn() would
    // blend the new world with the old sky.
    _dawnSky.reset();
    if (_indoors != Indoors::No) // it shows afterwards
        return;
    const auto index = static_cast<std::size_t>(_world);
    // The root stays even if its template isn't found, so a set is tried only once.
    if (!_sets[index].Root)
    {
        _sets[index].Root = &Owner().AddChild(Names[index]);
        Place(*_sets[index].Root, Names[index]);
    }
    for (std::size_t i = 0; i < _sets.size(); ++i)
        if (_sets[i].Root)
            _sets[i].Root->SetActive(i == index);
    ShowGround(_sets[index]);
    const auto look = Track::BiomeProfile::Find(std::string("Home_") + Names[index]);
    Track::BiomeEnvironment::Apply(look.get(), Owner().Scene(), _sun.Get());
    SetStill(Services::MotionSettings::Reduced());
}

void HomeSets::ShowDawn(float day)
{
    if (_world != WorldWithDawn)
        return;
    const std::string look = std::string("Home_") + Names[static_cast<std::size_t>(_world)];
    const auto dawn = Track::BiomeProfile::Find(look + "_dawn");
    const auto own = Track::BiomeProfile::Find(look);
    // One copy of the world's own sky serves all calls until Show() drops it, so a running dawn
    // doesn't make a new one each time.
    if (!_dawnSky && own && own->Air->Sky)
        _dawnSky = own->Air->Sky->Copy("Dawn");
    Track::BiomeEnvironment::Blend(dawn.get(), own.get(), day, Owner().Scene(), _sun.Get(), _dawnSky);
}

Runner::CharacterRoomSet& HomeSets::Room()
{
    if (!_room)
    {
        _room = &Runner::CharacterRoomSet::Place(Owner());
        _room->Owner().SetLocalPosition(IndoorsPlace);
    }
    return *_room;
}

Object& HomeSets::Booth()
{
    if (!_booth)
    {
        _booth = &Owner().AddChild("Shop");
        _booth->SetLocalPosition(IndoorsPlace);
        Place(*_booth, "Booth");
    }
    return *_booth;
}

void HomeSets::BuildIndoors()
{
    // Makes the booth and hides it at once, so it is ready but out of sight until GoIndoors() asks
    // for it.
    Booth().SetActive(false);
    Loading::Pause();
    static_cast<void>(Room());
    Loading::Pause();
}

void HomeSets::GoIndoors(Indoors where)
{
    _indoors = where;
    // The room is only ever closed here. Going to it doesn't open it; that is left to whoever
    // holds Room().
    if (_room && where != Indoors::Room)
        _room->Close();
    // Booth() makes what it returns, so it isn't called merely to hide a booth that was never
    // built.
    if (_booth || where == Indoors::Booth)
        Booth().SetActive(where == Indoors::Booth);
    if (where == Indoors::No)
    {
        // Before the first Show() the world is -1, which Show() would clamp to 0 and so pick a
        // world nobody asked for.
        if (_world >= 0)
            Show(_world);
        return;
    }
    for (const Set& set : _sets)
        if (set.Root)
            set.Root->SetActive(false);
    Track::BiomeEnvironment::Apply(Track::BiomeProfile::Find("Home_Room").get(), Owner().Scene(), _sun.Get());
    SetStill(Services::MotionSettings::Reduced());
}

void HomeSets::Stand(Ground ground)
{
    _ground = ground;
    // Indoors the ground is only noted; Show() puts it up on the way out.
    if (_world >= 0 && _indoors == Indoors::No)
        ShowGround(_sets[static_cast<std::size_t>(_world)]);
}

void HomeSets::ShowGround(Set& set) const
{
    constexpr std::array Kinds = {"Stage", "Lobby", "Podium"};
    const auto shown = static_cast<std::size_t>(_ground);
    // A ground without a template stays empty and is looked for again at the next call. The other
    // grounds are hidden all the same.
    if (!set.Grounds[shown])
        if (Object* const made = Place(*set.Root, std::string(Names[static_cast<std::size_t>(_world)]) + Kinds[shown]))
        {
            set.Grounds[shown] = made;
            if (_ground == Ground::Stage)
                made->SetLocalPosition(StagePlace);
        }
    for (std::size_t i = 0; i < set.Grounds.size(); ++i)
        if (set.Grounds[i])
            set.Grounds[i]->SetActive(i == shown);
}

void HomeSets::Frame()
{
    // Asks each frame, so that a changed setting takes effect while a set is shown, but walks the
    // objects only when it differs.
    if (Services::MotionSettings::Reduced() != _isStill)
        SetStill(!_isStill);
}

void HomeSets::SetStill(bool isStill)
{
    _isStill = isStill;
    // Speeds are set to 0 or 1 outright, so an animator's own speed from elsewhere doesn't outlast
    // this.
    for (Animator* const animator : Owner().GetAllBelow<Animator>(Object::Which::All))
        animator->PlaybackSpeed = isStill ? 0.0f : 1.0f;
    for (ParticleSystem* const particles : Owner().GetAllBelow<ParticleSystem>(Object::Which::All))
        particles->SetEnabled(!isStill);
}
}
