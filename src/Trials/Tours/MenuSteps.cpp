#include "Trials/Tours/MenuSteps.h"

#include <memory>
#include <string>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Engine/Ui/Controls.h"
#include "Kit/PointerTap.h"
#include "Services/L.h"
#include "Trials/Commands.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Tours/After.h"
#include "Trials/Tours/TurnedTexts.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/System/OpsCard.h"

namespace Tornik::UI
{
namespace
{
constexpr std::int64_t PressMs = 500; // after what was there before it
constexpr std::int64_t StandMs = 1150;
constexpr int ToastMs = 2000; // more, until nothing is told any more

constexpr MenuStep Steps[] = {
    // ---- Home, the music and the lessons
    {"home", "tiles"},
    {"home-strip", "tiles song"},
    {"trax", "music"},
    {"trax-race", "music race"},
    {"home-first", "tiles first"},
    {"home-steps", "tiles steps", "", 1500},
    {"home-rookie", "tiles goals"},
    {"home-camp", "tiles camp", "", 1500},
    {"screen-card", "visit"},
    {"rehber", "lessons"},
    {"rehber-dodge", "lessons 5"},
    {"rehber-vault", "lessons 10"},
    {"rehber-skill", "lessons 6"},
    {"rehber-skill-coin", "lessons 6 paid"},
    {"home-invite", "tiles called"},
    {"home-maintenance", "notice maintenance"},
    {"home-notice", "notice"},
    {"update", "update"},

    // ---- Clans
    {"clan-flag-ideas", "clan flag new"},
    {"clan-flag-contrast", "clan flag contrast"},
    {"clan-flag-similar", "clan flag similar"},
    {"clan-flag-locked", "clan flag locked"},
    {"clan-flag-saved", "clan flag saved"},
    {"clan-none", "clan out"},
    {"clan-mine", "clan"},
    {"clan-mine-en", "clan"},
    {"clan-feed-old", "clan old"},
    {"clan-feed-old-en", "clan old"},
    {"clan-feed-b", "clan member events old"},
    {"clan-feed-b-en", "clan member events old"},
    {"clan-feed-c", "clan member events"},
    {"clan-feed-c-en", "clan member events"},
    {"clan-meet-no-day", "clan", "cl-meet-new"},
    {"clan-meet-new", "clan", "cl-meet-new cl-meet-day-2"},
    {"clan-meet-new-en", "clan", "cl-meet-new cl-meet-day-2"},
    {"clan-meet", "clan member events meet"},
    {"clan-meet-en", "clan member events meet"},
    {"clan-meet-now", "clan now"},
    {"clan-react", "clan", "cl-card-6"},
    {"clan-say", "clan", "cl-say"},
    {"clan-say-en", "clan", "cl-say"},
    {"clan-pin-add", "clan unpinned"},
    {"clan-tag", "clan", "cl-say cl-tag"},
    {"clan-tag-on", "clan", "cl-say cl-tag cl-say-to-u4"},
    {"clan-pin", "clan", "cl-pin"},
    {"clan-quiet", "clan member quiet"},
    {"clan-chest", "clan chest"},
    {"clan-newcomer", "clan newcomer"},
    {"clan-newcomer-en", "clan newcomer"},
    {"clan-members", "clan members"},
    {"clan-members-pick", "clan members", "cl-member-u3"},
    {"clan-members-invite", "clan members invites", "cl-invite-open"},
    {"clan-members-mute", "clan members member muted", "cl-member-u4"},
    {"clan-rank", "clan rank"},
    {"clan-rank-out", "clan rank unlisted"},
    {"clan-info-mine", "clan", "cl-info"},
    {"clan-info-mine-en", "clan", "cl-info"},
    {"clan-info-members", "clan members", "cl-info"},
    {"clan-info-rank", "clan rank", "cl-info"},
    {"clan-info-rank-en", "clan rank", "cl-info"},
    {"clan-info-find", "clan find", "cl-info"},
    {"clan-create", "clan out form", "", 1000},
    {"clan-offline", "clan offline"},
    {"clan-home", "clan home"},
    {"clan-call", "clan call"},
    {"clan-lobby", "lobby clan"},
    {"clan-lobby-invite", "lobby clan calls"},
    {"clan-lobby-ready", "lobby clan ready"},
    {"clan-profile", "profile clan"},
    {"clan-card-lobby", "player clan same"},
    {"clan-card-look", "player clan other apart look"},
    {"clan-card-none", "player clan none"},
    {"clan-card-friends", "friends card same"},
    {"clan-card-recent", "friends recent card other"},
    {"clan-card-search", "friends name card other"},
    {"clan-strip", "clan strip"},
    {"clan-strip-soon", "clan strip soon"},
    {"clan-strip-now", "clan strip now"},
    {"clan-strip-en", "clan strip"},
    {"clan-settings", "clan notices"},

    // ---- News
    {"news", "news"},
    {"news-filter", "news shop"},
    {"news-detail", "news", "news-feat-title"},
    {"news-detail-plain", "news plain"},
    {"news-cache", "news few"},
    {"news-live", "news live"},
    {"news-live-long", "news live long"},
    {"news-live-en", "news live long"},
    {"news-long", "news long"},
    {"news-long-detail", "news long", "news-feat-title"},
    {"news-ph-dunya", "news bare dunya"},
    {"news-ph-magaza", "news bare magaza"},
    {"news-ph-etkinlik", "news bare etkinlik"},
    {"news-ph-topluluk", "news bare topluluk"},
    {"home-news-dot", "news dot"},

    // ---- Ways to race
    {"play", "modes"},
    {"play-new", "modes new"},
    {"league", "leagues"},
    {"league-first", "leagues first"},
    {"league-intro", "leagues intro"},
    {"room-setup", "rooms"},
    {"room-setup-tour", "rooms tour"},
    {"room-setup-world", "rooms world"},
    {"room-setup-manual", "rooms hand"},
    {"room-setup-picker", "rooms picker"},
    {"room-setup-edit", "rooms edit"},

    // ---- Settings
    {"settings", "settings 0"},
    {"settings-pad", "settings 1 pad", "", ToastMs},
    {"settings-display", "settings 2"},
    {"settings-account", "settings 3"},
    {"settings-delete", "settings 3", "acct-delete"},
    {"settings-help", "settings 4"},
    {"settings-credits", "settings 4", "help-credits"},
    {"settings-lang", "settings 0", "lang-open"},
    {"settings-lang-many", "settings 0 tongues", "lang-open"},
    {"settings-map", "settings 1 pad", "pad-map", ToastMs},

    // ---- The player and others
    {"profile", "profile new"},
    {"profile-league", "profile new league"},
    {"profile-full", "profile"},
    {"profile-founder", "profile founder"},
    {"profile-invite", "profile bringer"},
    {"profile-card-invite", "player bringer"},
    {"profile-customize", "profile badges"},
    {"profile-titles", "profile titles"},
    {"player-card", "player"},
    {"player-card-full", "player proud"},
    {"player-card-premium", "player premium"},
    {"friends", "friends"},
    {"friends-old", "friends old"},
    {"friends-requests", "friends requests"},
    {"friends-recent", "friends recent"},
    {"friends-code", "friends code"},
    {"friends-found", "friends found"},
    {"friends-search", "friends name"},
    {"friends-card", "friends card"},
    {"invite", "bring"},
    {"invite-empty", "bring nobody"},
    {"invite-top", "bring top"},
    {"invite-wait", "bring wait"},
    {"invite-error", "bring error"},
    {"invite-guest", "bring guest nobody"},
    {"invite-how", "bring how"},
    {"invite-shop-back", "bring shop"},
    {"invite-shop-vehicle", "bring shop vehicle"},

    // ---- Every day, and ends
    {"daily", "gifts"},
    {"daily-road", "gifts road"},
    {"daily-road-done", "gifts road watched"},
    {"adconsent", "consent"},
    {"testad", "ad"},
    {"season-end", "season"},
    {"cup-end", "cupend"},
    {"cup-end-band", "cupend band"},
    {"home-wheel", "chips"},
    {"home-wheel-stars", "chips stars"},
    {"home-wheel-week", "chips week"},

    // ---- The wheel and what one wins
    {"wheel", "wheel"},
    {"wheel-next", "wheel next"},
    {"wheel-next-done", "wheel done"},
    {"wheel-next-locked", "wheel locked"},
    {"wheel-legend", "wheel legend"},
    {"wheel-odds", "wheel", "wheel-odds"},
    {"wheel-guide", "wheel", "wheel-guide"},
    {"wheel-coins", "wheel quick", "wheel-spin"},
    {"wheel-item", "wheel item quick", "wheel-spin"},
    {"wheel-dup", "wheel dup quick", "wheel-spin"},
    {"cup", "cups"},
    {"cup-special", "cups special"},
    {"crown-shop", "crowns"},
    {"crown-shop-owned", "crowns owned"},
    {"elite", "elite"},

    // ---- The season
    {"events", "pass"},
    {"season-full", "pass full"},
    {"season-info", "pass", "season-info"},
    {"season-rookie", "pass new"},
    {"season-premium", "pass premium"},
    {"season-final", "pass last"},
    {"season-goals", "pass", "season-goals-open"},
    {"season-goals-swap", "pass swap", "season-goals-open"},

    // ---- The album, the shop and the characters
    {"album", "album"},
    {"album-magnet", "album Magnet"},
    {"album-swap", "album Swap"},
    {"album-wind", "album WindTunnel stamped"},
    {"album-ball", "album BeachBall stamped"},
    {"shop", "shop"},
    {"shop-refresh", "shop ads"},
    {"shop-vitrin-try", "shop", "vitrin-try"},
    {"shop-set-try", "shop", "vitrin-set-try"},
    {"shop-hat", "shop 0"},
    {"shop-paint", "shop paint Cap_Red"},
    {"shop-paint-try", "shop paint Cap_Red tint", "", 700},
    {"shop-characters", "shop 6"},
    {"shop-flyer", "shop 5"},
    {"shop-flyer-blimp", "shop try Blimp as Shadow"},
    {"shop-vehicle-ostrich", "shop try Ostrich"},
    {"characters", "characters room"},

    // ---- What comes on its own, and the map
    {"nick", "nick"},
    {"nick-first", "nick new"},
    {"guide", "guide"},
    {"invite-card", "code first"},
    {"invite-card-one", "code first one"},
    {"invite-card-two", "code first two"},
    {"invite-card-offline", "code first offline"},
    {"cloud", "cloud"},
    {"cloud-confirm", "cloud", "cloud-pick-phone"},
    {"map", "map 0 4"},
    {"map-place", "map 3 10"},
    {"map-place-hr", "map 2 8"},
    {"place-info", "map 3 10 place"},
    {"place-info-hr", "map 2 8 place"},

    // ---- The lobby
    {"lobby", "lobby alone"},
    {"lobby-tour", "lobby series"},
    {"lobby-invite", "lobby calls"},
    {"lobby-chars", "lobby friends", "lobby-mychar"},
    {"lobby-wait", "lobby wait"},
    {"lobby-cup", "lobby cup"},
    {"lobby-vote", "lobby vote open"},
    {"lobby-vote-mine", "lobby vote"},
    {"lobby-vote-result", "lobby result", "", 2500},
    {"lobby-list", "lobby series", "lobby-track"},
};

constexpr MenuStep Others[] = {
    {"home-full", "tiles full"},
    {"map-second", "map 1 10"},
    {"map-third", "map 2 9"},
    {"map-shut", "map 3 2", "map-medal-4"},
    {"map-last", "map 4 3"},
    {"map-room", "map 2 3 room"},
    {"map-comic", "map 0 1 comic", "comic-next comic-next"},
    {"nick-empty", "nick new empty"},
    {"update-lost", "update lost"},
    {"settings-keys", "settings 1", "key-map"},

    {"shop-rich", "shop rich"},
    {"shop-set-sure", "shop rich", "vitrin-set-buy"},
    {"shop-gems-sure", "shop served rich", "vitrin-buy"},
    {"shop-now-sure", "shop served rich", "vitrin-item-Crown_Gold vitrin-buy-gems"},
    {"shop-hat-sure", "shop try Pirate_Ink rich", "shop-buy"},
    {"shop-hat-rich", "shop 0 rich"},
    {"shop-back", "shop 1", "shop-tab-back"},
    {"shop-vehicle", "shop 4"},
    {"shop-character", "shop 6 rich", "shop-item-9"},
    {"shop-crowns", "shop try Pirate_Ink rich"},
    {"crown-shop-rich", "crowns rich"},
    {"characters-rich", "characters room as Fire rich"},
    {"characters-coins", "characters room as Nature"},
    {"characters-shut", "characters room as Ice", "room-main"},
    {"characters-copy", "characters room", "room-copy room-pick-2"},
    {"characters-hats", "characters room drawer 0"},
    {"characters-rides", "characters room drawer 4"},
    {"characters-cheers", "characters room drawer 6"},
    {"characters-try", "characters room try as Wind"},

    {"league-top", "leagues top", "league-info"},
    {"daily-taken", "gifts taken"},
    {"daily-many", "gifts many"},
    {"daily-last", "gifts last"},
    {"season-plain", "pass plain"},
    {"season-goals-before", "pass", "season-goals-open week-carry"},
    {"season-goals-full", "pass full", "season-goals-open"},
    {"season-goals-last", "pass last swap", "season-goals-open"},
    {"season-goals-new", "pass new", "season-goals-open"},

    {"friends-nobody", "friends nobody"},
    {"friends-many", "friends many"},
    {"room-single", "rooms", "room-single-change"},
    {"lobby-card", "lobby card"},
    {"lobby-ready", "lobby ready"},
    {"lobby-offline", "lobby offline", "", 14'000},
    {"lobby-friends-offline", "lobby friends offline", "", 10'000},
    {"lobby-standings", "standings"},
    {"lobby-podium", "podium"},

    {"clan-wide", "clan wide"},
    {"clan-wide-say", "clan wide", "cl-say"},
    {"clan-wide-card", "clan wide", "cl-card-6"},
    {"clan-wide-at", "clan wide", "cl-card-6 cl-tray-at"},
    {"clan-wide-edit", "clan wide", "cl-edit"},
    {"clan-wide-meet", "clan wide meet"},
    {"clan-wide-members", "clan wide members"},
    {"clan-wide-rank", "clan wide rank"},
    {"clan-wide-find", "clan wide out"},
    {"clan-now-member", "clan now member"},
    {"clan-quiet-leader", "clan quiet"},
    {"clan-member", "clan members", "cl-member-u5"},
    {"clan-leave-sure", "clan members", "cl-leave"},
    {"clan-transfer-sure", "clan members", "cl-member-u5 cl-transfer"},
    {"clan-kick-sure", "clan members", "cl-member-u5 cl-kick-u5"},
    {"clan-meet-sure", "clan meet", "cl-meet-off"},
    {"clan-found", "clan out", "cl-create"},
    {"clan-flag", "clan flag 0"},
    {"clan-flag-ground", "clan flag 1"},
    {"clan-flag-pattern", "clan flag 2"},
    {"clan-flag-emblem", "clan flag 3"},
    {"clan-flag-extra", "clan flag 4"},
};
}

namespace
{
std::unique_ptr<TurnedTexts> s_english; // while a step shows in English
}

std::span<const MenuStep> MenuSteps()
{
    return Steps;
}
std::span<const MenuStep> OtherSteps()
{
    return Others;
}

Task<> OpenStep(MenuContext& menu, const MenuStep& step)
{
    if (step.Name.ends_with("-en"))
    {
        L::Override(L::Language::English);
        s_english = std::make_unique<TurnedTexts>(*menu.Root);
    }
    if (!step.Words.empty() && !Commands::Open(menu, std::string(step.Words)))
        throw ArgumentError("these words open nothing: " + std::string(step.Words));
    for (const std::string& name : Text::Split(step.Presses, ' '))
    {
        if (name.empty())
            break;
        co_await After(*menu.Root, PressMs);
        const auto* const button = menu.Root->Find(name);
        if (!button)
            throw ArgumentError("there is no such button: " + name);
        Press(button);
    }
    co_await After(*menu.Root, StandMs + step.MoreMs);
}

void CloseStep(MenuContext& menu)
{
    if (const auto* const ad = menu.Root->FindClass("testad__close"); ad && ad->IsShown())
        PointerTap::Tap(*ad);
    menu.Nav.CloseEverything();
    if (menu.InLobby())
        menu.Lobby->Close();
    if (menu.Ops)
        menu.Ops->Hide();
    s_english.reset();
}
}
