#include "Runner/RunnerOutfit.h"

#include <algorithm>

#include "Core/Meta/Shop/Cheers.h"
#include "Core/Net/Rating.h"
#include "Core/Race/DeterministicRandom.h"
#include "Runner/RunnerView.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/Net/NetService.h"
#include "Services/SaveService.h"

namespace Tornik::Runner
{
namespace CosmeticEquip = Services::CosmeticEquip;
using Services::CosmeticCatalog;

namespace
{
template <typename T>
std::vector<T> List(const CosmeticEquip::BySlot<T>& bySlot)
{
    return {bySlot.begin(), bySlot.end()};
}
}

RunnerOutfit RunnerOutfit::OfPlayer(Core::Element element)
{
    const Core::Meta::MetaState& state = Services::SaveService::State();
    const auto character = static_cast<std::int32_t>(element);
    return {List(CosmeticEquip::IdsFor(state, character)), List(CosmeticEquip::TintsFor(state, character)),
            Core::Meta::Cheers::Selected(state, character), Core::Meta::Vehicles::LookId(state, character),
            Core::Meta::Flyers::Selected(state, character)};
}

RunnerOutfit RunnerOutfit::OfBot(std::int32_t runner, std::uint32_t raceSeed)
{
    const CosmeticCatalog& catalog = CosmeticCatalog::OfTheGame();
    const auto index = static_cast<std::uint32_t>(runner);
    const std::uint32_t seed = index * 104729 + raceSeed * 7919;
    Core::DeterministicRandom cheer(seed ^ 3107345u);
    return {List(CosmeticEquip::RandomFor(catalog, seed)), List(CosmeticEquip::RandomTints(seed)),
            static_cast<Core::Meta::CheerKind>(cheer.NextInt(Core::Meta::Cheers::Free)),
            CosmeticEquip::RandomVehicle(catalog, index * 7919 + raceSeed * 6007),
            CosmeticEquip::RandomFlyer(catalog, index * 6151 + raceSeed * 5003)};
}

RunnerOutfit RunnerOutfit::OfSeat(const Services::Net::NetService& net, std::int32_t seat, Core::Element element,
                                  bool hasHiddenBots)
{
    const auto& start = net.Start();
    if (!start)
        return {};
    if (seat >= start->PlayerCount)
    {
        const auto bot = static_cast<std::size_t>(seat - start->PlayerCount);
        if (!hasHiddenBots || bot >= start->BotSeeds.size())
            return {};
        auto look = CosmeticEquip::HiddenBot(CosmeticCatalog::OfTheGame(), start->BotSeeds[bot],
                                             Core::Net::Rating::LeagueOf(start->BotRatings[bot]));
        return {List(look.Ids), List(look.Tints), look.Cheer, look.Vehicle, look.Flyer, {}, start->BotRatings[bot]};
    }
    // Who has left the room is dressed as when the race began.
    const std::string& id = start->Ids[static_cast<std::size_t>(seat)];
    const auto& roster = net.Roster();
    const auto peer = std::ranges::find_if(roster, [&](const auto& one) { return one->Id == id; });
    const auto& atStart = net.StartLook(seat);
    const auto& look = peer != roster.end() ? (*peer)->Look : atStart.Look;
    const std::int32_t character = peer != roster.end() ? (*peer)->LookElement : atStart.Character;
    RunnerOutfit outfit;
    if (look && character == static_cast<std::int32_t>(element))
        outfit = {{look->Ids.begin(), look->Ids.end()},
                  List(CosmeticEquip::Tints(look->Tints)),
                  look->Cheer,
                  look->Vehicle,
                  look->Flyer};
    if (peer != roster.end())
    {
        outfit.Account = (*peer)->Account;
        outfit.Rating = (*peer)->Rating;
    }
    return outfit;
}

void RunnerOutfit::PutOn(Runner::RunnerView& view) const
{
    view.SetCosmetics(Ids, Tints);
    view.SetCheer(Cheer);
    view.SetVehicle(Vehicle);
    view.SetFlyer(Flyer);
}
}
