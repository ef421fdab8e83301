#include "Kit/PlayerCard/PlayerCardPanel.h"

#include <algorithm>
#include <utility>

#include "Core/Race/NearestElement.h"
#include "Core/Social/FriendsLayout.h"
#include "Core/Social/SocialRules.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/PlayerCard/PlayerCardView.h"
#include "Runner/Menu/CardStudio.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
using Core::Meta::ProfileCard;
using Core::Social::FriendState;

PlayerCardPanel::PlayerCardPanel(Ui::Element* box, Host host)
    : _box(box), _host(std::move(host)), _clan([this] { BuildUnlessChoosing(); })
{
    if (_box)
        _box->AddClass("pc2");
}
PlayerCardPanel::~PlayerCardPanel()
{
    _patience.Cancel();
}

void PlayerCardPanel::Show(ProfileCard card, const std::vector<std::string>& cosmetics, const std::vector<Color>& tints)
{
    _hasSent = _isMenuOpen = _hasNoProfile = false;
    _armed = {};
    _clan.Begin(card.Plain ? std::string() : card.AccountId);
    _card = std::make_shared<const ProfileCard>(std::move(card));
    if (auto* const friends = Friends())
        _friendsChanged = friends->Changed().Subscribe([this] { Refresh(); });
    DressCharacter(cosmetics, tints);
    Build();
}

void PlayerCardPanel::Learn(std::int32_t character, std::int32_t rating)
{
    if (!_card)
        return;
    ProfileCard card = *_card;
    card.Character = character;
    card.Rating = rating;
    _card = std::make_shared<const ProfileCard>(std::move(card));
    DressCharacter({}, {});
    BuildUnlessChoosing();
    if (_card->Races < 0 && !_hasNoProfile) // the answer would be for the card before
        LoadProfile();
}

void PlayerCardPanel::Hide()
{
    _clan.End();
    _patience.Cancel();
    _card.reset(); // an answer that is still to come belongs to nobody
    _friendsChanged.End();
    if (_studio)
        _studio->Hide();
}

void PlayerCardPanel::LoadProfile()
{
    constexpr std::int64_t PatienceMs = 6000;
    if (!_card || !_box)
        return;
    _patience.Cancel();
    _patience = _box->After(PatienceMs, [this] { MissProfile(); });
    Services::Backend::IFriendsService* const friends = Friends();
    if (_card->AccountId.empty() || !friends)
        return;
    friends->FetchProfile(_card->AccountId,
                          [this, asked = std::weak_ptr(_card)](std::optional<ProfileCard> fresh)
                          {
                              const auto shown = asked.lock();
                              if (!shown)
                                  return;
                              _patience.Cancel();
                              if (!fresh)
                                  return MissProfile();
                              fresh->AccountId = shown->AccountId;
                              fresh->Nick = shown->Nick;
                              fresh->Character = shown->Character;
                              fresh->Rating = shown->Rating;
                              fresh->Clan = shown->Clan;
                              _card = std::make_shared<const ProfileCard>(std::move(*fresh));
                              BuildUnlessChoosing();
                          });
}

void PlayerCardPanel::MissProfile()
{
    _hasNoProfile = true;
    BuildUnlessChoosing();
}

void PlayerCardPanel::BuildUnlessChoosing()
{
    if (_box)
        _whenReleased.Do(*_box,
                         [this]
                         {
                             _isMenuOpen = _isMenuOpen && !_clan.Looking(); // which takes its place
                             _isMenuOpen ? RenewMain() : Build();
                         });
}

Services::ElementTheme PlayerCardPanel::Theme() const
{
    return Services::ElementThemes::Shared().Get(Core::NearestElement(_card->Character));
}

// Once for each card: it lives on while the card around it is built anew.
void PlayerCardPanel::DressCharacter(const std::vector<std::string>& cosmetics, const std::vector<Color>& tints)
{
    _picture.reset();
    if (_card->Character < 0)
        return;
    if (!_studio)
        _studio = Runner::CardStudio::Create(_host.Like.Get());
    if (!_studio)
        return;
    const auto theme = Theme();
    _studio->Show(theme.Element, theme, cosmetics, tints, PlayerCardView::BannerTint(theme));
    _picture = Ui::Image::FromCamera(_studio->Texture);
}

