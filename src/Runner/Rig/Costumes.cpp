#include "Runner/Rig/Costumes.h"

#include <array>
#include <map>

#include "Base/Log.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/ObjectFile.h"
#include "Runner/Rig/FlyerRig.h"
#include "Runner/Rig/VehicleRig.h"
#include "Services/Cosmetics/CosmeticCatalog.h"

namespace Tornik::Runner::Costumes
{
using Core::Meta::CosmeticSlot;
using Services::CosmeticDefinition;

namespace
{
// Its place in the list; the first for a name that isn't there.
template <typename T, std::size_t N>
T Named(const std::array<std::string_view, N>& names, std::string_view name)
{
    const auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end())
        Log::Error("the costumes know no " + std::string(name));
    return static_cast<T>(found == names.end() ? 0 : found - names.begin());
}
constexpr std::array<std::string_view, 3> Stances = {"None", "Stand", "Sit"};
constexpr std::array<std::string_view, 4> Tricks = {"Kickflip", "Spin", "Pitch", "Backflip"};
constexpr std::array<std::string_view, 5> Poses = {"Hand", "Bar", "Sling", "Back", "Carry"};
constexpr std::array<std::string_view, 4> Breaks = {"Pop", "Swap", "FlyAway", "Shed"};

// Paint covers a thing's own main colour, and leaves its trims alone.
void LimitPaint(Object& piece, const CosmeticDefinition& row)
{
    if (row.Paint.empty())
        return;
    const Color own = Color::FromHex(static_cast<std::uint32_t>(std::stoul(row.Paint, nullptr, 16)));
    for (Renderer* renderer : piece.GetAllBelow<Renderer>(Object::Which::All))
        renderer->Properties.Set("_CosOwn", own);
}

void Finish(Object& object, const CosmeticDefinition& row)
{
    switch (row.Slot)
    {
    case CosmeticSlot::Vehicle:
        object.Add<VehicleRig>(VehicleRig::Build{Named<VehicleStance>(Stances, row.Stance), row.SeatHeight,
                                                 row.WheelRadius, Named<VehicleTrick>(Tricks, row.Trick), row.Gait});
        break;
    case CosmeticSlot::Flyer:
        object.Add<FlyerRig>(
            FlyerRig::Build{Named<FlyerPose>(Poses, row.Pose), Named<FlyerBreak>(Breaks, row.Break), row.RefHeight});
        break;
    default:
        LimitPaint(object, row);
    }
}

TemplatePtr Make(const CosmeticDefinition& row)
{
    try
    {
        const bool isWorn = row.Slot < CosmeticSlot::Vehicle;
        return Template::Make((isWorn ? "Cos_" : "") + row.Id,
                              [&row, fill = ObjectFile::Read("objects/costumes/" + row.Id + ".xml")](Object& object)
                              {
                                  fill(object);
                                  Finish(object, row);
                              });
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
        return nullptr;
    }
}

TemplatePtr Find(std::string_view id, bool (*isKind)(CosmeticSlot))
{
    static auto& known = *new std::map<std::string, TemplatePtr, std::less<>>;
    const CosmeticDefinition* row = Row(id);
    if (!row || row->Id == Core::Meta::Flyers::Default || !isKind(row->Slot)) // the balloons are drawn by code
        return nullptr;
    const auto found = known.find(id);
    return found != known.end() ? found->second : known[row->Id] = Make(*row);
}
}

const CosmeticDefinition* Row(std::string_view id)
{
    return Services::CosmeticCatalog::OfTheGame().Get(id);
}

TemplatePtr Wearable(std::string_view id)
{
    return Find(id, [](CosmeticSlot slot) { return slot < CosmeticSlot::Vehicle; });
}
TemplatePtr Vehicle(std::string_view id)
{
    return Find(id, [](CosmeticSlot slot) { return slot == CosmeticSlot::Vehicle; });
}
TemplatePtr Flyer(std::string_view id)
{
    return Find(id, [](CosmeticSlot slot) { return slot == CosmeticSlot::Flyer; });
}
}
