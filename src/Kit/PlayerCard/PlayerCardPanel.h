#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Ref.h"
#include "Kit/PlayerCard/PlayerCardClan.h"
#include "Kit/Texts/ProfileText.h"
#include "Services/ElementThemes.h"

namespace Tornik::Ui
{
class Button;
class Element;
class Image;
}

namespace Tornik::Services::Backend
{
class IFriendsService;
}

namespace Tornik::Runner
{
class CardStudio;
class MenuMascot;
}

namespace Tornik::UI
{
// Another player's card, with what the player may do about them: add, accept, block, report. It shows at once what is
// known already and fills itself when the rest comes.
//
//     _panel.Show(card, cosmetics, tints);
//     _panel.LoadProfile();
class PlayerCardPanel
{
public:
    // What the host lends; each may be missing.
    struct Host
    {
        ProfileCardView::WorldName WorldName{};
        std::function<void(const std::string&)> Toast{};
        std::function<void()> Close{};
        std::function<Services::ElementTheme(Core::Element)> Theme{};
        Ref<Runner::MenuMascot> Like{}; // after which the player's character is made; without it a face is drawn
    };

    PlayerCardPanel(Ui::Element* box, Host host);
    ~PlayerCardPanel();

    void Show(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics = {},
              const std::vector<Color>& tints = {});
    void LoadProfile();
    void Hide();
    [[nodiscard]] PlayerCardClan& Clan() { return _clan; }
    [[nodiscard]] const Core::Meta::ProfileCard* Card() const { return _card.get(); }

private:
    void Build();
    void BuildUnlessChoosing(); // a menu that is open mustn't change under the player's finger
    [[nodiscard]] Services::ElementTheme Theme() const;
    void DressCharacter(const std::vector<std::string>& cosmetics, const std::vector<Color>& tints);
    void AddActions(Ui::Element& in);
    void AddRelation(Ui::Element& in);
    void AddMain(Ui::Element& in, std::string_view text, std::function<void()> act);
    void AddMenu(Ui::Element& in);
    void AddConfirmed(Ui::Element& in, std::string_view text, std::string_view confirm, std::function<void()> act);
    void Disarm();
    [[nodiscard]] Services::Backend::IFriendsService* Friends() const;
    [[nodiscard]] Core::Social::FriendState Relation() const;
    void Toast(std::string_view text) const;

    Ref<Ui::Element> _box;
    Host _host;
    std::shared_ptr<const Core::Meta::ProfileCard> _card;
    std::unique_ptr<Runner::CardStudio> _studio;
    std::shared_ptr<const Ui::Image> _picture; // alive, as long as the card is shown
    Ref<Ui::Button> _armed;                    // waits for the press that confirms it
    std::string _armedText;
    bool _hasSent = false;
    bool _isMenuOpen = false;
    PlayerCardClan _clan;
};
}
