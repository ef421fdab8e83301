#include "Services/Ads/AdsService.h"

#include <array>
#include <utility>

#include "Core/Meta/Season/GoalSwaps.h"
#include "Services/Analytics.h"
#include "Services/Answer.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services
{
using namespace Core::Meta;

namespace
{
constexpr double ShowPatience = 300; // seconds; an ad may be long, and its end comes from the player
constexpr std::array StatusWaits = {0.6, 0.8, 1.2, 1.6, 2.0, 2.5, 3.0}; // seconds before each look at the ticket

AdOutcome RefusalOf(std::string_view why)
{
    if (why == "off" || why == "region")
        return AdOutcome::Unavailable;
    if (why == "sync")
        return AdOutcome::Offline;
    return why == "race" ? AdOutcome::Later : AdOutcome::Refused;
}

std::string_view NameOf(AdOutcome outcome)
{
    constexpr std::array<std::string_view, 7> names = {"Paid",        "Pending", "Refused", "Skipped",
                                                       "Unavailable", "Offline", "Later"};
    return names[static_cast<std::size_t>(outcome)];
}
}

AdsService::AdsService(std::shared_ptr<IAdsBackend> backend, std::shared_ptr<IAdProvider> live,
                       std::shared_ptr<IAdProvider> test, RegionSource region)
    : _backend(std::move(backend)), _live(std::move(live)), _test(std::move(test)), _region(region)
{
    _ready = _live->ReadyChanged().Subscribe([this] { _changed(); });
    _consent = MetaProgress::AdConsentChanged().Subscribe(
        [this]
        {
            if (!_userId.empty())
                StartLive();
            _changed();
        });
}

void AdsService::Start(const std::string& userId)
{
    _userId = userId;
    std::erase(_userId, '-');
    StartLive();
    Refresh();
}

void AdsService::StartLive()
{
    if (IsAllowed() && !IsAsking())
        _live->Start(_userId);
}

bool AdsService::IsAsking() const
{
    return AdConsent::NeedsAnswer(SaveService::State(), _region());
}
bool AdsService::IsAllowed() const
{
    return AdConsent::Allows(SaveService::State(), _region());
}

bool AdsService::Offered() const
{
    return _view && _view->On && (_view->Test || !_view->RegionOff(_region())) &&
           AdRules::Eligible(SaveService::State()) && Provider().Configured();
}
bool AdsService::Available() const
{
    return Offered() && (IsAsking() || (Provider().Working() && (IsAllowed() || IsTesting())));
}
std::int32_t AdsService::Left(AdKind kind) const
{
    return _view ? AdRules::Left(_view->Counts, kind, MetaProgress::Today()) : 0;
}
bool AdsService::CanWatch(AdKind kind, const std::string& reference) const
{
    if (!Available() || _isBusy || Left(kind) <= 0 || (!IsAsking() && !Provider().Ready()))
        return false;
    return kind != AdKind::Double || (!reference.empty() && !_view->WasDoubled(reference));
}

void AdsService::Refresh()
{
    if (!_isLoading)
        Load().Forget();
}

Task<> AdsService::Load()
{
    const auto self = shared_from_this();
    const Backend::Busy loading(_isLoading);
    co_await SceneFlow::RaceIsOver(); // the menu asks while it is still on its way
    if (!_userId.empty())
        StartLive();
    const auto asked = AnswerTo<std::optional<AdView>>([&](auto done) { _backend->AdGet(std::move(done)); });
    auto answer = co_await asked;
    if (answer && *answer)
        Adopt(std::move(**answer));
}

void AdsService::Adopt(AdView view)
{
    if (_view)
    {
        if (view.Season < 0)
            view.Season = _view->Season;
        if (!view.FromGet) // only that answer names the regions
        {
            view.Off = _view->Off;
            view.FromGet = _view->FromGet;
        }
    }
    _view = std::move(view);
    if (GoalSwaps::Apply(SaveService::State(), *_view))
        SaveService::MarkDirty();
    _changed();
}

void AdsService::Watch(AdKind kind, std::string reference, std::function<void(AdReward)> done)
{
    if (!_isBusy && !SceneFlow::IsRacing() && Available() && (IsAllowed() || IsTesting()))
        Run(kind, std::move(reference), std::move(done)).Forget();
    else
        Answer(done, {.Kind = kind, .Outcome = AdOutcome::Unavailable});
}

Task<> AdsService::Run(AdKind kind, std::string reference, std::function<void(AdReward)> done)
{
    const auto self = shared_from_this();
    AdReward reward{.Kind = kind, .Outcome = AdOutcome::Offline};
    {
        const Backend::Busy busy(_isBusy);
        _changed();
        try
        {
            reward = co_await Flow(kind, std::move(reference));
        }
        catch (const std::exception& error)
        {
            GameLog::Warn("Ads: " + std::string(AdRules::Wire(kind)) + " olmadi: " + error.what());
        }
    }
    _changed();
    Analytics::Log("ad_watch", {{"kind", AdRules::Wire(kind)}, {"outcome", NameOf(reward.Outcome)}});
    Answer(done, reward);
}

Task<AdReward> AdsService::Flow(AdKind kind, std::string reference)
{
    AdReward reward{.Kind = kind, .Outcome = AdOutcome::Unavailable};
    const bool isTest = IsTesting();
    const auto provider = isTest ? _test : _live;
    if (!provider->Ready())
        co_return reward;

    const auto asked = AnswerTo<std::optional<AdOfferReply>>(
        [&](auto done) { _backend->AdOffer(kind, std::move(reference), std::move(done)); });
    const auto answer = co_await asked;
    reward.Outcome = AdOutcome::Offline;
    if (!answer || !*answer)
        co_return reward;
    const AdOfferReply offer = **answer;
    if (offer.View)
        Adopt(*offer.View);
    if (!offer.Ok)
    {
        if (offer.Why == "off" && _view)
        {
            _view->On = false;
            _changed();
        }
        reward.Outcome = RefusalOf(offer.Why);
        co_return reward;
    }

    const auto playing =
        AnswerTo<AdShow>([&](auto done) { provider->Show(kind, offer.Ticket, std::move(done)); }, ShowPatience);
    const auto show = co_await playing;
    if (show.value_or(AdShow::Completed) != AdShow::Completed)
    {
        reward.Outcome = *show == AdShow::Skipped ? AdOutcome::Skipped : AdOutcome::Unavailable;
        co_return reward;
    }

    const auto status = co_await AwaitCredit(offer.Ticket, isTest);
    if (status && status->View)
        Adopt(*status->View);
    if (!status || status->Waiting())
        reward.Outcome = AdOutcome::Pending;
    else if (status->Done())
        reward = {kind, AdOutcome::Paid, status->Coins, status->Gems};
    else
        reward.Outcome = AdOutcome::Refused;
    co_return reward;
}

// The last answer of the backend; none when there was none.
Task<std::optional<AdStatusReply>> AdsService::AwaitCredit(std::string ticket, bool isTest)
{
    using Answer = std::optional<AdStatusReply>;
    Answer status;
    if (isTest)
    {
        const auto asked = AnswerTo<Answer>([&](auto done) { _backend->AdTest(ticket, std::move(done)); });
        auto answer = co_await asked;
        if (!answer)
            co_return status;
        status = std::move(*answer);
    }
    for (const double wait : StatusWaits)
    {
        if (status && !status->Waiting())
            break;
        co_await RealSeconds(wait);
        const auto asked = AnswerTo<Answer>([&](auto done) { _backend->AdStatus(ticket, std::move(done)); });
        auto answer = co_await asked;
        if (!answer)
            break; // nobody is there
        if (*answer)
            status = std::move(*answer);
    }
    co_return status;
}
}
