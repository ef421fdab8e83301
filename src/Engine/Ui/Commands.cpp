#include "Engine/Ui/Commands.h"

#include <SDL2/SDL.h>

#include "Engine/Input/Codes.h"

namespace Tornik::Ui
{
char CommandOf(const UiEvent& event)
{
    // With Alt they write signs: some systems report AltGr as both.
    const bool isCommand = event.Modifiers & (KMOD_CTRL | KMOD_GUI) && !(event.Modifiers & KMOD_ALT);
    const std::int32_t letter = event.KeyCode != 0 ? event.KeyCode : 'a' + event.Key - Keys::A;
    return isCommand && letter >= 'a' && letter <= 'z' ? static_cast<char>(letter) : '\0';
}
}
