#include "Runner/Rig/RigTemplates.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Base/Log.h"
#include "Engine/Scene/ObjectFile.h"
#include "Runner/Rig/CastRig.h"

namespace Tornik::Runner
{
namespace
{
constexpr std::array<const char*, CastRig::FaceCount> FaceNames = {"Run", "Hit", "Win", "Blink", "Dizzy"};
constexpr std::array<const char*, CastRig::SocketCount> SocketNames = {"Hat",   "Glasses", "Neck", "Back",
                                                                       "HandL", "HandR",   "Seat"};
static_assert(FaceNames.back() && SocketNames.back());
constexpr std::array SpringNames = {"tail.1", "tail.2", "tail.3", "ear.L", "ear.R", "tuft.1", "tuft.3", "scarf.1"};
constexpr std::array PieceNames = {"Cos_Crest", "Cos_Scarf", "Cos_Goggles"};

// Keeps what a file says of its character until its rig is made.
struct FigureTraits final : Component
{
    explicit FigureTraits(CastRig::Traits traits) : Is(traits) {}
    const CastRig::Traits Is;
};

std::function<void(Object&)> ReadTraits(const ObjectFile::Attributes& a)
{
    const CastRig::Traits usual;
    const CastRig::Traits traits = {.RunSpeed = std::max(a.Number("run-speed", usual.RunSpeed), 1.0f),
                                    .BlinkEvery = a.Number("blink-every", usual.BlinkEvery),
                                    .BlinkSeconds = a.Number("blink", usual.BlinkSeconds),
                                    .HeadTop = std::max(a.Number("head-top", usual.HeadTop), 0.5f),
                                    .TailRoom = a.Number("tail-room", usual.TailRoom),
                                    .RideScale = std::max(a.Number("ride-scale", usual.RideScale), 1.0f)};
    return [traits](Object& figure) { figure.Add<FigureTraits>(traits); };
}

// All figures have the same skeleton, so that their parts are known by their names.
CastRig::Build PartsOf(Object& figure)
{
    CastRig::Build build;
    if (const auto* traits = figure.Get<FigureTraits>())
        build.Is = traits->Is;
    build.Player = figure.Get<Animator>();
    for (std::size_t i = 0; i < FaceNames.size(); ++i)
    {
        build.Faces[i] = figure.Find(FaceNames[i]);
        const Object* pupils = build.Faces[i] ? build.Faces[i]->FindChild("Pupils") : nullptr;
        for (int eye = 0; pupils && eye < pupils->ChildCount(); ++eye)
            build.Pupils.emplace_back(&pupils->Child(eye));
    }
    for (std::size_t i = 0; i < SocketNames.size(); ++i)
        build.Sockets[i] = figure.Find(SocketNames[i]);
    for (const char* name : PieceNames)
        if (Object* piece = figure.Find(name))
            build.Cosmetics.emplace_back(piece);
    for (const char* name : SpringNames)
        if (Object* bone = figure.Find(name))
            build.SpringBones.emplace_back(bone);
    build.Head = figure.Find("head");
    build.Feet = {figure.Find("foot.L"), figure.Find("foot.R")};
    return build;
}

TemplatePtr Read(std::string_view name)
{
    try
    {
        return ReadRig(std::string(name), "objects/characters/" + std::string(name) + ".xml");
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
        return nullptr;
    }
}
}

TemplatePtr ReadRig(std::string name, const std::string& file)
{
    ObjectFile::Define("figure", ReadTraits);
    return Template::Make(std::move(name),
                          [fill = ObjectFile::Read(file)](Object& figure)
                          {
                              fill(figure);
                              figure.Add<CastRig>(PartsOf(figure));
                          });
}

const TemplatePtr& RigTemplate(Core::Element element)
{
    static const TemplatePtr none;
    static auto& known = *new std::array<std::optional<TemplatePtr>, Core::ElementNames.size()>;
    const auto index = static_cast<std::size_t>(element);
    if (index >= known.size())
        return none;
    if (!known[index])
        known[index] = Read(Core::ElementNames[index]);
    return *known[index];
}
}
