#pragma once

#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The first question of the game, asked by the player's own character: learn the moves first, or go straight to home.
class GuideChoiceSheet final : public MenuSheet
{
public:
    explicit GuideChoiceSheet(MenuContext& context);
    bool Open(); // false when it can't be asked

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] bool Blocking() const override { return true; }
    void Back() override {} // there is no way around it
    void Hide() override;

private:
    void BindCard(std::string_view card, bool learns);
    void Greet();
    void BuildPath(const std::string& skill) const; // the class of its picture
    void Fit() const;
    void FrameCharacter();
    void Thump() const;
    void Choose(bool learns, std::string_view via);
    void Learn();
    void Skip();
    void Close();

    bool _hasChosen = false;
    bool _hasCamera = false;
    double _shownAt = 0; // real time
    Ui::Job _thump;
};
}
