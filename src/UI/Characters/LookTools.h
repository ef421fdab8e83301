#pragma once

#include <cstdint>
#include <optional>

#include "Core/Meta/Shop/Look.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
struct MenuContext;
class CharactersSheet;

// What changes a whole look at once: copied to other characters, thrown together by dice, and taken back.
class LookTools
{
public:
    LookTools(MenuContext& context, CharactersSheet& room, Ui::Element& sheet);

    void AskForCopy();
    void Roll();
    void TakeBack(); // the last roll
    void ForgetRoll();

private:
    void AddChoices(Ui::Element& in);
    void RefreshChoices() const;
    void Copy() const;

    MenuContext& _context;
    CharactersSheet& _room;
    Ui::Element& _sheet;
    std::int32_t _targets = 0; // bit n is character n
    std::optional<Core::Meta::Look> _before;
};
}
