/*
 * Turns the routes of a profile into scenery: ledges, decks, tunnels, fork signs, lamps, rubble,
 * and the sheets that lie on the ground. BuildRoutes goes through the ledges, and BuildRoute picks
 * for each what it needs by its kind and gate. What has to change later is kept in members:
 * _gateRubble, _lamps, _gateAnim and _decks. BuildSheets is a separate pass that adds much of its
 * work to the shared _main mesh and spawns objects of their own for ice and lava with special
 * materials. Positive Z is the far side of the course, where signs and lamps stand.
 */
#include "Track/TrackView.h"

#include "Core/Track/TrackProfile.h"
#include "Engine/Scene/Object.h"
#include "Track/CoursePalette.h"
#include "Track/CourseShades.h"
#include "Track/DeckPainter.h"
#include "Track/PropsPalette.h"
#include "Track/TrackMesh.h"

namespace Tornik::Track
{
using Core::DeckKind;
using TrackMesh::AddBox;

namespace
{
// For what a deck's kind is called in the names of its objects.
std::string NameOf(DeckKind kind)
{
    // The order has to match the values of DeckKind, as the kind is used as the index. A value
    // past the end gives its number as text, so a kind added without a name here would be called
    // "27".
    constexpr std::array names = {"Ledge",      "Ridge",      "Tunnel",    "Landing", "Roof",       "Stair",
                                  "Bridge",     "Street",     "Quay",      "Cable",   "SnowTunnel", "Shore",
                                  "IceBridge",  "Pier",       "RockShelf", "Wharf",   "Obsidian",   "AshPath",
                                  "BasaltArch", "Footbridge", "Boardwalk", "RiftRim", "CaveLedge",  "BasaltSteps",
                                  "IceStep",    "IceBrow",    "Plateau"};
    const auto index = static_cast<std::size_t>(kind);
    return index < names.size() ? names[index] : std::to_string(index);
}

// Compares by the order of the enum: a kind put between Roof and Cable would count as a city deck
// too, and with that change the fork sign's lower picture.
bool IsCityDeck(DeckKind kind)
{
    return (kind >= DeckKind::Roof && kind <= DeckKind::Cable) || kind == DeckKind::Wharf;
}
}

void TrackView::BuildRoutes(const Profile& profile)
{
    // BuildRoute appends to both lists, so they are emptied first. Otherwise a second build would
    // keep entries for the objects of the one before.
    _gateRubble.clear();
    _lamps.clear();
    const auto& ledges = profile.Ledges();
    for (std::size_t i = 0; i < ledges.size(); ++i)
        BuildRoute(static_cast<int>(i), ledges[i], profile);
    if (!_surface.HasOwnSlidePass)
        SlidePassMasses(profile);
    BuildPlates(profile);
    // One value per gate, all back at 0, whether or not a gate has rubble.
    _gateAnim.assign(static_cast<std::size_t>(profile.GateCount()), 0.0f);
}

void TrackView::BuildRoute(int index, const Core::LedgeSpan& ledge, const Profile& profile)
{
    // A plain ledge ends here, without sign, lamp or rubble. The ground is sampled 1 inside both
    // ends, which is where BuildLedge centres its pillars.
    if (ledge.Kind == DeckKind::Ledge)
        return BuildLedge(index, ledge, profile.HeightAt(ledge.Start + 1), profile.HeightAt(ledge.End - 1));
    if (ledge.Enclosed()) // its columns are drawn with the ground
        TunnelFrames(ledge, profile);
    else
        BuildSpanDeck(index, ledge, profile, DeckForm::Of(ledge.Kind));
    if (ledge.EnteredByGate())
        Rubble(ledge);
    if (ledge.Kind == DeckKind::Landing)
        Lamp(ledge, profile);

    // One sign for a row of decks that a fork leads to.
    const auto& ledges = profile.Ledges();
    // Compares with the ledge just before, so decks of one fork have to be neighbours in the list.
    // With forks at 40, 40 and 90, the first and the third deck get a sign.
    if (index == 0 || ledges[static_cast<std::size_t>(index) - 1].ForkStart != ledge.ForkStart)
        Sign(ledge, profile, ledge.Kind == DeckKind::Ridge || (IsCityDeck(ledge.Kind) && ledge.Kind != DeckKind::Stair),
             ledge.Kind == DeckKind::Tunnel);
}

void TrackView::BuildDeck(int index, const Core::BridgeSpan& bridge)
{
    MeshLists deck;
    AddBox(deck, {bridge.Start, bridge.End}, {bridge.UpperY - 0.6f, bridge.UpperY}, {-HalfWidth(), HalfWidth()},
           ToColor32(_colors.DeckSide), ToColor32(_colors.DeckTop));
    // The seams go into the same lists as the box, so they have to be added before the mesh is
    // handed over.
    DeckPainter(deck, _colors, {-HalfWidth(), HalfWidth()}).AddSeams({bridge.Start, bridge.End}, bridge.UpperY);
    Object& shown =
        AddShown("BridgeDeck_" + std::to_string(index), deck, IzlChapter() ? LedgeMaterial() : OwnMaterial());
    // The deck's start and top are kept beside the object, since its mesh is in course coordinates
    // and the object's own position doesn't tell where the deck is.
    _decks.push_back({&shown, {bridge.Start, bridge.UpperY, 0}});
}

// The slab reaches 0.4 past both ends, and the pillars stand inside them. From 20 to 30 the slab
// runs from 19.6 to 30.4, with pillars at 20.6 to 21.4 and 28.6 to 29.4. Each pillar has its own
// ground height, so the ledge may stand on a slope.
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

// ---- Signs where a route forks off

Color32 TrackView::SignPlate() const
{
    // An alpha above 0 means that the surface brings its own sign colours. Post, ink and material
    // ask the same question, so that a sign doesn't mix both styles; change the test in all of
    // them together.
    return ToColor32(_surface.SignPlate.A > 0 ? _surface.SignPlate : _colors.DeckTop);
}
Color32 TrackView::SignPost() const
{
    return _surface.SignPlate.A > 0 ? CoursePalette::Iron : ToColor32(_colors.DeckSide);
}
Color32 TrackView::SignInk() const
{
    return ToColor32(_surface.SignPlate.A > 0 ? _surface.SignIcon : _colors.Ink);
}
Color32 TrackView::SignBoxTone() const
{
    return ToColor32(_look && _look->SignBox.A > 0 ? Color(_look->SignBox) : _colors.GateBar);
}
MaterialPtr TrackView::SignMat() const
{
    if (_surface.SignPlate.A <= 0)
        return _surface.Wood;
    // A surface with its own plate colour but no sign material falls back to metal.
    return _surface.Sign ? _surface.Sign : _surface.Metal;
}

// It says what the upper way asks for, and below what the lower one holds.
void TrackView::Sign(const Core::LedgeSpan& ledge, const Profile& profile, bool lowerIsBox, bool rockKey)
{
    const float x = ledge.ForkStart + 4;
    const float ground = profile.HeightAt(x);
    const float y = ground + SignHeight;
    const float front = HalfWidth() + 0.4f, back = front + 0.25f;
    // Blocks end 0.02 before the plate, so that their backs don't share a plane with it.
    const TrackMesh::Extent raised{front - 0.3f, front - 0.02f};
    MeshLists sign;
    sign.Reserve(96, 144);
    // Corners from the sign's centre.
    const auto glyph = [&](const Vec2(&corners)[3], Color32 color, float lift)
    {
        // Corners are listed clockwise as seen from the course, in each call below. Keep that
        // order, as the reverse would turn a triangle's face to the plate.
        const std::uint32_t s = sign.Next();
        for (const Vec2 corner : corners)
            sign.Add({x + corner.X, y + corner.Y, front - lift}, color);
        // The lift moves a triangle from the plate towards the viewer. The light one at 0.04 lies
        // over the ink one at 0.02, and what stays uncovered of the ink makes the outline.
        sign.AddTriangle(s, s + 1, s + 2);
    };
    const auto block = [&](Vec2 low, Vec2 high, Color32 side, Color32 top) {
        AddBox(sign, {x + low.X, x + high.X}, {y + low.Y, y + high.Y}, raised, side, top);
    };
    const Color32 ink = SignInk();
    const Color32 light = ToColor32(_colors.BoostAlt);

    AddBox(sign, {x - 0.14f, x + 0.14f}, {ground, y + 1.6f}, {back, back + 0.25f}, SignPost());
    AddBox(sign, {x - 1.2f, x + 1.2f}, {y - 0.9f, y + 1.6f}, {front, back}, SignPlate());
    // For a tunnel, the upper half shows a block in the colour of gate bars, and the lower half a
    // piece of wall with an arrow to the right. Else an arrow points up, with a box or an arrow
    // down beneath it.
    if (rockKey)
    {
        const Color32 key = ToColor32(_colors.GateBar);
        block({-0.35f, 0.5f}, {0.35f, 1.2f}, key, key);
        block({-0.95f, -0.8f}, {-0.25f, -0.1f}, ToColor32(_colors.Wall), ToColor32(_colors.WallTop));
        glyph({{-0.1f, -0.05f}, {0.95f, -0.45f}, {-0.1f, -0.85f}}, ink, 0.02f);
        glyph({{0.02f, -0.2f}, {0.75f, -0.45f}, {0.02f, -0.7f}}, light, 0.04f);
    }
    else
    {
        glyph({{-0.75f, 0.35f}, {0, 1.45f}, {0.75f, 0.35f}}, ink, 0.02f);
        glyph({{-0.55f, 0.47f}, {0, 1.25f}, {0.55f, 0.47f}}, light, 0.04f);
        if (lowerIsBox)
            block({-0.35f, -0.75f}, {0.35f, -0.05f}, SignBoxTone(), SignBoxTone());
        else
            glyph({{0.45f, -0.1f}, {0, -0.8f}, {-0.45f, -0.1f}}, ink, 0.02f);
    }
    Spawn("ForkSign_" + NameOf(ledge.Kind), sign, SignMat());
}

// A lamp before a landing tells whether one is fast enough for it.
void TrackView::Lamp(const Core::LedgeSpan& ledge, const Profile& profile)
{
    const float h = HalfWidth();
    // The lamp stands 18 before the landing, so it is seen ahead of the jump, and its height
    // follows the ground there.
    const float x = ledge.Start - 18;
    const float ground = profile.HeightAt(x);
    MeshLists post;
    AddBox(post, {x - 0.12f, x + 0.12f}, {ground, ground + LampHeight}, {h + 0.1f, h + 0.35f},
           ToColor32(_colors.GatePost));
    Spawn("SkiLampPost", post, _surface.Metal);
    MeshLists lamp;
    AddBox(lamp, {x - 0.35f, x + 0.35f}, {ground + LampHeight, ground + LampHeight + 0.7f}, {h - 0.1f, h + 0.55f},
           {255, 255, 255, 255});
    // Post and head are separate objects: the renderer kept here can be recoloured without
    // touching the post. The head's white vertices leave the tint to it.
    _lamps.push_back({Spawn("SkiLamp", lamp).Get<MeshRenderer>(), ledge});
}

// ---- Tunnels

void TrackView::TunnelFrames(const Core::LedgeSpan& tunnel, const Profile& profile)
{
    const float h = HalfWidth();
    const float floor = tunnel.TopY, roof = floor + tunnel.Ceiling;
    // Where the hill begins to cover it, looking from one of its ends.
    const auto mouth = [&](float from, float step)
    {
        // Goes inwards by half units until the ground is more than 0.3 above the roof. If the hill
        // covers a tunnel from 101.3 on, the search from 100 stops at 101.5. If it never gets that
        // high, the frame stands at the end where the search began.
        for (float x = from; tunnel.Contains(x); x += step)
            if (profile.HeightAt(x) > roof + 0.3f)
                return x;
        return from;
    };
    const Color32 side = ToColor32(_colors.DeckSide);
    MeshLists frames;
    for (const float x : {mouth(tunnel.Start, 0.5f), mouth(tunnel.End, -0.5f)})
    {
        AddBox(frames, {x - 0.12f, x + 0.12f}, {floor, roof}, {-h - 0.2f, 0.15f - h}, side);
        AddBox(frames, {x - 0.25f, x + 0.25f}, {floor, roof}, {h - 0.3f, h}, side);
        // The lintel spans the whole depth and is wider than both posts, so it covers their tops.
        AddBox(frames, {x - 0.4f, x + 0.4f}, {roof, roof + 0.45f}, {-h - 0.2f, h}, side, ToColor32(_colors.DeckTop));
    }
    Spawn("TunnelFrames", frames, _surface.Wood);
}

// What closes a tunnel until somebody breaks through.
void TrackView::Rubble(const Core::LedgeSpan& tunnel)
{
    const float h = HalfWidth();
    const float x = tunnel.Start + 5, y = tunnel.TopY;
    const Color32 top = ToColor32(_colors.WallTop), light = ToColor32(_colors.Wall), dark = Darken(light, 0.25f);
    MeshLists rubble;
    // Three boxes on top of each other, each narrower and less deep than the one below, so that
    // they look like a heap. Together they are 2.7 high.
    AddBox(rubble, {x - 0.2f, x + 1.4f}, {y, y + 1.1f}, {-0.8f * h, 0.7f * h}, dark, top);
    AddBox(rubble, {x + 0.1f, x + 1.1f}, {y + 1.1f, y + 2}, {-0.6f * h, 0.5f * h}, light, top);
    AddBox(rubble, {x + 0.3f, x + 0.9f}, {y + 2, y + 2.7f}, {-0.3f * h, 0.3f * h}, dark, top);
    Object& shown = Spawn("CaveInRubble_" + std::to_string(tunnel.Gate), rubble, _surface.Rock);
    // The gate's number ties the heap to its gate, and the point is the foot of the heap on the
    // tunnel's floor.
    if (tunnel.EnteredByGate())
        _gateRubble.push_back({&shown, tunnel.Gate, {x, y, 0}});
}

// ---- What lies flat on the ground

void TrackView::BuildSheets(const Profile& profile)
{
    const float h = HalfWidth();
    for (std::size_t i = 0; i < profile.IceStrips().size(); ++i)
    {
        const Core::IceSpan& ice = profile.IceStrips()[i];
        MeshLists own;
        // Without an ice material, strips become part of the main mesh and own stays unused. With
        // one, each strip needs an object of its own, as an object here is spawned with a single
        // material.
        TrackMesh::IceSheet(_surface.Ice ? own : _main, profile, ice.Start, ice.End, h, ToColor32(_colors.Ice),
                            ToColor32(_colors.IceAlt));
        if (_surface.Ice)
            Spawn("IceStrip_" + std::to_string(i), own, _surface.Ice);
    }
    BuildRackLines(profile);
    BuildTramRails(profile);
    BuildLifts(profile);
    for (const Core::AshSpan& ash : profile.AshStrips())
        TrackMesh::IceSheet(_main, profile, ash.Start, ash.End, h, ToColor32(_colors.Ash), ToColor32(_colors.AshAlt));
    BuildRoughGround(profile);
    for (std::size_t i = 0; i < profile.Bridges().size(); ++i)
    {
        const Core::BridgeSpan& bridge = profile.Bridges()[i];
        if (!bridge.Lava)
            continue;
        // The lava lies 0.03 over the lower floor, so that the two don't flicker, and a little
        // inside the edges of the course. It runs on 1 past the start of the ramp, so that no bare
        // strip is left at its foot.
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
    // The stones go into the main mesh and carry their colours in its vertices. Mixing in the
    // ground's own colour keeps them in tone with every palette.
    const std::array worn = {Mix(top, _surface.Stone, 0.55f), Mix(top, _surface.StoneDark, 0.35f),
                             Mix(top, _surface.Soil, 0.5f)};
    for (const Core::IceSpan& crowd : profile.Crowds())
        TrackMesh::LooseStones(_main, profile, {crowd.Start, crowd.End}, HalfWidth(), Paving, worn);
    // Not const, as the loop below mixes each colour in place before the stones are laid.
    std::array rhyolite = {PropsPalette::Rhy0, PropsPalette::Rhy1, PropsPalette::Rhy2, PropsPalette::Rhy3};
    for (Color32& color : rhyolite)
        color = Mix(color, top, 0.25f);
    for (const Core::ScreeSpan& scree : profile.Screes())
        TrackMesh::LooseStones(_main, profile, {scree.Start, scree.End}, HalfWidth(), Scree, rhyolite);
}

Color TrackView::LampIdle() const
{
    return _look && _look->AlpsRoutes ? CoursePalette::AlpsLampIdle : Color{0.55f, 0.55f, 0.6f};
}
}
