#include "Runner/Rig/RigTemplates.h"

#include <string>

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
constexpr std::array SpringNames = {"tail.1", "tail.2", "tail.3", "ear.L", "ear.R", "tuft.1", "tuft.3", "scarf.1"};
constexpr std::array PieceNames = {"Cos_Crest", "Cos_Scarf", "Cos_Goggles"};

// All figures have the same skeleton, so that their parts are known by their names.
CastRig::Build PartsOf(Object& figure)
{
    CastRig::Build build;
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
        return Template::Make(
            std::string(name),
            [fill = ObjectFile::Read("objects/characters/" + std::string(name) + ".xml")](Object& figure)
            {
                fill(figure);
                figure.Add<CastRig>(PartsOf(figure));
            });
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
        return nullptr;
    }
}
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
