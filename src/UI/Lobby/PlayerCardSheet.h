#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Meta/Profile/ProfileCard.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"
#include "Kit/QuickTaps.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::Services::Net
{
struct NetPeer;
}

namespace Tornik::UI
{
// Another player's card over the menu.
class PlayerCardSheet final : public MenuSheet
{
public:
    explicit PlayerCardSheet(MenuContext& context);

    void Open(const Services::Net::NetPeer& peer);
    void Open(Core::Social::PlayerCard player);
    void Open(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics = {},
              const std::vector<Color>& tints = {});
    void Hide() override;
    Event<> Parted; // the player wants nothing more of the one who was shown

private:
    void AskWho(); // hides behind the name
    void Fill(Core::Meta::ProfileCard card, const std::vector<std::string>& cosmetics = {},
              const std::vector<Color>& tints = {});

    std::unique_ptr<PlayerCardPanel> _panel;
    QuickTaps _taps;      // beside it
    std::string _unknown; // account of whom only the name is known yet
    Subscription _ticked;
};
}
