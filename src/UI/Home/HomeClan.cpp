#include "UI/Home/HomeClan.h"

#include <algorithm>

#include "Base/Dates.h"
#include "Base/Text.h"
#include "Core/Clan/ClanView.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Engine/Clock.h"
#include "Engine/Device/Preferences.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Services/Backend/IClanService.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Services/TryOrWarn.h"
#include "UI/Clan/ClanSelf.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/NowPlayingStrip.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using Services::ServiceLocator;
using Services::Backend::IClanService;

namespace
{
constexpr std::int32_t MostCounted = 9;
constexpr std::int64_t FollowMs = 250;
constexpr std::int64_t LookMs = 60'000; // for what nobody tells: being let in, or removed, and another flag
constexpr std::int64_t EnterMs = 16;
constexpr std::int64_t LeastWakeMs = 1000;
constexpr std::int64_t AfterWakeMs = 500;
constexpr float LeastShare = 0.3f; // of the screen's width
constexpr float Above = 12;
constexpr float Beside = 16;

// The latest reminders that were shown, with a space between them. A date has three at most, and a clan one date.
constexpr std::string_view Seen = "clan_meets_seen";
constexpr std::size_t MostSeen = 12;

std::vector<std::string> SeenReminders()
{
    return Text::Split(Preferences::Default().Text(Seen), ' ');
}

void MarkSeen(const std::string& reminder)
{
    auto seen = SeenReminders();
    seen.push_back(reminder);
    if (seen.size() > MostSeen)
        seen.erase(seen.begin(), seen.end() - MostSeen);
    Services::TryOrWarn("HomeClan: randevu isareti yazilamadi",
                        [&]
                        {
                            Preferences::Default().Set(Seen, Text::Join(seen, " "));
                            Preferences::Default().Save();
                        });
}
}

HomeClan::HomeClan(MenuContext& context, std::function<bool()> isLocked)
    : _context(context), _isLocked(std::move(isLocked)), _root(*context.Root),
      _safe(_root.Find("safe") ? *_root.Find("safe") : _root),
      _strip({.IsIdle = [this] { return IsIdle(); },
              .WasShown = [](const std::string& key) { return std::ranges::count(SeenReminders(), key) > 0; },
              .MarkShown = MarkSeen})
{
    if (auto* const art = _root.Find("clan-art"))
    {
        _flag = art->Add<ClanFlagView>(true);
        _flag->AddClass("home__clan-flag hidden");
    }
    _nav = {context.Sight.Whenever(
                [this]
                {
                    Refresh();
                    CheckMeet();
                }),
            context.Nav.SheetOpened.Subscribe([this](MenuSheet&) { HideStrip(); })};
    _look = _root.Every(LookMs,
                        [this]
                        {
                            if (IsIdle())
                                Ask();
                        });
    Follow();
}

void HomeClan::Follow()
{
    auto clans = ServiceLocator::TryGetShared<IClanService>();
    if (clans == _clans)
        return;
    _clans = std::move(clans);
    _told = {};
    HideStrip(); // that was another clan's
    if (_clans)
    {
        _told = {_clans->Changed().Subscribe(
                     [this]
                     {
                         Refresh();
                         CheckMeet();
                     }),
                 _clans->News().Subscribe([this](const ClanNewsItem& item) { Tell(item); })};
        Ask();
    }
}

void HomeClan::Ask() const
{
    if (_clans && Core::Meta::ModeLocks::LeagueOpen(Services::SaveService::State()))
        _clans->Refresh([](const std::optional<ClanView>&) {});
}

const ClanView* HomeClan::View() const
{
    return _clans && Core::Meta::ModeLocks::LeagueOpen(Services::SaveService::State()) ? _clans->Current() : nullptr;
}

bool HomeClan::IsIdle() const
{
    return !_isLocked() && _context.Sight.IsSeen();
}

// ---- The tile

void HomeClan::Open() const
{
    if (!Core::Meta::ModeLocks::LeagueOpen(Services::SaveService::State()))
        _context.Toast(L::T("Lig açılınca klanlar da açılıyor"));
    else if (_context.OpenClan)
        _context.OpenClan(ClanPage::Start);
}

void HomeClan::Refresh()
{
    Follow();
    const ClanView* const view = View();
    if (view)
        ClanSelf::Remember(*view);
    const bool isMember = view && view->InClan();
    const bool hasFlag = isMember && view->Clan && !view->Clan->Flag.empty();
    if (_flag)
    {
        if (hasFlag)
            _flag->SetCode(view->Clan->Flag);
        _flag->SetClass("hidden", !hasFlag);
    }
    if (auto* const tile = _root.Find("clan"))
        tile->SetClass("home__clan--flag", hasFlag);

    const ClanChestRow* const chest = isMember ? view->ClaimableChest() : nullptr;
    const std::int32_t unread = isMember ? _clans->Unread() : 0;
    SetBadge(_isLocked() ? 0 : std::max(unread, chest ? 1 : 0), chest != nullptr);
    if (chest)
        OfferChest(chest->Week);
}

