#include "Engine/Scene/ObjectFile.h"

#include <algorithm>
#include <array>
#include <map>
#include <pugixml.hpp>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Render/Camera.h"
#include "Engine/Render/Light.h"
#include "Engine/Render/Particles.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Render/Shapes.h"
#include "Engine/Scene/Animator.h"
#include "Engine/Scene/Kind.h"
#include "Engine/Scene/MoveValues.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"

namespace Tornik::ObjectFile
{
namespace
{
// What is done to each copy.
using Step = std::function<void(Object&)>;

std::vector<float> Numbers(const std::string& text)
{
    std::vector<float> numbers;
    for (const std::string& word : Text::Split(text, ' '))
        if (const auto number = Text::ParseDouble(word))
            numbers.push_back(static_cast<float>(*number));
    return numbers;
}

Matrix PlaceOf(const Attributes& attributes)
{
    return Matrix::FromParts(attributes.Vector("at"), Quaternion::Euler(attributes.Vector("turn")),
                             attributes.Vector("scale", Vec3::One()));
}

// ---- Shapes

int SidesOf(const Attributes& attributes, int usual)
{
    constexpr int fewest = 3;
    constexpr int most = 256; // rounder than any screen shows; a slip of the pen may not take all memory
    return std::clamp(TruncateToInt(attributes.Number("sides", static_cast<float>(usual))), fewest, most);
}
MeshData ReadBox(const Attributes& a)
{
    return Shapes::Box(a.Vector("size", Vec3::One()), a.Number("bevel"));
}
MeshData ReadSphere(const Attributes& a)
{
    return Shapes::Sphere(a.Vector("size", Vec3::One()), SidesOf(a, 16));
}
MeshData ReadCylinder(const Attributes& a)
{
    std::vector<float> radius = Numbers(a.Text("radius", "0.5"));
    radius.resize(2, radius.empty() ? 0.5f : radius.front());
    return Shapes::Cylinder(radius[0], radius[1], a.Number("height", 1), SidesOf(a, 16));
}
MeshData ReadCapsule(const Attributes& a)
{
    return Shapes::Capsule(a.Number("radius", 0.25f), a.Number("height", 1), SidesOf(a, 12));
}
MeshData ReadLathe(const Attributes& a) // profile="0 0, 0.5 0.2, 0 1": radius and height
{
    std::vector<Vec2> profile;
    for (const std::string& point : Text::Split(a.Text("profile"), ','))
        if (const auto numbers = Numbers(point); numbers.size() == 2)
            profile.push_back({numbers[0], numbers[1]});
    return Shapes::Lathe(profile, SidesOf(a, 24), !a.Flag("flat"));
}
MeshData ReadRing(const Attributes& a)
{
    return Shapes::Ring(a.Number("radius", 0.5f), a.Number("thickness", 0.1f), SidesOf(a, 24));
}
MeshData ReadPlane(const Attributes& a)
{
    const Vec3 size = a.Vector("size", Vec3::One());
    return Shapes::Plane(size.X, size.Z);
}
MeshData ReadCard(const Attributes& a)
{
    const Vec3 size = a.Vector("size", Vec3::One());
    return Shapes::Card(size.X, size.Y);
}

const std::map<std::string, MeshData (*)(const Attributes&)>& ShapeReaders()
{
    static const std::map<std::string, MeshData (*)(const Attributes&)> readers = {
        {"box", ReadBox},     {"sphere", ReadSphere}, {"cylinder", ReadCylinder}, {"capsule", ReadCapsule},
        {"lathe", ReadLathe}, {"ring", ReadRing},     {"plane", ReadPlane},       {"card", ReadCard}};
    return readers;
}

MeshData ReadShape(MeshData (*read)(const Attributes&), const Attributes& attributes, const Matrix& place)
{
    MeshData shape = read(attributes);
    Shapes::Paint(shape, attributes.Color("color"));
    MeshData placed;
    placed.Append(shape, place * PlaceOf(attributes));
    if (attributes.Has("ground")) // ground="0.3": so much darker at the foot of the object, up to half a metre
        Shapes::Ground(placed, 0, 0.5f, attributes.Number("ground"));
    return placed;
}

// ---- Components

Step ReadLight(const Attributes& attributes)
{
    const auto kind = attributes.Text("kind", "point") == "sun" ? Light::Kind::Sun : Light::Kind::Point;
    return [kind, color = attributes.Color("color"), intensity = attributes.Number("intensity", 1),
            range = attributes.Number("range", 10), at = attributes.Vector("at"),
            turn = Quaternion::Euler(attributes.Vector("turn"))](Object& object)
    {
        Object& lamp = object.AddChild("Light");
        lamp.SetLocal(at, turn);
        lamp.Add<Light>(kind, color, intensity, range);
    };
}

Step ReadCamera(const Attributes& attributes)
{
    return [fieldOfView = attributes.Number("fov", 50), at = attributes.Vector("at"),
            turn = Quaternion::Euler(attributes.Vector("turn"))](Object& object)
    {
        Object& eye = object.AddChild("Camera");
        eye.SetLocal(at, turn);
        auto& camera = eye.Add<Camera>();
        camera.IsMain = true;
        camera.FieldOfView = fieldOfView;
    };
}

// "2" or "1.5 3"
Range RangeOf(const Attributes& attributes, const char* name, Range otherwise)
{
    const auto numbers = Numbers(attributes.Text(name));
    return numbers.empty() ? otherwise : Range(numbers.front(), numbers.back());
}

// "0 0.6, 0.5 1.2, 1 1.9": times and values
Curve CurveOf(const std::string& text)
{
    Curve curve;
    for (const std::string& key : Text::Split(text, ','))
        if (const auto numbers = Numbers(key); numbers.size() == 2)
            curve.Keys.push_back({numbers[0], numbers[1]});
    return curve;
}

ParticleShape ShapeOf(const Attributes& attributes)
{
    ParticleShape shape;
    shape.Is = attributes.Has("box") ? ParticleShape::Kind::Box : ParticleShape::Kind::Cone;
    shape.Size = attributes.Vector("box", shape.Size);
    shape.Angle = attributes.Number("angle", shape.Angle);
    shape.Radius = attributes.Number("radius", shape.Radius);
    shape.Rotation = attributes.Vector("way", shape.Rotation);
    return shape;
}

Step ReadParticles(const Attributes& attributes)
{
    static const std::map<std::string, ParticleSettings::Facing> facings = {
        {"ground", ParticleSettings::Facing::Ground}, {"flight", ParticleSettings::Facing::Flight}};
    ParticleSettings settings;
    settings.Duration = attributes.Number("duration", settings.Duration);
    settings.Loops = attributes.Flag("loops", settings.Loops);
    settings.IsPrewarmed = attributes.Flag("prewarmed", settings.IsPrewarmed);
    settings.PlaysOnStart = attributes.Flag("plays", settings.PlaysOnStart);
    settings.Lifetime = RangeOf(attributes, "life", settings.Lifetime);
    settings.Speed = RangeOf(attributes, "speed", settings.Speed);
    settings.Size = RangeOf(attributes, "size", settings.Size);
    settings.Rotation = RangeOf(attributes, "rotation", settings.Rotation);
    settings.Spin = RangeOf(attributes, "spin", settings.Spin);
    settings.From = attributes.Color("from", attributes.Color("color"));
    settings.To = attributes.Color("to", settings.From);
    settings.Gravity = attributes.Number("gravity", settings.Gravity);
    settings.InWorld = attributes.Flag("in-world", settings.InWorld);
    settings.Capacity = TruncateToInt(attributes.Number("capacity", 1000));
    settings.Rate = attributes.Number("rate", settings.Rate);
    settings.Shape = ShapeOf(attributes);
    settings.SizeOver = CurveOf(attributes.Text("size-over"));
    if (attributes.Has("drift")) // metres a second that wind has given them at their end
        settings.DriftX = {Curve::Linear(0, 1), attributes.Number("drift")};
    settings.ColorOver.Alphas = CurveOf(attributes.Text("alpha-over")).Keys;
    settings.TilesX = settings.TilesY = TruncateToInt(attributes.Number("tiles", 1));
    settings.Stretch = attributes.Number("stretch", settings.Stretch);
    if (const auto facing = facings.find(attributes.Text("faces")); facing != facings.end())
        settings.Faces = facing->second;
    return [settings, name = attributes.Text("name", "Particles"), at = attributes.Vector("at"),
            material = Material::Find(attributes.Text("material", "Steam"))](Object& object)
    {
        Object& emitter = object.AddChild(name);
        emitter.SetLocalPosition(at);
        emitter.Add<ParticleSystem>(material).Settings = settings;
    };
}

Step ReadAnimator(const Attributes& attributes)
{
    const auto* const states = &Animator::ReadStates(attributes.Text("clips"));
    return [states, layers = TruncateToInt(attributes.Number("layers", 1)),
            first = AnimationState(attributes.Text("plays"))](Object& object)
    { object.Add<Animator>(*states, layers).Play(first); };
}

Step ReadKind(const Attributes& attributes)
{
    return [kind = attributes.Text("kind")](Object& object) { object.Add<Kind>(kind); };
}

Step ReadMoves(const Attributes& attributes)
{
    return [all = attributes.AllNumbers()](Object& object) { object.Add<MoveValues>(all); };
}

Step ReadAir(const Attributes& attributes)
{
    Environment air;
    air.FogColor = attributes.Color("fog-color", air.FogColor);
    air.FogStart = attributes.Number("fog-start", air.FogStart);
    air.FogEnd = attributes.Number("fog-end", air.FogEnd);
    air.AmbientSky = attributes.Color("sky-light", air.AmbientSky);
    air.AmbientEquator = attributes.Color("side-light", air.AmbientEquator);
    air.AmbientGround = attributes.Color("ground-light", air.AmbientGround);
    if (attributes.Has("sky"))
        air.Sky = Material::Find(attributes.Text("sky"));
    return [air](Object& object) { object.Scene().Environment = air; };
}

Step ReadPlace(const Attributes& attributes)
{
    const TemplatePtr what = Template::Find(attributes.Text("object"));
    return [what, name = attributes.Text("name"), at = attributes.Vector("at"),
            turn = Quaternion::Euler(attributes.Vector("turn")),
            scale = attributes.Vector("scale", Vec3::One())](Object& object)
    {
        if (!what)
            return;
        Object& copy = what->Place(object);
        if (!name.empty())
            copy.Name = name;
        copy.SetLocal(at, turn * copy.LocalRotation(), scale * copy.LocalScale());
    };
}

using ReadStep = std::function<Step(const Attributes&)>;
std::map<std::string, ReadStep>& StepReaders()
{
    static auto& readers = *new std::map<std::string, ReadStep>{
        {"light", ReadLight}, {"particles", ReadParticles}, {"camera", ReadCamera}, {"animator", ReadAnimator},
        {"air", ReadAir},     {"place", ReadPlace},         {"is", ReadKind},       {"moves", ReadMoves}};
    return readers;
}

// ---- Objects

// The one mesh of all bones below a <skin>.
struct Skin
{
    MeshData Data;
    std::vector<std::string> Bones;

