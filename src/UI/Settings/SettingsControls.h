#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// A switch with a word beside it. It asks for a change and shows what it is told. Without a host there is none.
class SettingsToggle
{
public:
    SettingsToggle(Ui::Element* host, std::function<void(bool)> change);
    void Set(bool on);
    void SetEnabled(bool enabled);
    [[nodiscard]] bool On() const { return _isOn; }

private:
    Ref<Ui::Label> _word;
    Ref<Ui::Button> _button;
    bool _isOn = false;
};

// A choice of a few. It asks for a change and shows what it is told.
class SettingsSegments
{
public:
    SettingsSegments(Ui::Element* host, std::span<const std::string_view> labels,
                     std::function<void(std::int32_t)> pick);
    void Select(std::int32_t index); // none outside the range
    void SetEnabled(bool enabled);
    void SetHidden(std::int32_t index, bool isHidden); // a choice that there isn't now

private:
    std::vector<Ref<Ui::Button>> _parts;
};
}
