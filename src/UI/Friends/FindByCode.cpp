/*
 * Finds the one player behind a friend code and offers the step that fits them. A change in the
 * code field runs Typed(), which drops the former answer and then shows a hint or starts Search().
 * The answer goes to ShowFound(), which keeps the card in _found and labels the send button from
 * the relation. Send() acts on that card, or looks again when there is none. _asking ties an
 * answer to the code it was asked for, so it must begin anew before _found is emptied.
 */
#include "UI/Friends/FindByCode.h"

#include <algorithm>
#include <utility>

#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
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

FindByCode::FindByCode(MenuContext& context, const Ui::Element& sheet, Host host)
    : _context(context), _host(std::move(host)), _layer(sheet.Find("friends-keypad")),
      _result(sheet.Find("friends-kp-result")), _code(sheet.Find("friends-kp-slots"), sheet.Find("friends-keys"))
{
    _code.Changed.Subscribe([this] { Typed(); }).Keep();
    const auto bind = [&sheet](std::string_view name, std::function<void()> act)
    {
        if (auto* const button = sheet.Find<Ui::Button>(name))
            Kit::OnClick(*button, std::move(act));
    };
    bind("friends-kp-send", [this] { Send(); });
    bind("friends-kp-paste",
         [this]
         {
             if (!_code.PasteClipboard())
                 _context.Toast(L::T("Panoda arkadaş kodu yok"));
         });
}

void FindByCode::Open(std::string_view code)
{
    if (!_layer)
        return;
    // Typed() is called here as well as on a change, so that even an empty code has its hint and
    // its paste button before the layer is seen.
    _code.Set(code);
    Typed();
    _layer->RemoveClass("hidden");
}

void FindByCode::Close()
{
    _asking.End();
    _found.reset();
    if (_layer)
        _layer->AddClass("hidden");
}

void FindByCode::Typed()
{
    // The running search is outdated first, then its player forgotten and the button taken away.
    // Otherwise the button could still act on whoever belonged to the former code.
    _asking.Begin();
    _found.reset();
    OfferSend({});
    if (!_code.IsComplete())
        Say("Arkadaşının 6 haneli kodunu yaz ya da yapıştır");
    else if (_code.Code() == People::MyCode())
        Say("Bu senin kodun");
    else
        Search();
}

void FindByCode::Search()
{
    Say("Aranıyor…");
    People::Friends().Search(_code.Code(),
                             _asking.Only<IFriendsService::FoundPlayers>(
                                 [this](const auto& players)
                                 {
                                     // No list means the request failed. _found is still empty
                                     // then, so a tap on the retry button goes through Send() back
                                     // to Typed(), which searches for the same code again.
                                     if (!players)
                                     {
                                         OfferSend("TEKRAR DENE");
                                         return Say("Bağlantı yok. Biraz sonra yeniden dene.");
                                     }
                                     // Search() takes names too, so its list may hold other
                                     // players. The one whose id gives exactly the typed code
                                     // counts; without such a one ShowFound() gets nothing and
                                     // says so.
                                     const auto isTheirs = [this](const PlayerCard& player)
                                     { return Core::Social::FriendCode::FromId(player.Id) == _code.Code(); };
                                     const auto player = std::ranges::find_if(*players, isTheirs);
                                     ShowFound(player == players->end() ? std::nullopt : std::optional(*player));
                                 }));
}

void FindByCode::ShowFound(std::optional<PlayerCard> player)
{
    _found = std::move(player);
    if (!_found)
        return Say("Bu kodla oyuncu yok. Kodu kontrol et.");
    const FriendState relation = People::Friends().RelationTo(_found->Id);
    // Kept until the tap, so that Send() does what the label promised even if IsNew() answers
    // differently by then.
    _isInviter = _host.IsNew();
    if (_result)
    {
        _result->Clear();
        auto* const face = Kit::Box(*Kit::Box(*_result, "friends__face"), "face");
        Portrait::SetFace(Kit::Box(*face, "face__art"), _found->Element);
        auto* const words = Kit::Box(*_result, "friends__text");
        Kit::Text(*words, _found->Nick, "friends__name", true);
        // The first match wins: a new player is asked about the inviter even if the two are
        // friends already. An incoming request has no words of its own here and shows the league;
        // its button tells the rest.
        Kit::Text(*words,
                  _isInviter                        ? L::T("Davetçin?")
                  : relation == FriendState::Friend ? L::T("Zaten arkadaşsınız")
                  : relation == FriendState::OutgoingRequest
                      ? L::T("İstek gönderildi")
                      : LeagueText::Name(Core::Net::Rating::LeagueOf(_found->Rating)),
                  "friends__meta");
    }
    // Friends and those already asked get no call, so the state left by Typed() stays: send
    // hidden, paste shown.
    if (_isInviter)
        OfferSend("DAVETÇİM");
    else if (relation == FriendState::IncomingRequest)
        OfferSend("KABUL");
    else if (relation != FriendState::Friend && relation != FriendState::OutgoingRequest)
        OfferSend("İSTEK GÖNDER");
}

void FindByCode::Say(std::string_view text) const
{
    if (!_result)
        return;
    _result->Clear();
    Kit::Text(*_result, L::T(text), "friends__kp-msg");
}

// Paste and send share one decision: an empty text shows paste, any other shows send with that
// text as its label.
void FindByCode::OfferSend(std::string_view text) const
{
    if (!_layer)
        return;
    Kit::SetHidden(*_layer, "friends-kp-paste", !text.empty());
    Kit::SetHidden(*_layer, "friends-kp-send", text.empty());
    if (auto* const send = _layer->Find("friends-kp-send"); send && !text.empty())
        send->Find<Ui::Label>()->SetText(L::T(text));
}

void FindByCode::Send()
{
    if (!_found) // nobody has answered
        return Typed();
    const PlayerCard player = *_found; // until all that follows is done
    // Naming the inviter passes on the code and ends here: no friend request goes out and Asked()
    // isn't called.
    if (_isInviter)
        return _host.Invited(_code.Code());
    // The relation is read again because it may have changed since the label was set. If their
    // request came in meanwhile, the tap accepts it instead of sending one back. When Befriend()
    // returns false, Asked() isn't called.
    if (People::Friends().RelationTo(player.Id) == FriendState::IncomingRequest)
        People::Friends().Accept(player.Id);
    else if (!People::Befriend(_context, player, "code"))
        return;
    _host.Asked();
}
}
