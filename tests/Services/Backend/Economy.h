#pragma once

#include "Base/Dates.h"
#include "Base/Files.h"
#include "Core/Meta/Profile/RaceSummary.h"
#include "Services/LiveConfigService.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/ServicesTest.h"

namespace Tornik::Tests
{
// A new player on a new device, with the settings that ship, at noon of a season's second day.
class EconomyTest : public ServicesTest
{
protected:
    static constexpr std::int64_t DayMs = 86'400'000;

    EconomyTest()
    {
        Services::LiveConfigService::Store("{}");
        Services::LiveConfigService::ApplyPending();
        SetDay(FirstDay);
    }
    ~EconomyTest() override
    {
        Dates::SetClockOff(0);
        EXPECT_EQ(Log::ErrorCount(), _errors) << "such as a payment that nobody booked";
    }

    static Core::Meta::MetaState& State() { return Services::SaveService::State(); }

    void SetDay(std::int32_t day, std::int64_t ms = DayMs / 2)
    {
        Dates::SetClockOff(0);
        Dates::SetClockOff(day * DayMs + ms - Dates::NowMs());
    }
    // The game ends, properly or not, and starts again.
    static void Restart(bool isFlushed = true)
    {
        using Services::SaveService;
        if (isFlushed)
            SaveService::Flush();
        const std::string save = Files::ReadText(SaveService::FilePath());
        SaveService::WipeLocal();
        Files::Replace(SaveService::FilePath(), save);
    }

    const std::int32_t FirstDay = Core::Meta::LiveConfig().SeasonEpochDay + 28 * 3 + 1;

private:
    const int _errors = Log::ErrorCount();
};
}
