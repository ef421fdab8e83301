#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Core/Social/FriendCode.h"
#include "Engine/Ui/Controls.h"
#include "Kit/GameKeyboard.h"

namespace Tornik::UI
{
// A friend code, each letter in a slot of its own.
class CodeSlots
{
public:
    explicit CodeSlots(Ui::Element* in); // without an element nothing is shown
    // With `isTyped` the slot of the next letter is marked.
    void Show(std::string_view code, bool isTyped = false) const;

private:
    std::array<Ui::Label*, Core::Social::FriendCode::Length> _slots{};
};

// A friend code that the player types on the game's own keys, or pastes.
class CodeField
{
public:
    CodeField(Ui::Element* slots, Ui::Element* keys);

    Event<> Changed;       // by the player
    bool IsLocked = false; // nothing can be typed

    [[nodiscard]] const std::string& Code() const { return _entry.Code; }
    [[nodiscard]] bool IsComplete() const { return _entry.Complete(); }
    void Set(std::string_view code);   // what is typed of it; tells nobody
    bool Paste(std::string_view text); // false, and nothing changes, when no code is in it
    bool PasteClipboard();

private:
    void Tell();

    CodeSlots _slots;
    std::unique_ptr<GameKeyboard> _keyboard;
    Core::Social::CodeEntry _entry;
};
}
