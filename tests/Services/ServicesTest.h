#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Log.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Services/Analytics.h"
#include "Services/GameSession.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "TestSupport.h"

namespace Tornik::Tests
{
// What the game notes about its player.
struct EventLines final : Services::IAnalyticsSink
{
    void Log(std::string_view name, const std::string& json) override
    {
        Names.emplace_back(name);
        All.push_back(json);
    }
    std::vector<std::string> Names;
    std::vector<std::string> All;
};

// A device on which the game was never played, and its main loop in frames of exactly 1/60 s. Nothing is drawn but what
// a test captures.
class ServicesTest : public testing::Test
{
protected:
    ServicesTest()
    {
        Device::KeepFilesIn(Folder.Path);
        Services::ServiceLocator::Clear();
        Services::GameSession::Current() = {};
        Services::SaveService::WipeLocal();
        Services::Analytics::SetSink(Events);
    }

    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            TheApplication.RunFrame();
    }
    // Whether it came true within ten seconds of the game.
    bool RunUntil(const std::function<bool()>& isTrue)
    {
        for (int i = 0; i < 600 && !isTrue(); ++i)
            TheApplication.RunFrame();
        return isTrue();
    }

    const TemporaryFolder Folder;
    Application TheApplication{{.OffScreen = true, .DrawnFrames = 1 << 30}};
    const std::shared_ptr<EventLines> Events = std::make_shared<EventLines>();
    std::vector<std::string> Warnings; // and errors, as they are logged

private:
    Subscription _log = Log::Listen(
        [this](Log::Level level, const std::string& line)
        {
            if (level != Log::Level::Info)
                Warnings.push_back(line);
        });
};
}
