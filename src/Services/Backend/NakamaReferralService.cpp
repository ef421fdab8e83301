#include "Services/Backend/NakamaReferralService.h"

#include <algorithm>

#include "Base/Format.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Core/Social/InviteRules.h"
#include "Services/Backend/Answering.h"
#include "Services/Backend/Busy.h"
#include "Services/GameLog.h"
#include "Services/SaveService.h"
#include "Services/SceneFlow.h"

namespace Tornik::Services::Backend
{
namespace InviteRules = Core::Social::InviteRules;
using Core::Social::InviteWhy;

NakamaReferralService::NakamaReferralService(std::shared_ptr<PlatformSession> session,
                                             std::shared_ptr<IFriendsService> friends, std::string installTrace,
                                             std::shared_ptr<IWalletService> wallet)
    : _session(std::move(session)), _friends(std::move(friends)), _installTrace(std::move(installTrace)),
      _wallet(std::move(wallet))
{
    if (_wallet)
        _walletChanged = _wallet->Changed().Subscribe([this] { OnWalletChanged(); });
}

void NakamaReferralService::OnAccount(const std::string& userId)
{
    if (userId != _user)
    {
        _user = userId;
        _state.reset();
        _failed = _afterAdopt = false;
        _shownUpTo = _ack = 0;
        _changed();
    }
    if (!_user.empty())
        Refresh();
}
void NakamaReferralService::OnWalletChanged()
{
    const bool isBack = _failed; // the line
    if ((_afterAdopt && !isBack) || _user.empty() || !Core::Meta::WalletSync::Synced(SaveService::State()))
        return;
    _afterAdopt = true;
    Refresh();
}

void NakamaReferralService::Refresh()
{
    if (_busy)
        _again = true;
    else
        Get().Forget();
}

Task<> NakamaReferralService::Get()
{
    const auto self = shared_from_this();
    const Busy busy(_busy);
    do
    {
        co_await SceneFlow::RaceIsOver(); // nothing takes the network from a race
        _again = false;
        co_await Fetch();
    } while (_again);
}

Task<> NakamaReferralService::Fetch()
{
    const auto self = shared_from_this();
    const CallReply reply = co_await _session->Call("ref_get", InviteRules::GetJson(_installTrace, _ack), true);
    if (reply.Status != 0 && !reply.Ok())
        GameLog::Warn(Format("Referral: ref_get olmadi ({0})", reply.Status));
    auto state = reply.Ok() ? InviteRules::ParseState(reply.Payload) : std::nullopt;
    if (!state)
    {
        NoReply();
        co_return;
    }
    _state = std::move(state);
    _failed = false;
    if (HasNews() && _wallet)
        _wallet->Sync();
    _changed();
}

void NakamaReferralService::NoReply()
{
    if (_state || _again) // who asks again has no answer yet
        return;
    _failed = true;
    _changed();
}

void NakamaReferralService::Enter(std::string code, std::string pickedId, std::function<void(InviteEnterReply)> done)
{
    const auto read = [self = shared_from_this()](const CallReply& reply) { return self->Entered(reply); };
    AnswerFrom(_session, "ref_enter", InviteRules::EnterJson(code, pickedId, _installTrace), read, std::move(done),
               true);
}

InviteEnterReply NakamaReferralService::Entered(const CallReply& call)
{
    InviteEnterReply reply;
    if (call.Status == 0)
        reply.Why = InviteWhy::Offline;
    else if (call.Ok())
        reply = InviteRules::ParseEnter(call.Payload);
    else
        GameLog::Warn(Format("Referral: ref_enter reddedildi ({0})", call.Status));
    if (!reply.Bonded())
        return reply;
    GameLog::Info(Format("Referral: davet bagi {0} (sayilir {1}, hediye {2})", reply.Again ? "zaten vardi" : "kuruldu",
                         reply.Counts, reply.Gift));
    if (_friends)
        _friends->Refresh();
    if (reply.Gift > 0 && _wallet)
        _wallet->Sync();
    Refresh();
    return reply;
}

bool NakamaReferralService::HasNews() const
{
    return _state && !InviteRules::Fresh(*_state, _shownUpTo).empty();
}
std::vector<InviteNews> NakamaReferralService::TakeNews()
{
    auto news = _state ? InviteRules::Fresh(*_state, _shownUpTo) : std::vector<InviteNews>();
    if (news.empty())
        return news;
    _shownUpTo = std::ranges::max_element(news, {}, &InviteNews::At)->At;
    _ack = _shownUpTo;
    Refresh();
    return news;
}
}
