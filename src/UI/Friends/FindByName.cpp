/*
 * Looks players up by name while the user types and lists them with the action that fits each
 * relation. A change in the field restarts a short wait, after which Search() checks the length
 * and asks the friends service. ShowResults() builds the rows and Fill() gives them status and
 * button; Refresh() runs Fill() again without a new search. Begin() empties _rows and _results
 * together, because the views in _rows point to elements inside _results.
 */
#include "UI/Friends/FindByName.h"

#include <utility>

#include "Base/Text.h"
#include "Core/Net/Rating.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Device/Phone.h"
#include "Kit/Kit.h"
#include "Kit/Texts/LeagueText.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "UI/Friends/People.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Social::FriendState;
using Core::Social::PlayerCard;
using Services::Backend::IFriendsService;

namespace
{
// Compared with the length after trimming and folding. The hints in Open() and Search() spell the
// number out, so they have to change with it.
constexpr std::int32_t LeastLetters = 2;
constexpr std::int64_t FocusMs = 60;
}

FindByName::FindByName(MenuContext& context, const Ui::Element& sheet, std::function<bool()> isNew)
    : _context(context), _isNew(std::move(isNew)), _layer(sheet.Find("friends-search")),
      _panel(sheet.Find("friends-search-top")), _query(sheet.Find<Ui::TextField>("friends-query")),
      _results(sheet.Find<Ui::ScrollView>("friends-results"))
{
    if (!_query)
        return;
    _query->SetPlaceholder(L::T("Oyuncu adı"));
    _query->On(Ui::EventKind::Changed,
               [this](Ui::UiEvent&)
               {
                   // The wait starts over with every change. Letters at 0, 200 and 400 ms lead to
                   // one search at 750 ms.
                   _search.Cancel();
                   _search = _query->After(SearchDelayMs, [this] { Search(); });
               });
    // Both events share one handler, since it reads the focus itself instead of trusting the kind
    // of event.
    for (const auto kind : {Ui::EventKind::Focused, Ui::EventKind::Blurred})
        _query->On(kind, [this](Ui::UiEvent&) { MakeRoomForKeyboard(); });
}

void FindByName::Open(std::string_view name)
{
    if (!_layer || !_query)
        return;
    Begin("En az 2 harf yaz");
    _query->SetValue(name);
    if (!name.empty()) // which may be what was looked for last
        _search = _query->After(SearchDelayMs, [this] { Search(); });
    _layer->RemoveClass("hidden");
    // The focus comes a moment after the layer is shown. The layer may be closed again within that
    // time, and then the field must not take the focus.
    _query->After(FocusMs,
                  [this]
                  {
                      if (IsOpen())
                          _query->Focus();
                  });
}

void FindByName::Close()
{
    if (!IsOpen())
        return;
    // Two things may still be under way: an answer from the service and a search that waits for
    // its delay. Both are stopped, so neither writes into the closed layer.
    _asking.End();
    _search.Cancel();
    _query->Blur();
    _layer->AddClass("hidden");
}

// The keyboard goes at the first touch beside the field. What was touched must not move away from under the finger.
void FindByName::MakeRoomForKeyboard()
{
    // The focus is read when the action runs, not when the event came. If the field lost and
    // regained it before the release, the panel gets the final state.
    if (_layer && _panel)
        _whenReleased.Do(
            *_layer,
            [this] { _panel->SetClass("friends__search--kb", Phone::HasScreenKeyboard() && _query->IsFocused()); });
}

void FindByName::Begin(std::string_view hint)
{
    // The rows go first, even without a result list, so that Refresh() can't fill a view whose
    // elements are cleared below.
    _rows.clear();
    if (!_results)
        return;
    _results->Clear();
    _results->SetOffset({});
    Kit::Text(*_results,
              L::T(_isNew() ? "Davet ödülü için seni davet edenin kodunu Kodla ekle'ye yaz."
                            : "Arkadaş eklemek ödül vermez. Davet ödülü yeni oyuncunun ilk 7 gününde gelir."),
              "friends__hint friends__hint--invite");
    if (!hint.empty())
        Kit::Text(*_results, L::T(hint), "friends__hint");
}

void FindByName::Search()
{
    if (!IsOpen())
        return;
    // Begins before the length is checked. If the text shrinks to one letter, the search for the
    // longer one is outdated too and can't replace the hint later.
    _asking.Begin();
    const std::string text = Text::Trim(_query->Value());
    // Three spaces trim to nothing, count 0 and get the hint. The folded text serves for counting;
    // the service is asked with the trimmed one.
    if (Text::Length16(Core::Social::SocialRules::Fold(text)) < LeastLetters)
        return Begin("En az 2 harf yaz");
    Begin("Aranıyor…");
    People::Friends().Search(text, _asking.Only<IFriendsService::FoundPlayers>(
                                       [this](const auto& players)
                                       {
                                           // An empty list is still an answer and goes to
                                           // ShowResults(), which says that nobody was found. A
                                           // missing list is a failed request and gets the retry
                                           // button, which searches for whatever the field holds
                                           // by then.
                                           if (players)
                                               return ShowResults(*players);
                                           Begin("Bağlantı yok. Biraz sonra yeniden dene.");
                                           if (_results)
                                               Kit::Button(*_results, L::T("TEKRAR DENE"), KitColor::Paper,
                                                           "btn--cream friends__again", [this] { Search(); });
                                       }));
}

void FindByName::ShowResults(const std::vector<PlayerCard>& players)
{
    if (players.empty())
        return Begin("Bu adla oyuncu bulunamadı");
    // Takes the searching note away but leaves the line about rewards on top.
    Begin();
    if (!_results)
        return;
    for (const PlayerCard& player : players)
    {
        // The row and its tap each keep a copy of the card, as the list from the service needn't
        // live longer than this call.
        _rows.push_back(
            {player, FriendRowView(*_results, player, _taps.Once([this, player] { _context.ShowPlayer(player); }))});
        Fill(_rows.back());
    }
}

// Works on the rows in place: the elements and the scroll position stay, while texts and buttons
// follow the new relations.
void FindByName::Refresh()
{
    for (Row& row : _rows)
        Fill(row);
}

void FindByName::Fill(Row& row)
{
    using Dot = FriendRowView::Dot;
    // A reference into _rows, which may move or be cleared before a tap. The actions below
    // therefore capture the id or the whole card by value.
    const PlayerCard& player = row.Player;
    const FriendState relation = People::Friends().RelationTo(player.Id);
    switch (relation)
    {
    case FriendState::Friend:
        row.View.SetStatus(L::T("Arkadaşın"), Dot::Off);
        row.View.SetAction({});
        break;
    case FriendState::OutgoingRequest:
        row.View.SetStatus(L::T("İstek gönderildi"), Dot::Off);
        row.View.SetAction({});
        break;
    case FriendState::IncomingRequest:
        row.View.SetStatus(L::T("Seni eklemek istiyor"), Dot::Off);
        row.View.SetAction(L::T("KABUL"), KitColor::Mint,
                           _taps.Once([id = player.Id] { People::Friends().Accept(id); }));
        break;
    // Whoever has no tie to the player yet shows the league and can be added. The tap doesn't
    // rewrite the row here; the next Refresh() reads the new relation.
    default:
        row.View.SetStatus(LeagueText::Name(Core::Net::Rating::LeagueOf(player.Rating)), Dot::Off);
        row.View.SetAction(L::T("EKLE"), KitColor::Mint,
                           _taps.Once([this, player] { People::Befriend(_context, player, "search"); }));
    }
}
}
