#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Base/Records.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Levels/BoxWorlds.h"
#include "Core/Levels/TrackFile.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Net/LinkQuality.h"
#include "Core/Net/RoomWire.h"
#include "Core/Race/MovementTuning.h"
#include "PinnedRace.h"
#include "TestSupport.h"

using namespace Tornik;
using namespace Tornik::Core;

// Builds that race by other rules must not meet: whoever changes a track, the movement or a rule changes the lock too.
TEST(DataLock, IsTheFingerprintOfWhatIsRaced)
{
    std::string raced;
    for (const BoxWorld* world : BoxWorlds::All())
        for (int level = 1; level <= BoxWorld::LevelCount; ++level)
            raced += Files::ReadText(Tests::SourceFile("assets/" + TrackFile::PathOf(*world, level)));
    for (const std::string_view race : {Tests::PinnedRace::Course, Tests::PinnedRace::Items, Tests::PinnedRace::Bots})
        raced += race;
    raced += ToJson(ItemTuning()); // no pinned race shows them all
    for (const ItemKind item : Meta::ItemAlbum::WorldItems)
        raced += ItemKinds::NameOf(item);
    const std::uint32_t hash = Net::TuningHash::Of(Core::MovementTuning().ToParams(), raced);
    EXPECT_EQ(Net::RoomWire::DataLock, hash)
        << Format("The tracks, the movement or the rules have changed. Write 0x{0:X8} into RoomWire::DataLock.", hash);
}
