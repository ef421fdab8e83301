#include <cmath>
#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Engine/Device/Device.h"
#include "TestSupport.h"

using namespace Tornik;

TEST(Heat, IsThatOfTheHottestSensorThatMakesSense)
{
    const Tests::TemporaryFolder sensors;
    const auto write = [&](const std::string& file, const std::string& text)
    { Files::Replace(sensors.File(file), text + "\n"); };
    EXPECT_EQ(Device::Heat(sensors.Path).Level, 0);
    EXPECT_TRUE(std::isnan(Device::Heat(sensors.Path).Headroom)) << "there is none";

    write("thermal_zone0/temp", "99000"); // says nothing of what would be too much
    write("thermal_zone1/temp", "-274000");
    write("thermal_zone1/trip_point_0_type", "passive");
    write("thermal_zone1/trip_point_0_temp", "1000");
    write("thermal_zone2/trip_point_0_type", "critical");
    write("thermal_zone2/trip_point_0_temp", "105000");
    write("thermal_zone2/trip_point_1_type", "passive");
    write("thermal_zone2/trip_point_1_temp", "90000");
    const struct
    {
        const char* Temperature;
        int Level;
        float Headroom;
    } cases[] = {{"45000", 0, 0}, {"75000", 0, 0.5f}, {"86000", 1, 0.8667f}, {"90000", 2, 1}, {"103000", 3, 1.4333f}};
    for (const auto& c : cases)
    {
        write("thermal_zone2/temp", c.Temperature);
        EXPECT_EQ(Device::Heat(sensors.Path).Level, c.Level) << c.Temperature;
        EXPECT_NEAR(Device::Heat(sensors.Path).Headroom, c.Headroom, 0.001f) << c.Temperature;
    }
}
