#include "Kit/PlayerCard/PlayerCardPanel.h"

#include <algorithm>
#include <utility>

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
PlayerCardPanel::~PlayerCardPanel() = default;

void PlayerCardPanel::Show(ProfileCard card, const std::vector<std::string>& cosmetics, const std::vector<Color>& tints)
{
    _hasSent = _isMenuOpen = false;
    _armed = {};
    _clan.Begin(card.Plain ? std::string() : card.AccountId);
    _card = std::make_shared<const ProfileCard>(std::move(card));
    DressCharacter(cosmetics, tints);
    Build();
}

void PlayerCardPanel::Hide()
{
    _clan.End();
    _card.reset(); // an answer that is still to come belongs to nobody
    if (_studio)
        _studio->Hide();
}

void PlayerCardPanel::LoadProfile()
{
    Services::Backend::IFriendsService* const friends = Friends();
    if (!_card || _card->AccountId.empty() || !friends)
        return;
    friends->FetchProfile(_card->AccountId,
                          [this, asked = std::weak_ptr(_card)](std::optional<ProfileCard> fresh)
                          {
                              const auto shown = asked.lock();
                              if (!shown || !fresh)
                                  return;
                              fresh->AccountId = shown->AccountId;
                              fresh->Nick = shown->Nick;
                              fresh->Character = shown->Character;
                              fresh->Rating = shown->Rating;
                              fresh->Clan = shown->Clan;
                              _card = std::make_shared<const ProfileCard>(std::move(*fresh));
                              BuildUnlessChoosing();
                          });
}

void PlayerCardPanel::BuildUnlessChoosing()
{
    if (!_isMenuOpen)
        Build();
}

Services::ElementTheme PlayerCardPanel::Theme() const
{
    const auto element = static_cast<Core::Element>(std::clamp(_card->Character, 0, 9));
    auto theme = _host.Theme ? _host.Theme(element) : Services::ElementThemes::DefaultFor(element);
    theme.Element = element;
    return theme;
}

// Once for each card: it lives on while the card around it is built anew.
void PlayerCardPanel::DressCharacter(const std::vector<std::string>& cosmetics, const std::vector<Color>& tints)
{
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
    PlayerCardView::Banner(*_box, *_card, PlayerCardView::BannerTint(Theme()), _picture);

    auto* const right = Kit::Box(*_box, "pc2__right");
    if (_clan.Looking())
        _clan.LookView(*right);
    else
    {
        right->SetClass("pc2__right--clan", _clan.Line() != nullptr);
        PlayerCardView::Identity(*right, *_card, _host.WorldName,
                                 [this](Ui::Element& in) { return _clan.Row(in) != nullptr; });
        AddActions(*right);
    }
    Kit::CloseButton(*_box, "pc2__close",
                     [this]
                     {
                         if (_host.Close)
                             _host.Close();
                     });
}

void PlayerCardPanel::AddActions(Ui::Element& in)
{
    auto* const actions = Kit::Box(in, "pc2__actions");
    if (!_card->Plain && (!Friends() || _card->AccountId.empty()))
        return;
    AddRelation(*actions);
    Kit::Button(*actions, "•••", KitColor::Paper, "btn--cream",
                [this]
                {
                    _isMenuOpen = !_isMenuOpen;
                    Build();
                });
    if (_isMenuOpen)
        AddMenu(*actions);
}

void PlayerCardPanel::AddRelation(Ui::Element& in)
{
    const auto tell = [&in](std::string_view text) { Kit::Text(in, L::T(text), "pc2__status", true); };
    const FriendState relation = Relation();
    if (relation == FriendState::Friend)
        tell("Arkadaşın ✓");
    else if (_hasSent || relation == FriendState::OutgoingRequest)
        tell("İstek gönderildi");
    else if (relation == FriendState::IncomingRequest)
        AddMain(in, "KABUL ET",
                [this]
                {
                    Friends()->Accept(_card->AccountId);
                    Toast("Arkadaş eklendi");
                });
    else
        AddMain(in, "ARKADAŞ EKLE",
                [this]
                {
                    // Behind a plain seat there is no account that could be asked.
                    _hasSent = _card->Plain ||
                               Friends()->SendRequest({_card->AccountId, _card->Nick, _card->Character, _card->Rating});
                    Toast(_hasSent ? "İstek gönderildi" : "Eklenemedi");
                });
}

void PlayerCardPanel::AddMain(Ui::Element& in, std::string_view text, std::function<void()> act)
{
    Kit::Button(in, L::T(text), KitColor::Pink, "pc2__cta focus-default",
                [this, act = std::move(act)]
                {
                    act();
                    Build();
                });
}

void PlayerCardPanel::AddMenu(Ui::Element& in)
{
    auto* const menu = Kit::Box(in, "pc2__menu kmenu");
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
                         Friends()->Report(_card->AccountId, "profile_card");
                     Toast("Bildirildi, teşekkürler");
                 });
}

void PlayerCardPanel::AddConfirmed(Ui::Element& in, std::string_view text, std::string_view confirm,
                                   std::function<void()> act)
{
    auto* const button = Kit::Button(in, L::T(text), KitColor::Paper);
    Kit::OnClick(*button,
                 [this, button, confirm = L::T(confirm), act = std::move(act)]
                 {
                     if (_armed.Get() == button)
                     {
                         act();
                         if (_host.Close)
                             _host.Close();
                         return;
                     }
                     Disarm();
                     _armed = Ref<Ui::Button>(button);
                     _armedText = button->Text();
                     button->SetText(confirm);
                     button->AddClass("pc2__menu-item--armed");
                 });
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

FriendState PlayerCardPanel::Relation() const
{
    const Services::Backend::IFriendsService* const friends = _card->Plain ? nullptr : Friends();
    if (!friends)
        return FriendState::None;
    for (const auto* const list : {&friends->Friends(), &friends->Requests()})
        for (const auto& entry : *list)
            if (entry.Card.Id == _card->AccountId)
                return entry.State;
    return FriendState::None;
}

void PlayerCardPanel::Toast(std::string_view text) const
{
    if (_host.Toast)
        _host.Toast(L::T(text));
}
}
