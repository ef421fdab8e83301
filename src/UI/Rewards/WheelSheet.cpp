#include "UI/Rewards/WheelSheet.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Base/Format.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/Painted/WheelDisc.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/CupText.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/WheelText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Services/Analytics.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/PlaySheet.h"

namespace Tornik::UI
{
using namespace Services;
using namespace Services::Backend;
using Audio::SfxKind;
using Core::Meta::WheelNextKind;
namespace RewardWheel = Core::Meta::RewardWheel;

namespace
{
constexpr double WaitSeconds = 25; // for the backend
constexpr double TickGap = 0.045;  // seconds between two sounds
constexpr double TouchGap = 0.11;
constexpr std::int64_t CoinMs = 440; // until what was collected has landed
constexpr std::int64_t CollectMs = 620;
constexpr std::int32_t CoinsEach = 100; // that fly
constexpr std::int32_t GemsToFly = 6;

double Now()
{
    return Clock::Frame().Real;
}

std::string WonText(const Core::Meta::WheelReward& reward)
{
    return WheelText::Won(reward, ItemNames::Name(reward.Item));
}
}

WheelSheet::WheelSheet(MenuContext& context) : MenuSheet(context, "wheel-sheet")
{
    if (!SheetElement())
        return;
    if (auto* const holder = Find("wheel-holder"))
    {
        _disc = holder->Insert<WheelDisc>(0);
        holder->Add<WheelPointer>(); // over the rim
        holder->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { PlaceGlow(); });
    }
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
    BindBack("wheel-back");
    OnClick("wheel-spin", [this] { Press(); });
    OnClick("wheel-odds", [this] { OpenOdds(); });
    OnClick("wheel-odds-ok", [this] { SheetFx::Close(Find("wheel-oddsheet")); });
    OnClick("wheel-guide", [this] { OpenGuide(); });
    OnClick("wheel-guide-ok", [this] { SheetFx::Close(Find("wheel-guidesheet")); });
}

bool WheelSheet::Blocking() const
{
    return _phase == Phase::Spinning || _phase == Phase::Landing || _phase == Phase::Halting;
}

void WheelSheet::Back()
{
    if (Blocking())
        return;
    for (const char* const layer : {"wheel-oddsheet", "wheel-guidesheet"})
        if (auto* const open = Find(layer); open && !open->HasClass("hidden"))
        {
            UiSound::Click();
            SheetFx::Close(open);
            return;
        }
    MenuSheet::Back();
}

void WheelSheet::Hide()
{
    _motion.Cancel();
    _phase = Phase::Idle;
    SetHidden("wheel-oddsheet", true);
    SetHidden("wheel-guidesheet", true);
    MenuSheet::Hide();
    if (Context.Home)
        Context.Home->RefreshAll();
}

// ---- Which wheel

bool WheelSheet::Open(const PendingWheel* wanted)
{
    const auto& state = SaveService::State();
    const PendingWheel* wheel =
        wanted && !RewardWheel::Opening(state) ? RewardWheel::FindBySource(state, wanted->Src, wanted->Ref) : nullptr;
    wheel = wheel ? wheel : RewardWheel::Next(state);
    if (!SheetElement() || !wheel)
        return false;
    Load(*wheel, state.WheelSlices);
    Analytics::Log("wheel_view", {{"tier", _wheel.Tier}, {"src", _wheel.Src}, {"count", RewardWheel::Count(state)}});
    ListenTo<IWalletService>([this] { Follow(); });
    Show();
    return true;
}

void WheelSheet::OpenOrOutlook()
{
    if (Open() || !SheetElement())
        return;
    LoadOutlook();
    constexpr std::array<std::string_view, 4> Kinds = {"Pending", "LeagueLocked", "Earning", "WeekDone"};
    Analytics::Log(
        "wheel_outlook",
        {{"kind", Kinds[static_cast<std::size_t>(_next->Kind)]}, {"stars", _next->Stars}, {"target", _next->Target}});
    ListenTo<IWalletService>([this] { Follow(); });
    Show();
}

void WheelSheet::Load(const PendingWheel& wheel, const RewardWheel::Slices& all)
{
    _wheel = wheel;
    _next.reset();
    _phase = Phase::Idle;
    _motion.Cancel();
    _slices = RewardWheel::SlicesOf(all, wheel.Tier);
    _angle = 0;
    _slice = -1;
    ShowSlices();
    if (_disc)
        _disc->SetRotation(0);
    SheetElement()->RemoveClass("wheel--next");
    SetHidden("wheel-oddsheet", true);
    SetHidden("wheel-guidesheet", true);
    SetHidden("wheel-hub", false);
    SetHidden("wheel-promise", false);
    if (auto* const prize = Find("wheel-prize"))
        prize->RemoveClass("wheel__prize--in");
    ShowTier(wheel.Tier);
    SetText("wheel-source", WheelText::Source(&wheel));
    ShowButton("ÇEVİR");
    const std::int32_t others = RewardWheel::Count(SaveService::State()) - 1;
    ShowText("wheel-note", _slices.empty() ? L::T("Çark bilgisi için internet gerekiyor")
                           : others > 0    ? L::N("{0} çark daha seni bekliyor", others)
                                           : std::string());
    ShowBalance();
}

