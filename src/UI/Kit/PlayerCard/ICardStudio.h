#pragma once

#include <memory>
#include <span>
#include <string>

#include "Engine/Ui/Image.h"
#include "Services/ElementThemes.h"

namespace Tornik::UI
{
// Takes the picture of a dressed character for a player's card, for as long as the card is shown.
class ICardStudio
{
public:
    virtual ~ICardStudio() = default;
    virtual void Show(Core::Element element, const Services::ElementTheme& theme,
                      std::span<const std::string> cosmetics, std::span<const Color> tints, Color background) = 0;
    virtual void Hide() = 0;
    [[nodiscard]] virtual std::shared_ptr<const Ui::Image> Picture() const = 0;
};
}
