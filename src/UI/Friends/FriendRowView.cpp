#include "UI/Friends/FriendRowView.h"

#include <memory>
#include <utility>

#include "Core/Net/Rating.h"
#include "Core/Social/SocialRules.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/UiSound.h"
#include "Services/L.h"

namespace Tornik::UI
{
using Core::Social::Presence;

FriendRowView::FriendRowView(Ui::Element& in, const Core::Social::PlayerCard& card, std::function<void()> onTap)
    : _root(Kit::Box(in, "friends__row", true)), _face(Kit::Box(*_root, "friends__face"))
{
    Portrait::SetFace(Kit::Box(*Kit::Box(*_face, "face"), "face__art"), card.Element);
    Kit::Box(*_face, "friends__league " + LeagueText::Emblem(Core::Net::Rating::LeagueOf(card.Rating)));
    auto* const words = Kit::Box(*_root, "friends__text");
    Kit::Text(*words, card.Nick, "friends__name", true);
    auto* const line = Kit::Box(*words, "friends__metarow");
    _dot = Kit::Box(*line, "dot friends__dot");
    _meta = Kit::Text(*line, "", "friends__meta");
    if (!onTap)
        return;
    _root->AddClass(Kit::FocusTarget);
    const auto down = std::make_shared<Vec2>();
    _root->On(Ui::EventKind::PointerDown, [down](Ui::UiEvent& event) { *down = event.Position; });
    _root->On(Ui::EventKind::Click,
              [this, down, onTap = std::move(onTap)](Ui::UiEvent& event)
              {
                  const Vec2 moved = event.Position - *down;
                  if ((_action && _action->Contains(event.Target)) ||
                      moved.X * moved.X + moved.Y * moved.Y > TapSlop * TapSlop)
                      return;
                  UiSound::Click();
                  onTap();
              });
}

void FriendRowView::SetStatus(std::string_view text, Dot dot, bool isDim) const
{
    _meta->SetText(text);
    _dot->SetClass("dot--on", dot == Dot::On);
    _dot->SetClass("dot--race", dot == Dot::Race);
    _face->SetClass("friends__face--off", isDim);
}

void FriendRowView::SetPresence(Presence presence) const
{
    SetStatus(L::T(Core::Social::SocialRules::PresenceName(static_cast<std::int32_t>(presence))),
              presence == Presence::Racing    ? Dot::Race
              : presence == Presence::Offline ? Dot::Off
                                              : Dot::On);
}

void FriendRowView::SetAction(std::string_view text, KitColor color, std::function<void()> act)
{
    if (_action)
        _action->Remove();
    _action = nullptr;
    if (text.empty())
        return;
    const bool isPressable = static_cast<bool>(act);
    _action = Kit::Button(*_root, text, color, "friends__action", std::move(act));
    if (!isPressable)
        _action->SetEnabled(false);
}
}
