/*
 * Shows a code slot by slot and lets the player type or paste it. Keys and pastes pass the lock,
 * then change one entry; if it accepts, Tell redraws the slots before it raises Changed.
 */
#include "UI/Friends/CodeField.h"

#include "Engine/Device/Device.h"
#include "Kit/Kit.h"

namespace Tornik::UI
{
CodeSlots::CodeSlots(Ui::Element* in)
{
    if (!in)
        return;
    for (std::size_t i = 0; i < _slots.size(); ++i)
        _slots[i] = Kit::Text(*in, "",
                              i == 2                   ? "friends__slot friends__slot--gap"
                              : i == _slots.size() - 1 ? "friends__slot friends__slot--end"
                                                       : "friends__slot",
                              true);
}

void CodeSlots::Show(std::string_view code, bool isTyped) const
{
    for (std::size_t i = 0; i < _slots.size() && _slots[i]; ++i)
    {
        // The clamp gives slots past the end an empty text; substr would throw there.
        _slots[i]->SetText(code.substr(std::min(i, code.size()), 1));
        // A full code marks no slot, as i never reaches its size.
        _slots[i]->SetClass("friends__slot--cur", isTyped && i == code.size());
    }
}

CodeField::CodeField(Ui::Element* slots, Ui::Element* keys) : _slots(slots)
{
    if (!keys)
        return;
    _keyboard = std::make_unique<GameKeyboard>(*keys, GameKeyboard::Layout::Code);
    const auto type = [this](char32_t c)
    {
        if (!IsLocked && _entry.Type(c))
            Tell();
    };
    // The handlers hold `this`, so the field must stay where it was built.
    _keyboard->Key.Subscribe(type).Keep();
    _keyboard->Written.Subscribe(type).Keep();
    _keyboard->Pasted.Subscribe([this](const std::string& text) { Paste(text); }).Keep();
    _keyboard->Backspace
        .Subscribe(
            [this]
            {
                if (!IsLocked && _entry.Backspace())
                    Tell();
            })
        .Keep();
}

void CodeField::Tell()
{
    _slots.Show(Code(), true);
    Changed();
}

// Works while locked too, as IsLocked only stops the player.
void CodeField::Set(std::string_view code)
{
    _entry.Code = code;
    _slots.Show(code, true);
}

bool CodeField::Paste(std::string_view text)
{
    if (IsLocked || !_entry.Paste(text))
        return false;
    Tell();
    return true;
}

bool CodeField::PasteClipboard()
{
    return Paste(Device::Clipboard());
}
}
