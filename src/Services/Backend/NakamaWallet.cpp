/*
 * Keeps the wallet on the device in step with the backend's. A sync is one job: SyncOnce calls
 * Fetch unless there are just claims to send, Fetch takes over league results and balances or has
 * a new wallet adopted, and SendClaims then empties the queue in batches. Earnings, races, room
 * results and a replaced save set it off, and during a race it waits for the end. What the job
 * answers goes into _isBehind, and KeepAsking repeats the sync while that is set or a league
 * payout is open. The save's state is shared by all steps and is fetched again after a wait, as it
 * may have changed meanwhile.
 */
#include "Services/Backend/NakamaWallet.h"

#include <algorithm>
#include <ranges>

#include "Base/Dates.h"
#include "Base/Format.h"
#include "Core/Meta/Cups/LeagueMirror.h"
#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Wallet/RewardGrant.h"
#include "Core/Meta/Wallet/WalletCodec.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Clock.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/Busy.h"
#include "Services/Net/NetService.h"
#include "Services/Progress/LateRace.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/Save/CloudSave.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

namespace
{
constexpr double EarnDelay = 2; // seconds, for more to come in
constexpr double PollSeconds = 5;
// The longest pause is thus 59 polls skipped and one used: 60 times 5 seconds, five minutes.
constexpr std::int32_t MostRest = 59;    // polls
constexpr double CloudWait = 20;         // seconds
constexpr std::int32_t ClaimRounds = 10; // in one go
constexpr std::string_view Nothing = "{}";

// The other save may bring what the new wallet is to begin with.
Task<bool> WaitForCloud()
{
    // With the clock at 100 it gives up at 120. A device without a cloud save has nothing to wait
    // for and gets true at once.
    const double until = Clock::Frame().Real + CloudWait;
    for (;;)
    {
        const auto* const cloud = Save::CloudSave::Instance();
        if (!cloud || (cloud->LaunchSettled() && !cloud->Pending() && !cloud->Syncing()))
            co_return true;
        if (Clock::Frame().Real >= until)
            co_return false;
        co_await NextFrame();
    }
}

// Turns a task into the callback that AnswerTo hands out. Both parameters are taken by value,
// since nobody awaits this coroutine and its frame has to own them.
Task<> Forward(Task<CallReply> call, std::function<void(CallReply)> done)
{
    CallReply reply = co_await call;
    done(std::move(reply));
}

// A template because it takes the refused claims as well as a view of the held map's values. "a"
// and "b" give "a, b".
template <typename Texts>
std::string Joined(const Texts& parts)
{
    std::string text;
    for (const std::string& part : parts)
        text += (text.empty() ? "" : ", ") + part;
    return text;
}
}

NakamaWallet::NakamaWallet(std::shared_ptr<PlatformSession> session) : _session(std::move(session))
{
    // Earnings come in bursts and are gathered for a moment, while a league race starts the
    // polling for its payout. The handlers hold a bare this, so they don't keep the wallet alive.
    _subscriptions.push_back(MetaProgress::Earned().Subscribe([this] { SyncSoon().Forget(); }));
    _subscriptions.push_back(MetaProgress::LeagueRaced().Subscribe([this] { KeepAsking().Forget(); }));
    _subscriptions.push_back(Save::CloudSave::StateReplaced().Subscribe([this] { Sync(); }));
    _subscriptions.push_back(
        Net::NetService::ResultArrived().Subscribe([this](const Core::Net::RoomResult&) { Sync(); }));
}

void NakamaWallet::Sync()
{
    if (SceneFlow::IsRacing())
        SyncSoon().Forget();
    else
        SyncNow().Forget();
}

Task<> NakamaWallet::SyncNow()
{
    // Keeps the wallet alive until the job has had its turn, even if every other owner lets go.
    const auto self = shared_from_this();
    // A job that throws leaves the result at false, so it too counts as behind and is repeated.
    co_await Run<bool>(
        "Wallet: esitleme", [this] { return SyncOnce(false); }, [this](bool isDone) { _isBehind = !isDone; });
    KeepAsking().Forget();
}

Task<> NakamaWallet::SyncSoon()
{
    // One waiting sync serves all that is earned until it starts.
    if (_isSyncDue)
        co_return;
    const auto self = shared_from_this();
    {
        // The flag has to be free again before Sync below: if the next race has begun by then,
        // Sync comes back here and would otherwise be turned away, and the sync lost.
        const Busy due(_isSyncDue);
        co_await RealSeconds(EarnDelay);
        co_await SceneFlow::RaceIsOver();
    }
    Sync();
}

