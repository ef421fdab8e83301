#include "UI/Characters/CharactersSheet.h"

#include <algorithm>
#include <utility>

#include "Core/Levels/LevelRef.h"
#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Story/StoryMap.h"
#include "Kit/FocusNavigator.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/CharacterRoomSet.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerOutfit.h"
#include "Services/Analytics.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/LookDrawer.h"
#include "UI/Characters/LookSlots.h"
#include "UI/Characters/LookTools.h"
#include "UI/Characters/RoomQuestion.h"
#include "UI/Characters/SkillShow.h"
#include "UI/Characters/SkillTry.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Home/HomeSets.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/MenuStage.h"
#include "UI/Story/StoryMapScreen.h"

namespace Tornik::UI
{
using Services::Analytics;
using Services::SaveService;
using Services::Audio::SfxKind;
namespace CharacterUnlocks = Core::Meta::CharacterUnlocks;
namespace PlayerProgress = Services::PlayerProgress;

namespace
{
constexpr std::int64_t SlideMs = 300; // until its parts are in place
constexpr std::int64_t LandMs = 400;  // until a character that drops in stands
constexpr std::int64_t TryMs = 650;   // until the room has come in
constexpr float Backwards = 180;      // degrees, to show what is on its back

Services::ElementTheme ThemeOf(Core::Element element)
{
    return Services::ElementThemes::Shared().Get(element);
}
}

CharactersSheet::CharactersSheet(MenuContext& context)
    : MenuSheet(context, "chars-sheet"), _pictures(context, SheetElement()),
      _counter(context, SheetElement(), [this] { Follow(); }), _turn(context, Find("room-drag"))
{
    if (!SheetElement())
        return;
    _question = std::make_unique<RoomQuestion>(*SheetElement());
    _drawer = std::make_unique<LookDrawer>(context, *this, *SheetElement());
    _tools = std::make_unique<LookTools>(context, *this, *SheetElement());
    _skill = std::make_unique<SkillShow>(context, *this, *SheetElement());
    _try = std::make_unique<SkillTry>(*this, *SheetElement());
    BuildSlots();
    BuildRoster();
    BindBack("room-back");
    OnClick("room-main", [this] { IsLocked() ? AskToOpen() : Choose(); });
    OnClick("room-path",
            [this]
            {
                const std::int32_t world = CharacterUnlocks::RequiredWorld(Who());
                if (auto* const map = Context.Nav.Get<StoryMapScreen>(); map && world >= 0)
                    map->OpenWorld(world);
            });
    OnClick("room-album",
            [this]
            {
                if (auto* const album = Context.Nav.Get<AlbumSheet>())
                    album->Open();
            });
    _turn.Tapped = [this]
    {
        if (Context.Mascot)
            Context.Mascot->Poke();
    };
    _turn.Facing = [this]
    {
        if (_skill->IsRunning())
            return SkillShow::Facing;
        return _drawer->Slot() == static_cast<std::int32_t>(Core::Meta::CosmeticSlot::Back) ? Backwards : 0.0f;
    };
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&) { SafeAreaPadding::DrawIn(Find("room-safe")); });
}

CharactersSheet::~CharactersSheet() = default;

Ui::Element* CharactersSheet::CardTarget() const
{
    return SheetElement() ? SheetElement()->FindClass("room__try-open") : nullptr;
}

bool CharactersSheet::TeachingBusy() const
{
    return SheetElement() && (_skill->IsRunning() || _try->IsRunning());
}

bool CharactersSheet::IsLocked() const
{
    return !CharacterUnlocks::IsUnlocked(SaveService::State(), Who());
}

// ---- In and out

void CharactersSheet::Open(Core::Element who)
{
    if (!SheetElement())
        return;
    Analytics::Log("room_view", {{"character", static_cast<std::int32_t>(who)}});
    ListenTo<Services::Backend::IWalletService>([this] { Follow(); });
    MenuSheet::Show();
    Enter(who);
}

void CharactersSheet::OpenTry()
{
    Open(PlayerProgress::SelectedElement());
    if (SheetElement())
        _trying = SheetElement()->After(TryMs, [this] { _try->Start(false, true); });
}

// What was bought may be the player's though no answer came. One that does come lets the character in by itself.
void CharactersSheet::Follow()
{
    if (!IsOpen() || IsCovered()) // the character stands somewhere else
        return;
    RefreshPurses();
    if (_isShownLocked && !IsLocked() && !_counter.IsBusy())
        return Show(_shown, true);
    RefreshRoster();
    RefreshChoice();
    _drawer->Follow();
}

void CharactersSheet::Resume()
{
    Enter(_shown);
}