void WheelSheet::LoadOutlook()
{
    const auto& state = SaveService::State();
    const auto next = Core::Meta::WheelOutlook::Of(state, MetaProgress::Week(), MetaProgress::Config());
    Load({.Id = {}, .Src = {}, .Ref = {}, .Tier = next.Tier}, WheelText::SlicesOf(next.Tier));
    _next = next;
    SheetElement()->AddClass("wheel--next");
    const bool isLocked = next.Kind == WheelNextKind::LeagueLocked;
    SetText("wheel-source", next.Kind == WheelNextKind::WeekDone ? L::T("Bu haftanın çarkları alındı")
                            : isLocked ? L::F("Lig {0} yarış sonra açılır", next.RacesToLeague)
                                       : L::F("Lig'de bu hafta {0} / {1}★", next.Stars, next.Target));
    ShowButton(isLocked                              ? "MACERA'DA YARIŞ"
               : next.Kind == WheelNextKind::Earning ? "LİG'DE YARIŞ"
                                                     : "TAMAM",
               next.Kind == WheelNextKind::WeekDone);
    ShowText("wheel-note", isLocked ? L::F("Lig'de haftada {0}★: {1}", next.Target, WheelText::Name(next.Tier))
                                    : L::F("Yeni haftaya {0}", CupText::Left(MetaProgress::Week(), false)));
}

bool WheelSheet::LoadNext()
{
    const auto& state = SaveService::State();
    const PendingWheel* const next = RewardWheel::Next(state);
    if (next)
        Load(PendingWheel(*next), state.WheelSlices);
    return next;
}

// Whoever opens it as the game starts is here before the wheels are.
void WheelSheet::Follow()
{
    if (IsOpen() && _phase == Phase::Idle && (_next || _slices.empty()))
        LoadNext();
}

// ---- The main button

void WheelSheet::Press()
{
    if (_next)
        GoOn();
    else if (_phase == Phase::Won)
        Collect();
    else if (_phase == Phase::Idle)
        Spin();
}

void WheelSheet::GoOn()
{
    const bool races = _next->Kind == WheelNextKind::LeagueLocked || _next->Kind == WheelNextKind::Earning;
    Hide();
    if (auto* const modes = Context.Nav.Get<PlaySheet>(); races && modes)
        modes->StartLeague("wheel");
}

void WheelSheet::Spin()
{
    _reply.reset();
    _revealed.erase(_wheel.Id); // it came back: then it wasn't opened
    _phase = Phase::Spinning;
    _turn = WheelTurn::Spin(_angle, Now());
    HideButton();
    ShowText("wheel-note", {});
    _motion = SheetElement()->Every(1, [this] { Step(); });
    const auto opened = [this, alive = Ref<Ui::Element>(SheetElement()), wheel = _wheel,
                         spin = ++_spin](OpenStatus status, const std::optional<OpenReply>& reply)
    {
        if (alive)
            Opened(wheel, spin, status, reply);
    };
    if (auto* const wallet = ServiceLocator::TryGet<IWalletService>())
        wallet->OpenWheel(_wheel, opened);
    else
        opened(OpenStatus::Offline, std::nullopt);
}

// Answers come late, twice, or when another wheel is shown. A prize is told once, a failure only to who still waits.
void WheelSheet::Opened(const PendingWheel& wheel, std::int32_t spin, OpenStatus status,
                        const std::optional<OpenReply>& reply)
{
    const bool isShown = IsOpen() && !_next && wheel.Id == _wheel.Id;
    if (status != OpenStatus::Ok || !reply)
    {
        if (!isShown || spin != _spin || _phase != Phase::Spinning || _reply)
            return;
        _phase = Phase::Halting;
        _turn = WheelTurn::Halt(_angle, Now());
        _failure = status;
        return;
    }
    if (!_revealed.insert(wheel.Id).second)
        return;
    if (!isShown)
    {
        Context.Toast(WonText(reply->Reward));
        return;
    }
    _reply = reply;
    if (_phase != Phase::Spinning)
        Land(true); // the player was told that it failed
}

void WheelSheet::Step()
{
    const double now = Now();
    const bool isStill = MotionSettings::Reduced();
    if (!isStill)
        Turn(_turn.At(now));
    if (_phase == Phase::Spinning)
    {
        if (_reply && (isStill || _turn.Since(now) >= WheelTurn::LeastSpin))
            Land(isStill);
        else if (!_reply && _turn.Since(now) > WaitSeconds)
        {
            _phase = Phase::Halting;
            _turn = WheelTurn::Halt(_angle, now);
            _failure = OpenStatus::Offline;
        }
    }
    else if (isStill || _turn.IsOver(now))
    {
        _motion.Cancel();
        if (_phase == Phase::Landing)
            Reveal();
        else if (_phase == Phase::Halting)
            Fail(_failure);
    }
}

