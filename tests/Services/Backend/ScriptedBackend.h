#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Base/Text.h"
#include "Engine/Net/NetError.h"
#include "Engine/Waits.h"
#include "Services/Backend/SocialOffice.h"
#include "Services/EmptyBackend.h"

namespace Tornik::Tests
{
// A backend that says what a test puts into its mouth, as late as the test likes; all else it asks the office, if there
// is one.
class ScriptedBackend final : public EmptyBackend
{
public:
    static CallReply Answer(std::string json) { return {200, std::move(json), {}}; }
    static CallReply Refusal(std::int32_t status) { return {status, {}, "no"}; }

    std::map<std::string, CallReply> Answers; // by the call's id; who isn't here gets none
    std::shared_ptr<SocialOffice> Office;
    std::function<CallReply(CallReply)> Line; // what becomes of an answer on its way
    std::vector<std::string> Calls;           // "id body", and what was asked besides
    std::string User = "me";
    bool IsHolding = false; // answers wait for Release
    std::optional<StorageObject> Stored;

    void Release()
    {
        IsHolding = false;
        for (const TaskSource<>& held : std::exchange(_held, {}))
            held.Complete();
    }
    [[nodiscard]] TaskSource<> TakeHeld() // the oldest answer, to come when the test says so
    {
        const TaskSource<> held = _held.front();
        _held.pop_front();
        return held;
    }
    void SignInAs(std::string user)
    {
        User = std::move(user);
        ++_player;
        AccountChanged()();
    }
    [[nodiscard]] int Count(std::string_view call) const
    {
        int count = 0;
        for (const std::string& made : Calls)
            count += made.starts_with(call) ? 1 : 0;
        return count;
    }

    [[nodiscard]] std::string UserId() const override { return User; }
    void StartOver() override { SignInAs(""); }
    Task<CallReply> Call(std::string id, std::string payload, bool) override
    {
        Calls.push_back(id + " " + payload);
        CallReply reply;
        if (const auto answer = Answers.find(id); answer != Answers.end())
            reply = answer->second;
        else if (auto text = Office ? Office->Call(User, id, payload) : std::nullopt)
            reply = Answer(std::move(*text));
        else if (Office)
            reply = Refusal(404);
        if (Line)
            reply = Line(std::move(reply));
        const int player = _player;
        co_await Pass();
        co_return player == _player ? reply : CallReply{};
    }
    Task<std::optional<StorageObject>> ReadStorageOf(std::string userId, std::string collection,
                                                     std::string key) override
    {
        co_await Do("read " + userId + "/" + collection + "/" + key);
        if (Office && !Office->CardOf(userId).empty())
            co_return StorageObject{Office->CardOf(userId), "", ""};
        co_return Stored;
    }
    Task<> AddFriend(std::string userId) override { return Do("add " + userId, &SocialOffice::AddFriend, userId); }
    Task<> DeleteFriend(std::string userId) override
    {
        return Do("delete " + userId, &SocialOffice::DeleteFriend, userId);
    }
    Task<> BlockFriend(std::string userId) override
    {
        return Do("block " + userId, &SocialOffice::BlockFriend, userId);
    }
    Task<> DeleteNotifications(std::vector<std::string> ids) override { return Do("forget " + Text::Join(ids, ",")); }

    bool RefusesActs = false;
    bool HearsActs = true; // else nobody answers them

private:
    Task<> Pass()
    {
        if (!IsHolding)
            return NextFrame();
        return _held.emplace_back().GetTask();
    }
    Task<> Do(std::string what, void (SocialOffice::*act)(const std::string&, const std::string&) = nullptr,
              std::string other = {})
    {
        Calls.push_back(std::move(what));
        const int player = _player;
        co_await Pass();
        if (player != _player)
            throw InvalidOperationError("the player isn't signed in");
        if (!HearsActs)
            throw NetError(NetError::Kind::TimeOut, "no answer");
        if (RefusesActs)
            throw Services::Backend::BackendError(400, 3, "no");
        if (Office && act)
            ((*Office).*act)(User, other);
    }

    std::deque<TaskSource<>> _held;
    int _player = 0; // counts up with every other one, who gets no answers of the last
};
}
