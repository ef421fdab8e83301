#pragma once

#include <functional>
#include <memory>

#include "Core/Meta/Profile/ProfileCard.h"
#include "Engine/Ui/Image.h"
#include "Services/ElementThemes.h"

namespace Tornik::Ui
{
class Element;
}

// The two halves of a player's card: who races, and who that is.
namespace Tornik::UI::PlayerCardView
{
[[nodiscard]] Color BannerTint(const Services::ElementTheme& theme);
// Without a picture it shows the character's face.
Ui::Element* Banner(Ui::Element& in, const Core::Meta::ProfileCard& card, Color tint,
                    const std::shared_ptr<const Ui::Image>& art);
// `addClan` puts the clan's row in and says whether there is one; without it the card's own badge is shown. `askAgain`
// is offered where the rest of a profile didn't come; without it, it is still awaited.
void Identity(Ui::Element& in, const Core::Meta::ProfileCard& card, const std::function<bool(Ui::Element&)>& addClan,
              std::function<void()> askAgain);
}