void WheelSheet::Land(bool atOnce)
{
    if (!_reply->Slices.empty() && _reply->Slices != _slices)
    {
        _slices = _reply->Slices;
        ShowSlices();
    }
    const std::int32_t won = std::clamp(_reply->Reward.Slice, 0, std::max<std::int32_t>(std::ssize(_slices) - 1, 0));
    _reply->Reward.Slice = won;
    const float rest = RewardWheel::RestAngle(_slices, won, RewardWheel::LandingPoint(_wheel.Id));
    if (!atOnce)
    {
        _phase = Phase::Landing;
        _turn = WheelTurn::Land(_angle, Now(), rest);
        return;
    }
    _motion.Cancel();
    Turn(rest);
    Reveal();
}

void WheelSheet::Turn(float angle)
{
    _angle = angle;
    if (_disc)
        _disc->SetRotation(angle);
    const std::int32_t slice = RewardWheel::SliceAt(_slices, angle);
    const double gap = Now() - _tickAt;
    if (std::exchange(_slice, slice) == slice || gap < TickGap)
        return;
    _tickAt = Now();
    UiSound::Play(SfxKind::Click, 0.45f, slice % 2 == 0 ? 1.05f : 1.15f);
    if (gap >= TouchGap && _phase == Phase::Landing)
        Haptics::Play(HapticCueId::UiTouch);
}

std::string WheelSheet::Describe() const
{
    constexpr std::array<std::string_view, 6> Names = {"Idle", "Spinning", "Landing", "Halting", "Won", "Collected"};
    return Format("phase {0} under {1} target {2} angle {3:0.0} reduced {4}", Names[static_cast<std::size_t>(_phase)],
                  RewardWheel::SliceAt(_slices, _angle), _reply ? _reply->Reward.Slice : -1, std::fmod(_angle, 360.0f),
                  Services::MotionSettings::Reduced() ? 1 : 0);
}

void WheelSheet::Reveal()
{
    _phase = Phase::Won;
    const auto& reward = _reply->Reward;
    if (_disc)
        _disc->SetHighlight(reward.Slice);
    ShowPrize(reward);
    SetHidden("wheel-hub", true);
    SetHidden("wheel-promise", true);
    if (auto* const prize = Find("wheel-prize"))
        prize->AddClass("wheel__prize--in");
    SetText("wheel-source", WonText(reward));
    ShowButton(RewardWheel::Next(SaveService::State()) ? "SIRADAKİ" : "TOPLA", true);
    ShowText("wheel-note", reward.Dup                             ? L::T("Bu dilimin eşyaları sende: Taç'a döndü")
                           : reward.Kind == RewardWheel::Cosmetic ? L::T("Karakter ekranında giyebilirsin")
                                                                  : std::string());
    UiSound::Play(_reply->Tier < RewardWheel::Gold ? SfxKind::Badge : SfxKind::ResultFirst);
    Haptics::Play(HapticCueId::UiSuccess);
    if (Context.Mascot)
        Context.Mascot->Cheer();
    Analytics::Log("wheel_open", {{"tier", _reply->Tier},
                                  {"kind", reward.Kind},
                                  {"amount", reward.Amount},
                                  {"item", reward.Item},
                                  {"dup", reward.Dup},
                                  {"replay", _reply->Replay}});
}

void WheelSheet::Collect()
{
    _phase = Phase::Collected;
    const auto& reward = _reply->Reward;
    HideButton();
    const bool isGems = reward.Kind == RewardWheel::Gems;
    if (isGems || reward.Kind == RewardWheel::Coins)
        SheetFx::FlyCoins(Context.Root.Get(), Find("wheel-prize"), Find(isGems ? "wheel-gem-pill" : "wheel-coin-pill"),
                          isGems ? GemsToFly : reward.Amount / CoinsEach, isGems);
    else if (reward.Kind == RewardWheel::Crowns)
        SheetFx::Nudge(Find("wheel-crown-pill"));
    SheetElement()->After(CoinMs,
                          [this]
                          {
                              UiSound::Reward();
                              ShowBalance();
                          });
    SheetElement()->After(CollectMs,
                          [this, wheel = _wheel.Id]
                          {
                              if (IsOpen() && wheel == _wheel.Id && !LoadNext())
                                  Hide();
                          });
}

void WheelSheet::Fail(OpenStatus status)
{
    _phase = Phase::Idle;
    ShowButton("ÇEVİR");
    if (status == OpenStatus::Gone)
    {
        Context.Toast(L::T("Bu çark açılmış"));
        if (!LoadNext())
            Hide();
        return;
    }
    const bool isOffline = status == OpenStatus::Offline;
    ShowText("wheel-note",
             L::T(isOffline ? "İnternet yok. Çarkın seni bekliyor." : "Şu an açılmadı. Biraz sonra dene."));
    Analytics::Log("wheel_fail", {{"tier", _wheel.Tier}, {"why", isOffline ? "Offline" : "Refused"}});
}
}
