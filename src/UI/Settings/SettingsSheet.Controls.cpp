#include "UI/Settings/SettingsSheet.h"
#include "Base/Text.h"
#include "Kit/Kit.h"
#include "Services/Analytics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Services::ControlScheme;
using Services::PadAction;
namespace ControlSettings = Services::ControlSettings;
namespace GamepadReader = Services::GamepadReader;
namespace PadGlyphs = Services::PadGlyphs;

void SettingsSheet::BindControls()
{
    const auto bindScheme = [this](std::string_view card, ControlScheme scheme)
    {
        OnClick(card,
                [this, scheme]
                {
                    ControlSettings::SetScheme(scheme);
                    RefreshControls();
                });
    };
    bindScheme("scheme-buttons", ControlScheme::Buttons);
    bindScheme("scheme-gesture", ControlScheme::Gesture);
    OnClick("pad-map", [this] { ShowMap(false); });
    OnClick("key-map", [this] { ShowMap(true); });
    OnClick("map-close", [this] { CloseCard(); });
    _subscriptions.push_back(Services::GamepadReader::Changed().Subscribe(
        [this]
        {
            if (IsOpen())
                RefreshControls();
        }));
}

void SettingsSheet::SetInput(bool isPad, bool on)
{
    if (isPad)
        ControlSettings::SetPadEnabled(on);
    else
        ControlSettings::SetKeyboardEnabled(on);
    Services::Analytics::Log("input_toggle", {{"kind", isPad ? "pad" : "keys"}, {"on", on}});
    RefreshControls();
}

void SettingsSheet::RefreshControls()
{
    const bool hasButtons = ControlSettings::Scheme() == ControlScheme::Buttons;
    const auto mark = [this](std::string_view card, bool on)
    {
        if (auto* const found = Find(card))
            found->SetClass("card--on", on);
    };
    mark("scheme-buttons", hasButtons);
    mark("scheme-gesture", !hasButtons);
    SetText("scheme-desc",
            L::T(hasButtons ? "Sağ altta ZIPLA ve EĞİL düğmeleri" : "Sağa dokun: zıpla. Aşağı kaydır: eğil"));

    const bool isPadOn = ControlSettings::PadEnabled();
    const auto family = Services::PadGlyphs::FamilyName(Services::GamepadReader::Family());
    SetHidden("pad-row", !Services::GamepadReader::Connected() && !Services::GamepadReader::PresentWhileOff());
    _pad.Set(isPadOn);
    const auto inTwoLines = [](const std::string& text) { return Text::Replace(text, " · ", "\n"); };
    SetText("pad-desc", isPadOn ? inTwoLines(L::F("{0} bağlı · otomatik açıldı",
                                                  family.empty() ? L::T("Kumanda") : std::string(family)))
                                : L::T("Kapalı: dokunmatik düğmeler kullanılır"));
    const bool areKeysOn = ControlSettings::KeyboardEnabled();
    SetHidden("key-row", !Services::GamepadReader::KeyboardPresent());
    _keys.Set(areKeysOn);
    SetText("key-desc", inTwoLines(L::T(areKeysOn ? "Klavye bağlı · otomatik açıldı" : "Kapalı: klavye yok sayılır")));
    const auto enable = [this](std::string_view button, bool enabled)
    {
        if (auto* const found = Find(button))
            found->SetEnabled(enabled);
    };
    enable("pad-map", isPadOn);
    enable("key-map", areKeysOn);
}

void SettingsSheet::ShowMap(bool isKeyboard) const
{
    auto* const grid = Find("map-grid");
    if (!grid)
        return;
    const PadFamily family = Services::GamepadReader::Family();
    const auto keysOf = [=](Services::PadAction action)
    { return isKeyboard ? L::T(Services::PadGlyphs::Keyboard(action)) : Services::PadGlyphs::Pad(family, action); };
    const auto addRow = [grid](std::string_view name, const std::string& keys)
    {
        auto* const row = Kit::Box(*grid, "set__map-row");
        Kit::Text(*row, name, "set__map-name", true);
        auto* const list = Kit::Box(*row, "set__map-keys");
        for (const std::string& key : Text::Split(Text::Replace(keys, " · ", "\n"), '\n'))
            if (!key.empty())
                Kit::Text(*list, key, "set__key");
    };
    grid->Clear();
    for (const auto& [action, name] : {std::pair{PadAction::Jump, "Zıpla"},
                                       {PadAction::Duck, "Eğil"},
                                       {PadAction::Item, "Eşya"},
                                       {PadAction::Skill, "Yetenek"},
                                       {PadAction::Pause, "Duraklat"}})
        addRow(L::T(name), keysOf(action));
    const auto named = [&](PadAction action) { return keysOf(action) + " " + L::T(PadGlyphs::Name(action)); };
    addRow(L::T("Menüde"), named(PadAction::Submit) + " · " + named(PadAction::Back));

    const auto name = Services::PadGlyphs::FamilyName(family);
    SetText("map-title", isKeyboard     ? L::T("Klavye tuşları")
                         : name.empty() ? L::T("Kumanda tuşları")
                                        : L::F("{0} kumanda tuşları", name));
    SetText("map-note", L::T(isKeyboard ? "Boşluğu basılı tut: daha yükseğe."
                                        : "Zıpla tuşunu basılı tut: daha yükseğe. Ekrana dokununca dokunmatik düğmeler "
                                          "geri gelir."));
    ShowCard("map-card");
}
}
