#pragma once

#include <array>
#include <cstdint>

#include "Engine/Render/Material.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class Light;
}
namespace Tornik::Runner
{
class CharacterRoomSet;
}

namespace Tornik::UI
{
// The places behind the home screen, one for each world of the story. A set is built when it is first shown.
class HomeSets final : public Component
{
public:
    static constexpr std::int32_t Worlds = 5;

    explicit HomeSets(Ref<Light> sun) : _sun(std::move(sun)) {}
    void Show(std::int32_t world); // the nearest one for a world that isn't there
    // From 0, when the sun rises, to 1, which is the place's own hour; nothing in a place that has no dawn.
    void ShowDawn(float day);
    // The places indoors are made at the first call, or while the menu still loads. While one is shown it has the same
    // light in every world.
    void BuildIndoors();
    [[nodiscard]] Runner::CharacterRoomSet& Room();
    [[nodiscard]] Object& Booth(); // of the shop
    enum class Indoors : std::uint8_t
    {
        No,
        Room,
        Booth
    };
    void GoIndoors(Indoors where);
    [[nodiscard]] bool IsIndoors() const { return _indoors != Indoors::No; }
    enum class Ground : std::uint8_t
    {
        Stage, // of the home screen
        StartLine,
        Podium
    };
    void Stand(Ground ground); // what lies before the place
    void ShowStartLine(bool on) { Stand(on ? Ground::StartLine : Ground::Stage); }
    [[nodiscard]] std::int32_t World() const { return _world; } // -1 before the first
    void Frame() override;

private:
    static constexpr Vec3 IndoorsPlace{0, 0, -80}; // out of every other view

    struct Set
    {
        Ref<Object> Root;
        std::array<Ref<Object>, 3> Grounds;
    };
    void SetStill(bool isStill);
    void ShowGround(Set& set) const;

    Ref<Light> _sun;
    std::array<Set, Worlds> _sets;
    Ground _ground = Ground::Stage;
    Ref<Runner::CharacterRoomSet> _room;
    Ref<Object> _booth;
    Indoors _indoors = Indoors::No;
    std::int32_t _world = -1;
    bool _isStill = false;
    MaterialPtr _dawnSky;
};
}
