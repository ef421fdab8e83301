/*
 * Shows one slider for each entry of a table and lets it change the tuning of the race at once.
 * Started applies what was saved before it builds the rows, so they open with those values. A
 * moved slider goes through ApplyTuning and Save and then back into both controls; Reset applies
 * the defaults, refreshes the rows and deletes what was kept. The table, the rows and the saved
 * list are tied together by the order of Entries.
 */
#include "Trials/Race/TuningPanel.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <tuple>
#include <vector>

#include "Base/Format.h"
#include "Base/Records.h"
#include "Base/Text.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Race/RaceController.h"
#include "Services/GameLog.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
using Core::MovementTuning;

namespace
{
struct SavedValues
{
    std::vector<float> Values; // in the order of the sliders

    static constexpr auto Fields() { return std::tuple{Field("Values", &SavedValues::Values)}; }
};
}

// The order is also the format of what is saved, which holds bare numbers without labels. Two
// entries that change places would read each other's old number unnoticed, so a new order needs a
// new Key; a new count makes Saved drop the old list.
const std::array<TuningPanel::Entry, 8> TuningPanel::Entries = {{
    {"Taban hiz", 5, 14, &MovementTuning::BaseSpeed},
    {"Maks hiz", 10, 24, &MovementTuning::MaxSpeed},
    {"Yercekimi", 15, 50, &MovementTuning::Gravity},
    {"Ziplama", 5, 15, &MovementTuning::JumpImpulse},
    {"Yokus ivmesi", 4, 30, &MovementTuning::DownhillAccel},
    {"Slam hizi", 10, 40, &MovementTuning::SlamSpeed},
    {"Iyi inis bonusu", 0, 0.3f, &MovementTuning::PerfectLandingBonus},
    {"Tepe suzulme", 0.3f, 1, &MovementTuning::CrestJumpGravityScale},
}};

void TuningPanel::Started()
{
    // Done before the return below, so the saved tuning also holds while the panel is kept out of
    // pictures.
    if (const auto saved = Saved())
        _race.ApplyTuning(*saved);
    if (Services::CaptureMode::Clean())
        return;
    _root = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/show/tuning.xml"));
    _root->SetPickable(false);
    for (const Entry& entry : Entries)
        AddSlider(*_root->Find("sliders"), entry);
    const auto on = [this](std::string_view button, std::function<void()> act)
    { Kit::OnClick(*_root->Find<Ui::Button>(button), std::move(act)); };
    on("dev-toggle", [this] { _root->Find("dev-panel")->ToggleClass("hidden"); });
    on("dev-reset", [this] { Reset(); });
    on("dev-restart", [this] { _race.Restart(); });
}

void TuningPanel::Destroyed()
{
    // Empty when Started returned before it opened the panel.
    if (_root)
        _root->Remove();
}

void TuningPanel::AddSlider(Ui::Element& rows, const Entry& entry)
{
    Ui::Element* const row = Kit::Box(rows, "dev-panel__row");
    Kit::Text(*row, entry.Label, "dev-panel__label");
    auto* const slider = row->Add<Ui::Slider>(entry.Low, entry.High, "slider dev-panel__slider");
    auto* const number = row->Add<Ui::TextField>("dev-panel__value");
    // Sets both controls silently, or showing a value would raise Changed and save it again. The
    // entry may be held by reference because it lives in the static table.
    const auto show = [slider, number, &entry](const MovementTuning& tuning)
    {
        slider->SetValueSilently(tuning.*entry.Value);
        number->SetValueSilently(Format("{0:0.##}", tuning.*entry.Value));
    };
    show(_race.Tuning);
    slider->On(Ui::EventKind::Changed,
               [this, show, slider, &entry](Ui::UiEvent&)
               {
                   // Starts from the whole tuning of the race and changes one field, so the other
                   // sliders' values stay.
                   MovementTuning tuning = _race.Tuning;
                   tuning.*entry.Value = slider->Value();
                   _race.ApplyTuning(tuning);
                   Save(tuning);
                   show(tuning);
               });
    number->On(Ui::EventKind::Submitted,
               [this, show, slider, number](Ui::UiEvent&)
               {
                   // Not set silently: the slider's Changed handler applies and saves the number.
                   // Text that is no number leaves the slider alone, and show puts the old value
                   // back into the field.
                   if (const auto typed = Text::ParseDouble(number->Value()))
                       slider->SetValue(static_cast<float>(*typed));
                   number->Blur();
                   show(_race.Tuning); // which may be another number, as the slider has its ends
               });
    // Reset casts this back with any_cast, which throws unless the type is exactly the same; the
    // plain lambda would not do.
    row->Data = std::function<void(const MovementTuning&)>(show);
}

void TuningPanel::Reset()
{
    // Comes before the rows, as they read the race's tuning. They show it silently, so nothing is
    // saved again before the key is deleted.
    _race.ApplyTuning({});
    for (Ui::Element* const row : _root->Find("sliders")->All("dev-panel__row"))
        std::any_cast<std::function<void(const MovementTuning&)>>(row->Data)(_race.Tuning);
    Preferences::Default().Delete(Key);
    Preferences::Default().Save();
}

// ---- What is kept

std::optional<MovementTuning> TuningPanel::Saved()
{
    SavedValues saved;
    if (!Preferences::Default().Has(Key))
        return {};
    try
    {
        // Text that can't be parsed costs a warning and the saved values, but not the race.
        FromJson(Preferences::Default().Text(Key), saved);
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("Ayar paneli okunamadi: ") + error.what());
        return {};
    }
    constexpr float Absurd = 1e6f; // no race could be run with it
    // The count must fit before the loop below may index the list: seven numbers for eight entries
    // are dropped whole. NaN and infinity fail the comparison too, so one such value also drops
    // them all.
    if (saved.Values.size() != Entries.size() ||
        !std::ranges::all_of(saved.Values, [](float value) { return std::abs(value) < Absurd; }))
        return {};
    // Fields without an entry keep their defaults.
    MovementTuning tuning;
    for (std::size_t i = 0; i < Entries.size(); ++i)
        tuning.*Entries[i].Value = saved.Values[i];
    return tuning;
}

void TuningPanel::Save(const MovementTuning& tuning)
{
    SavedValues saved;
    for (const Entry& entry : Entries)
        saved.Values.push_back(tuning.*entry.Value);
    Preferences::Default().Set(Key, ToJson(saved));
    Preferences::Default().Save();
}
}
