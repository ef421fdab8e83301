#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "Core/Social/PlayerCard.h"
#include "Engine/Ui/Controls.h"
#include "Kit/Kit.h"

namespace Tornik::UI
{
// One player in a list: the face with its league, the name, what they do right now, and what may be done about them.
// The row keeps its parts, whatever changes about the player: a finger that is on one of them presses what it meant.
class FriendRowView
{
public:
    enum class Dot : std::uint8_t
    {
        Off,
        On,
        Race
    };

    // Without `onTap` the row itself can't be pressed.
    FriendRowView(Ui::Element& in, const Core::Social::PlayerCard& card, std::function<void()> onTap = {});

    void SetStatus(std::string_view text, Dot dot, bool isDim = false) const;
    void SetPresence(Core::Social::Presence presence) const; // pale while they are away
    // Without a text there is no button; without `act` it is only a word.
    void SetAction(std::string_view text, KitColor color = KitColor::Yellow, std::function<void()> act = {});
    void AddDecline(std::function<void()> act) const;

    [[nodiscard]] Ui::Element* Root() const { return _root; }

private:
    Ui::Element* _root;
    Ui::Element* _face;
    Ui::Element* _dot;
    Ui::Label* _meta;
    Ui::Button* _action;
    Ui::Label* _word; // in its place
    KitColor _color = KitColor::Yellow;
    std::shared_ptr<std::function<void()>> _act = std::make_shared<std::function<void()>>();
};
}
