#pragma once

#include <cstdint>
#include <string>

#include "Core/Items/ItemSlots.h"
#include "Core/Race/RunnerState.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/Painted/ScopeGlyph.h"
#include "Race/RaceStage.h"

namespace Tornik::Race
{
[[nodiscard]] bool IsTargetBehind(const RaceStage& stage); // whom the player's ability strikes, if it's one

// One of the two buttons that hold what a box gave: what it is, how long it keeps, how it came and where it went.
class SlotButton
{
public:
    enum class Holds : std::uint8_t
    {
        Power,
        Attack // and abilities
    };

    // `root` is the race's document and outlives the button. What it lacks isn't shown.
    SlotButton(const RaceStage& stage, Ui::Element& root, Holds holds);

    void Update(const Core::RunnerState& state); // every frame
    void Forget() { _isPrimed = false; }         // the race was set back: what differs now didn't happen
    void Press();                                // tells that there is nothing in it
    void CallOut(std::string_view text);         // over the button, for a moment
    void EndCallOut() { _gainUntil = 0; }
    [[nodiscard]] bool IsCallingOut() const;

private:
    // An icon on its way between the runner and the button, or up and away.
    struct Flight
    {
        enum class Way : std::uint8_t
        {
            In,
            Out,
            Lost
        };
        Ui::Element* Icon = nullptr;
        Ui::Element* Face = nullptr; // of an ability; none where there are none
        double Since = -1;           // real time; -1: none
        Way Goes = Way::In;
        Vec2 Runner; // panel units

        void Place(Vec2 button, float done) const;
    };

    void WatchEvents(const Core::RunnerState& state);
    void Start(Flight& flight, Flight::Way way, Core::ItemKind kind) const;
    void Advance(Flight& flight);
    void ShowHeld(Core::ItemKind held, bool isLocked);
    void ShowTime(Core::ItemKind held, std::int32_t ticks, bool isArmed);
    void Pop();
    [[nodiscard]] bool IsMine(Core::ItemKind kind) const;
    [[nodiscard]] std::string NameOf(Core::ItemKind kind) const;

    const RaceStage& _stage;
    Holds _holds;
    Ui::Element* _button;
    Ui::Element* _wrap = nullptr;
    Ui::Element* _halo = nullptr; // lights up when something lands in the button
    Ui::Element* _icon = nullptr;
    Ui::Element* _face = nullptr; // of the player's own element, for abilities
    Ui::Element* _scope = nullptr;
    UI::ScopeGlyph* _scopeOne = nullptr;
    UI::ScopeGlyph* _scopeAll = nullptr;
    Ui::Label* _name = nullptr;
    Ui::Label* _gain = nullptr;
    UI::RingGauge* _ring = nullptr;
    Flight _moved;
    Flight _pushedOut;

    Core::ItemKind _shown = Core::ItemKind::None;
    bool _isLocked = false;
    Core::ItemKind _timed = Core::ItemKind::None; // whose time the ring shows
    bool _isArmed = false;
    std::string_view _role;
    std::int32_t _fullTicks = 0;
    std::int32_t _percent = -1;
    Core::ItemSlots::Snapshot _slots;
    Core::ItemKind _lastItem = Core::ItemKind::None;
    std::int32_t _picked = 0; // the most that was seen, as the next
    std::int32_t _used = 0;
    bool _isPrimed = false;
    double _gainUntil = 0; // game time
    double _popUntil = 0;  // real time, like the next
    double _nudgeUntil = 0;
    bool _isHaloDue = false;
};
}
