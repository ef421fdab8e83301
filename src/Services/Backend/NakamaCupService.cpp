#include "Services/Backend/NakamaCupService.h"

#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Save/JsonBody.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Core/Social/PlatformCodec.h"
#include "Services/Backend/Answering.h"
#include "Services/SaveService.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

namespace
{
MiniJson::Body Where(std::int32_t week, std::int32_t league)
{
    return MiniJson::Body().Add("week", week).Add("league", league);
}

std::int32_t ReadGroup(const CallReply& reply)
{
    return reply.Ok() ? MiniJson::Int(MiniJson::ParseObject(reply.Payload), "group", -1) : -1;
}

// While a league race is still to be paid, the device knows better than the backend.
std::optional<CupLiveView> ReadLive(const CallReply& reply)
{
    auto view = reply.Ok() ? CupLiveCodec::View(reply.Payload) : std::nullopt;
    if (view && !WalletSync::HasPendingLeague(SaveService::State()))
    {
        LiveCupMirror::Apply(SaveService::State(), view->State);
        SaveService::MarkDirty();
    }
    return view;
}
}

void NakamaCupService::Join(std::int32_t week, std::int32_t league, std::function<void(std::int32_t)> done)
{
    if (week < 0 || league < 0)
        return Answer(done, -1);
    AnswerFrom(_session, "cup_join", Where(week, league), ReadGroup, std::move(done));
}

void NakamaCupService::Submit(std::int32_t week, std::int32_t league, std::int32_t group, std::string,
                              std::int32_t element, std::int32_t ticks, std::function<void(bool)> done)
{
    if (group < 0 || !CupGroups::ValidTicks(ticks))
        return Answer(done, false);
    AnswerFrom(_session, "cup_submit",
               Where(week, league).Add("group", group).Add("element", element).Add("ticks", ticks), &CallReply::Ok,
               std::move(done));
}

void NakamaCupService::Board(std::int32_t week, std::int32_t league, std::int32_t group, std::function<void(Rows)> done)
{
    if (group < 0)
        return Answer(done, {});
    AnswerFrom(_session, "cup_board", Where(week, league).Add("group", group),
               ReadBoard<&Core::Social::PlatformCodec::ParseCupBoard>, std::move(done));
}

void NakamaCupService::Live(std::function<void(std::optional<CupLiveView>)> done)
{
    AnswerFrom(_session, "cup_get", "{}", ReadLive, std::move(done));
}
}
