#include "UI/Home/HomeScreen.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Story/Camp.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Net/Rating.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/SheetFx.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/UiSound.h"
#include "Kit/UiTheme.h"
#include "Kit/WorldArt.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerOutfit.h"
#include "Services/Analytics.h"
#include "Services/Backend/IWalletService.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Home/HomeClan.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuGrade.h"
#include "UI/Modes/PlaySheet.h"
#include "UI/Music/TraxSheet.h"
#include "UI/News/NewsSheet.h"
#include "UI/Profile/NickSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Season/EventsSheet.h"
#include "UI/Settings/SettingsSheet.h"
#include "UI/Shop/ShopSheet.h"
#include "UI/Story/HowToSheet.h"

namespace Tornik::UI
{
using Services::MetaProgress;
namespace PlayerProfile = Services::PlayerProfile;
namespace PlayerProgress = Services::PlayerProgress;
using Services::SaveService;
using Services::ServiceLocator;

namespace
{
constexpr std::int64_t RevealStartMs = 350;
constexpr std::int64_t RevealStepMs = 90;
constexpr std::int64_t TileMs = 420;
constexpr std::int64_t EntranceStepMs = 110;
constexpr float PlateGap = 60;            // from its middle to the signs, panel units
constexpr Vec3 StageFront{0, -0.24f, -2}; // metres from the feet
constexpr const char* Away = "intro-off";

// What a new player finds shut until the training is done, in the order in which it opens.
constexpr std::array<std::string_view, 11> LockedTiles = {"events",     "shop",           "characters",    "clan",
                                                          "char-plate", "adventure-card", "friends-strip", "daily-chip",
                                                          "wheel-chip", "wallet",         "wallet-gem"};

constexpr std::int64_t PlateMs = 50;
constexpr float PlateSlack = 5; // panel units
constexpr std::array<std::string_view, 3> Chrome = {"menu__header", "menu__bottom", "rail"};
}

HomeScreen::HomeScreen(MenuContext& context) : _context(context), _root(*context.Root)
{
    UiTheme::Apply(&_root);
    HideAll();
    InitChips();
    InitFriends();
    InitFirstSteps();
    _clan = std::make_unique<HomeClan>(context, [this] { return _isCampMode; });
    if (context.OpenClan)
        Offer("clan", true, [this] { _clan->Open(); });
    Offer("play", false,
          [this]
          {
              if (PlayerProgress::RacesPlayed() == 0) // whatever else there is to play comes after it
                  _context.StartGuided("play");
              else
                  _context.Nav.Get<PlaySheet>()->Open();
          });
    Offer("adventure-card", true,
          [this]
          {
              if (GuidedFirst())
                  _context.StartGuided("adventure");
              else
                  _context.OpenStory();
          });
    Offer("profile", false,
          [this]
          {
              if (PlayerProfile::HasNick() && _context.OpenProfile)
                  _context.OpenProfile();
              else
                  _context.Nav.Get<NickSheet>()->Open([this] { RefreshProfile(); });
          });
    const auto toRoom = [this] { _context.Nav.Get<CharactersSheet>()->Open(PlayerProgress::SelectedElement()); };
    Offer("stage-hit", false,
          [this, toRoom]
          {
              if (_context.Mascot)
                  _context.Mascot->Poke();
              toRoom();
          });
    const auto toShop = [this] { _context.Nav.Get<ShopSheet>()->Open(); };
    for (const char* const way : {"characters", "char-plate"})
        Offer(way, true, toRoom);
    for (const char* const way : {"shop", "wallet", "wallet-gem"})
        Offer(way, true, toShop);
    Offer("guide", false, [this] { _context.Nav.Get<HowToSheet>()->Open(); });
    Offer("settings", false, [this] { _context.Nav.Get<SettingsSheet>()->Open(); });
    OfferSheet<EventsSheet>("events", &EventsSheet::Open);
    OfferSheet<EventsSheet>("steps-card", &EventsSheet::OpenGoals);
    OfferSheet<WheelSheet>("wheel-chip", &WheelSheet::OpenOrOutlook);
    OfferSheet<DailySheet>("daily-chip", &DailySheet::Open);
    OfferSheet<TraxSheet>("music", &TraxSheet::Open, false);
    OfferSheet<NewsSheet>("news", &NewsSheet::Open, false);
    InitNews();
    _root.On(Ui::EventKind::GeometryChanged,
             [this](Ui::UiEvent&) { _root.SetClass("home--narrow", Kit::IsNarrow(_root)); });
    _root.Every(PlateMs, [this] { PlaceNamePlate(); });
    if (auto* const wallet = ServiceLocator::TryGet<Services::Backend::IWalletService>())
    {
        _wallet = wallet->Changed().Subscribe([this] { RefreshWallet(); });
        wallet->Sync();
    }
}

HomeScreen::~HomeScreen() = default;

template <typename Sheet>
void HomeScreen::OfferSheet(std::string_view button, void (Sheet::*open)(), bool isLockable)
{
    if (auto* const sheet = _context.Nav.Get<Sheet>())
        Offer(button, isLockable, [sheet, open] { (sheet->*open)(); });
}

void HomeScreen::Offer(std::string_view button, bool isLockable, std::function<void()> act)
{
    auto* const found = _root.Find<Ui::Button>(button);
    if (!found)
        return;
    found->SetPickable(true);
    found->RemoveClass("focus-skip hidden");
    found->On(Ui::EventKind::Click,
              [this, name = std::string(button), isLockable, act = std::move(act)](Ui::UiEvent&)
              {
                  UiSound::Click();
                  if (!isLockable || !IsLocked(name))
                      act();
              });
}

// Some of them still tell something; they just can't be pressed.
void HomeScreen::HideAll() const
{
    for (const auto group : Chrome)
        if (auto* const element = _root.Find(group))
            for (auto* const button : element->All<Ui::Button>())
            {
                button->SetPickable(false);
                button->AddClass("focus-skip");
                button->SetClass("hidden", !button->HasClass("home__readout"));
            }
}

Ui::Element* HomeScreen::Offered(std::string_view button) const
{
    auto* const found = _root.Find(button);
    return found && found->IsPickable() && !found->HasClass("hidden") ? found : nullptr;
}

bool HomeScreen::IsLocked(std::string_view tile) const
{
    if (!_isCampMode)
        return false;
    _context.Toast(L::T("Antrenmandan sonra açılır"));
    Services::Analytics::Log("home_locked_tap", {{"tile", tile}});
    return true;
}

void HomeScreen::SetText(std::string_view label, std::string_view text) const
{
    Kit::SetText(_root, label, text);
}

void HomeScreen::SetHidden(std::string_view element, bool hidden) const
{
    Kit::SetHidden(_root, element, hidden);
}

void HomeScreen::SetChromeVisible(bool visible)
{
    for (const auto group : Chrome)
        SetHidden(group, !visible);
    SetHidden("stage-hit", !visible);
    MenuGrade::SetActive(visible);
}

// It lies on the front of the stage, wherever that is in a window of this shape, and above the signs along the edge.
void HomeScreen::PlaceNamePlate() const
{
    auto* const plate = _root.Find("char-plate");
    const auto* const camera = _context.Camera ? _context.Camera->Get<Camera>() : nullptr;
    if (!plate || !plate->IsShown() || !camera || !_context.Mascot)
        return;
    const auto place = _root.Panel()->FromWorld(*camera, _context.Mascot->Feet() + StageFront);
    if (!place)
        return;
    const Ui::Element& around = *plate->Parent(); // which may still be on its way in
    Vec2 local = around.Parent()->ToLocal(*place) - Vec2{around.LayoutRect().X, around.LayoutRect().Y};
    if (const auto* const signs = around.FindClass("home__places"))
        local.Y = std::min(local.Y, signs->LayoutRect().Y - PlateGap);
    const Rect now = plate->LayoutRect();
    if (std::abs(now.X - local.X) < PlateSlack && std::abs(now.Y - local.Y) < PlateSlack)
        return; // the camera only breathes
    plate->Set(&Ui::Style::Left, local.X);
    plate->Set(&Ui::Style::Top, local.Y);
}

void HomeScreen::PrepareEntrance()
{
    SetChromeVisible(true);
    for (const auto group : Chrome)
        if (auto* const element = _root.Find(group))
            element->AddClass(Away);
    SetHidden("stage-hit", true);
}

void HomeScreen::PlayEntrance()
{
    SetChromeVisible(true);
    std::int64_t at = 0;
    for (const auto group : Chrome)
    {
        if (auto* const element = _root.Find(group))
            element->After(at, [element] { element->RemoveClass(Away); });
        at += EntranceStepMs;
    }
}

void HomeScreen::RefreshAll()
{
    RefreshCampMode();
    RefreshWallet();
    RefreshShopBadge();
    RefreshEventsBadge();
    RefreshNewsDot();
    RefreshFriends();
    _clan->Refresh();
    RefreshAdventureCard();
}

void HomeScreen::RefreshCampMode()
{
    const auto& state = SaveService::State();
    const auto& config = MetaProgress::Config();
    _isCampMode = Core::Meta::FirstLaunch::HomeCampMode(state, _context.CampOn(), config.HomeFirst);
    SetText("play-text", L::T(!_isCampMode                       ? "OYNA"
                              : Core::Meta::Camp::Started(state) ? "ANTRENMANA DEVAM"
                                                                 : "ANTRENMAN"));
    if (auto* const play = _root.Find("play"))
        play->SetClass("menu__play--camp", _isCampMode);
    for (const auto tile : LockedTiles)
        if (auto* const found = _root.Find(tile))
            found->SetClass("home__locked", _isCampMode);
    for (const char* const name : {"profile-tier", "profile-league", "adventure-star"})
        SetHidden(name, _isCampMode);
}

bool HomeScreen::RevealIfDue()
{
    auto& state = SaveService::State();
    if (!Core::Meta::FirstLaunch::RevealDue(state, _context.CampOn(), MetaProgress::Config().HomeFirst))
        return false;
    state.HomeRevealed = true;
    SaveService::Save();
    Services::Analytics::Log("home_reveal");
    RevealTiles();
    return true;
}

void HomeScreen::RevealTiles() const
{
    std::int64_t at = RevealStartMs;
    for (const auto name : LockedTiles)
    {
        Ui::Element* const tile = _root.Find(name);
        if (!tile || tile->HasClass("hidden"))
            continue;
        tile->AddClass("home__reveal");
        tile->After(at,
                    [tile]
                    {
                        tile->AddClass("home__reveal-anim");
                        tile->RemoveClass("home__reveal");
                    });
        tile->After(at + TileMs, [tile] { tile->RemoveClass("home__reveal-anim"); });
        at += RevealStepMs;
    }
}

// ---- Who one is

void HomeScreen::InitSelection()
{
    auto& state = SaveService::State();
    Core::Meta::CharacterUnlocks::SyncFromProgress(state);
    const Core::Element element = PlayerProgress::SelectedElement();
    const bool isUnlocked = Core::Meta::CharacterUnlocks::IsUnlocked(state, static_cast<std::int32_t>(element));
    Select(isUnlocked ? element : Core::Element::Water, false);
}

void HomeScreen::Select(Core::Element element, bool hop)
{
    PlayerProgress::SetSelectedElement(element);
    if (hop)
        UiSound::Click();
    if (_context.Mascot)
    {
        const Runner::RunnerOutfit outfit = Runner::RunnerOutfit::OfPlayer(element);
        _context.Mascot->SetElement(element, Services::ElementThemes::Shared().Get(element));
        _context.Mascot->SetCosmetics(outfit.Ids, outfit.Tints);
        if (hop)
            _context.Mascot->ShowOff();
        else
            _context.Mascot->Entrance();
    }
    RefreshProfile();
}

void HomeScreen::RefreshProfile()
{
    const auto& state = SaveService::State();
    const auto element = PlayerProgress::SelectedElement();
    SetText("profile-nick", PlayerProfile::HasNick() ? PlayerProfile::Nick() : L::T("Adını yaz") + " ›");
    SetText("profile-tier", LeagueText::Line(state.Rating));
    WorldArt::Swap(_root.Find("profile-league"), _emblemClass,
                   LeagueText::Emblem(Core::Net::Rating::LeagueOf(state.Rating)));
    for (const char* const face : {"profile-face", "characters-face"})
        Portrait::SetFace(_root.Find(face), static_cast<std::int32_t>(element));
    SetText("char-plate-name", L::Upper(Services::ElementThemes::DefaultFor(element).CharacterName));
}

// ---- What one has

void HomeScreen::RefreshWallet()
{
    const auto wallet = MetaProgress::Wallet();
    SetText("wallet-coins", L::Number(wallet.Coins()));
    SetText("wallet-gems", L::Number(wallet.Gems()));
    RefreshProfile();
    RefreshWheelChip();
    RefreshDailyChip();
}

void HomeScreen::FlyReward(const Ui::Element* from, std::int32_t count, bool gem)
{
    SheetFx::FlyCoins(&_root, from, _root.Find(gem ? "wallet-gems" : "wallet-coins"), count, gem,
                      [this]
                      {
                          UiSound::Reward();
                          RefreshWallet();
                      });
    if (_context.Mascot)
        _context.Mascot->Cheer();
}
}