    int AddBone(const std::string& name, const Matrix& place)
    {
        Bones.push_back(name);
        Data.BindPoses.push_back(place.Inverse());
        return static_cast<int>(Bones.size()) - 1;
    }

    void Add(const MeshData& shape, int bone, int parent, Vec3 joint, float soft)
    {
        const std::size_t before = Data.Positions.size();
        Data.Append(shape, {});
        Data.Bones.resize(before);
        for (const Vec3 position : shape.Positions)
        {
            // Half of the joint's vertices is the parent's, so that the skin bends instead of breaking.
            const float share = parent < 0 || soft <= 0 ? 0 : 0.5f * (1 - SmoothStep(Length(position - joint) / soft));
            const auto number = [](int of) { return static_cast<std::uint8_t>(std::max(of, 0)); };
            Data.Bones.push_back({{number(bone), number(parent), 0, 0}, {1 - share, share, 0, 0}});
        }
    }
};

// What an element takes from those around it.
struct Context
{
    std::string Material;
    Skin* Skinned = nullptr; // inside a <skin>, as long as there are only bones in between
    int Bone = -1;
    int Parent = -1;
    Matrix Place = {}; // of the bone, within the skin's object
};

class Reader
{
public:
    explicit Reader(std::string file) : _file(std::move(file)) {}

