#include "Services/Input/Pad.h"

#include <algorithm>
#include <cmath>

namespace Tornik::Services
{
namespace PadMap
{
PadLatches Edge(const PadSnapshot& now, const PadSnapshot& before)
{
    const auto pressed = [&](const auto& source) { return source(now) && !source(before); };
    const auto button = [&](bool PadSnapshot::*which) { return now.*which && !(before.*which); };
    PadLatches latches;
    latches.JumpPressed = button(&PadSnapshot::East);
    latches.JumpHeld = now.East;
    latches.DuckPressed = pressed([](const PadSnapshot& pad) { return pad.South || pad.DpadDown || pad.StickDown; });
    latches.ItemPressed = pressed([](const PadSnapshot& pad) { return pad.West || pad.LeftTrigger; });
    latches.SkillPressed = pressed([](const PadSnapshot& pad) { return pad.North || pad.RightTrigger; });
    latches.PausePressed = button(&PadSnapshot::Start);
    latches.SubmitPressed = button(&PadSnapshot::South);
    latches.BackPressed = button(&PadSnapshot::East);
    latches.TabPrevPressed = button(&PadSnapshot::LeftTrigger);
    latches.TabNextPressed = button(&PadSnapshot::RightTrigger);
    return latches;
}

NavDir NavHeld(const PadSnapshot& now, NavDir previous)
{
    constexpr float Take = 0.5f;
    constexpr float Keep = 0.35f;
    if (now.DpadUp)
        return NavDir::Up;
    if (now.DpadDown)
        return NavDir::Down;
    if (now.DpadLeft)
        return NavDir::Left;
    if (now.DpadRight)
        return NavDir::Right;
    if (previous != NavDir::None && Along(now, previous) >= Keep)
        return previous;
    const float x = std::abs(now.StickX);
    const float y = std::abs(now.StickY);
    if (std::max(x, y) < Take)
        return NavDir::None;
    if (x > y)
        return now.StickX > 0 ? NavDir::Right : NavDir::Left;
    return now.StickY > 0 ? NavDir::Up : NavDir::Down;
}

float Along(const PadSnapshot& pad, NavDir direction)
{
    switch (direction)
    {
    case NavDir::Up:
        return pad.StickY;
    case NavDir::Down:
        return -pad.StickY;
    case NavDir::Left:
        return -pad.StickX;
    case NavDir::Right:
        return pad.StickX;
    default:
        return 0;
    }
}
}

void PadUse::BeginFrame()
{
    for (Slot& slot : _slots)
        slot.Seen = false;
    _latches = {};
}

int PadUse::SlotOf(std::int32_t id) const
{
    const auto found = std::find_if(_slots.begin(), _slots.end(), [id](const Slot& slot) { return slot.Id == id; });
    return found == _slots.end() ? -1 : static_cast<int>(found - _slots.begin());
}

bool PadUse::WasUsed(std::int32_t id) const
{
    const int slot = SlotOf(id);
    return slot >= 0 && _slots[static_cast<std::size_t>(slot)].Used;
}

bool PadUse::Observe(std::int32_t id, const PadSnapshot& now)
{
    const int known = SlotOf(id);
    if (known < 0)
    {
        const int free = SlotOf(-1);
        if (free >= 0)
            _slots[static_cast<std::size_t>(free)] = {id, now, PadMap::NavHeld(now, NavDir::None), true, false};
        return false;
    }
    Slot& slot = _slots[static_cast<std::size_t>(known)];
    PadLatches latches = PadMap::Edge(now, slot.Previous);
    latches.Nav = PadMap::NavHeld(now, slot.Nav);
    const bool used = latches.JumpPressed || latches.DuckPressed || latches.ItemPressed || latches.SkillPressed ||
                      latches.PausePressed || latches.SubmitPressed ||
                      (latches.Nav != NavDir::None && latches.Nav != slot.Nav);
    slot.Seen = true;
    slot.Previous = now;
    slot.Nav = latches.Nav;
    if (used)
    {
        _usedId = id;
        _active = true;
        slot.Used = true;
    }
    if (id == _usedId)
        _latches = latches;
    return used;
}

void PadUse::EndFrame(bool touching)
{
    for (Slot& slot : _slots)
    {
        if (slot.Id < 0 || slot.Seen)
            continue;
        if (slot.Id == _usedId)
        {
            _usedId = -1;
            _active = false;
        }
        slot = {};
    }
    _active = _active && !touching;
}

namespace PadGlyphs
{
namespace
{
constexpr int ButtonCount = 7;
constexpr auto ActionCount = static_cast<std::size_t>(PadAction::Count);

std::string_view Of(const std::array<std::string_view, ActionCount>& texts, PadAction action)
{
    return action < PadAction::Count ? texts[static_cast<std::size_t>(action)] : std::string_view();
}
}

std::string_view Button(PadFamily family, int index)
{
    constexpr std::string_view Generic[ButtonCount] = {"A", "B", "X", "Y", "L2", "R2", "MENU"};
    constexpr std::string_view PlayStation[ButtonCount] = {"×", "○", "□", "△", "L2", "R2", "OPTIONS"};
    constexpr std::string_view Xbox[ButtonCount] = {"A", "B", "X", "Y", "LT", "RT", "MENU"};
    if (index < 0 || index >= ButtonCount)
        return {};
    switch (family)
    {
    case PadFamily::Generic:
        return Generic[index];
    case PadFamily::PlayStation:
        return PlayStation[index];
    case PadFamily::Xbox:
        return Xbox[index];
    }
    return {};
}

std::string_view FamilyName(PadFamily family)
{
    return family == PadFamily::PlayStation ? "PlayStation" : family == PadFamily::Xbox ? "Xbox" : "";
}

std::string Pad(PadFamily family, PadAction action)
{
    const auto button = [family](int index) { return std::string(Button(family, index)); };
    constexpr std::string_view Or = " · ";
    switch (action)
    {
    case PadAction::Jump:
    case PadAction::Back:
        return button(1);
    case PadAction::Duck:
        return button(0) + " · D-pad ↓";
    case PadAction::Item:
        return button(2).append(Or) + button(4);
    case PadAction::Skill:
        return button(3).append(Or) + button(5);
    case PadAction::Pause:
        return button(6);
    case PadAction::Submit:
        return button(0);
    default:
        return {};
    }
}

std::string_view Keyboard(PadAction action)
{
    return Of({"Boşluk · W · ↑", "S · ↓", "E · D", "Q · F", "Esc", "Enter", "Esc"}, action);
}

std::string_view Name(PadAction action)
{
    return Of({"zıpla", "eğil", "eşya", "yetenek", "duraklat", "onay", "geri"}, action);
}
}
}
