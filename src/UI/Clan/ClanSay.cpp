/*
 * Sends ready messages to the clan or to one member, from the tip in the bar or from the tray. _to
 * and _isPicking decide what Show draws, so they are set before it is called. Choose shuts the
 * tray and passes the message to Send. If the network loses the reply, Send keeps the message in
 * _unsure and reloads the feed; Settle then compares how often the talk holds it with the count
 * from before, and so learns whether it arrived.
 */
#include "UI/Clan/ClanSay.h"

#include <algorithm>

#include "Base/Alphabet.h"
#include "Core/Clan/ClanMessages.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanOwnPage.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
constexpr std::int32_t WordsInRow = 4;
constexpr std::size_t PeopleInRow = 3;
constexpr std::size_t MostTips = 2; // in the tray
// The number of the tip whose text needs a value, which Tips works out from the week's points.
constexpr std::int32_t PointsLeft = 13;
}

ClanSay::ClanSay(ClanSheet& sheet, Ui::Element& root)
    : _sheet(sheet), _root(root), _layer(*root.Find("cl-say-ov")), _tray(*root.Find("cl-say-tray"))
{
    Ui::Element& open = *root.Find("cl-say");
    ClanParts::AddKind(open, ClanFeedKind::Say, "cl__say-ic");
    // AddKind appends the icon and returns nothing, so it is fetched as the last child and then
    // moved before the others.
    open.Children().back()->SendToBack();
    Kit::OnClick(open, [this] { Open(); });
    sheet.ShowWaiting(open, "say ");
    Kit::OnClick(*root.Find("cl-say-tip"),
                 [this]
                 {
                     // The tips are worked out anew at the tap, so the one sent fits the view of
                     // that moment. Choose is passed by, since it sends only from an open tray.
                     if (const auto tips = _sheet.View() ? Tips(*_sheet.View()) : std::vector<Tip>(); !tips.empty())
                         Send(tips.front().first);
                 });
    Kit::OnClick(*root.Find("cl-say-scrim"), [this] { Close(); });
    Kit::OnClick(*root.Find("cl-say-close"), [this] { Back(); });
    Kit::OnClick(*root.Find("cl-tag"),
                 [this]
                 {
                     _isPicking = true;
                     Show();
                 });
    Kit::OnClick(*root.Find("cl-tag-on"), [this] { Pick({}); });

    Ui::Element* row = nullptr;
    // Messages 1 to WordCount are words, those after it up to Count are emojis.
    for (std::int32_t message = 1; message <= ClanMessages::WordCount; ++message)
    {
        // True for 1, 5, 9 and so on, so `row` is set before the first button needs it.
        if (message % WordsInRow == 1)
            row = Kit::Box(*_tray.Find("cl-say-grid"), "cl__say-row fit-grid");
        Kit::Button(*row, L::T(ClanMessages::Text(message)), KitColor::Yellow, "btn--cream cl__say-cell",
                    [this, message] { Choose(message); });
    }
    for (std::int32_t message = ClanMessages::WordCount + 1; message <= ClanMessages::Count; ++message)
        ClanParts::AddEmoji(*Kit::Button(*_tray.Find("cl-say-emos"), "", KitColor::Yellow,
                                         "btn--cream cl__say-cell cl__say-cell--emoji",
                                         [this, message] { Choose(message); }),
                            ClanMessages::EmojiId(message), "cl__say-emoji");
    // The place depends on both the layer and the page, so a change of either one moves the tray.
    for (Ui::Element* const changing : {&_layer, root.Find("cl-mine")})
        changing->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Place(); });
}

// As wide as the page, and on its lower edge.
void ClanSay::Place() const
{
    const auto* const page = _root.Find("cl-mine");
    const Rect place = _layer.ToLocal(page->WorldRect());
    // Before the first layout the width may be 0 or not a number; written this way, the test
    // catches both, which `<= 0` would not.
    if (!_layer.Panel() || !(place.Width > 0))
        return;
    _tray.Set(&Ui::Style::Left, place.X);
    _tray.Set(&Ui::Style::Width, place.Width);
    // Measured from the lower edge of the layer: if that is 800 high and the page ends at 700, the
    // tray gets 100.
    _tray.Set(&Ui::Style::Bottom, _layer.LayoutRect().Height - place.Bottom());
}

// ---- The bar