    Step Read() const
    {
        pugi::xml_document document;
        const std::string text = Assets::ReadText(_file);
        if (const auto result = document.load_buffer(text.data(), text.size()); !result)
            Fail(result.description());
        return ReadObject(document.document_element(), {.Material = "Toon"});
    }

private:
    [[noreturn]] void Fail(const std::string& why) const { throw FileError(_file + ": " + why); }

    Step ReadObject(const pugi::xml_node& node, Context context) const
    {
        const Attributes attributes(node);
        context.Material = attributes.Text("material", context.Material);
        MeshData own;
        std::vector<Step> below;
        for (const auto& child : node.children())
            if (child.type() == pugi::node_element)
                ReadPart(child, context, own, below);
        std::vector<Step> steps = {ReadPlacement(attributes)};
        if (!own.Positions.empty()) // before what lies below: the first mesh found is the body
            steps.push_back(ShowMesh(std::move(own), attributes, context.Material));
        steps.insert(steps.end(), below.begin(), below.end());
        return All(std::move(steps));
    }

    void ReadPart(const pugi::xml_node& node, const Context& context, MeshData& own, std::vector<Step>& below) const
    {
        const std::string name = node.name();
        if (const auto shape = ShapeReaders().find(name); shape != ShapeReaders().end())
            ReadShapeInto(shape->second, Attributes(node), context, own);
        else if (name == "object" || name == "bone")
            below.push_back(ReadChild(node, context));
        else if (name == "skin")
            below.push_back(ReadSkin(node, context));
        else if (const auto known = StepReaders().find(name); known != StepReaders().end())
            below.push_back(known->second(Attributes(node)));
        else
            Fail("unknown element <" + name + ">");
    }

