#include "Race/Hud/KeyLabel.h"

#include "Services/Input/GamepadReader.h"
#include "Services/L.h"

namespace Tornik::Race
{
namespace GamepadReader = Services::GamepadReader;

std::string KeyLabel(Services::PadAction action)
{
    const bool hasPad = GamepadReader::Active();
    if (!hasPad && !GamepadReader::KeysInHand())
        return {};
    const std::string all = hasPad ? Services::PadGlyphs::Pad(GamepadReader::Family(), action)
                                   : L::T(Services::PadGlyphs::Keyboard(action));
    return L::Upper(all.substr(0, all.find(" · "))); // the first of them is enough
}
}
