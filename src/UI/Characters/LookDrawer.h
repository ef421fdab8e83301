#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Engine/Ui/Controls.h"
#include "UI/Shop/ItemPictures.h"

namespace Tornik::UI
{
struct MenuContext;
class CharactersSheet;

// All that the player has for one place of a look, and its colours. A tap puts it on at once.
class LookDrawer
{
public:
    LookDrawer(MenuContext& context, CharactersSheet& room, Ui::Element& sheet);

    void Open(std::int32_t slot); // one of LookSlots
    void Close();
    void Drop(); // the same, when the room itself changes or closes
    void Refresh();
    void Follow(); // what the player owns may be more by now
    void PlayCheer(Core::Meta::CheerKind kind) const;
    [[nodiscard]] bool IsOpen() const { return _slot >= 0; }
    [[nodiscard]] std::int32_t Slot() const { return _slot; } // -1 while it is closed

private:
    using CheerKind = Core::Meta::CheerKind;

    // Something to tap. Without a picture of its own it shows its class.
    struct Token
    {
        std::string Id;    // of a thing; empty for none
        std::string Glyph; // a class
        bool IsNew = false;
    };
    [[nodiscard]] Core::Meta::CosmeticSlot Place() const;
    [[nodiscard]] std::string Content() const; // what the list depends on
    void Fill();
    void FillThings(Ui::Element& in);
    void FillCheers(Ui::Element& in);
    Ui::Button* Add(Ui::Element& in, const Token& token, std::function<void()> choose);
    void AddInvited(Ui::Element& in, const Token& token, std::string_view reward, std::function<void()> preview);
    void AddWayToShop(Ui::Element& in, std::int32_t count);
    void SetCount(std::int32_t owned, std::int32_t all) const;
    void MarkChosen();
    void MarkSeen() const;
    void AskForFriends(std::string_view reward) const;

    void PutOn(const std::string& id);
    void React(const std::string& id) const;
    void Celebrate(CheerKind kind);

    // ---- Its colours
    void FillPaint();
    void FillTints(Ui::Element& in, const std::string& id);
    void FillPatterns(Ui::Element& in);
    Ui::Button* AddSwatch(Ui::Element& in, std::string_view classes, bool isOn, bool isLocked,
                          std::function<void()> choose);

    MenuContext& _context;
    CharactersSheet& _room;
    Ui::Element& _sheet;
    ItemPictures _pictures;
    std::int32_t _slot = -1;
    std::string _filledFor; // its content
    struct Choice
    {
        std::string Id;
        Ui::Element* Button;
    };
    std::vector<Choice> _choices;
    Ui::Job _showing; // a cheer that friends bring
};
}
