#include "Runner/XRaySkeleton.h"

#include <algorithm>

#include "Engine/Render/Camera.h"
#include "Runner/Rig/CastRig.h"
#include "Runner/Vfx/ToonAtlas.h"
#include "Runner/Vfx/ToonRamp.h"

namespace Tornik::Runner
{
namespace
{
constexpr float TowardCamera = 0.75f; // metres: before the largest head, also when it is squashed
constexpr float Age = 0.3f;           // of the ink's wear
constexpr std::array Cells = {ToonShape::Bone, ToonShape::Bone,   ToonShape::Bone, ToonShape::Bone,
                              ToonShape::Bone, ToonShape::Pelvis, ToonShape::Ribs, ToonShape::Skull};

MeshPtr BuildMesh()
{
    MeshData cards;
    for (const ToonShape cell : Cells)
    {
        const auto first = static_cast<std::uint32_t>(cards.Positions.size());
        for (const Vec2 corner : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
        {
            cards.Positions.push_back({});
            cards.Uv.push_back({corner.X, corner.Y, Age, static_cast<float>(ToonRamp::Bone)});
            cards.Uv1.push_back({static_cast<float>(cell), 1, 0, 0});
        }
        cards.AddTriangle(first, first + 2, first + 1);
        cards.AddTriangle(first, first + 3, first + 2);
    }
    return std::make_shared<Mesh>("XRaySkeleton", std::move(cards));
}

// Cards lie level with the viewer's picture: only x and y count.
struct Cards
{
    XRaySkeleton::Corners& Into;
    float Z;
    std::size_t Next = 0;

    void Add(Vec3 middle, Vec3 along, Vec3 across)
    {
        for (const auto& [a, b] : {std::pair(-1.0f, -1.0f), {1.0f, -1.0f}, {1.0f, 1.0f}, {-1.0f, 1.0f}})
        {
            const Vec3 corner = middle + along * a + across * b;
            Into[Next++] = {corner.X, corner.Y, Z};
        }
    }
    void AddBone(Vec3 from, Vec3 to, float height)
    {
        const Vec3 way{to.X - from.X, to.Y - from.Y, 0};
        const float length = Length(way);
        const Vec3 along = length > 1e-4f ? way * (1 / length) : Vec3::Up();
        constexpr float share = 0.56f; // of the card that lies between the joints
        Add((from + to) * 0.5f, along * (0.5f * length / share), Vec3{-along.Y, along.X, 0} * (0.42f * height));
    }
    void AddSquare(Vec3 middle, float size) { Add(middle, Vec3::Right() * (size / 2), Vec3::Up() * (size / 2)); }
};
}

XRaySkeleton& XRaySkeleton::Create(Object& parent)
{
    Object& object = parent.AddChild("XRaySkeleton");
    auto& skeleton = object.Add<XRaySkeleton>();
    skeleton._mesh = BuildMesh();
    auto& renderer = object.Add<MeshRenderer>(skeleton._mesh, ToonAtlas::ToonMaterial());
    renderer.CastsShadows = renderer.ReceivesShadows = false;
    object.SetActive(false);
    return skeleton;
}

void XRaySkeleton::Show(CastRig* rig)
{
    _rig = rig;
    Owner().SetActive(rig != nullptr);
    if (rig)
        Place(BonesOf(*rig));
}
void XRaySkeleton::Hide()
{
    Show(nullptr);
}

void XRaySkeleton::ShowStatic(Vec3 center, float height)
{
    const Vec3 up = Vec3::Up() * height;
    const Vec3 right = Vec3::Right() * height;
    _rig = nullptr;
    Owner().SetActive(true);
    Place({center + up * 0.45f, center + up * 0.25f, center - up * 0.1f, center - right * 0.25f, center + right * 0.25f,
           center - up * 0.5f - right * 0.1f, center - up * 0.5f + right * 0.1f});
}

void XRaySkeleton::LateFrame()
{
    if (const CastRig* rig = _rig.Get())
        Place(BonesOf(*rig));
}

XRaySkeleton::Bones XRaySkeleton::BonesOf(const CastRig& rig)
{
    const Vec3 root = rig.Owner().Position();
    const auto place = [](const Object* bone, Vec3 otherwise) { return bone ? bone->Position() : otherwise; };
    Bones bones;
    bones.Head = place(rig.HeadBone(), root + Vec3{0, 1.1f, 0});
    bones.Seat = place(rig.Socket(CastSocket::Seat), root + Vec3{0, 0.45f, 0});
    bones.Neck = place(rig.Socket(CastSocket::Neck), Lerp(bones.Seat, bones.Head, 0.7f));
    bones.HandL = place(rig.Socket(CastSocket::HandL), bones.Seat + Vec3{-0.3f, 0.2f, 0});
    bones.HandR = place(rig.Socket(CastSocket::HandR), bones.Seat + Vec3{0.3f, 0.2f, 0});
    bones.FootL = place(rig.Foot(0), root + Vec3{-0.12f, 0, 0});
    bones.FootR = place(rig.Foot(1), root + Vec3{0.12f, 0, 0});
    bones.Crown = bones.Head;
    if (const Object* crown = rig.Socket(CastSocket::Hat))
    {
        bones.Crown = crown->Position();
        bones.Head = Lerp(bones.Neck, bones.Crown, 0.5f); // heads are soft: their middle leaves the bone
    }
    return bones;
}

XRaySkeleton::Corners XRaySkeleton::Layout(const Bones& bones)
{
    const auto& [head, neck, seat, handL, handR, footL, footR, crown] = bones;
    const float ground = std::min(footL.Y, footR.Y);
    const float height = std::max(0.4f, head.Y - ground);
    const float tall = std::max(height, crown.Y - ground);
    const Vec3 shoulder = Lerp(neck, seat, 0.12f);
    Corners corners;
    Cards cards{corners, std::min({head.Z, seat.Z, neck.Z}) - TowardCamera};
    cards.AddBone(neck, seat, height);
    cards.AddBone(seat, footL, height);
    cards.AddBone(seat, footR, height);
    cards.AddBone(shoulder, handL, height);
    cards.AddBone(shoulder, handR, height);
    cards.AddSquare(seat + Vec3{0, 0.02f * height, 0}, 0.42f * height);
    cards.AddSquare(Lerp(neck, seat, 0.42f), 0.62f * height);
    cards.AddSquare(head + Vec3{0, 0.04f * height, 0}, 0.78f * tall);
    return corners;
}

void XRaySkeleton::Place(const Bones& bones)
{
    Corners corners = Layout(bones);
    if (const Camera* const camera = Camera::Main())
        // Closer than the body and yet before it in the picture: along the line of sight.
        for (Vec3& corner : corners)
        {
            const Vec3 eye = camera->Owner().Position();
            const float nearer = TowardCamera / (corner.Z + TowardCamera - eye.Z);
            corner = {Lerp(corner.X, eye.X, nearer), Lerp(corner.Y, eye.Y, nearer), corner.Z};
        }
    const Matrix toLocal = Owner().WorldToLocal();
    MeshData& data = _mesh->Edit();
    for (std::size_t i = 0; i < corners.size(); ++i)
        data.Positions[i] = toLocal.Point(corners[i]);
}
}
