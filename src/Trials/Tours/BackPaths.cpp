/*
 * Holds the table of ways into the menu, each put together from small acts that do nothing until
 * somebody calls them with a menu. Say opens something by a command's words, Tap by touching it,
 * and three plain functions speak to the menu's sheets directly. Say and Tap raise an
 * ArgumentError when they can't do their part, so a path doesn't go on from a wrong screen.
 */
#include "Trials/Tours/BackPaths.h"

#include <algorithm>
#include <string>

#include "Base/Errors.h"
#include "Engine/Ui/Controls.h"
#include "Kit/PointerTap.h"
#include "Services/PlayerSettings.h"
#include "Trials/Commands.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Friends/FriendsSheet.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
namespace
{
using Act = BackPath::Act;

// As after --autotest.
Act Say(const char* words)
{
    // The words are kept as a pointer, so they have to outlive the act; the literals of the table
    // do.
    return [words](MenuContext& menu)
    {
        if (!Commands::Open(menu, words))
            throw ArgumentError("there are no such words: " + std::string(words));
    };
}

// As a finger does: the first thing of this name, or of this class, that it can reach.
Act Tap(const char* what, const char* butNot = "")
{
    return [what, butNot](MenuContext& menu)
    {
        // What is matched by butNot is left out: "seat-plate" without "seat-plate--me" finds
        // somebody else's seat, not the player's own.
        const auto isMeant = [what, butNot](const Ui::Element& element)
        { return (element.Name() == what || element.HasClass(what)) && !element.HasClass(butNot); };
        // The tap is part of the test: a match that can't be tapped is passed over and the search
        // goes on to the next one. It fails when no match took the tap.
        if (!menu.Root->Visit([&](Ui::Element& element) { return isMeant(element) && PointerTap::Tap(element); }))
            throw ArgumentError("nobody can tap " + std::string(what));
    };
}

// Opens the sheet on the character that is selected now, without a tap on the way there.
void OpenCharacters(MenuContext& menu)
{
    menu.Nav.Get<CharactersSheet>()->Open(Services::PlayerProgress::SelectedElement());
}

// After words that have made the player up: what home shows follows from that.
void GoHome(MenuContext& menu)
{
    menu.Nav.CloseEverything();
}

// Hides this one sheet and leaves what lies under it, where GoHome would close that as well.
void CloseFriends(MenuContext& menu)
{
    menu.Nav.Get<FriendsSheet>()->Hide();
}
}

// Built at the first call and kept for the program's whole life, so the reference stays good.
const std::vector<BackPath>& BackPaths()
{
    // In order: name, base, push and, where pressing back won't do, an act for it. An empty base
    // starts from home. "ana>oyna>kupa" says "cups" and goes home, to have the made-up player but
    // nothing open, and then pushes play and the cups. "oda>arkadaslar>davet" opens the same as
    // the line before it and differs in how it goes back.
    static const std::vector<BackPath> paths = {
        {"ana>profil", {}, {Tap("profile")}},
        {"ana>sezon", {}, {Tap("events")}},
        {"ana>magaza", {}, {Tap("shop")}},
        {"ana>kadro", {}, {Tap("characters")}},
        {"ana>arkadaslar", {}, {Tap("friends")}},
        {"ana>harita", {}, {Tap("adventure-card")}},
        {"ana>oda", {}, {Say("lobby friends")}},
        {"ana>oyna", {}, {Tap("play")}},
        {"ana>oyna>lig", {}, {Tap("play"), Tap("mode-league-status")}},
        {"ana>oyna>kupa", {Say("cups"), &GoHome}, {Tap("play"), Say("cups")}},
        {"ana>klan", {Say("clan"), &GoHome}, {Tap("clan")}},
        {"klan>davet", {Say("clan members")}, {Tap("cl-invite-open")}},
        {"klan>bayrak", {Say("clan")}, {Say("clan flag 0")}},
        {"ana>haberler", {Say("news"), &GoHome}, {Tap("news")}},
        {"haberler>detay", {Say("news")}, {Tap("news-feat-title")}},
        {"ana>cark", {}, {Tap("wheel-chip")}},
        {"oda>arkadaslar", {Say("lobby friends")}, {Say("friends")}},
        {"oda>arkadaslar>davet", {Say("lobby friends")}, {Say("friends")}, &CloseFriends},
        {"oda>arkadaslar>kart", {Say("lobby friends")}, {Say("friends"), Tap("friends__row")}},
        {"oda>harita", {Say("lobby friends")}, {Tap("lobby-track-change")}},
        {"oda>kart", {Say("lobby friends")}, {Tap("seat-plate", "seat-plate--me")}},
        {"oda>cagir", {Say("lobby alone")}, {Tap("lobby-invite")}},
        {"oda>turnuva listesi", {Say("lobby series")}, {Tap("lobby-track")}},
        {"oda>oda ayarlari", {Say("lobby series")}, {Tap("lobby-track"), Tap("tournament-change")}},
        {"oda kur>harita sec", {Say("rooms")}, {Tap("room-single-change")}},
        {"profil>kadro", {Tap("profile")}, {&OpenCharacters}},
        {"profil>lig", {Tap("profile")}, {Tap("prof-league")}},
        {"ana>profil>kadro", {}, {Tap("profile"), &OpenCharacters}},
        {"kadro>magaza", {Tap("characters"), Tap("room-slot-0")}, {Tap("room-more")}},
        {"profil>kadro>magaza", {Tap("profile"), &OpenCharacters, Tap("room-slot-0")}, {Tap("room-more")}},
        {"arkadaslar>kart", {Say("friends")}, {Tap("friends__row")}},
        {"sezon>bilgi", {Tap("events")}, {Tap("season-info")}},
        {"harita>ayarlar", {Tap("adventure-card")}, {Say("settings 0")}},
        {"ana>ayarlar", {}, {Tap("settings")}},
        {"ana>muzik", {}, {Tap("music")}},
        {"ayarlar>muzik", {Tap("settings")}, {Tap("song-open")}},
    };
    return paths;
}
}
