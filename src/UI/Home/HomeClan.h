#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>

#include "Base/Event.h"
#include "Engine/Ui/Element.h"
#include "UI/Home/ClanHomeStrip.h"

namespace Tornik::Core::Clan
{
struct ClanView;
}
namespace Tornik::Services::Backend
{
class IClanService;
}

namespace Tornik::UI
{
class ClanFlagView;
struct MenuContext;

// The player's clan on the home screen: its flag on the tile with the number of what is new there, and a line that
// comes in below the header when the clan speaks or a meet is near. The week's chest opens by itself, once.
class HomeClan
{
public:
    HomeClan(MenuContext& context, std::function<bool()> isLocked); // the home screen, for a new player
    HomeClan(const HomeClan&) = delete;
    HomeClan& operator=(const HomeClan&) = delete;

    void Open() const; // what the tile does
    void Refresh();    // also when another service speaks for the clans
    void Tell(const Core::Clan::ClanNewsItem& item);

private:
    void Follow();
    void Ask() const;                                       // anew
    [[nodiscard]] const Core::Clan::ClanView* View() const; // none before the league is open, too
    [[nodiscard]] bool IsIdle() const;
    void SetBadge(std::int32_t count, bool pulse) const;
    void OfferChest(std::int32_t week);
    void CheckMeet();

    void DrawStrip();
    void HideStrip();
    void PlaceStrip() const;
    void Go(ClanStripGo go);

    MenuContext& _context;
    std::function<bool()> _isLocked;
    Ui::Element& _root;
    Ui::Element& _safe; // around everything on the screen
    std::shared_ptr<Services::Backend::IClanService> _clans;
    ClanFlagView* _flag = nullptr;   // on the tile
    std::int32_t _offeredChest = -1; // its week

    ClanHomeStrip _strip;
    Ref<Ui::Element> _line;
    Ui::Job _follow;
    Ui::Job _wake; // for the next word about a meet
    Ui::Job _look;
    std::array<Subscription, 2> _nav;
    std::array<Subscription, 2> _told; // by the service
};
}
