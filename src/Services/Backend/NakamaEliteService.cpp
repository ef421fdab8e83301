#include "Services/Backend/NakamaEliteService.h"

#include "Core/Meta/Save/JsonBody.h"
#include "Core/Social/PlatformCodec.h"
#include "Services/Backend/Answering.h"

namespace Tornik::Services::Backend
{
using namespace Core::Meta;

void NakamaEliteService::Publish(std::int32_t window, std::string, std::int32_t element, std::int32_t rating,
                                 std::function<void(bool)> done)
{
    if (window < 0)
        return Answer(done, false);
    AnswerFrom(_session, "elite_publish",
               MiniJson::Body().Add("window", window).Add("element", element).Add("rating", rating), &CallReply::Ok,
               std::move(done));
}

void NakamaEliteService::Remove(std::int32_t window, std::function<void(bool)> done)
{
    if (window < 0)
        return Answer(done, false);
    AnswerFrom(_session, "elite_remove", MiniJson::Body().Add("window", window), &CallReply::Ok, std::move(done));
}

void NakamaEliteService::Top(std::int32_t window, std::function<void(List)> done)
{
    if (window < 0)
        return Answer(done, {});
    AnswerFrom(_session, "elite_top", MiniJson::Body().Add("window", window),
               ReadBoard<&Core::Social::PlatformCodec::ParseEliteTop>, std::move(done));
}
}
