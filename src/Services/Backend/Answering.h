#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

#include "Base/Task.h"
#include "Core/Meta/Save/MiniJson.h"
#include "Services/Answer.h"
#include "Services/Backend/PlatformSession.h"

namespace Tornik::Services::Backend
{
template <typename T, typename Read>
Task<> AskAndAnswer(std::shared_ptr<PlatformSession> session, std::string id, std::string body, Read read,
                    std::function<void(T)> done, bool isQuiet)
{
    const CallReply reply = co_await session->Call(std::move(id), std::move(body), isQuiet);
    Answer(done, std::invoke(read, reply));
}

// How a service asks for a screen: calls a function of the game and answers with what `read` makes of the reply, which
// comes in any case. What `read` needs it holds.
template <typename T, typename Read>
void AnswerFrom(std::shared_ptr<PlatformSession> session, std::string id, std::string body, Read read,
                std::function<void(T)> done, bool isQuiet = false)
{
    AskAndAnswer(std::move(session), std::move(id), std::move(body), std::move(read), std::move(done), isQuiet)
        .Forget();
}

// The rows of a board, as `Parse` reads them. One that the backend doesn't know ranks nobody; one that can't be read is
// none, and asked for again.
template <auto Parse>
auto ReadBoard(const CallReply& reply) -> std::optional<decltype(Parse(reply.Payload))>
{
    if (reply.Status == 400)
        return decltype(Parse(reply.Payload))();
    if (!reply.Ok() || !Core::Meta::MiniJson::ParseObject(reply.Payload)["entries"].IsList())
        return {};
    return Parse(reply.Payload);
}
}
