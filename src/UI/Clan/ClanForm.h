#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "Core/Clan/ClanCard.h"
#include "Core/Clan/ClanView.h"
#include "Core/Social/NickEntry.h"
#include "Engine/Ui/Controls.h"
#include "Kit/GameKeyboard.h"

namespace Tornik::UI
{
class ClanFlagView;
class ClanSheet;

// Where a clan is founded, and where its leader changes what it is called and who may come in.
class ClanForm
{
public:
    ClanForm(ClanSheet& sheet, Ui::Element& root);
    void Open(bool isEdit);
    void Update(); // it is open, and something about the clan is new

private:
    using ClanReply = Core::Clan::ClanReply;
    enum class Field : std::uint8_t
    {
        Name,
        Tag
    };

    void MakeKeyboard();
    void BindStepper(std::string_view less, std::string_view more, std::function<void(std::int32_t)> step);
    void PickFlag();
    void Type(char32_t c, bool isWritten);
    void Done(); // the keyboard's key
    void Turn(Field field);
    void Show();
    void Tell(std::string_view text, bool isWarning) const;
    [[nodiscard]] std::string Name() const; // without the space that is still to get a letter
    [[nodiscard]] bool IsIncomplete() const;
    [[nodiscard]] std::string Fault() const; // of what was typed so far; empty for none
    [[nodiscard]] bool IsReady() const;

    void Submit();
    void AskForMore(); // what is missing
    void Change();
    void ChangeSettings(Core::Clan::ClanEntry entry, std::int32_t league, std::function<void(ClanReply)> done);
    void Answered(std::int32_t visit, const ClanReply& reply);
    [[nodiscard]] std::function<void(ClanReply)> ForAnswer();
    [[nodiscard]] bool IsSaved() const; // the clan is what the form says

    ClanSheet& _sheet;
    Ui::Element& _root;
    ClanFlagView* _flagView;
    std::unique_ptr<GameKeyboard> _keyboard; // made when it is first needed
    bool _isEdit = false;
    bool _isSending = false;
    bool _isUnsure = false;  // nobody answered: it may be saved all the same
    std::int32_t _visit = 0; // counts up with every opening, which hears of nothing that was sent before
    Field _field = Field::Name;
    Core::Social::NickEntry _name;
    Core::Social::NickEntry _tag;
    std::string _flag; // code; empty before one is chosen
    Core::Clan::ClanEntry _entry = Core::Clan::ClanEntry::Open;
    std::int32_t _league = -1; // the lowest that may join; -1 lets everybody in
};
}
