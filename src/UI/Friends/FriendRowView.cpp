/*
 * Builds one player's row and changes it in place. The constructor creates the face, league, name,
 * status line, button and word once; SetStatus() and SetAction() afterwards change texts and
 * classes, so the elements under a finger stay the same. The button has one fixed handler that
 * looks up the present action in _act, which the row and the handler share.
 */
#include "UI/Friends/FriendRowView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Net/Rating.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Ui/Panel.h"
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
    // The handler holds the shared pointer and not the row itself, because rows lie in vectors and
    // may be moved. While no action is set the function is empty and a tap does nothing. Button
    // and word both start hidden until SetAction() shows one of them.
    _action = Kit::Button(*_root, "", KitColor::Yellow, "friends__action hidden",
                          [act = _act]
                          {
                              if (const auto run = *act) // which may set another one
                                  run();
                          });
    _word = Kit::Text(*_root, "", "friends__word hidden", true);
    if (!onTap)
        return;
    _root->AddClass(Kit::FocusTarget);
    // Shared by the two handlers below, as the click has to be compared with the place where the
    // finger came down.
    const auto down = std::make_shared<Vec2>();
    _root->On(Ui::EventKind::PointerDown, [down](Ui::UiEvent& event) { *down = event.Position; });
    _root->On(Ui::EventKind::Click,
              [down, onTap = std::move(onTap)](Ui::UiEvent& event)
              {
                  const Vec2 moved = event.Position - *down;
                  // The larger of the two distances decides: a move of (-12, 5) counts as 12.
                  // Reaching ThumbRoll is already a swipe. Clicks from a button inside the row are
                  // left out too, or accepting somebody would also open their card.
                  const bool isSwipe = std::max(std::abs(moved.X), std::abs(moved.Y)) >= Ui::Panel::ThumbRoll;
                  if (Kit::ClickedButton(event) || isSwipe)
                      return;
                  UiSound::Click();
                  onTap();
              });
}

void FriendRowView::SetStatus(std::string_view text, Dot dot, bool isDim) const
{
    _meta->SetText(text);
    // Both classes are set on every call, so going from Race to On or Off leaves no old colour
    // behind.
    _dot->SetClass("dot--on", dot == Dot::On);
    _dot->SetClass("dot--race", dot == Dot::Race);
    _face->SetClass("friends__face--off", isDim);
}

void FriendRowView::SetPresence(Presence presence) const
{
    // Racing and Offline have their own dots; any other presence shows the plain lit one.
    SetStatus(L::T(Core::Social::SocialRules::PresenceName(static_cast<std::int32_t>(presence))),
              presence == Presence::Racing    ? Dot::Race
              : presence == Presence::Offline ? Dot::Off
                                              : Dot::On,
              presence == Presence::Offline);
}

void FriendRowView::SetAction(std::string_view text, KitColor color, std::function<void()> act)
{
    // Has to be read before act is moved away, since a moved function no longer tells whether it
    // held something. The old action is replaced even when the text is empty, so none outlives its
    // label.
    const bool isWord = !act;
    *_act = std::move(act);
    _action->SetClass("hidden", text.empty() || isWord);
    _word->SetClass("hidden", text.empty() || !isWord);
    if (text.empty())
        return;
    (isWord ? static_cast<Ui::TextElement*>(_word) : _action)->SetText(text);
    const auto nameOf = [](KitColor each) { return Kit::ColorClass[static_cast<std::size_t>(each)]; };
    // _color must match the class the button wears; both start as Yellow. Yellow to Mint swaps the
    // class, a second Mint changes nothing. A call without a text returns above and leaves both as
    // they were.
    if (const KitColor before = std::exchange(_color, color); before != color)
    {
        _action->RemoveClass(nameOf(before));
        _action->AddClass(nameOf(color));
    }
}

// Adds another button with each call, and SetAction() doesn't touch it. Call it once for a row;
// the button stays as long as the row does.
void FriendRowView::AddDecline(std::function<void()> act) const
{
    auto* const button =
        Kit::Button(*_root, "", KitColor::Paper, "friends__action btn--cream friends__x", std::move(act));
    Kit::Box(*button, "kround__icon icon--close");
}
}