void CharactersSheet::Enter(Core::Element who)
{
    if (Context.Stage)
        Context.Stage->EnterRoom();
    _turn.Begin();
    Show(who, false);
    RefreshPurses();
}

void CharactersSheet::Back()
{
    UiSound::Click();
    if (_skill->IsRunning())
        _skill->Stop();
    else if (_try->IsRunning())
        _try->Stop();
    else if (_question->IsOpen())
        _question->Close();
    else if (_drawer->IsOpen())
        _drawer->Close();
    else
        Hide();
}

void CharactersSheet::Hide()
{
    if (SheetElement())
    {
        _trying.Cancel();
        _skill->Stop();
        _try->Stop();
        _question->Close();
        _drawer->Drop();
        _pictures.Clear();
        _turn.End();
        SaveService::Save();
    }
    MenuSheet::Hide();
}

// ---- Who is shown

void CharactersSheet::Show(Core::Element who, bool dropsIn)
{
    _trying.Cancel();
    _skill->Stop();
    _try->Stop();
    if (std::exchange(_shown, who) != who)
        _tools->ForgetRoll();
    _isShownLocked = IsLocked();
    if (_isShownLocked)
        _drawer->Drop();
    if (Context.Sets)
        Context.Sets->Room().Show(who, ThemeOf(who).Primary, dropsIn);
    if (auto* const mascot = Context.Mascot.Get())
    {
        mascot->SetElement(who, ThemeOf(who));
        Dress();
        if (dropsIn)
        {
            mascot->DropIn(1.4f, 0.42f, true);
            SheetElement()->After(LandMs, [] { UiSound::Play(SfxKind::Land); });
        }
        else
            mascot->Entrance();
    }
    Frame();
    RefreshIdentity();
    RefreshBoard();
    RefreshRoster();
    RefreshChoice();
    _drawer->Refresh();
}

void CharactersSheet::LookChanged()
{
    SaveService::MarkDirty();
    Dress();
    RefreshBoard();
    _drawer->Refresh();
}

// It rides or flies only while that is what the player chooses.
void CharactersSheet::Dress()
{
    auto* const mascot = Context.Mascot.Get();
    if (!mascot)
        return;
    const bool isLocked = IsLocked();
    const auto outfit = isLocked ? Runner::RunnerOutfit{} : Runner::RunnerOutfit::OfPlayer(_shown);
    mascot->SetDim(isLocked);
    mascot->SetCosmetics(outfit.Ids, outfit.Tints);
    mascot->ShowFlyer(_drawer->Slot() == LookSlots::Flyer ? outfit.Flyer : std::string());
    mascot->ShowVehicle(_drawer->Slot() == LookSlots::Vehicle ? outfit.Vehicle : std::string());
    if (Context.Room)
        Context.Room->Remeasure();
}

void CharactersSheet::Frame() const
{
    if (!Context.Room)
        return;
    if (_drawer->IsOpen())
        Context.Room->Frame(LookSlots::Of(_drawer->Slot()).Shot, Find("room-frame-zoom"));
    else
        Context.Room->Frame(RoomCamera::Shot::Full, Find("room-frame"));
}

void CharactersSheet::Burst() const
{
    if (Context.Sets)
        Context.Sets->Room().Show(_shown, ThemeOf(_shown).Primary, true);
}

void CharactersSheet::SetControls(bool isOn)
{
    for (const char* const name : {"room-id", "room-board", "room-roster", "room-cta", "room-album"})
        if (auto* const part = Find(name))
            part->SetEnabled(isOn);
    _refocusing.Cancel();
    if (isOn)
        FocusSoon(std::exchange(_pressed, {}).Get());
    else if (!_pressed && Context.Focus)
        _pressed = Context.Focus->Current();
}

void CharactersSheet::FocusSoon(Ui::Element* element)
{
    _refocusing.Cancel();
    if (Context.Focus && element)
        _refocusing = SheetElement()->After(SlideMs, [this, next = Ref<Ui::Element>(element)]
                                            { Context.Focus->Focus(next.Get()); });
}

// ---- All ten

void CharactersSheet::BuildRoster()
{
    auto* const roster = Find("room-roster");
    if (!roster)
        return;
    roster->Clear();
    for (std::size_t i = 0; i < _portraits.size(); ++i)
    {
        auto* const portrait = _portraits[i] = roster->Add<Ui::Button>("", "room__por fit-ok");
        portrait->SetName("room-por-" + std::to_string(i));
        Portrait::SetFace(Kit::Box(*portrait, "room__por-face"), static_cast<std::int32_t>(i));
        Kit::Box(*portrait, "room__por-lock");
        Kit::Text(*portrait, L::T("SEN"), "room__por-tag fit-ok", true);
        portrait->On(Ui::EventKind::Click,
                     [this, who = static_cast<Core::Element>(i)](Ui::UiEvent&)
                     {
                         if (who == _shown)
                             return;
                         UiSound::Click();
                         Show(who, true);
                     });
    }
}

