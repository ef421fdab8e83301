#include "Services/Backend/NakamaNickRegistry.h"

#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Core/Social/NickRules.h"
#include "Services/Diag/FieldReports.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;
namespace NickRules = Core::Social::NickRules;

Task<std::string> NakamaNickRegistry::Result(std::string id, std::string nick)
{
    const auto self = shared_from_this();
    if (Suppressed || !NickRules::KeyReservable(NickRules::Key(nick)))
        co_return std::string();
    const CallReply reply = co_await _session->Call(std::move(id), MiniJson::Body().Add("nick", nick));
    co_return MiniJson::Str(MiniJson::ParseObject(reply.Payload), "result");
}

Task<NickCheck> NakamaNickRegistry::Ask(std::string id, std::string nick)
{
    const std::string result = co_await Result(std::move(id), std::move(nick));
    if (result == "available" || result == "mine" || result == "ok")
        co_return NickCheck::Available;
    co_return result == "taken" ? NickCheck::Taken : NickCheck::Unknown;
}

Task<> NakamaNickRegistry::EnsureClaimed()
{
    const auto self = shared_from_this();
    const std::string nick = SaveService::State().Nick;
    const auto isStillDue = [&nick]
    {
        const Core::Meta::MetaState& state = SaveService::State();
        return state.Nick == nick && !state.NickUnverified && !state.NickConflict;
    };
    if (!isStillDue() || !NickRules::IsValid(nick))
        co_return;
    const std::string owner = co_await Result("nick_check", nick);
    if (!isStillDue() || (owner != "taken" && owner != "available"))
        co_return;
    NickCheck claim = NickCheck::Taken;
    if (owner == "available")
        claim = co_await Reserve(nick, SaveService::State().NickKey);
    if (!isStillDue())
        co_return;
    if (claim == NickCheck::Taken)
        ReportTaken("migrate");
    if (claim != NickCheck::Available)
        co_return;
    SaveService::State().NickKey = NickRules::Key(nick);
    SaveService::Save();
    Diag::FieldReports::Crumb("ad: Nakama'da sahiplenildi (tasima)");
}
}
