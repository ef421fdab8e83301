#pragma once

#include <chrono>
#include <thread>

#include "Backend/TestBackend.h"
#include "Base/Task.h"
#include "Services/ServicesTest.h"

namespace Tornik::Tests
{
// A device with a backend on the same machine.
class OnlineTest : public ServicesTest
{
protected:
    // Whether it came true within a minute, which only a busy machine needs.
    bool Until(const std::function<bool()>& isTrue)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!isTrue() && std::chrono::steady_clock::now() < end)
        {
            Server.Poll();
            TheApplication.RunFrame();
            Frame();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return isTrue();
    }
    template <typename T>
    T Wait(const Task<T>& task)
    {
        EXPECT_TRUE(Until([&] { return task.IsDone(); })) << "it never ended";
        return task.Result();
    }

    virtual void Frame() {}

    // The game's own functions: what they answer, by id. A refusal begins with "!".
    std::map<std::string, std::string> Answers = {{"echo", "{\"said\":true}"}};
    std::function<std::optional<std::string>(const std::string& user, const std::string& id, const std::string& body)>
        Otherwise;                  // for those that aren't there
    std::vector<std::string> Calls; // "user id body"
    TestBackend Server{[this](const std::string& user, const std::string& id, const std::string& body)
                       {
                           Calls.push_back(user + " " + id + " " + body);
                           const auto answer = Answers.find(id);
                           if (answer == Answers.end())
                           {
                               auto text = Otherwise ? Otherwise(user, id, body) : std::nullopt;
                               return text ? std::optional(TestBackend::Reply{std::move(*text)}) : std::nullopt;
                           }
                           const bool isRefused = answer->second.starts_with('!');
                           return std::optional(TestBackend::Reply{answer->second.substr(isRefused), isRefused});
                       },
                       [this](const std::string& user) { return RoomsOf(user); }};
    std::function<std::shared_ptr<Services::Net::IRoomChannel>(const std::string&)> RoomsOf;
};
}
