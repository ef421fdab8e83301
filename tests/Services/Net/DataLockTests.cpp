#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Net/LinkQuality.h"
#include "Core/Net/RoomWire.h"
#include "Core/Race/MovementTuning.h"
#include "TestSupport.h"

using namespace Tornik;
using namespace Tornik::Core;

// Builds that race by other rules must not meet: whoever changes a track or the movement changes the lock too.
TEST(DataLock, IsTheFingerprintOfWhatIsRaced)
{
    std::string levels;
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
            levels += Files::ReadText(Tests::SourceFile("assets/" + TrackFile::PathOf(*world, level)));
    const std::uint32_t hash = Net::TuningHash::Of(Core::MovementTuning().ToParams(), levels);
    EXPECT_EQ(Net::RoomWire::DataLock, hash)
        << Format("The tracks or the movement have changed. Write 0x{0:X8} into RoomWire::DataLock.", hash);
}
