#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "Core/Modes/RoomSetup.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Settings/SettingsControls.h"

namespace Tornik::UI
{
// Where a player sets up a room for friends, and later changes the one they host: the races, the seats, and who fills
// them.
class RoomSetupSheet final : public MenuSheet
{
public:
    explicit RoomSetupSheet(MenuContext& context);

    void Open();     // a new room, as it was set up the last time
    void OpenEdit(); // the room that the player hosts
    void Back() override;

private:
    using RoomSetup = Core::Modes::RoomSetup;
    static constexpr std::int32_t SingleRace = -1; // for which a track is picked

    void OpenAs(std::string_view title, std::string_view sub, std::string_view button);
    void Confirm();
    // Runs `change` on what is set up, and shows it.
    template <typename Change>
    std::function<void(std::int32_t)> Changing(Change change);
    void PickSeats(std::int32_t choice);

    void BindControls();
    void BuildWorlds();
    void BuildPicker();
    void Refresh();
    void RefreshSingle();
    void RefreshTournament();
    void RefreshStrip();
    [[nodiscard]] std::string RandomHint() const;

    void OpenPicker(std::int32_t race);
    void ClosePicker();
    void RefreshPicker();
    void Choose(std::int32_t level);
    [[nodiscard]] bool IsPicking() const;

    std::optional<RoomSetup> _new; // kept for the next room
    std::optional<RoomSetup> _edited;
    [[nodiscard]] RoomSetup& Active() { return _edited ? *_edited : *_new; }
    [[nodiscard]] const RoomSetup& Active() const { return _edited ? *_edited : *_new; }
    std::int32_t _leastSeats = 2;
    std::int32_t _pickedRace = SingleRace;
    std::int32_t _pickedWorld = 0;

    std::unique_ptr<SettingsSegments> _format, _seats, _fills, _skills, _races, _picks;
    std::vector<Ref<Ui::Element>> _worlds; // to tour
    std::vector<Ref<Ui::Element>> _tabs;   // of the picker
    std::vector<Ref<Ui::Element>> _cells;
};
}
