#include "Trials/Previews/ClanTrial.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/ClanSamples.h"
#include "Trials/Previews/SampleCall.h"
#include "Trials/Previews/SampleFriends.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Settings/SettingsSheet.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Services::ServiceLocator;

namespace
{
// One of them is in the clan already.
std::shared_ptr<SampleFriends> FriendsToInvite()
{
    using Core::Social::Presence;
    auto friends = std::make_shared<SampleFriends>();
    friends->Add("f1", Sample("Defne", "Laurel"), 3, Presence::Online);
    friends->Add("f2", std::string(WidestNick), 6, Presence::InLobby);
    friends->Add("f3", Sample("Tayfun", "Typhoon"), 1, Presence::Racing);
    friends->Add("f4", Sample("Ilgaz", "Everest"), 8, Presence::Offline);
    friends->Add("u4", Sample("Mavi", "Indigo"), 4, Presence::Online);
    return friends;
}

std::shared_ptr<ClanPreviewService> Register(const ClanSamples& samples)
{
    static std::vector<std::shared_ptr<ClanPreviewService>> all; // a page that is open may still hold an earlier one
    const auto clans = all.emplace_back(samples.Service());
    ServiceLocator::Register<Services::Backend::IClanService>(clans);
    ServiceLocator::Register<Services::Backend::IFriendsService>(FriendsToInvite());
    return clans;
}

// ---- The clan's own screen

// Founds one: a flag, a name and the first letters of a tag.
void FillForm(ClanSheet& sheet, const MenuContext& menu)
{
    constexpr std::int64_t FlagMs = 1200; // until it and the curtain are out of the way
    sheet.ShowForm(false);
    Press(menu.Root->Find("cf-save"));
    menu.Root->After(FlagMs,
                     [&sheet]
                     {
                         Ui::Element& form = *sheet.SheetElement();
                         Type(form, Sample("Kaptanlar", "Captains"));
                         form.After(0,
                                    [&form]
                                    {
                                        Press(form.Find("cl-field-tag"));
                                        form.After(0, [&form] { Type(form, "KPT"); });
                                    });
                     });
}

void ShowClan(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    const auto clans = Register(ClanSamples(words));
    if (words.Has("offline"))
        clans->View.reset();
    auto& sheet = *menu.Nav.Get<ClanSheet>();
    sheet.Open(words.Has("members") ? ClanSheet::Tab::Members
               : words.Has("rank")  ? ClanSheet::Tab::Rank
               : words.Has("find")  ? ClanSheet::Tab::Find
                                    : ClanSheet::Tab::Mine);
    if (words.Has("form"))
        FillForm(sheet, menu);
    if (words.Has("old"))
        menu.Root->After(0, [&menu] { menu.Root->Find<Ui::ScrollView>("cl-feed-list")->SetOffset({}); });
}

// ---- The flag

ClanCard FlagOwner(const Words& words)
{
    ClanCard clan;
    clan.Cid = "preview";
    clan.Name = Sample("Deneme", "Sample");
    clan.Tag = "DNM";
    clan.Flag = ClanFlag{0, 7, 4, 13, 14, 16}.Encode();
    clan.Emblems = 2;
    clan.Decor = words.Has("saved") ? 1 : 0;
    return clan;
}

void ShowFlag(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    Register(ClanSamples(words));
    auto& sheet = *menu.Nav.Get<ClanFlagSheet>();
    if (words.Has("new"))
        return sheet.OpenCreate([](const std::string&) {});
    sheet.OpenEdit(FlagOwner(words));
    const auto press = [&sheet](std::string_view in, std::size_t button)
    { Press(sheet.SheetElement()->Find(in)->All<Ui::Button>().at(button)); };
    enum Page : std::size_t
    {
        Patterns = 1,
        Colors,
        Emblems,
        Trims
    };
    if (const auto page = Text::ParseInt(words.After("flag")); page && *page > 0)
        press("cf-tabs", static_cast<std::size_t>(*page));
    else if (words.Has("contrast"))
    {
        press("cf-tabs", Colors);
        press("cf-grid", 0);
        press("cf-slots", 2); // of the emblem
        press("cf-grid", 1);
    }
    else if (words.Has("similar"))
    {
        press("cf-tabs", Patterns);
        press("cf-grid", 1);
        Press(sheet.SheetElement()->Find("cf-save"));
    }
    else if (words.Has("locked"))
    {
        press("cf-tabs", Emblems);
        press("cf-grid", ClanFlagTable::Emblems.size() - 1);
    }
    else if (words.Has("saved"))
    {
        press("cf-tabs", Trims);
        press("cf-grid", 1);
        press("cf-grid", ClanFlagTable::Frames.size() + ClanFlagTable::Tops.size());
        Press(sheet.SheetElement()->Find("cf-save"));
    }
}

// What the player wants to hear of the clan.
void ShowNotices(MenuContext& menu, const Words& words)
{
    constexpr std::int32_t Display = 2;
    SamplePlayer(menu);
    Register(ClanSamples(words));
    auto& settings = *menu.Nav.Get<SettingsSheet>();
    settings.Open(Display);
    Press(settings.SheetElement()->Find("clan-open"));
}

// ---- On the home screen

void ShowTile(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    Register(ClanSamples(words))->View->Unread = 3;
    menu.Home->RefreshAll();
}

// A reminder comes up once for each date on a device, and the made-up clock says the same in every run.
std::int32_t NewId()
{
    constexpr std::int64_t Most = 1'000'000'000;
    static auto id = static_cast<std::int32_t>((Dates::NowMs() - Dates::ClockOff()) / 1000 % Most);
    return ++id;
}

void ShowStrip(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    const ClanSamples samples(words);
    const auto clans = Register(samples);
    const std::int64_t now = Dates::NowMs();
    const bool isNow = words.Has("now");
    if (isNow || words.Has("soon"))
    {
        ClanMeet meet = samples.Meet(isNow ? now - Dates::MinuteMs : now + 10 * Dates::MinuteMs);
        meet.Id = NewId();
        clans->View->Meet = meet;
    }
    menu.Home->RefreshAll();
    if (clans->View->Meet)
        return clans->Changed()(); // home asks for dates only when it comes into sight
    ClanFeedCard card = samples.Said(4, 0, ClanFeedKind::Say, 1);
    card.Id = 901;
    clans->News()({.Card = card, .Kind = ClanNewsKind::Strip});
}

void ShowCall(MenuContext& menu, const Words&)
{
    SamplePlayer(menu);
    SampleCall({"u0", ClanSamples(Words("member")).Nick(0)}, 0, true);
}
}

CommandList ClanTrial::Commands()
{
    return {
        Shows("clan [members|rank|find member|wide|quiet|chest|meet|now|events|old|muted|invites|unpinned|unlisted|out|"
              "form|offline]",
              "a clan: its pages; who the player is in it, and what waits there", ShowClan),
        Shows("clan flag [PAGE|new|contrast|similar|locked|saved]",
              "the flag editor, on one of its pages, 0 to 4, and what it says about a flag", ShowFlag),
        Shows("clan notices", "the settings, and how much the player hears of the clan", ShowNotices),
        Shows("clan home", "home, with a clan that has news", ShowTile),
        Shows("clan strip [soon|now]", "home, and the clan has a word: of a member, or about a date", ShowStrip),
        Shows("clan call", "home, and a member calls the clan into a room", ShowCall),
    };
}
}