void HomeClan::SetBadge(std::int32_t count, bool pulse) const
{
    auto* const badge = _root.Find<Ui::Label>("clan-badge");
    Kit::SetBadge(badge, count, pulse);
    if (badge && count > MostCounted)
        badge->SetText(std::to_string(MostCounted) + "+");
}

void HomeClan::OfferChest(std::int32_t week)
{
    if (week == _offeredChest || !_context.OpenClan || !IsIdle())
        return;
    _offeredChest = week;
    _context.OpenClan(ClanPage::Chest);
}

// ---- The line below the header

void HomeClan::Tell(const ClanNewsItem& item)
{
    if (View() && _strip.Told(item, Clock::Frame().Real))
        DrawStrip();
}

void HomeClan::CheckMeet()
{
    _wake.Cancel();
    const ClanView* const view = View();
    if (!view || !view->InClan() || !view->Meet)
        return;
    const std::int64_t now = Dates::NowMs();
    if (_strip.CheckMeet(*view->Meet, view->MyCid, ClanSelf::IdIn(*view), now, Clock::Frame().Real))
        DrawStrip();
    if (const std::int64_t next = ClanHomeStrip::NextWake(*view->Meet, now); next > 0)
        _wake = _root.After(std::max(LeastWakeMs, next - now + AfterWakeMs), [this] { CheckMeet(); });
}

void HomeClan::DrawStrip()
{
    if (_line)
        _line->Remove();
    _follow.Cancel();
    const auto& strip = _strip.Showing();
    if (!strip)
        return;
    const ClanView* const view = View();
    const std::int64_t now = Dates::NowMs();
    const ClanStripGo go =
        view ? ClanHomeStrip::Go(*strip, view->Meet ? &*view->Meet : nullptr, ClanSelf::IdIn(*view), now)
             : ClanStripGo::Open;
    _line = Kit::Box(_safe, "hcs hcs--off");
    _line->SetName("clan-strip");
    if (_context.NowPlaying) // lies in the same place
        _context.NowPlaying->MakeRoom();
    auto* const flag = _line->Add<ClanFlagView>();
    flag->AddClass("hcs__flag");
    flag->SetCode(view && view->Clan ? view->Clan->Flag : std::string());
    Kit::Text(*_line, ClanHomeStrip::Text(*strip, now), "hcs__text")->SetMarkup(true);
    if (_context.OpenClan)
        Kit::Button(*_line,
                    L::T(go == ClanStripGo::Join    ? "KATIL"
                         : go == ClanStripGo::Build ? "ODAYI KUR"
                                                    : "KLANA GİT"),
                    go == ClanStripGo::Open ? KitColor::Sky : KitColor::Mint, "hcs__go", [this, go] { Go(go); });
    PlaceStrip();
    _line->After(EnterMs, [line = _line.Get()] { line->RemoveClass("hcs--off"); });
    _follow = _root.Every(FollowMs,
                          [this]
                          {
                              if (_strip.Tick(Clock::Frame().Real))
                                  DrawStrip();
                              else
                                  PlaceStrip();
                          });
}

void HomeClan::HideStrip()
{
    _strip.Clear();
    DrawStrip();
}

void HomeClan::Go(ClanStripGo go)
{
    HideStrip();
    _context.OpenClan(go == ClanStripGo::Open ? ClanPage::Start : ClanPage::Meet);
}

// Between what the header has on its left and on its right, if that is enough, else in the middle; and below whatever
// else has come up there.
void HomeClan::PlaceStrip() const
{
    const auto find = [this](std::string_view name) -> std::optional<Rect>
    {
        const auto* const element = _root.Find(name);
        const bool isThere = element && element->IsShown() && element->WorldRect().Width > 0;
        return isThere ? std::optional(element->WorldRect()) : std::nullopt;
    };
    const Rect safe = _safe.WorldRect();
    const auto profile = find("profile"), wallet = find("home-wallet"), friends = find("friends-strip");
    if (!_line || !profile || !wallet || !(safe.Width > 0))
        return; // once the home screen has its places
    float left = profile->Right();
    float right = std::min(wallet->X, friends ? friends->X : wallet->X);
    if (right - left < LeastShare * safe.Width)
    {
        const auto tile = find("clan");
        left = tile ? tile->Right() : profile->X;
        right = safe.Right() - (left - safe.X);
        if (right - left < LeastShare * safe.Width)
        {
            left = profile->X;
            right = wallet->Right();
        }
    }
    float top = std::max(profile->Bottom(), wallet->Bottom());
    for (const auto card : {"ops-card", "invite-card", "rejoin-card"})
        if (const auto other = find(card))
            top = std::max(top, other->Bottom());
    const Vec2 place = _safe.ToLocal(Vec2{left, top});
    _line->Set(&Ui::Style::Left, place.X + Beside);
    _line->Set(&Ui::Style::Top, place.Y + Above);
    _line->Set(&Ui::Style::Width, std::max(right - left - 2 * Beside, 0.0f));
}
}
