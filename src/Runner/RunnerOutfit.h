#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Core/Race/Element.h"
#include "Engine/Math/Vectors.h"

namespace Tornik::Runner
{
class RunnerView;
}
namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::Runner
{
// What a runner wears, rides and flies with in a race. Every device must dress a bot alike.
struct RunnerOutfit
{
    std::vector<std::string> Ids; // by slot
    std::vector<Color> Tints;
    Core::Meta::CheerKind Cheer = Core::Meta::CheerKind::Classic;
    std::string Vehicle{Core::Meta::Vehicles::Default};
    std::string Flyer{Core::Meta::Flyers::Default};
    std::string Account{}; // of whoever sits there online, as the rating
    std::int32_t Rating = -1;

    [[nodiscard]] static RunnerOutfit OfPlayer(Core::Element element); // as saved
    [[nodiscard]] static RunnerOutfit OfBot(std::int32_t runner, std::uint32_t raceSeed);
    // Of a seat in an online race. Who has chosen another character since is bare.
    [[nodiscard]] static RunnerOutfit OfSeat(const Services::Net::NetService& net, std::int32_t seat,
                                             Core::Element element, bool hasHiddenBots);

    void PutOn(Runner::RunnerView& view) const;
};
}