void CharactersSheet::RefreshRoster() const
{
    for (std::size_t i = 0; i < _portraits.size() && _portraits[i]; ++i)
    {
        const auto element = static_cast<Core::Element>(i);
        const bool isLocked = !CharacterUnlocks::IsUnlocked(SaveService::State(), static_cast<std::int32_t>(element));
        Ui::Button& portrait = *_portraits[i];
        portrait.SetClass("room__por--view", element == _shown);
        portrait.SetClass("room__por--locked", isLocked);
        Kit::SetBorder(portrait, element == _shown ? Color::White() : ThemeOf(element).Body);
        portrait.FindClass("room__por-lock")->SetClass("hidden", !isLocked);
        portrait.FindClass("room__por-tag")->SetClass("hidden", element != PlayerProgress::SelectedElement());
    }
}

// ---- Who races

void CharactersSheet::RefreshPurses() const
{
    const auto wallet = Services::MetaProgress::Wallet();
    SetText("room-coins", L::Number(wallet.Coins()));
    SetText("room-gems", L::Number(wallet.Gems()));
}

void CharactersSheet::RefreshChoice() const
{
    const bool isLocked = IsLocked();
    const bool isRacer = !isLocked && _shown == PlayerProgress::SelectedElement();
    SetHidden("room-status", !isRacer);
    SetHidden("room-main", isRacer);
    const bool hasPath = CharacterUnlocks::RequiredWorld(Who()) >= 0;
    SetHidden("room-path", !isLocked || !hasPath);
    SetHidden("room-coin-only", !isLocked || hasPath);
    if (auto* const main = Find<Ui::Button>("room-main"))
    {
        main->SetText(_counter.IsBusy() ? "…"
                      : isLocked        ? L::F("AÇ · {0}", L::Number(CharacterUnlocks::Price))
                                        : L::T("SEÇ"));
        main->SetClass("room__main--coin", isLocked && !_counter.IsBusy());
        main->SetEnabled(!_counter.IsBusy());
    }
    if (isLocked && hasPath)
        RefreshPath();
}

// The world that brings it, and how far that is.
void CharactersSheet::RefreshPath() const
{
    auto* const bar = Find("room-path-bar");
    if (!bar)
        return;
    bar->Clear();
    const std::int32_t world = CharacterUnlocks::RequiredWorld(Who());
    constexpr std::int32_t Levels = Core::LevelRef::LevelsPerWorld;
    const std::int32_t done = Core::Meta::StoryMap::Finished(SaveService::State(), world);
    SetText("room-path-text", L::F("{0} dünyasını bitir · {1}/{2} seviye · ya da coin ile hemen aç",
                                   TrackText::World(world), done, Levels));
    Kit::Bar(*bar, {}, static_cast<float>(done) / Levels);
}

void CharactersSheet::Choose()
{
    PlayerProgress::SetSelectedElement(_shown);
    Analytics::Log("character_select", {{"character", Who()}});
    if (Context.Home)
        Context.Home->RefreshProfile();
    if (Context.Mascot)
        Context.Mascot->Cheer();
    UiSound::Play(SfxKind::RankUp);
    Context.Toast(L::F("{0} artık yarışçın", ThemeOf(_shown).CharacterName));
    RefreshRoster();
    RefreshChoice();
}

void CharactersSheet::AskToOpen()
{
    if (_counter.IsBusy())
        return;
    const std::int64_t coins = Services::MetaProgress::Wallet().Coins();
    const std::int64_t missing = CharacterUnlocks::Price - coins;
    const std::string price = L::Number(CharacterUnlocks::Price);
    const std::string name = ThemeOf(_shown).CharacterName;
    _question->Ask(L::T("Karakteri aç"),
                   missing > 0
                       ? L::F("{0} {1} coin ile açılır. {2} coin daha gerekiyor: yarışlar ve görevler coin kazandırır.",
                              name, price, L::Number(missing))
                       : L::F("{0} {1} coin ile açılır. Sende {2} coin var.", name, price, L::Number(coins)),
                   L::F("AÇ · {0}", price), missing < 1,
                   [this, who = _shown]
                   {
                       _counter.BuyCharacter(who, "room",
                                             [this, who]
                                             {
                                                 if (IsOpen() && who == _shown)
                                                     Show(who, true);
                                             });
                   });
}
}
