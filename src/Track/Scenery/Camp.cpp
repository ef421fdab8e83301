/*
 * Sets up the sign at the start of a lesson and keeps trees from covering what the lesson shows.
 * PlaceCampStation reserves room around the sign and the exit, then places a prefab or a sign
 * built from boxes and writes the title on it. NoteCampKit collects bounds in the scenery, and
 * HidesCampKit checks a tree against them, so kits have to be noted before trees are tested.
 * Without a camp nothing is placed or noted.
 */
#include "Track/Scenery/Camp.h"

#include "Engine/Math/Contrast.h"
#include "Engine/Render/TextMesh.h"
#include "Track/Course/CourseLook.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/RaceEye.h"
#include "Track/Scenery/MarkLook.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track::Camp
{
namespace
{
constexpr float SignX = 12;
constexpr float SignZ = 4.6f;
constexpr float PostX = 1.05f;
constexpr float FootX = 1.51f; // so far to both sides no ground may be lower than its foot
constexpr float HalfWidth = 1.25f;
constexpr float SignClear = 2.6f;
constexpr float ExitClear = 6;

Object& BuildSign(Scenery& s, Vec3 at)
{
    // An alpha of 0 means that the course sets no gate colour, and a brown takes its place.
    const Color32 post =
        ToColor32(s.Look.Course->GatePost.A > 0 ? Color(s.Look.Course->GatePost) : Color::FromHex(0x6E4A2F));
    const Color32 dark = Darken(post, 0.25f), light = Lighten(post, 0.16f);
    const float top = 2.17f;
    MeshLists lists;
    for (const float x : {-PostX, PostX})
        TrackMesh::AddBox(lists, {x - 0.07f, x + 0.07f}, {0, top + 0.12f}, {-0.07f, 0.07f}, dark);
    TrackMesh::AddBox(lists, {-HalfWidth, HalfWidth}, {1.37f, top}, {-0.05f, 0.05f}, light);
    TrackMesh::AddBox(lists, {-HalfWidth - 0.14f, HalfWidth + 0.14f}, {top, top + 0.12f}, {-0.16f, 0.16f}, dark);
    Object& sign = s.MakeMeshObject("CampSign", lists.ToMesh("CampSign"), s.Look.Materials->WoodMaterial);
    sign.SetLocalPosition(at);
    return sign;
}

void WriteTitle(Scenery& s, Object& sign, float height, const std::string& text)
{
    constexpr float Width = 1.86f, Height = 0.496f; // of the board between its posts, that letters may fill
    Object& title = sign.AddChild("CampSignText");
    title.SetLocalPosition({0, height, -0.08f}); // before the board
    const bool isPale =
        s.Look.Course->GatePost.A > 0 && Luminance(Color(s.Look.Course->GatePost)) > 0.4f; // as its board is
    TextStyle style{.Fill = isPale ? Color::FromHex(0x2B1E33) : Lighten(Color(s.Look.Course->GateBar), 0.72f)};
    if (!s.Look.Marks->CampSignFont.empty())
        style.Font = s.Look.Marks->CampSignFont;
    auto& letters = title.Add<TextMesh>(text, style, s.Look.Marks->CampSignTextMaterial);
    letters.CastsShadows = letters.ReceivesShadows = false;
    // Measured while the title still has its own scale of 1, so the quotients below can be used as
    // the new scale.
    const Vec3 size = letters.WorldBounds().Size();
    // Empty text has no size and would divide by zero. Letters 3.72 wide and 0.5 high get min(0.5,
    // 0.992) = 0.5, so they fit both ways without being stretched.
    if (size.X > 0.001f && size.Y > 0.001f)
        title.SetLocalScale(std::min(Width / size.X, Height / size.Y));
}

// Around the stem, as wide as the widest of the set.
float CrownRadius(const std::vector<TemplatePtr>& set)
{
    float widest = 0;
    for (const TemplatePtr& tree : set)
        if (tree)
        {
            // Distances count from the sample's origin, so a crown that leans to one side gets the
            // radius of its longer side.
            const Bounds crown = WorldBoundsOf(tree->Sample(), Object::Which::All);
            widest = std::max({widest, -crown.Min.X, crown.Max.X, -crown.Min.Z, crown.Max.Z});
        }
    return widest;
}
}

std::string CampSignText(int number, const std::string& title)
{
    // Numbers below 1 mean a lesson without a number; 3 and "Jump" give "3 · Jump".
    return number < 1 ? title : std::to_string(number) + " · " + title;
}

void PlaceCampStation(Scenery& s)
{
    if (!s.Camp || !s.Track)
        return;
    s.HeroClear.push_back({SignX - SignClear, SignX + SignClear, true});
    // Not a number stands for a lesson without an exit.
    if (!std::isnan(s.Camp->ExitX))
        s.HeroClear.push_back({s.Camp->ExitX - ExitClear, s.Camp->ExitX + ExitClear, true});
    // A clear zone that has been set already is kept.
    if (s.ClearZone.Width <= 0)
        s.ClearZone = {SignX - SignClear, Scenery::ApronNear, 2 * SignClear, 6};
    // The lower of the two feet counts, so on a slope neither post hangs in the air.
    const float ground = std::min(s.ApronHeight(SignX - FootX, SignZ), s.ApronHeight(SignX + FootX, SignZ));
    const float sunk = s.Look.Marks->CampSignPrefab ? 0 : 0.12f;
    const Vec3 at{SignX, ground - sunk, SignZ};
    Object& sign = s.Look.Marks->CampSignPrefab ? s.Place(*s.Look.Marks->CampSignPrefab, at) : BuildSign(s, at);
    sign.Name = "CampSign";
    s.Blob(SignX, ground, SignZ, 1.1f);
    // Adding the sunk depth cancels the lowering of the sign: the title stays 1.65 above the
    // ground, and on the built board it sits at 1.77, halfway between 1.37 and 2.17.
    if (!s.Camp->Title.empty())
        WriteTitle(s, sign, 1.65f + sunk, CampSignText(s.Camp->Number, s.Camp->Title));
}

void NoteCampKit(Scenery& s, const Bounds& kit)
{
    if (s.Camp)
        s.CampKits.push_back(kit);
}

bool HidesCampKit(const Scenery& s, const std::vector<TemplatePtr>& trees, float x, float z, float scale)
{
    constexpr float Margin = 0.6f;
    constexpr Extent Held{4, 10}; // where the camera waits while the coach speaks
    if (s.CampKits.empty())
        return false;
    // Any tree of the set may be the one that gets planted, so the widest crown decides.
    const float radius = scale * CrownRadius(trees);
    return std::ranges::any_of(s.CampKits,
                               [&](const Bounds& kit)
                               {
                                   return CampKitOverlap({kit.Min.X - Margin, kit.Max.X + Margin}, kit.Center().Z,
                                                         {x - radius, x + radius}, z, Held);
                               });
}

bool CampKitOverlap(Extent kit, float kitZ, Extent tree, float treeZ, Extent held)
{
    constexpr float HalfView = 1.06f; // a metre away
    constexpr float Central = 0.6f * HalfView;
    // A tree beside or behind the kit can't hide it. This also keeps near below far, so that apart
    // is above zero for the divisions below.
    if (treeZ > kitZ - 0.5f)
        return false;
    const float near = treeZ + RaceEye::Back, far = kitZ + RaceEye::Back;
    const float apart = 1 / near - 1 / far;
    // The camera positions along x from which the tree covers some of the kit, found by extending
    // the sight line through both. With near 4, far 8, a tree from 2 to 3 and a kit from 2 to 4,
    // apart is 0.125 and the range runs from 0 to 4.
    const Extent covers{(tree.From / near - kit.To / far) / apart, (tree.To / near - kit.From / far) / apart};
    const float middle = kit.Middle();
    if (covers.To > middle - Central * far && covers.From < middle + Central * far)
        return true;
    // The held camera must see the kit and have it covered from one and the same position, so
    // three ranges are cut with each other; ranges that merely touch don't count.
    return std::max({held.From, covers.From, kit.From - HalfView * far}) <
           std::min({held.To, covers.To, kit.To + HalfView * far});
}
}
