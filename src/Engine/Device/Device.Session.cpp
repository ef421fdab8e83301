#include <SDL2/SDL.h>
#include <algorithm>
#include <array>
#include <memory>

#include "Engine/Device/Device.h"

namespace Tornik::Device
{
std::string Clipboard()
{
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}
void SetClipboard(const std::string& text)
{
    SDL_SetClipboardText(text.c_str());
}

bool OpenWebAddress(const std::string& address)
{
    // Handed to the browser's opener as one argument, without a shell.
    const bool isPlain = std::all_of(address.begin(), address.end(), [](char c) { return c > ' ' && c < '\x7F'; });
    constexpr std::array Schemes = {"https://", "market://", "itms-apps://"}; // the web, and the shops of phones
    const bool isKnown = std::ranges::any_of(Schemes, [&](const char* scheme) { return address.starts_with(scheme); });
    return isKnown && isPlain && SDL_OpenURL(address.c_str()) == 0;
}

void KeepAwake(bool on)
{
    on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}
}
