/*
 * Finds who builds a deck by going through a table of kinds and builders. Build asks the rows of
 * the deck's kind from the top and stops at the first builder that returns true; false comes back
 * when no row fits or all that fit decline. A kind may have several rows, and then their order
 * decides. A builder has to decline before it has made anything, or its remains would stand where
 * the next one builds.
 */
#include "Track/Routes/RouteDecks.h"

#include <array>

#include "Track/Routes/AlpsDecks.h"
#include "Track/Routes/BasaltDecks.h"
#include "Track/Routes/Boardwalk.h"
#include "Track/Routes/CityDecks.h"
#include "Track/Routes/CityRoofs.h"
#include "Track/Routes/CityStairs.h"
#include "Track/Routes/CoastDecks.h"
#include "Track/Routes/IceFall.h"
#include "Track/Routes/NaturalLedges.h"
#include "Track/Routes/NorthDecks.h"
#include "Track/Routes/Quays.h"
#include "Track/Routes/RiftRim.h"
#include "Track/Routes/SpanDecks.h"
#include "Track/Routes/VolcanoDecks.h"

namespace Tornik::Track::RouteDecks
{
using Core::DeckKind;

namespace
{
// Kind is no unique key: Obsidian has two rows, and VolcanoDecks gets such a deck only when
// NaturalLedges declines it.
struct Row
{
    DeckKind Kind;
    Builder Build;
};
// The first that doesn't decline builds the deck. One line for each, so that two families can grow at a time.
// clang-format off
constexpr std::array Table = {
    Row{DeckKind::Bridge, CityDecks::BuildBridge},
    Row{DeckKind::Street, CityDecks::BuildPassage},
    Row{DeckKind::Cable, CityDecks::BuildCable},
    Row{DeckKind::Roof, CityRoofs::Build},
    Row{DeckKind::Stair, BuildCityStairs},
    Row{DeckKind::Quay, Quays::BuildQuay},
    Row{DeckKind::Wharf, Quays::BuildWharf},

    Row{DeckKind::Ledge, CoastDecks::BuildPromenade},
    Row{DeckKind::Pier, CoastDecks::BuildPier},
    Row{DeckKind::RockShelf, CoastDecks::BuildRockShelf},

    Row{DeckKind::Ridge, AlpsDecks::BuildRidge},
    Row{DeckKind::Landing, AlpsDecks::BuildLanding},
    Row{DeckKind::Footbridge, AlpsDecks::BuildFootbridge},
    Row{DeckKind::Ridge, SpanDecks::BuildRidge},
    Row{DeckKind::Landing, SpanDecks::BuildLanding},

    Row{DeckKind::Obsidian, NaturalLedges::BuildShelf},
    Row{DeckKind::AshPath, NaturalLedges::BuildAshPath},
    Row{DeckKind::BasaltArch, NaturalLedges::BuildArch},
    Row{DeckKind::Obsidian, VolcanoDecks::BuildObsidian},
    Row{DeckKind::AshPath, VolcanoDecks::BuildAshPath},
    Row{DeckKind::BasaltArch, VolcanoDecks::BuildArch},
    Row{DeckKind::RiftRim, BuildRiftRim},
    Row{DeckKind::Boardwalk, BuildBoardwalk},
    Row{DeckKind::CaveLedge, BasaltDecks::BuildCavePath},
    Row{DeckKind::BasaltSteps, BasaltDecks::BuildSteps},

    Row{DeckKind::SnowTunnel, NorthDecks::BuildTunnel},
    Row{DeckKind::Shore, NorthDecks::BuildShore},
    Row{DeckKind::IceBridge, NorthDecks::BuildBridge},
    Row{DeckKind::IceBridge, SpanDecks::BuildIceBridge},
    Row{DeckKind::IceStep, IceFall::BuildStep},
    Row{DeckKind::IceBrow, NorthDecks::BuildBrow},
    Row{DeckKind::Plateau, NorthDecks::BuildPlateau},
};
// clang-format on
}

bool Build(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    // The building happens inside the test. The kind is compared first, so that && keeps builders
    // of other kinds from running, and any_of ends the search at the first success, so no second
    // builder adds to a finished deck.
    return std::ranges::any_of(Table,
                               [&](const Row& row) { return row.Kind == deck.Kind && row.Build(site, index, deck); });
}
}
