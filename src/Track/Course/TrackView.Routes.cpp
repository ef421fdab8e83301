/*
 * Turns the spans in a course profile into decks, tunnels, bridges and ground coverings.
 * BuildRoutes offers the ledges to RouteDecks first and falls back on simple shapes, then adds
 * arches and plates, while BuildSheets lays ice, lines, ash, rough ground and lava. Some geometry
 * joins the shared lists in _main and the rest becomes objects of its own. Rubble, lamps and
 * bridge decks are also remembered in _routes and _decks, together with the gate, landing or
 * position that they belong to.
 */
#include "Track/Course/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Object.h"
#include "Track/Course/CourseLayout.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/PropsPalette.h"
#include "Track/Props/TrackPropsView.h"
#include "Track/Routes/AlpsDecks.h"
#include "Track/Routes/CircleLine.h"
#include "Track/Routes/ForkSigns.h"
#include "Track/Routes/LavaSheets.h"
#include "Track/Routes/LedgeShelf.h"
#include "Track/Routes/LiftLines.h"
#include "Track/Routes/RackLines.h"
#include "Track/Routes/RiverIce.h"
#include "Track/Routes/RouteDecks.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Routes/SlideArches.h"
#include "Track/Routes/TramLines.h"
#include "Track/Shapes/TrackMesh.h"

