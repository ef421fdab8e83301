#pragma once

#include <array>
#include <memory>
#include <optional>

#include "Core/Race/Element.h"
#include "Engine/Ui/Controls.h"
#include "UI/Menu/FigureTurn.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Shop/ItemPictures.h"
#include "UI/Shop/ShopCounter.h"

namespace Tornik::UI
{
class LookDrawer;
class LookTools;
class RoomQuestion;
class SkillShow;
class SkillTry;

// The room in which players meet all ten characters: who each is, what it can do and what it wears. One of them races.
class CharactersSheet final : public MenuSheet
{
public:
    explicit CharactersSheet(MenuContext& context);
    ~CharactersSheet() override;

    void Open(Core::Element who);
    void OpenTry(); // the player's racer, who at once shows what it can do

    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] MenuScene Scene() const override { return MenuScene::Room; }
    [[nodiscard]] bool TeachingBusy() const override;
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override
    {
        return Core::Meta::ScreenCard::Characters;
    }
    [[nodiscard]] Ui::Element* CardTarget() const override;
    void Resume() override;
    void Redress() override { LookChanged(); }
    void Back() override; // one step at a time
    void Hide() override;

    // ---- For its parts
    [[nodiscard]] Core::Element Shown() const { return _shown; }
    [[nodiscard]] std::int32_t Who() const { return static_cast<std::int32_t>(_shown); }
    [[nodiscard]] bool IsLocked() const;
    void Show(Core::Element who, bool dropsIn);
    void LookChanged();                   // by the player's own hand: the character wears it
    void Dress();                         // as saved, with what the open drawer is about
    void Frame() const;                   // the character, or the part of it that the drawer is about
    void Burst() const;                   // sparks of its colour
    void SetControls(bool isOn);          // while a skill is shown there is nothing else to press
    void FocusSoon(Ui::Element* element); // of what slides in

    [[nodiscard]] LookDrawer& Drawer() const { return *_drawer; }
    [[nodiscard]] LookTools& Tools() const { return *_tools; }
    [[nodiscard]] RoomQuestion& Question() const { return *_question; }
    [[nodiscard]] SkillShow& Skill() const { return *_skill; }
    [[nodiscard]] SkillTry& Try() const { return *_try; }

private:
    // ---- CharactersSheet.cpp
    void Enter(Core::Element who);
    void Follow();
    void BuildRoster();
    void RefreshRoster() const;
    void RefreshPurses() const;
    void RefreshChoice() const;
    void RefreshPath() const;
    void Choose();
    void AskToOpen();

    // ---- CharactersSheet.Board.cpp
    void BuildSlots();
    void RefreshIdentity();
    void AddSkill(Ui::Element& in, bool isSuper);
    void RefreshBoard();
    void RefreshSlot(std::int32_t slot);

    ItemPictures _pictures;
    ShopCounter _counter;
    FigureTurn _turn;
    std::unique_ptr<LookDrawer> _drawer;
    std::unique_ptr<RoomQuestion> _question;
    std::unique_ptr<LookTools> _tools;
    std::unique_ptr<SkillShow> _skill;
    std::unique_ptr<SkillTry> _try;
    Core::Element _shown = Core::Element::Water;
    bool _isShownLocked = false;
    std::string _elementIcon;           // a class
    std::array<std::string, 7> _glyphs; // classes of slots that show no picture
    std::array<Ui::Button*, Core::ElementNames.size()> _portraits{};
    Ref<Ui::Element> _pressed; // by keys, before the controls went off
    Ui::Job _refocusing;
    Ui::Job _trying; // once the room has come in
};
}