void PlayerCardPanel::Build()
{
    if (!_box || !_card)
        return;
    _box->Clear();
    _armed = {};
    _bond = FindBond();
    auto* const banner = PlayerCardView::Banner(*_box, *_card, PlayerCardView::BannerTint(Theme()), _picture);
    banner->SetClass("pc2__banner--off",
                     _bond.State == FriendState::Friend && _bond.Presence == Core::Social::Presence::Offline);

    auto* const right = Kit::Box(*_box, "pc2__right");
    if (_clan.Looking())
        _clan.LookView(*right);
    else
    {
        right->SetClass("pc2__right--clan", _clan.Line() != nullptr);
        std::function<void()> askAgain;
        if (_hasNoProfile)
            askAgain = [this]
            {
                _hasNoProfile = false;
                LoadProfile();
                if (_host.AskedAgain)
                    _host.AskedAgain();
                Build();
            };
        PlayerCardView::Identity(
            *right, *_card, [this](Ui::Element& in) { return _clan.Row(in) != nullptr; }, std::move(askAgain));
        AddBondLine(*right);
        AddActions(*right);
    }
    Kit::CloseButton(*_box, "pc2__close",
                     [this]
                     {
                         if (_host.Close)
                             _host.Close();
                     });
}

// ---- What there is between the two

bool PlayerCardPanel::Bond::LooksLike(const Bond& other) const
{
    return State == other.State && Presence == other.Presence && HasRaced == other.HasRaced &&
           (Next ? Next->Button : "") == (other.Next ? other.Next->Button : "");
}

Core::Social::PlayerCard PlayerCardPanel::Player() const
{
    // Lists have a face and a league for everyone, and learn the true ones by themselves.
    return {_card->AccountId, _card->Nick, std::max(_card->Character, 0),
            _card->Rating < 0 ? Core::Net::Rating::Start : _card->Rating};
}

PlayerCardPanel::Bond PlayerCardPanel::FindBond() const
{
    const auto* const friends = _card->Plain || _card->AccountId.empty() ? nullptr : Friends();
    if (!friends)
        return {};
    Bond bond;
    if (const auto* const entry = friends->Find(_card->AccountId))
    {
        bond.State = entry->State;
        bond.Presence = entry->Presence;
    }
    bond.HasRaced = std::ranges::find(friends->Recent(), _card->AccountId, &Core::Social::PlayerCard::Id) !=
                    friends->Recent().end();
    if (_host.RaceWith)
        bond.Next = _host.RaceWith(Player());
    return bond;
}

std::string PlayerCardPanel::BondLine() const
{
    if (_bond.Next && !_bond.Next->Line.empty())
        return _bond.Next->Line;
    switch (_bond.State)
    {
    case FriendState::Friend:
        return L::T(Core::Social::SocialRules::PresenceName(static_cast<std::int32_t>(_bond.Presence))) + " · " +
               L::T(Core::Social::FriendsLayout::CanInvite(_bond.Presence)
                        ? "Arkadaşın"
                        : "Arkadaşın · çevrim içi olunca çağırabilirsin");
    case FriendState::IncomingRequest:
        return L::T("Seni eklemek istiyor");
    case FriendState::OutgoingRequest:
        return L::T("İstek gönderildi");
    default:
        return _bond.HasRaced ? L::T("Birlikte yarıştınız") : std::string();
    }
}

void PlayerCardPanel::AddBondLine(Ui::Element& in)
{
    auto* const line = Kit::Box(in, "pc2__relation");
    Kit::Box(*line, "dot pc2__relation-dot");
    _line = Ref<Ui::Label>(Kit::Text(*line, {}, "pc2__relation-text"));
    ShowBondLine();
}

void PlayerCardPanel::ShowBondLine() const
{
    if (!_line)
        return;
    const std::string text = BondLine();
    const bool isFriend = _bond.State == FriendState::Friend;
    _line->SetText(text);
    _line->Parent()->SetClass("hidden", text.empty());
    Ui::Element* const dot = _line->Parent()->Child(0);
    dot->SetClass("dot--on", isFriend && Core::Social::FriendsLayout::CanInvite(_bond.Presence));
    dot->SetClass("dot--race", isFriend && _bond.Presence == Core::Social::Presence::Racing);
}

// A second less of an invitation mustn't take a button away under the player's finger.
void PlayerCardPanel::Refresh()
{
    if (!_card || _clan.Looking())
        return;
    const Bond before = std::exchange(_bond, FindBond());
    if (!_bond.LooksLike(before))
        BuildUnlessChoosing();
    else
        ShowBondLine();
}

// ---- What can be done

void PlayerCardPanel::AddActions(Ui::Element& in)
{
    auto* const actions = Kit::Box(in, "pc2__actions");
    if (!_card->Plain && (!Friends() || _card->AccountId.empty()))
        return;
    AddMain(*actions);
    Kit::Button(*actions, "•••", KitColor::Paper, "btn--cream pc2__more",
                [this]
                {
                    _isMenuOpen = !_isMenuOpen;
                    Build();
                });
    if (_isMenuOpen)
        AddMenu(*actions);
}