namespace Tornik::Track
{
using Core::DeckKind;
using TrackMesh::AddBox;

void TrackView::BuildRoutes(const Profile& profile)
{
    const auto& ledges = profile.Ledges();
    for (std::size_t i = 0; i < ledges.size(); ++i)
        BuildRoute(static_cast<int>(i), ledges[i], profile);
    // Arches are left out where the surface brings its own slide pass, or where no props view
    // draws obstacles.
    if (!_surface.HasOwnSlidePass && Props && Props->DrawsObstacles())
        BuildSlideArches(Site());
    BuildPlates(profile);
    // Sized afresh for this profile with one zero per gate, so indices below GateCount are valid
    // and no value from an earlier course remains.
    _gateAnim.assign(static_cast<std::size_t>(profile.GateCount()), 0.0f);
}

void TrackView::BuildRoute(int index, const Core::LedgeSpan& ledge, const Profile& profile)
{
    // A true result means that the deck is done. The fallbacks below run on false, and the order
    // matters: a mine is tested first because it is a tunnel too and would otherwise get plain
    // frames.
    if (!RouteDecks::Build(Site(), index, ledge))
    {
        if (IsMine(ledge))
            _mine.Flush(Site());
        else if (ledge.Enclosed()) // its columns are drawn with the ground
            TunnelFrames(ledge, profile);
        else
            BuildLedge(index, ledge, profile.HeightAt(ledge.Start + 1), profile.HeightAt(ledge.End - 1));
    }
    // Rubble, lamp and sign are added whoever drew the deck, so they stay outside the branch
    // above.
    if (ledge.EnteredByGate())
        Rubble(ledge);
    if (ledge.Kind == DeckKind::Landing && !AlpsDecks::BuildLamp(Site(), ledge))
        Lamp(ledge);

    // One sign for a row of decks that a fork leads to.
    const auto& ledges = profile.Ledges();
    // Compares with the previous ledge alone, so decks of one fork must be neighbours in the list.
    // With ForkStart values 40, 40, 90 the first and the third get a sign.
    if (index == 0 || ledges[static_cast<std::size_t>(index) - 1].ForkStart != ledge.ForkStart)
        ForkSigns::AddFor(Site(), ledge);
}

// Between the planks of a bridge.
void TrackView::AddSeams(MeshLists& to, Extent along, float top) const
{
    // Strips 6 cm wide lie 4 mm above the deck, so that they do not flicker against its top. A
    // deck from 10 to 12 gets them at 10.7 and 11.4; the next, at 12.1, would pass the limit of
    // 11.9.
    const Color32 seam = ToColor32(Lerp(_colors.DeckTop, _colors.DeckSide, 0.5f));
    const float y = top + 0.004f, h = HalfWidth();
    for (float x = along.From + 0.7f; x < along.To - 0.1f; x += 0.7f)
        TrackMesh::Face(to, {x - 0.03f, y, -h}, {x - 0.03f, y, h}, {x + 0.03f, y, h}, {x + 0.03f, y, -h}, seam);
}

// Chooses one of three builds: a lava rock shelf, an Alps deck, or a plain box 0.6 thick with
// seams. Whichever it is ends up in an object of its own, which _decks keeps along with the start
// and the upper height of the bridge.
void TrackView::BuildDeck(int index, const Core::BridgeSpan& bridge)
{
    MeshLists deck;
    const Extent along{bridge.Start, bridge.End};
    const auto number = static_cast<float>(index);
    // Both numbers come from the index, so a deck looks the same each time it is built and differs
    // from its neighbours: bridge 2 passes piece 106 and 7.5.
    if (int piece = index * 53; IzlChapter())
        LedgeShelf{CrustTones(*_look, LavaTones), LedgeStyle::LavaRock, bridge.UpperY, 0.6f, -HalfWidth(),
                   2.9f * number + 1.7f}
            .Add(deck, along, piece);
    else if (_look->AlpsRoutes)
        AlpsDecks::AddBridge(deck, Site(), bridge, index);
    else
    {
        AddBox(deck, along, {bridge.UpperY - 0.6f, bridge.UpperY}, {-HalfWidth(), HalfWidth()},
               ToColor32(_colors.DeckSide), ToColor32(_colors.DeckTop));
        AddSeams(deck, along, bridge.UpperY);
    }
    Object& shown =
        AddShown("BridgeDeck_" + std::to_string(index), deck, IzlChapter() ? LedgeMaterial() : OwnMaterial());
    _decks.push_back({&shown, {bridge.Start, bridge.UpperY, 0}});
}

// A slab 0.45 thick on two supports, reaching 0.4 beyond both ends. For a ledge from 10 to 20 the
// slab runs from 9.6 to 20.4 and the supports are centred on 11 and 19, the same places where
// BuildRoute samples the ground for their feet.
void TrackView::BuildLedge(int index, const Core::LedgeSpan& ledge, float groundAtStart, float groundAtEnd)
{
    const float h = HalfWidth();
    const float bottom = ledge.TopY - 0.45f;
    const Color32 side = ToColor32(_colors.DeckSide);
    MeshLists lists;
    AddBox(lists, {ledge.Start - 0.4f, ledge.End + 0.4f}, {bottom, ledge.TopY}, {-h, h}, side,
           ToColor32(_colors.DeckTop));
    AddBox(lists, {ledge.Start + 0.6f, ledge.Start + 1.4f}, {groundAtStart, bottom}, {-0.35f * h, 0.35f * h}, side);
    AddBox(lists, {ledge.End - 1.4f, ledge.End - 0.6f}, {groundAtEnd, bottom}, {-0.35f * h, 0.35f * h}, side);
    Spawn("Ledge_" + std::to_string(index), lists);
}

// BuildRoute and Rubble both ask this, so a mine's tunnel and the rubble in front of it come from
// the same set.
bool TrackView::IsMine(const Core::LedgeSpan& tunnel) const
{
    return _look->AlpsRoutes && tunnel.Kind == DeckKind::Tunnel;
}

// A lamp before a landing tells whether one is fast enough for it.
void TrackView::Lamp(const Core::LedgeSpan& landing)
{
    static const TemplatePtr plain = Template::Find("course/Lamp");
    const RouteSite site = Site();
    // The look's own lamp goes before the plain one; with neither, the landing gets no lamp.
    const TemplatePtr& lamp = site.Look.Routes->RouteLampPrefab ? site.Look.Routes->RouteLampPrefab : plain;
    if (!lamp)
        return;
    const float x = landing.Start - CourseLayout::LampBeforeLanding;
    const Object& placed = site.Place(*lamp, "SkiLampPost", {x, site.Profile.HeightAt(x), HalfWidth() + 0.5f});
    // A lamp is registered only if its model has a child called "Light". Without one the post
    // still stands, but _routes.Lamps holds nothing for this landing.
    if (Object* light = placed.FindChild("Light"))
    {
        light->Name = "SkiLamp";
        _routes.Lamps.push_back({light->Get<MeshRenderer>(), landing});
    }
}

// ---- Tunnels

void TrackView::TunnelFrames(const Core::LedgeSpan& tunnel, const Profile& profile)
{
    const float h = HalfWidth();
    const float floor = tunnel.TopY, roof = floor + tunnel.Ceiling;
    // Where the hill begins to cover it, looking from one of its ends.
    const auto mouth = [&](float from, float step)
    {
        for (float x = from; tunnel.Contains(x); x += step)
            if (profile.HeightAt(x) > roof + 0.3f)
                return x;
        return from;
    };
    const Color32 side = ToColor32(_colors.DeckSide);
    MeshLists frames;
    for (const float x : {mouth(tunnel.Start, 0.5f), mouth(tunnel.End, -0.5f)})
    {
        // Two posts and a beam over them. The near post is thinner along the course, 0.24 against
        // 0.5, and hides less of the tunnel.
        AddBox(frames, {x - 0.12f, x + 0.12f}, {floor, roof}, {-h - 0.2f, 0.15f - h}, side);
        AddBox(frames, {x - 0.25f, x + 0.25f}, {floor, roof}, {h - 0.3f, h}, side);
        AddBox(frames, {x - 0.4f, x + 0.4f}, {roof, roof + 0.45f}, {-h - 0.2f, h}, side, ToColor32(_colors.DeckTop));
    }
    Spawn("TunnelFrames", frames, _surface.Wood);
}

// What closes a tunnel until somebody breaks through.
void TrackView::Rubble(const Core::LedgeSpan& tunnel)
{
    const float h = HalfWidth();
    const float x = tunnel.Start + AlpsMine::RubbleAt, y = tunnel.TopY;
    const Color32 top = ToColor32(_colors.WallTop), light = ToColor32(_colors.Wall), dark = Darken(light, 0.25f);
    MeshLists rubble;
    if (IsMine(tunnel))
        rubble = AlpsMine::Rubble(Site(), tunnel);
    else
    {
        // Three blocks stacked to 2.7 above the floor, 1.1, 0.9 and 0.7 high, each narrower than
        // the one below.
        AddBox(rubble, {x - 0.2f, x + 1.4f}, {y, y + 1.1f}, {-0.8f * h, 0.7f * h}, dark, top);
        AddBox(rubble, {x + 0.1f, x + 1.1f}, {y + 1.1f, y + 2}, {-0.6f * h, 0.5f * h}, light, top);
        AddBox(rubble, {x + 0.3f, x + 0.9f}, {y + 2, y + 2.7f}, {-0.3f * h, 0.3f * h}, dark, top);
    }
    Object& shown = Spawn("CaveInRubble_" + std::to_string(tunnel.Gate), rubble, _surface.Rock);
    // Kept with its gate number, so the pile can be found by the gate that it closes.
    _routes.Rubbles.push_back({&shown, tunnel.Gate, {x, y, 0}});
}

// ---- What lies flat on the ground

void TrackView::BuildSheets(const Profile& profile)
{
    const float h = HalfWidth();
    for (std::size_t i = 0; i < profile.IceStrips().size(); ++i)
    {
        const Core::IceSpan& ice = profile.IceStrips()[i];
        const Color32 clear = ToColor32(_colors.Ice), sheen = ToColor32(_colors.IceAlt);
        // Without an ice material the strip is just coloured faces in the shared mesh. With one it
        // needs an object of its own, though RiverIce is handed _main as well.
        if (!_surface.Ice)
        {
            TrackMesh::IceSheet(_main, profile, ice.Start, ice.End, h, clear, sheen);
            continue;
        }
        MeshLists river;
        RiverIce{profile, h, clear, sheen, static_cast<float>(i)}.Add(river, _main, {ice.Start, ice.End});
        Spawn("IceStrip_" + std::to_string(i), river, _surface.Ice);
    }
    BuildRackLines(Site());
    BuildTramLines(Site());
    BuildLiftLines(Site());
    AddCircleLine(Site());
    for (const Core::AshSpan& ash : profile.AshStrips())
        if (IzlChapter())
            LavaSheets::AddAsh(Site(), {ash.Start, ash.End});
        else
            TrackMesh::IceSheet(_main, profile, ash.Start, ash.End, h, ToColor32(_colors.Ash),
                                ToColor32(_colors.AshAlt));
    BuildRoughGround(profile);
    for (std::size_t i = 0; i < profile.Bridges().size(); ++i)
    {
        const Core::BridgeSpan& bridge = profile.Bridges()[i];
        // Most of a bridge is drawn elsewhere; here it matters only for the lava under it.
        if (!bridge.Lava)
            continue;
        if (IzlChapter())
        {
            LavaSheets::BuildPool(Site(), bridge, static_cast<int>(i), LavaMaterial);
            continue;
        }
        // The sheet lies 3 cm above the lower road and a little inside its edges, and runs one
        // metre on under the start of the ramp.
        const float y = bridge.LowerY + 0.03f, z = 0.96f * h, end = bridge.RampStart + 1;
        MeshLists lava;
        TrackMesh::Face(lava, {bridge.Start, y, -z}, {bridge.Start, y, z}, {end, y, z}, {end, y, -z},
                        {255, 255, 255, 255});
        Spawn("LavaLower_" + std::to_string(i), lava, LavaMaterial).Get<MeshRenderer>()->CastsShadows = false;
    }
}

// Where one gets on slowly one sees it from the ground: worn paving on busy stretches, scree on slopes.
void TrackView::BuildRoughGround(const Profile& profile)
{
    constexpr float Paving = 0.9f;
    constexpr float Scree = 0.75f;
    const Color32 top = ToColor32(_colors.Top);
    const std::array worn = {Mix(top, _surface.Stone, 0.55f), Mix(top, _surface.StoneDark, 0.35f),
                             Mix(top, _surface.Soil, 0.5f)};
    for (const Core::IceSpan& crowd : profile.Crowds())
        TrackMesh::LooseStones(_main, profile, {crowd.Start, crowd.End}, HalfWidth(), Paving, worn);
    // Copied into a local array because the tones are then mixed with the road's top colour, which
    // ties the stones to the ground they lie on.
    std::array rhyolite = {PropsPalette::Rhy0, PropsPalette::Rhy1, PropsPalette::Rhy2, PropsPalette::Rhy3};
    for (Color32& color : rhyolite)
        color = Mix(color, top, 0.25f);
    for (const Core::ScreeSpan& scree : profile.Screes())
        if (!LayScree(scree, profile))
            TrackMesh::LooseStones(_main, profile, {scree.Start, scree.End}, HalfWidth(), Scree, rhyolite);
}

// The look's own stones, in place of the slope that they were made for on that of the course.
bool TrackView::LayScree(const Core::ScreeSpan& scree, const Profile& profile)
{
    constexpr float Module = 10, Lift = 0.08f;
    constexpr float High = 3.5f, Falls = 3.2f, Over = 11.2f; // metres of their slope, and a little beyond both ends
    const TemplatePtr& stones = _look->Routes->ScreePrefab;
    const auto* made = stones ? stones->Sample().Get<MeshRenderer>() : nullptr;
    if (!made || !made->Mesh)
        return false;
    MeshData laid = made->Mesh->Data();
    for (Vec3& p : laid.Positions)
    {
        // Height of the model's own slope below this vertex. In the middle, at X = 0, the share is
        // 0.5 and the slope is 3.5 - 1.6 = 1.9, so a stone top at 2.2 stands 0.3 above it.
        const float slope = High - Falls * SmoothStep((p.X + Over / 2) / Over);
        // Stretches the ten metres from -5 to 5 over the scree. If that is 20 long, X = -5, 0 and
        // 5 become 0, 10 and 20.
        const float x = (scree.End - scree.Start) / Module * (p.X + Module / 2);
        // Heights are absolute, which is why the object is placed at height 0 below. The ground is
        // sampled at most 2 metres beyond either end.
        p = {x, profile.HeightAt(std::clamp(scree.Start + x, scree.Start - 2, scree.End + 2)) + p.Y - slope + Lift,
             p.Z};
    }
    Site().Place(*stones, "Scree", {scree.Start, 0, 0}).Get<MeshRenderer>()->Mesh =
        std::make_shared<Mesh>(made->Mesh->Name + "_Fit", std::move(laid));
    return true;
}

Color TrackView::LampIdle() const
{
    return _look->AlpsRoutes ? CoursePalette::AlpsLampIdle : Color{0.55f, 0.55f, 0.6f};
}
}