// Until the backend has taken every claim, and told of every race whose payout is shown already, or so late that it
// never will. Where nobody answers it asks more and more rarely.
Task<> NakamaWallet::KeepAsking()
{
    // One loop is enough. SyncNow, which the loop itself awaits, calls this again at its end and
    // returns here.
    if (_isAsking)
        co_return;
    const auto self = shared_from_this();
    const Busy asking(_isAsking);
    const auto hasPayout = [] { return WalletSync::HasPendingLeague(SaveService::State()); };
    std::int32_t rest = 0; // turns without a question
    for (std::int32_t turn = 0; _isBehind || hasPayout(); ++turn)
    {
        co_await RealSeconds(PollSeconds);
        // Without answers from the backend just the time can settle a race here. It stands before
        // the check for a race or a deletion, since it asks nothing of the network.
        if (WalletSync::ResolveLeague(SaveService::State(), {}, Dates::NowMs()))
        {
            WalletSync::RecomputeView(SaveService::State());
            SaveService::Save();
            _changed();
        }
        // Behind, it skips as many turns as rest says. With nothing but a payout open it asks at
        // every poll.
        if (SceneFlow::IsRacing() || AccountDeletion::Running || (_isBehind ? turn < rest : !hasPayout()))
            continue;
        co_await SyncNow();
        // Failures make rest 1, 3, 7, 15, 31 and then 59, so the pauses grow from 10 seconds over
        // 20, 40, 80 and 160 to 300. One success brings it back to 0.
        rest = _isBehind ? std::min(2 * rest + 1, MostRest) : 0;
        // The loop's increment makes this 0, so counting starts anew after each question.
        turn = -1;
    }
}

Task<CallReply> NakamaWallet::Call(std::string id, std::string payload)
{
    const auto asked =
        AnswerTo<CallReply>([&](auto done) { Forward(_session->Call(id, payload, true), std::move(done)).Forget(); });
    auto reply = co_await asked;
    co_return reply ? std::move(*reply) : CallReply{};
}

Task<bool> NakamaWallet::SyncOnce(bool retried)
{
    const MetaState& state = SaveService::State();
    // The answer to a claim brings the balances along, so a fetch before it can be spared. An open
    // league race needs the fetch, as its result comes with that.
    const bool onlyClaims = WalletSync::Synced(state) && WalletSync::HasSendable(state, Dates::NowMs()) &&
                            !WalletSync::HasPendingLeague(state);
    if (!onlyClaims)
    {
        const bool isFetched = co_await Fetch();
        if (!isFetched)
            co_return false;
    }
    const bool isSent = co_await SendClaims(retried);
    co_return isSent;
}

Task<bool> NakamaWallet::Fetch()
{
    CallReply reply = co_await Call("league_get", std::string(Nothing));
    // A backend that doesn't know the league call is asked for the bare wallet, and then no league
    // part is applied.
    if (reply.Status == 404)
        reply = co_await Call("wallet_get", std::string(Nothing));
    if (!reply.Ok())
        co_return false;
    const auto league = LeagueCodec::Parse(reply.Payload);
    const auto server = league ? league->Wallet : WalletCodec::ParseState(reply.Payload);
    if (!server)
        co_return false;
    if (league)
        ApplyLeague(*league);
    if (server->Adopted)
    {
        // Claims whose answer was lost may be in these balances and would count twice. Sent again, they bring others
        // that tell. A device that has none yet shows these at once: it may not get rid of its claims for long.
        if (WalletSync::Synced(SaveService::State()) && WalletSync::HasSendable(SaveService::State(), Dates::NowMs()))
            SaveService::MarkDirty();
        else
            Mirror(*server);
        co_return true;
    }
    const bool isAdopted = co_await Adopt();
    co_return isAdopted;
}

// A new wallet begins with what the device has.
Task<bool> NakamaWallet::Adopt()
{
    // The state is read after this wait, so that what the cloud brought goes into the new wallet.
    // An unread save must not become its beginning.
    const bool isCloudSettled = co_await WaitForCloud();
    if (!isCloudSettled || SaveService::HealthNow() == SaveService::Health::Unread)
        co_return false;
    const CallReply reply = co_await Call("wallet_adopt", WalletCodec::AdoptJson(SaveService::State()));
    const auto server = reply.Ok() ? WalletCodec::ParseState(reply.Payload) : std::nullopt;
    if (!server || !server->Adopted)
        co_return false;
    GameLog::Info(Format("Wallet: hesap sunucu cuzdanina gecti ({0} coin, {1} gem, {2} esya); kuyruk ardindan gider",
                         server->Coins, server->Gems, server->Items.size()));
    // No claim counts as resolved by this: the queue stays and is sent by SendClaims afterwards.
    Apply(*server);
    co_return true;
}

