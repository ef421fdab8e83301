#include "UI/Profile/NickSheet.h"

#include <array>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Meta/Story/FirstLaunch.h"
#include "Core/Social/NickRules.h"
#include "Engine/Clock.h"
#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/Backend/NickRegistryBase.h"
#include "Services/GameLog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Moments.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/InviteCodeCard.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Story/GuideChoiceSheet.h"

namespace Tornik::UI
{
using Core::Social::NickVerdict;
using Services::Analytics;
using Services::Backend::NickRegistryBase;
namespace NickRules = Core::Social::NickRules;
namespace PlayerProfile = Services::PlayerProfile;

namespace
{
constexpr std::int64_t CheckDelayMs = 300; // without another key
constexpr std::int64_t CaretMs = 520;
constexpr std::int64_t PatienceMs = 8000; // with a reservation that nobody answers
}

NickSheet::NickSheet(MenuContext& context) : MenuSheet(context, "nick-sheet")
{
    BindBack("nick-close");
    if (auto* const keys = Find("nick-keys"))
    {
        _keyboard = std::make_unique<GameKeyboard>(*keys, GameKeyboard::Layout::Name);
        BindKeys();
    }
}

void NickSheet::BindKeys()
{
    _keyboard->Key.Subscribe([this](char32_t c) { Press(_entry.Type(c)); }).Keep();
    _keyboard->Written.Subscribe([this](char32_t c) { Press(_entry.Write(c)); }).Keep();
    _keyboard->Space.Subscribe([this] { Press(_entry.Space()); }).Keep();
    _keyboard->Backspace
        .Subscribe(
            [this]
            {
                NoticeKey();
                if (_entry.Backspace())
                    Changed();
            })
        .Keep();
    _keyboard->Shift
        .Subscribe(
            [this]
            {
                NoticeKey();
                _entry.ToggleShift();
                ShowState();
            })
        .Keep();
    _keyboard->Digits
        .Subscribe(
            [this]
            {
                NoticeKey();
                _entry.ToggleDigits();
                ShowState();
            })
        .Keep();
    _keyboard->Done.Subscribe([this] { Confirm(); }).Keep();
}

void NickSheet::Open(std::function<void()> then, std::function<void()> cancel)
{
    if (!SheetElement())
    {
        if (then)
            then();
        return;
    }
    Present(Mode::Rename, std::move(then), std::move(cancel));
}

void NickSheet::OpenFirstRun()
{
    Present(Mode::First);
    Services::Moments::Tell(SheetElement(), 1200, "nick");
    Analytics::Log("name_shown", {{"why", Why()}});
}

void NickSheet::OpenTaken()
{
    Present(Mode::Taken);
    Analytics::Log("name_shown", {{"why", Why()}});
}

void NickSheet::Present(Mode mode, std::function<void()> then, std::function<void()> cancel)
{
    constexpr std::array<std::string_view, 3> Titles = {"Adını değiştir", "Adını yaz", "Adın alınmış"};
    if (!SheetElement())
        return;
    _registry = Services::ServiceLocator::TryGetShared<Services::Backend::INickRegistry>();
    _mode = mode;
    _then = std::move(then); // whatever waited for a name before has been closed with the sheet
    _cancel = std::move(cancel);
    ++_showing;
    _isSaving = _hasTyped = false;
    _openedAt = Clock::Frame().Real;
    _entry.Set(mode == Mode::Rename ? PlayerProfile::Nick() : std::string());
    _checkedKey.clear();
    _checked = NickCheck::Unknown;
    SetText("nick-title", L::T(Titles[static_cast<std::size_t>(mode)]));
    SetText("nick-hint", L::T(mode == Mode::Taken ? "Bu ad başka bir yarışçıda. Yeni bir ad seç."
                                                  : "Yarışta herkes seni bu adla görür."));
    SetHidden("nick-close", mode != Mode::Rename);
    Changed();
    Show();
    if (auto* const caret = Find("nick-caret"))
    {
        _caret.Cancel();
        _caret = caret->Every(CaretMs, [caret] { caret->ToggleClass("nick__caret--off"); });
    }
}

void NickSheet::Hide()
{
    ++_showing;
    MenuSheet::Hide();
    _caret.Cancel();
    _check.Cancel();
    _patience.Cancel();
}

void NickSheet::Back()
{
    if (_mode != Mode::Rename)
        return;
    MenuSheet::Back();
    _then = {};
    if (const auto cancel = std::exchange(_cancel, {}))
        cancel();
}

std::int32_t NickSheet::Seconds() const
{
    return TruncateToInt(RoundHalfEven(static_cast<float>(Clock::Frame().Real - _openedAt)));
}

void NickSheet::NoticeKey()
{
    if (!std::exchange(_hasTyped, true) && _mode != Mode::Rename)
        Analytics::Log("name_key", {{"why", Why()}, {"s", Seconds()}});
}

void NickSheet::Press(bool wasTaken)
{
    NoticeKey();
    if (wasTaken)
        Changed();
    else
        Nudge();
}

void NickSheet::Nudge() const
{
    SheetFx::Nudge(Find("nick-status"));
    Services::Haptics::Tap();
}

// ---- Is it free?

bool NickSheet::CanAsk() const
{
    return _registry && !NickRegistryBase::Suppressed && NickRules::KeyReservable(NickRules::Key(_entry.Text()));
}

void NickSheet::Changed()
{
    SetText("nick-text", _entry.Text());
    SetHidden("nick-ghost", !_entry.Text().empty());
    const std::string key = NickRules::Key(_entry.Text());
    if (key != _checkedKey) // a blank at the end changes nothing
    {
        _checked = NickCheck::Unknown;
        _checkedKey.clear();
    }
    _check.Cancel();
    _isChecking = _entry.Verdict() == NickVerdict::Ok && key != _checkedKey && CanAsk();
    if (_isChecking)
        _check = SheetElement()->After(CheckDelayMs, [this, key] { Check(_entry.Text(), key).Forget(); });
    ShowState();
}

// A question that fails has no answer.
auto NickSheet::AnswerTo(Task<NickCheck> question) -> Task<NickCheck>
{
    NickCheck answer = NickCheck::Unknown;
    try
    {
        answer = co_await question;
    }
    catch (const std::exception& error)
    {
        Services::GameLog::Warn(std::string("Takma ad: yanit yok: ") + error.what());
    }
    co_return answer;
}

Task<> NickSheet::Check(std::string nick, std::string key)
{
    const auto registry = _registry;
    const Ref<Ui::Element> sheet(SheetElement()); // the menu may go meanwhile
    const std::int32_t asked = ++_asked;
    const NickCheck answer = co_await AnswerTo(registry->Check(std::move(nick)));
    if (!sheet || asked != _asked || !IsOpen() || NickRules::Key(_entry.Text()) != key)
        co_return;
    _checkedKey = std::move(key);
    _checked = answer;
    _isChecking = false;
    if (answer == NickCheck::Taken)
        Analytics::Log("name_taken", {{"why", "live"}, {"s", Seconds()}});
    ShowState();
}

bool NickSheet::IsReady() const
{
    return !_isSaving && _entry.Verdict() == NickVerdict::Ok && _checked != NickCheck::Taken;
}

void NickSheet::ShowState() const
{
    if (_keyboard)
    {
        _keyboard->SetCase(_entry.Upper());
        _keyboard->SetDigits(_entry.Digits());
        _keyboard->SetDoneReady(IsReady());
    }
    auto* const label = Find<Ui::Label>("nick-status-text");
    if (!label)
        return;
    const NickVerdict verdict = _entry.Verdict();
    const bool isOk = verdict == NickVerdict::Ok;
    const bool isFree = isOk && !_isSaving && _checked == NickCheck::Available;
    const bool isTaken = isOk && !_isSaving && _checked == NickCheck::Taken;
    label->SetText(L::T(_isSaving                          ? "kaydediliyor…"
                        : isFree                           ? "boşta"
                        : isTaken                          ? "alınmış"
                        : isOk && _isChecking              ? "kontrol ediliyor…"
                        : isOk                             ? "bağlanınca bakılır"
                        : verdict == NickVerdict::TooShort ? "en az 3 harf"
                        : verdict == NickVerdict::Blocked  ? "Bu ad olmaz, başka bir tane dene"
                                                           : "3–10 harf"));
    if (auto* const box = Find("nick-status"))
    {
        box->SetClass("nick__status--ok", isFree);
        box->SetClass("nick__status--bad",
                      isTaken || (!_isSaving && (verdict == NickVerdict::Blocked || verdict == NickVerdict::Invalid)));
    }
}

// ---- Taking it

void NickSheet::Confirm()
{
    if (_isSaving)
        return;
    const bool isReady = IsReady();
    if (_mode != Mode::Rename)
        Analytics::Log("name_send", {{"why", Why()}, {"s", Seconds()}, {"ok", isReady}});
    if (!isReady)
    {
        if (_entry.Verdict() == NickVerdict::Blocked)
            Analytics::Log("name_blocked");
        Nudge();
        return;
    }
    _isSaving = true;
    ShowState();
    Store(_entry.Clean()).Forget();
}

Task<> NickSheet::Store(std::string nick)
{
    const auto registry = _registry;
    const Ref<Ui::Element> sheet(SheetElement());
    const std::int32_t showing = _showing;
    NickCheck answer = NickCheck::Unknown;
    if (CanAsk())
    {
        _patience = sheet->After(PatienceMs, [this, nick] { Answered(nick, NickCheck::Unknown); });
        answer = co_await AnswerTo(registry->Reserve(nick, Services::SaveService::State().NickKey));
    }
    if (sheet && showing == _showing)
        Answered(nick, answer);
    else if (answer == NickCheck::Available) // the backend has booked what the player may not want any more
    {
        PlayerProfile::SetNick(PlayerProfile::Nick(), false);
        registry->SyncPending().Forget();
    }
}

// A name that nobody has answered for counts; the registry reserves it later.
void NickSheet::Answered(const std::string& nick, NickCheck answer)
{
    _patience.Cancel();
    if (answer == NickCheck::Taken)
    {
        _isSaving = false;
        _checkedKey = NickRules::Key(nick);
        _checked = NickCheck::Taken;
        Analytics::Log("name_taken", {{"why", "confirm"}, {"s", Seconds()}});
        ShowState();
        Nudge();
        return;
    }
    if (_registry)
        _registry->Commit(nick, answer);
    else
    {
        Services::SaveService::State().NickConflict = false; // nobody is there to say otherwise
        PlayerProfile::SetNick(nick, false);
    }
    Stored(nick, answer == NickCheck::Available);
}

void NickSheet::Stored(const std::string& nick, bool isSure)
{
    Analytics::Log("name_typed", {{"s", Seconds()}, {"n", Text::Length16(nick)}, {"ok", isSure}});
    _isSaving = false;
    UiSound::Click();
    Hide();
    if (Context.Home)
        Context.Home->RefreshProfile();
    _cancel = {};
    const auto then = std::exchange(_then, {});
    if (_mode == Mode::First)
    {
        Services::PlayerProgress::SetFtueDone(true);
        auto* const code = Context.Nav.Get<InviteCodeCard>();
        if (!code || !code->OpenFirstRun([this] { AfterFirstName(); }))
            AfterFirstName();
    }
    else if (then)
        then();
}

void NickSheet::AfterFirstName()
{
    const bool isCampNext = Core::Meta::FirstLaunch::CampAfterName(Services::SaveService::State(), Context.CampOn(),
                                                                   Services::LiveConfigService::Config().HomeFirst);
    auto* const guide = Context.Nav.Get<GuideChoiceSheet>();
    if (isCampNext && guide && guide->Open())
        return;
    if ((!isCampNext || !Context.StartCamp("name")) && Context.Home)
        Context.Home->RefreshAll();
}
}
