#pragma once

#include <cstdint>
#include <string>

#include "Core/Meta/Profile/ProfileCard.h"
#include "UI/Menu/FigureTurn.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Profile/ProfileEditor.h"

namespace Tornik::UI
{
// The player's own page: the character in its room, who it is, what it is proud of, and how far it has come.
class ProfileSheet final : public MenuSheet
{
public:
    explicit ProfileSheet(MenuContext& context);

    void Open();
    void Customize(ProfileEditor::Tab tab) { _editor.Begin(tab); }
    void Hide() override;
    void Back() override;
    void Resume() override;
    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] MenuScene Scene() const override { return MenuScene::Room; }
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override
    {
        return Core::Meta::ScreenCard::Profile;
    }

private:
    using ProfileCard = Core::Meta::ProfileCard;

    void EnterRoom();
    void Refresh(bool countsUp);
    void ShowTitle(const std::string& badge) const;
    void ShowClan() const;
    void ShowLeague(const ProfileCard& card) const;
    void ShowMedals(const ProfileCard& card);
    void ShowNumbers(const ProfileCard& card, bool countsUp) const;
    void Tell(const std::string& text);

    ProfileEditor _editor;
    FigureTurn _turn;
    Ui::Job _tip;
};
}