std::vector<ClanSay::Tip> ClanSay::Tips(const ClanView& view)
{
    std::vector<Tip> tips;
    for (const std::int32_t number : view.Tips)
    {
        ClanFeedCard card;
        card.Kind = ClanFeedKind::Tip;
        card.Message = number;
        if (number == PointsLeft)
        {
            // With 420 points and the next threshold at 500 the tip says 80. Without a week, or
            // with no threshold left, `next` is below 1 and the tip is skipped, so Week is there
            // when it is read below.
            const std::int32_t next = view.Week ? ClanOwnPage::NextThreshold(*view.Week) : 0;
            if (next < 1)
                continue;
            card.Value = next - view.Week->Points;
        }
        // A number without a text is left out. The others keep the order of the view, and the bar
        // shows the first.
        if (std::string text = ClanText::Spoken(card); !text.empty())
            tips.emplace_back(number, std::move(text));
    }
    return tips;
}

void ClanSay::Update()
{
    const auto tips = _sheet.View() ? Tips(*_sheet.View()) : std::vector<Tip>();
    Kit::SetHidden(_root, "cl-say-tip", tips.empty());
    Kit::SetText(_root, "cl-say-tip", tips.empty() ? std::string() : tips.front().second);
    _root.Find("cl-say")->SetClass("cl__say-open--wide", tips.empty());
    // The one it was for has no nick in the clan any more; Show clears _to and draws the tray for
    // all.
    if (_isOpen && !_to.empty() && _sheet.NickOf(_to).empty())
        Show(); // without them
}

// ---- The tray

void ClanSay::Open(const std::string& to)
{
    if (!_sheet.Own())
        return;
    _sheet.Feed().Reactions().CloseTray();
    if (!to.empty())
        _to = to;
    _isOpen = true;
    _isPicking = false;
    Show();
    SheetFx::Open(&_layer);
}

void ClanSay::Close()
{
    // Choose shuts the tray without coming through here, so there the addressee is kept until the
    // message has arrived.
    _to.clear();
    _isPicking = false;
    if (std::exchange(_isOpen, false))
        SheetFx::Close(&_layer);
}

bool ClanSay::Back()
{
    if (!_isOpen)
        return false;
    // From the list of people the step leads back to the messages, from there out of the tray.
    if (std::exchange(_isPicking, false))
        Show();
    else
        Close();
    return true;
}

void ClanSay::Show()
{
    const std::string nick = _sheet.NickOf(_to);
    if (nick.empty())
        _to.clear(); // who has left hears nothing
    Kit::SetText(_tray, "cl-say-title", L::T(_isPicking ? "KİME?" : "MESAJ"));
    Kit::SetHidden(_tray, "cl-tag", _isPicking || !nick.empty() || !_sheet.View()->V11);
    Kit::SetHidden(_tray, "cl-tag-on", _isPicking || nick.empty());
    Kit::SetText(_tray, "cl-tag-on", "@" + nick + "  ×");
    Kit::SetHidden(_tray, "cl-say-grid", _isPicking);
    Kit::SetHidden(_tray, "cl-say-people", !_isPicking);
    if (_isPicking)
        ShowPeople();
    else
        ShowWords();
    Place();
}

void ClanSay::ShowWords()
{
    auto tips = Tips(*_sheet.View());
    // The minimum keeps resize from adding empty tips when there are fewer than MostTips.
    tips.resize(std::min(tips.size(), MostTips));
    auto* const row = _tray.Find("cl-say-tips");
    row->Clear();
    for (const auto& [number, text] : tips)
        Kit::Button(*row, text, KitColor::Yellow, "btn--cream cl__say-cell cl__say-cell--tip",
                    [this, number] { Choose(number); });
    // Emojis go to the whole clan, as Choose drops the addressee for what isn't spoken. They are
    // hidden while one member is addressed, and if there are no tips either, another text takes
    // their place.
    const bool isForOne = !_to.empty();
    row->SetClass("hidden", tips.empty());
    Kit::SetHidden(_tray, "cl-say-emos", isForOne);
    _tray.Find("cl-say-emos")->SetClass("cl__say-emos--wide", tips.empty());
    Kit::SetHidden(_tray, "cl-say-note", !isForOne || tips.empty());
    Kit::SetHidden(_tray, "cl-say-first", isForOne && tips.empty());
}

void ClanSay::ShowPeople()
{
    const auto isOnline = [this](const ClanMemberRow& member)
    { return _sheet.Clans() && _sheet.Clans()->IsOnline(member.Uid); };
    std::vector<ClanMemberRow> others;
    std::ranges::copy_if(_sheet.View()->Members, std::back_inserter(others),
                         [me = _sheet.Me()](const ClanMemberRow& member) { return member.Uid != me; });
    // False sorts before true, so those who are online come first, and each group follows the
    // alphabet of the language in use.
    std::ranges::sort(
        others, {},
        [&](const ClanMemberRow& member)
        { return std::pair(!isOnline(member), Text::AlphabetKey(member.Nick, L::English() ? "en" : "tr")); });

    auto* const people = _tray.Find<Ui::ScrollView>("cl-say-people");
    people->Clear();
    people->SetOffset({});
    if (others.empty())
        Kit::Text(*people, L::T("Klanda senden başka kimse yok. Bir arkadaşını davet et."), "cl__say-empty");
    Ui::Element* row = nullptr;
    for (std::size_t i = 0; i < others.size(); ++i)
    {
        if (i % PeopleInRow == 0)
            row = Kit::Box(*people, "cl__say-row fit-grid");
        AddPerson(*row, others[i]);
    }
    // Fills up the last row so that its cells keep their width: four people leave two pads, five
    // leave one, six none. With nobody in the list the loop doesn't start, and `row`, still null,
    // isn't touched.
    for (std::size_t i = others.size(); i % PeopleInRow != 0; ++i)
        Kit::Box(*row, "cl__say-pad");
}

