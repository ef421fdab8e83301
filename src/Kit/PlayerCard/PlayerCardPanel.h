#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Event.h"
#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Social/PlayerCard.h"
#include "Engine/Ref.h"
#include "Kit/PlayerCard/PlayerCardClan.h"
#include "Kit/QuickTaps.h"
#include "Kit/WhenReleased.h"
#include "Services/ElementThemes.h"

namespace Tornik::Ui
{
class Button;
class Element;
class Image;
class Label;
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
// Another player's card, with what the player may do about them: race with them, add, accept, block, report. It shows
// at once what is known already and fills itself when the rest comes.
//
//     _panel.Show(card, cosmetics, tints);
//     _panel.LoadProfile();
class PlayerCardPanel
{
public:
    // A race with the one who is shown, such as one they call the player to.
    struct Race
    {
        std::string Line{};   // what there is to say about it; empty: nothing
        std::string Button{}; // what to do about it
        std::function<void()> Go{};
    };
    // What the host lends; each may be missing.
    struct Host
    {
        std::function<void(const std::string&)> Toast{};
        std::function<void()> Close{};
        std::function<void(const Core::Social::PlayerCard&)> Befriend{}; // and tells what came of it
        std::function<void()> Parted{}; // the player wants nothing more of them: blocked, removed, reported
        std::function<std::optional<Race>(const Core::Social::PlayerCard&)> RaceWith{};
        std::function<void()> AskedAgain{}; // for a profile that couldn't be read
        Ref<Runner::MenuMascot> Like{};     // after which the player's character is made; without it a face is drawn
    };

    PlayerCardPanel(Ui::Element* box, Host host);
    ~PlayerCardPanel();

    void Show(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics = {},
              const std::vector<Color>& tints = {});
    void LoadProfile();
    void Refresh();                                          // after what there is between the two may have changed
    void Learn(std::int32_t character, std::int32_t rating); // of whoever is shown
    void Hide();
    std::string ReportAs = "profile_card"; // where the player was met
    [[nodiscard]] PlayerCardClan& Clan() { return _clan; }
    [[nodiscard]] const Core::Meta::ProfileCard* Card() const { return _card.get(); }

private:
    using FriendState = Core::Social::FriendState;
    // What there is between the player and the one who is shown.
    struct Bond
    {
        FriendState State = FriendState::None;
        Core::Social::Presence Presence = Core::Social::Presence::Offline;
        bool HasRaced = false;
        std::optional<Race> Next{};

        // What the buttons and the picture show of it.
        [[nodiscard]] bool LooksLike(const Bond& other) const;
    };

    void MissProfile();
    void Build();
    void BuildUnlessChoosing(); // nothing may change under the player's finger, nor a menu that is open
    [[nodiscard]] Services::ElementTheme Theme() const;
    void DressCharacter(const std::vector<std::string>& cosmetics, const std::vector<Color>& tints);
    [[nodiscard]] Core::Social::PlayerCard Player() const;
    [[nodiscard]] Bond FindBond() const;
    [[nodiscard]] std::string BondLine() const;
    void AddBondLine(Ui::Element& in);
    void ShowBondLine() const;
    void AddActions(Ui::Element& in);
    void AddMain(Ui::Element& in); // one element
    void RenewMain();
    void AddMainButton(Ui::Element& in, std::string_view text, std::function<void()> act);
    void AddMenu(Ui::Element& in);
    void AddConfirmed(Ui::Element& in, std::string_view text, std::string_view confirm, std::function<void()> act);
    void Part();
    void Disarm();
    [[nodiscard]] Services::Backend::IFriendsService* Friends() const;
    void Toast(std::string_view text) const;

    Ref<Ui::Element> _box;
    Host _host;
    std::shared_ptr<const Core::Meta::ProfileCard> _card;
    Bond _bond;
    std::unique_ptr<Runner::CardStudio> _studio;
    std::shared_ptr<const Ui::Image> _picture; // alive, as long as the card is shown
    Ref<Ui::Label> _line;                      // about the two
    Ref<Ui::Button> _armed;                    // waits for the press that confirms it
    std::string _armedText;
    bool _hasSent = false; // to a seat without an account
    bool _isMenuOpen = false;
    bool _hasNoProfile = false; // it didn't come, or not soon
    PlayerCardClan _clan;
    QuickTaps _taps;
    Subscription _friendsChanged;
    Ui::Job _patience; // with the profile
    WhenReleased _whenReleased;
};
}