void PlayerCardPanel::AddMain(Ui::Element& in)
{
    const auto tell = [&in](std::string_view text) { Kit::Text(in, L::T(text), "pc2__status", true); };
    if (_bond.Next)
        AddMainButton(in, _bond.Next->Button, _bond.Next->Go);
    else if (_bond.State == FriendState::Friend)
        tell("Arkadaşın ✓");
    else if (_hasSent)
        tell("İstek gönderildi");
    else if (_bond.State == FriendState::OutgoingRequest)
        Kit::Button(in, L::T("GERİ AL"), KitColor::Paper, "btn--cream",
                    _taps.Once([this] { Friends()->Remove(_card->AccountId); }));
    else if (_bond.State == FriendState::IncomingRequest)
        AddMainButton(in, L::T("KABUL ET"),
                      [this]
                      {
                          _isMenuOpen = false; // it offers to decline
                          Friends()->Accept(_card->AccountId);
                          Toast("Arkadaş eklendi");
                      });
    else
        AddMainButton(in, L::T("ARKADAŞ EKLE"),
                      [this]
                      {
                          // Behind a plain seat there is no account that could be asked.
                          _hasSent = _card->Plain;
                          if (!_hasSent && _host.Befriend)
                              _host.Befriend(Player());
                          else
                              Toast(_hasSent || Friends()->SendRequest(Player()) ? "İstek gönderildi" : "Eklenemedi");
                          BuildUnlessChoosing();
                      });
}

// Beside the open menu.
void PlayerCardPanel::RenewMain()
{
    auto* const actions = _card ? _box->FindClass("pc2__actions") : nullptr;
    if (!actions)
        return;
    _bond = FindBond();
    actions->Child(0)->Remove();
    AddMain(*actions);
    actions->Child(actions->Count() - 1)->SendToBack();
    ShowBondLine();
}

void PlayerCardPanel::AddMainButton(Ui::Element& in, std::string_view text, std::function<void()> act)
{
    Kit::Button(in, text, KitColor::Pink, "pc2__cta focus-default", _taps.Once(std::move(act)));
}

void PlayerCardPanel::AddMenu(Ui::Element& in)
{
    auto* const menu = Kit::Box(in, "pc2__menu kmenu");
    if (_bond.State == FriendState::Friend)
        AddConfirmed(*menu, "Çıkar", "Evet, çıkar", [this] { Friends()->Remove(_card->AccountId); });
    else if (_bond.State == FriendState::IncomingRequest)
        AddConfirmed(*menu, "Reddet", {}, [this] { Friends()->Decline(_card->AccountId); });
    AddConfirmed(*menu, "Engelle", "Evet, engelle",
                 [this]
                 {
                     if (!_card->Plain)
                         Friends()->Block(_card->AccountId);
                     Toast("Engellendi");
                 });
    AddConfirmed(*menu, "Bildir", "Evet, bildir",
                 [this]
                 {
                     if (!_card->Plain)
                         Friends()->Report(_card->AccountId, ReportAs);
                     Toast("Bildirildi, teşekkürler");
                 });
}

void PlayerCardPanel::AddConfirmed(Ui::Element& in, std::string_view text, std::string_view confirm,
                                   std::function<void()> act)
{
    auto* const button = Kit::Button(in, L::T(text), KitColor::Paper, "pc2__menu-item");
    Kit::OnClick(*button,
                 [this, button, confirm = confirm.empty() ? std::string() : L::T(confirm), act = std::move(act)]
                 {
                     const bool isAsked = _armed.Get() == button;
                     if (isAsked && _taps.IsSecond())
                         return;
                     if (confirm.empty() || isAsked)
                     {
                         act();
                         return Part();
                     }
                     Disarm();
                     _taps.Begin();
                     _armed = Ref<Ui::Button>(button);
                     _armedText = button->Text();
                     button->SetText(confirm);
                     button->AddClass("pc2__menu-item--armed");
                 });
}

void PlayerCardPanel::Part()
{
    if (_host.Close)
        _host.Close();
    if (_host.Parted)
        _host.Parted();
}

void PlayerCardPanel::Disarm()
{
    if (!_armed)
        return;
    _armed->SetText(_armedText);
    _armed->RemoveClass("pc2__menu-item--armed");
    _armed = {};
}

Services::Backend::IFriendsService* PlayerCardPanel::Friends() const
{
    return Services::ServiceLocator::TryGet<Services::Backend::IFriendsService>();
}

void PlayerCardPanel::Toast(std::string_view text) const
{
    if (_host.Toast)
        _host.Toast(L::T(text));
}
}