void ClanSay::AddPerson(Ui::Element& row, const ClanMemberRow& member)
{
    auto* const cell = Kit::Button(row, "", KitColor::Yellow, "btn--cream cl__say-cell cl__say-cell--who",
                                   [this, uid = member.Uid] { Pick(uid); });
    cell->SetName("cl-say-to-" + member.Uid);
    Kit::Box(*cell, "cl__say-dot")->SetClass("cl__say-dot--on", _sheet.Clans() && _sheet.Clans()->IsOnline(member.Uid));
    Kit::Text(*cell, member.Nick, "cl__say-who", true);
}

void ClanSay::Pick(const std::string& uid)
{
    // An empty id, as the tag's own button gives, addresses all again.
    _to = uid;
    _isPicking = false;
    Show();
}

// ---- Sending

void ClanSay::Choose(std::int32_t message)
{
    if (!std::exchange(_isOpen, false))
        return;                                                                   // it is on its way out
    const std::string to = ClanMessages::IsSpoken(message) ? _to : std::string(); // stays until it has arrived
    SheetFx::Close(&_layer);
    Send(message, to);
}

void ClanSay::Send(std::int32_t message, const std::string& to)
{
    if (!_sheet.Clans())
        return;
    // The same message is still unsettled, and sending it now could make it stand in the talk
    // twice. The wish is noted, and Settle acts on it once the talk is loaded.
    if (_unsure && _unsure->Message == message && _unsure->To == to)
    {
        _unsure->MustRepeat = true;
        return _sheet.Feed().Load();
    }
    // The key begins with the "say " that the constructor gives to ShowWaiting, so both have to
    // change together. It also holds message and addressee, which keeps different ones apart.
    auto told = _sheet.Feed().Then("say " + std::to_string(message) + to,
                                   [this, to](const ClanReply&)
                                   {
                                       // If the tray is open again or another member was picked
                                       // meanwhile, the choice is a new one and must stay.
                                       if (!_isOpen && to == _to)
                                           _to.clear();
                                       _sheet.Feed().FollowOwn();
                                   });
    if (!told)
        return;
    // TimesSaid is read here, before the message goes out, so that Settle has a count without it
    // to compare with.
    ClanSheet::IClanService::Replied done = _sheet.WhileOpen<ClanReply>(
        [this, told = std::move(told), said = Said{message, to, _sheet.Feed().TimesSaid(message, to)}](ClanReply reply)
        {
            const bool isLost = reply.Why == "network";
            // Has to be set before Load, because Settle looks for it when the talk arrives. Other
            // refusals are a clear answer and leave nothing unsure.
            if (isLost)
                _unsure = said;
            told(std::move(reply));
            if (isLost)
                _sheet.Feed().Load();
        });
    if (to.empty())
        _sheet.Clans()->Say(message, std::move(done));
    else
        _sheet.Clans()->Say(message, to, std::move(done));
}

void ClanSay::Forget()
{
    // Compared with another clan's talk, the old count would mean nothing, and Settle might say
    // the message there.
    _unsure.reset();
    _to.clear();
}

void ClanSay::Settle(bool isTalkNew)
{
    if (!_unsure)
        return;
    if (!isTalkNew)
    {
        // Without a new talk nothing can be decided, so the message stays unsure and just the wish
        // to repeat it is dropped.
        _unsure->MustRepeat = false; // the note asks the player to
        return;
    }
    // Emptied before Send is called, which would otherwise find the same message in _unsure and
    // load the talk again instead of sending.
    const Said said = *std::exchange(_unsure, std::nullopt);
    // If it stood there once before and stands there twice now, it has arrived. If it is still
    // once, it is sent again when the player tapped it a second time, else a note tells of the
    // trouble.
    if (_sheet.Feed().TimesSaid(said.Message, said.To) > said.TimesBefore)
        _sheet.Feed().FollowOwn();
    else if (said.MustRepeat)
        Send(said.Message, said.To);
    else
        _sheet.Feed().Note(ClanText::Why("network"));
}
}
