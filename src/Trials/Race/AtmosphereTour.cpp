/*
 * Once the race clock reads 1.5 s, a coroutine shows one air after another by index and
 * photographs each partway through its time. After the last it writes a marker file, leaves the
 * race and returns an empty fault list to TourEnd.
 */
#include "Trials/Race/AtmosphereTour.h"

#include <array>

#include "Base/Files.h"
#include "Base/Format.h"
#include "Engine/Device/Device.h"
#include "Race/AtmosphereView.h"
#include "Race/Hud/RaceHud.h"
#include "Race/RaceController.h"
#include "Services/DebugShot.h"

namespace Tornik::UI
{
using namespace Race;

void AtmosphereTour::Started()
{
    TourEnd::Of(Run());
}

Task<TourEnd::Faults> AtmosphereTour::Run()
{
    // A name's place is the index passed to Show, so reordering the list puts wrong names on the
    // pictures.
    constexpr std::array Names = {"su",     "ates",  "zehir", "simsek", "buz",     "tas",
                                  "ruzgar", "golge", "metal", "orman",  "kumsaati"};
    constexpr float Seconds = 3.2f; // for each
    constexpr double ToPicture = 1.5;
    while (_race.Race()->ElapsedRaceTime() < 1.5f)
        co_await NextFrame(Waits);
    for (std::size_t i = 0; i < Names.size(); ++i)
    {
        _view.Show(static_cast<std::int32_t>(i), Seconds);
        if (i < AtmosphereView::HourglassAir)
            _hud.FlashElement(static_cast<Core::Element>(i), Seconds);
        co_await RealSeconds(ToPicture, Waits);
        Services::SaveShot(Format("atmo-{0:00}-{1}.png", i, Names[i])).Forget();
        // Waits out the rest, 3.2 - 1.5 = 1.7 s, before the next air replaces this one.
        co_await RealSeconds(static_cast<double>(Seconds) - ToPicture, Waits);
    }
    Files::Replace(Device::DataFile("atmo-done.txt"), "ok");
    _race.ExitRace();
    co_return TourEnd::Faults{};
}
}