    static Step All(std::vector<Step> steps)
    {
        return [steps = std::move(steps)](Object& object)
        {
            for (const Step& step : steps)
                step(object);
        };
    }

    static Step ReadPlacement(const Attributes& attributes)
    {
        return [at = attributes.Vector("at"), turn = Quaternion::Euler(attributes.Vector("turn")),
                scale = attributes.Vector("scale", Vec3::One()), isActive = attributes.Flag("active", true),
                layer = TruncateToInt(attributes.Number("layer"))](Object& object)
        {
            object.SetLocal(at, turn, scale);
            object.Layer = layer;
            object.SetActive(isActive);
        };
    }

    static Step ShowMesh(MeshData data, const Attributes& attributes, const std::string& material)
    {
        return [mesh = std::make_shared<Mesh>(attributes.Text("name", "Body"), std::move(data)),
                of = Material::Find(material), casts = attributes.Flag("casts-shadows", true),
                receives = attributes.Flag("receives-shadows", true)](Object& object)
        {
            auto& renderer = object.Add<MeshRenderer>(mesh, of);
            renderer.CastsShadows = casts;
            renderer.ReceivesShadows = receives;
        };
    }

    Step ReadChild(const pugi::xml_node& node, Context context) const
    {
        const Attributes attributes(node);
        const std::string name = attributes.Text("name", "Part");
        if (context.Skinned && node.name() == std::string_view("bone"))
        {
            context.Place = context.Place * PlaceOf(attributes);
            context.Parent = context.Bone;
            context.Bone = context.Skinned->AddBone(name, context.Place);
        }
        else
            context.Skinned = nullptr;
        return [name, fill = ReadObject(node, context)](Object& object) { fill(object.AddChild(name)); };
    }

    static void ReadShapeInto(MeshData (*read)(const Attributes&), const Attributes& attributes, const Context& context,
                              MeshData& own)
    {
        if (context.Bone < 0 || !context.Skinned)
            own.Append(ReadShape(read, attributes, {}), {});
        else
            context.Skinned->Add(ReadShape(read, attributes, context.Place), context.Bone, context.Parent,
                                 context.Place.Point({}), attributes.Number("soft"));
    }

    Step ReadSkin(const pugi::xml_node& node, Context context) const
    {
        Skin skin;
        context = {.Material = Attributes(node).Text("material", context.Material), .Skinned = &skin};
        std::vector<Step> steps;
        MeshData none;
        for (const auto& child : node.children("bone"))
            ReadPart(child, context, none, steps);
        steps.push_back(
            [mesh = std::make_shared<Mesh>("Skin", std::move(skin.Data)), names = std::move(skin.Bones),
             material = Material::Find(context.Material)](Object& object)
            {
                std::vector<Ref<Object>> bones;
                for (const std::string& name : names)
                    bones.emplace_back(object.Find(name));
                object.Add<SkinnedRenderer>(mesh, material, std::move(bones));
            });
        return All(std::move(steps));
    }

    std::string _file;
};
}

bool Attributes::Has(const char* name) const
{
    return static_cast<bool>(_node->attribute(name));
}
std::string Attributes::Text(const char* name, std::string_view otherwise) const
{
    const auto attribute = _node->attribute(name);
    return attribute ? attribute.value() : std::string(otherwise);
}
float Attributes::Number(const char* name, float otherwise) const
{
    const auto numbers = Numbers(Text(name));
    return numbers.empty() ? otherwise : numbers.front();
}
bool Attributes::Flag(const char* name, bool otherwise) const
{
    return Has(name) ? Text(name) == "yes" : otherwise;
}
Vec3 Attributes::Vector(const char* name, Vec3 otherwise) const
{
    const auto numbers = Numbers(Text(name));
    if (numbers.size() == 1)
        return {numbers[0], numbers[0], numbers[0]};
    return numbers.size() == 3 ? Vec3{numbers[0], numbers[1], numbers[2]} : otherwise;
}
Tornik::Color Attributes::Color(const char* name, Tornik::Color otherwise) const
{
    return Has(name) ? Tornik::Color::FromHex(static_cast<std::uint32_t>(std::strtoul(Text(name).c_str(), nullptr, 16)))
                     : otherwise;
}

std::map<std::string, float> Attributes::AllNumbers() const
{
    std::map<std::string, float> all;
    for (const auto& attribute : _node->attributes())
        if (const auto numbers = Numbers(attribute.value()); !numbers.empty())
            all[attribute.name()] = numbers.front();
    return all;
}

void Define(const std::string& element, std::function<std::function<void(Object&)>(const Attributes&)> read)
{
    StepReaders()[element] = std::move(read);
}

std::function<void(Object&)> Read(const std::string& file)
{
    return Reader(file).Read();
}
}