Task<bool> NakamaWallet::SendClaims(bool retried)
{
    for (std::int32_t round = 0; round < ClaimRounds; ++round)
    {
        if (!WalletSync::HasSendable(SaveService::State(), Dates::NowMs()))
            co_return true;
        SaveService::Flush(); // an id that was sent must never be given again
        const CallReply reply = co_await Call(
            "reward_claim", WalletCodec::ClaimsJson(WalletSync::NextBatch(SaveService::State(), Dates::NowMs())));
        const ClaimReply claims = reply.Ok() ? WalletCodec::ParseClaimReply(reply.Payload) : ClaimReply{};
        if (!claims.State)
        {
            // The order matters: on the second try NotAdopted isn't even asked, so the save isn't
            // unsynced again and the recursion ends after one repeat.
            if (retried || !NotAdopted(reply))
                co_return false;
            // SyncOnce directly and not SyncNow, which would wait for the turn that this job still
            // holds.
            const bool isSynced = co_await SyncOnce(true);
            co_return isSynced;
        }
        if (!claims.Refused.empty())
            GameLog::Warn(
                Format("Wallet: sunucu {0} kazanci reddetti: {1}", claims.Refused.size(), Joined(claims.Refused)));
        if (!claims.Held.empty())
            GameLog::Info(Format("Wallet: {0} kazanc sonra gidecek ({1})", claims.Held.size(),
                                 Joined(claims.Held | std::views::values)));
        Apply(*claims.State, claims.Resolved, claims.Held);
        // Nothing was taken or put off, so the next round would send the same batch again.
        if (claims.Resolved.empty() && claims.Held.empty())
            co_return false;
    }
    // Reached after ten rounds: true just when the last one emptied the queue.
    co_return !WalletSync::HasSendable(SaveService::State(), Dates::NowMs());
}

// Changes the state in memory without saving it or raising _changed. That is left to the steps
// that follow in the sync.
void NakamaWallet::ApplyLeague(const LeagueReply& reply)
{
    MetaState& state = SaveService::State();
    if (reply.Wheels)
        RewardWheel::Mirror(state, reply.Wheels->Pending, reply.Wheels->Slices);
    Progress::LateRace::Book(reply);
    std::map<std::string, bool> answered;
    // A race that counted is noted as true and a void one as false. A race that isn't listed stays
    // open.
    for (const LeagueResultInfo& result : reply.Results)
        answered[result.Rid] = !result.Void;
    WalletSync::ResolveLeague(state, answered, Dates::NowMs());
    MetaProgress::NoticeLeaguePenalty(LeagueMirror::NewPenalty(state, reply.Results));
    if (DailyLogin::Mirror(state, MetaProgress::Today(), MetaProgress::Config(), reply.Cal,
                           WalletSync::HasPending(state, ClaimKinds::Login)))
        GameLog::Info(Format("Wallet: giris takvimi sunucudan ({0} hediye acik)", DailyLogin::Count(state.CalGot)));
    // As long as a race is only guessed at, the backend's view lies behind the device's.
    if (WalletSync::HasPendingLeague(state))
        return;
    if (reply.Cup)
        LiveCupMirror::Apply(state, *reply.Cup);
    // Read in a statement of its own, because Apply gets the state to change and C++ leaves open
    // which argument of a call is evaluated first.
    const std::int32_t ended = state.RatingSeason;
    MetaProgress::OnServerSeasonEnded(ended, LeagueMirror::Apply(state, reply.Core, reply.Elite));
}

// What the account knows already is no progress of this device. Saved as such, it would stand against what the player
// has done on another one, and they would have to choose.
void NakamaWallet::Mirror(const WalletState& server)
{
    SaveService::Flush(); // what is
    // A copy: the live state stays as it is until Replace has accepted the new one.
    MetaState state = SaveService::State();
    WalletSync::Reconcile(state, server, {});
    if (SaveService::Replace(std::move(state)))
        _changed();
    else
        Apply(server); // as far as the memory reaches
}

// Without resolved and held it takes over the balances alone. Listeners are told last, so they
// find the reconciled state.
void NakamaWallet::Apply(const WalletState& server, const std::set<std::string>& resolved,
                         const std::map<std::string, std::string>& held)
{
    MetaState& state = SaveService::State();
    WalletSync::Hold(state, held, Dates::NowMs());
    WalletSync::Reconcile(state, server, resolved);
    SaveService::Save();
    _changed();
}

bool NakamaWallet::NotAdopted(const CallReply& reply)
{
    // Status 0 means that no answer came, which says nothing about the account. Unsyncing makes
    // the repeated SyncOnce fetch first and adopt if need be.
    if (reply.Status == 0 || reply.Error.find("not_adopted") == std::string::npos)
        return false;
    GameLog::Warn("Wallet: sunucu bu hesabin cuzdanini tanimiyor (hesap degisti): yeniden esitlenecek");
    WalletSync::Unsync(SaveService::State());
    SaveService::Save();
    return true;
}
}
