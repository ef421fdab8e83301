#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include "Core/Race/Element.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// All characters side by side, each on a card named "char-" and its number. A card may carry a word, such as whose it
// is.
class PortraitTray
{
public:
    PortraitTray(Ui::Element& in, const std::function<void(Core::Element)>& onClick);

    void RefreshLocks() const;               // those that the player doesn't have yet
    void Select(std::int32_t element) const; // and scrolls there; none for a number that is no character
    [[nodiscard]] Ui::Button* Card(std::size_t element) const { return _cards[element]; }
    [[nodiscard]] Ui::Label* Tag(std::size_t element) const { return _tags[element]; }

private:
    static constexpr std::size_t Count = Core::ElementNames.size();
    Ui::ScrollView* _strip;
    std::array<Ui::Button*, Count> _cards{};
    std::array<Ui::Label*, Count> _tags{};
};
}
