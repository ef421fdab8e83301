#include "UI/Settings/SettingsControls.h"

#include <utility>

#include "Kit/Kit.h"
#include "Services/L.h"

namespace Tornik::UI
{
SettingsToggle::SettingsToggle(Ui::Element* host, std::function<void(bool)> change)
{
    if (!host)
        return;
    _word = Kit::Text(*host, "", "set__tg-value");
    _button = host->Add<Ui::Button>("", "switch");
    auto* const knob = Kit::Box(*Kit::Box(*_button, "switch__track"), "switch__knob");
    Kit::Box(*knob, "switch__dash");
    Kit::Box(*knob, "switch__mark");
    Kit::OnClick(*_button, [this, change = std::move(change)] { change(!_isOn); });
}

void SettingsToggle::Set(bool on)
{
    _isOn = on;
    if (!_button)
        return;
    _button->SetClass("switch--on", on);
    _word->SetText(L::T(on ? "Açık" : "Kapalı"));
}

void SettingsToggle::SetEnabled(bool enabled)
{
    if (_button)
        _button->SetEnabled(enabled);
}

SettingsSegments::SettingsSegments(Ui::Element* host, std::span<const std::string_view> labels,
                                   std::function<void(std::int32_t)> pick)
{
    if (!host)
        return;
    auto* const well = Kit::Box(*host, "seg");
    for (std::int32_t i = 0; i < std::ssize(labels); ++i)
    {
        auto* const part = well->Add<Ui::Button>(L::T(labels[static_cast<std::size_t>(i)]), "seg__part fit-bleed");
        Kit::OnClick(*part, [i, pick] { pick(i); });
        _parts.emplace_back(part);
    }
}

void SettingsSegments::Select(std::int32_t index)
{
    for (std::int32_t i = 0; i < std::ssize(_parts); ++i)
        if (auto* const part = _parts[static_cast<std::size_t>(i)].Get())
            part->SetClass("seg__part--on", i == index);
}

void SettingsSegments::SetEnabled(bool enabled)
{
    for (const auto& part : _parts)
        if (part)
            part->SetEnabled(enabled);
}

void SettingsSegments::SetHidden(std::int32_t index, bool isHidden)
{
    if (index >= 0 && index < std::ssize(_parts) && _parts[static_cast<std::size_t>(index)])
        _parts[static_cast<std::size_t>(index)]->SetClass("hidden", isHidden);
}
}
