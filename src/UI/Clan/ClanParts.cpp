/*
 * Supplies the small pieces that the clan pages are built from, and the handlers that answer a tap
 * on them. The builders append to the element they are given; the press helpers attach to an
 * element that exists already. No state is shared between calls: PressTwice keeps what it needs
 * with the handler of its button.
 */
#include "UI/Clan/ClanParts.h"

#include <array>
#include <memory>
#include <string>

#include "Kit/Painted/ClanEmojiView.h"
#include "Kit/Painted/ClanKindIcon.h"
#include "Kit/QuickTaps.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "UI/Clan/ClanReport.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI::ClanParts
{
namespace
{
constexpr std::int64_t AskedMs = 3000;

// By the kind of a card.
constexpr std::array<std::string_view, 10> KindClass = {
    "cl__kind--league", "cl__kind--room", "cl__kind--chest", "cl__kind--goal", "cl__kind--join",
    "cl__kind--msg",    "cl__kind--msg",  "cl__kind--meet",  "cl__kind--pin",  "cl__kind--kick"};
}

Ui::Element* Row(Ui::Element& in, std::string_view classes)
{
    auto* const row = Kit::Box(in, "cl__row");
    row->AddClass(classes);
    return row;
}

Ui::ScrollView* Scroll(Ui::Element& in, std::string_view classes)
{
    return in.Add<Ui::ScrollView>(classes);
}

void AddKind(Ui::Element& in, Core::Clan::ClanFeedKind kind, std::string_view classes)
{
    auto* const icon = in.Add<ClanKindIcon>(kind);
    // Not pickable, so that a tap lands on the element that holds the icon.
    icon->SetPickable(false);
    // The enum's number is the index and isn't checked, so the order of KindClass must follow
    // ClanFeedKind, and a new kind needs an entry there.
    icon->AddClass(KindClass[static_cast<std::size_t>(kind)]);
    icon->AddClass(classes);
}

void AddEmoji(Ui::Element& in, std::string_view id, std::string_view classes)
{
    auto* const emoji = in.Add<ClanEmojiView>(id);
    emoji->SetPickable(false);
    emoji->AddClass(classes);
}

void AddReport(Ui::Element& in, const ClanSheet& sheet, std::string cid, std::string_view classes)
{
    auto* const button = in.Add<Ui::Button>("", "cl__report");
    button->AddClass(classes);
    // The id is moved into the handler and lives as long as it does; the sheet is held by
    // reference and has to outlive the button.
    Kit::OnClick(*button, [&sheet, cid = std::move(cid)] { ReportClan(sheet.Menu(), cid); });
}

Ui::Button* Main(Ui::Element& in, std::string_view text, std::string_view classes, std::function<void()> act)
{
    auto* const button = Kit::Button(in, text, KitColor::Yellow, classes, std::move(act));
    button->AddClass("focus-default");
    Kit::Box(*button, "gloss");
    return button;
}

void SetOff(Ui::Element* button, bool isOff)
{
    // Changes the look alone: clicks still arrive, so the handler has to refuse by itself.
    button->SetClass("btn--off", isOff);
}

void Press(Ui::Element& element, std::function<void()> act)
{
    Kit::MakeTappable(element,
                      [act = std::move(act)]
                      {
                          UiSound::Click();
                          act();
                      });
}

void PressOnly(Ui::Element& element, std::function<void()> act)
{
    element.SetPickable(true);
    element.AddClass(Kit::FocusTarget);
    element.On(Ui::EventKind::Click,
               [act = std::move(act)](Ui::UiEvent& event)
               {
                   // Without this the click on a chip of ClanReactions would also reach the card's
                   // row, whose handler opens or closes the tray.
                   event.Stop();
                   UiSound::Click();
                   act();
               });
}

void PressTwice(Ui::Button& button, std::function<void()> act)
{
    struct Question
    {
        Ui::Job Withdraw;
        QuickTaps Taps;
        std::string Text; // without it
    };
    // The click handler and the timer both need the saved text, so they share one Question.
    Kit::OnClick(button,
                 [&button, question = std::make_shared<Question>(), act = std::move(act)]
                 {
                     // The waiting job is the state: as long as it waits, the question stands on
                     // the button and a tap answers it.
                     if (question->Withdraw.IsWaiting())
                     {
                         // The second half of a quick double tap doesn't count as an answer; the
                         // question stays.
                         if (question->Taps.IsSecond())
                             return;
                         // The timer is stopped and the text put back before `act` runs, so a text
                         // that `act` sets on the button stays.
                         question->Withdraw.Cancel();
                         button.SetText(question->Text);
                         act();
                         return;
                     }
                     question->Taps.Begin();
                     // Read at the first tap and not when the handler is attached, since the text
                     // may have changed in between.
                     question->Text = button.Text();
                     button.SetText(L::T("EMİN MİSİN?"));
                     question->Withdraw =
                         button.After(AskedMs, [&button, question] { button.SetText(question->Text); });
                 });
}
}
