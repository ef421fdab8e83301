#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "UI/Menu/MenuSheet.h"

namespace Tornik::Core::Meta
{
struct MetaState;
}

namespace Tornik::UI
{
// Three ways to race with others, each on a ticket of its own: the league, the cup of the week, and with friends.
class PlaySheet final : public MenuSheet
{
public:
    explicit PlaySheet(MenuContext& context);

    void Open();
    void StartLeague(std::string_view via); // without the tickets
    void Resume() override;
    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Play; }
    [[nodiscard]] Ui::Element* CardTarget() const override { return Find("mode-league-go"); }

private:
    using MetaState = Core::Meta::MetaState;
    enum class Pick : std::uint8_t
    {
        League,
        Cup,
        Friendly
    };

    void Bind(std::string_view card, std::string_view button, Pick pick);
    void ShowLeague(const MetaState& state);
    void ShowCup(const MetaState& state);
    void ShowFriends() const;
    void ShowLocks(const MetaState& state);
    void Start(Pick pick, std::string_view via);
    void GoToLeague();
    void OpenCup();
    void NudgeCup() const;

    bool _isLeagueLocked = false;
    bool _isCupLocked = false;
    std::string _emblem; // the class that shows, as the next
    std::string _land;
};
}
