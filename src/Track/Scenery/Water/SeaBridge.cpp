/*
 * Joins viaducts that nearly touch into runs and sets a suspension bridge along each, gathering
 * its shapes in a mesh that is handed to the scenery at the end. The constructor first looks for a
 * cable deck in the run, since that fixes the lowest point and the sag; CableY and CableDepth then
 * give cables and hangers one shared curve. Bridges of a look with BridgeShoreDip are large: they
 * have other anchors, colours and details, and shores in a mesh of their own. BridgeWeight stands
 * apart and tells how close such a bridge is.
 */
#include "Track/Scenery/Water/SeaBridge.h"

#include "Core/Track/TrackProfile.h"
#include "Track/Look/CourseShades.h"
#include "Track/Look/MaterialLook.h"
#include "Track/Scenery/SceneryShapes.h"
#include "Track/Scenery/Water/WaterLook.h"
#include "Track/Scenery/Water/WaterScenery.h"

namespace Tornik::Track::SeaBridge
{
namespace
{
constexpr float SeaDrop = 22; // of the footings below the course
constexpr float TowerHeight = 44;
constexpr float TowerInset = 18; // from the ends of the run
constexpr float TowerNearZ = 3.4f, TowerFarZ = 14, TowerLeg = 2.4f;
constexpr float CableZ = 3.6f;
constexpr float HangerStep = 6;
constexpr float Under = 2.6f;    // how far the cables go in below the ends of a stretch that is run on them
constexpr float CardBlend = 20;  // over which the cables come forward to a stretch that is run on them
constexpr float PlainSag = 2.6f; // lowest height over the course

constexpr Color32 CableCol{120, 128, 138, 255}, TowerA{214, 218, 222, 255}, TowerB{168, 176, 184, 255},
    Footing{196, 192, 182, 255}, FootingSide{150, 146, 138, 255}, Abutment{206, 192, 164, 255},
    AbutmentSide{160, 146, 120, 255}, Wall{214, 204, 186, 255}, Joint{128, 118, 104, 255}, Weed{96, 100, 98, 255};

// The Y of both points is whatever runs evenly along x: CableY passes heights in it, CableDepth
// passes z.
float Line(float x, Vec2 a, Vec2 b)
{
    return Lerp(a.Y, b.Y, InverseLerp(a.X, b.X, x));
}

// One bridge between the ends of a run of viaducts. A large one has its anchors out on the shores.
class Span
{
public:
    Span(Scenery& s, float a, float e)
        : _s(s), _a(a), _e(e), _t0(a + TowerInset), _t1(e - TowerInset), _mid((a + e) / 2),
          _isLarge(s.Look.Waters->BridgeShoreDip), _anchorOut(_isLarge ? 62 : 12), _anchorTop(_isLarge ? 9.6f : 1.5f),
          _sideZ(_isLarge ? 46 : CableZ), _bevel(_isLarge ? Color32{160, 168, 178, 255} : Color32{186, 192, 200, 255}),
          _joint(_isLarge ? Color32{118, 126, 136, 255} : Color32{140, 148, 158, 255})
    {
        // The first cable deck that lies wholly within the run decides; further ones leave the
        // curve as it is.
        for (const Core::LedgeSpan& deck : s.Track->Ledges())
            if (deck.Kind == Core::DeckKind::Cable && a <= deck.Start && deck.End <= e)
            {
                // A deck from 100 to 130 leaves a card from 102.6 to 127.4, so the drawn cables
                // end a little way inside the deck and no gap opens there.
                _card = Card{deck.Start + Under, deck.End - Under, deck.TopY};
                _mid = (deck.Start + deck.End) / 2;
                break;
            }
        if (_card)
        {
            // Each side has its own sag, because the towers need not be equally far from a middle
            // that has moved to the deck.
            _sagLeft = SagFor(_card->From, _t0);
            _sagRight = SagFor(_card->To, _t1);
        }
    }

    void Build()
    {
        for (const float x : {_t0, _t1})
            BuildTower(x);
        BuildCables();
        BuildHangers();
        for (const float x : {_a - _anchorOut, _e + _anchorOut})
            BuildAnchor(x);
        if (_isLarge)
            BuildShores();
        else
            for (const float x : {_a, _e})
                Box(Around(x, 1.6f), {H(x) - 23, H(x) - 0.15f}, {2.6f, _s.ApronFar()}, Abutment, AbutmentSide);
        // The mesh is moved out here, so everything that adds to it has to come before, and a Span
        // is good for one Build.
        _s.MakeMeshObject("BogazKoprusu", std::move(_mesh));
    }

private:
    struct Card // a stretch of the cable that is a deck of the course
    {
        float From;
        float To;
        float Y;
    };

    [[nodiscard]] float H(float x) const { return _s.Height(x); }
    // The cables rest 1 m below the top of the legs. The factor TowerHeight - 1 in SagFor and
    // CableY has to match this, or the curve breaks at the towers.
    [[nodiscard]] float TowerTop(float x) const { return H(x) + TowerHeight - 1; }

    // So low that the cable meets the deck at x.
    [[nodiscard]] float SagFor(float x, float tower) const
    {
        // Solves CableY for its lowest height, with the cable's middle 0.4 below the deck's top,
        // so that its upper edge, 0.32 higher, stays just under it. For a deck 6 m above the
        // course and u2 = 0.04 that is (5.6 - 43 * 0.04) / 0.96 = 4.04, and CableY gives 4.04 +
        // 0.04 * 38.96 = 5.6 again.
        const float u = (x - _mid) / (_mid - tower), u2 = u * u;
        // Close to a tower 1 - u2 nears zero and the sag would grow without bound, so the plain
        // one is taken there.
        return u2 < 0.98f ? (_card->Y - 0.4f - H(x) - (TowerHeight - 1) * u2) / (1 - u2) : PlainSag;
    }

    [[nodiscard]] float CableY(float x) const
    {
        // Outside the towers the cable runs straight down to its anchor; between them it is a
        // parabola laid over the height of the course.
        if (x < _t0)
            return Line(x, {_a - _anchorOut, H(_a - _anchorOut) + _anchorTop}, {_t0, TowerTop(_t0)});
        if (x > _t1)
            return Line(x, {_t1, TowerTop(_t1)}, {_e + _anchorOut, H(_e + _anchorOut) + _anchorTop});
        const float low = x <= _mid ? _sagLeft : _sagRight;
        // u is 0 in the middle and 1 in size at either tower, where the sum becomes H(x) + 43
        // whatever the sag, so both halves meet the straight parts. The minimum keeps a middle
        // that falls on a tower from dividing by zero.
        const float u = (x - _mid) / std::max(0.01f, x <= _mid ? _mid - _t0 : _t1 - _mid);
        return low + H(x) + u * u * (TowerHeight - 1 - low);
    }

    [[nodiscard]] float CableDepth(float x) const
    {
        if (x < _t0)
            return Line(x, {_a - _anchorOut, _sideZ}, {_t0, CableZ});
        if (x > _t1)
            return Line(x, {_t1, CableZ}, {_e + _anchorOut, _sideZ});
        if (!_card || !_isLarge)
            return CableZ;
        // 0 on the card, so the cables reach z = 0 there; 10 m away they are halfway back, at 1.8,
        // and from 20 m on they hang at CableZ.
        const float away = std::max({_card->From - x, x - _card->To, 0.0f});
        return CableZ * SmoothStep(away / CardBlend);
    }

    // ---- Shapes; they have no back and no bottom

    void Face(Extent x, Extent y, float z, Color32 color)
    {
        AddQuad(_mesh, {{x.From, y.To, z}, {x.To, y.To, z}, {x.To, y.From, z}, {x.From, y.From, z}}, color, {0, 0, -1});
    }
    void Box(Extent x, Extent y, Extent z, Color32 face, Color32 side)
    {
        Face(x, y, z.From, face);
        AddQuad(_mesh, {{x.From, y.To, z.To}, {x.To, y.To, z.To}, {x.To, y.To, z.From}, {x.From, y.To, z.From}}, face);
        for (const auto& [at, way] : {std::pair{x.From, -1.0f}, {x.To, 1.0f}})
            AddQuad(_mesh, {{at, y.To, z.From}, {at, y.To, z.To}, {at, y.From, z.To}, {at, y.From, z.From}}, side,
                    {way, 0, 0});
    }
    // low and high are measured across the direction from one end to the other, so a sloping cable
    // keeps its thickness and an upright hanger gets its width along x. A difference in z doesn't
    // count towards the direction.
    void Band(Vec3 from, Vec3 to, float low, float high, Color32 color)
    {
        const Vec2 along{to.X - from.X, to.Y - from.Y};
        const float length = Length(along);
        // Ends that coincide in x and y give no direction to divide by.
        if (length < 1e-5f)
            return;
        const Vec3 up{-along.Y / length, along.X / length, 0};
        AddQuad(_mesh, {from + up * high, to + up * high, to + up * low, from + up * low}, color, {0, 0, -1});
    }

    // ---- Parts

    void BuildTower(float x)
    {
        const float y = H(x);
        // One footing carries both legs: its depth from 2 to 17.8 encloses the near leg from 3.4
        // and the far one up to 16.4. Its top, 19.8 below the course, is where the legs begin.
        Box(Around(x, 3.4f), {y - SeaDrop - 1, y - 19.8f}, {2, 17.8f}, Footing, FootingSide);
        for (const float z : {TowerNearZ, TowerFarZ})
            BuildLeg(x, {y - 19.8f, y + TowerHeight}, z);
        for (const float up : {-6.0f, 16.0f, 41.0f})
        {
            const Extent beam{y + up, y + up + (up > 20 ? 2.2f : 1.6f)};
            Box(Around(x, 1.08f), beam, {TowerNearZ, TowerFarZ + TowerLeg}, TowerA, TowerB);
            // Set 0.02 in front of the beam, as two faces in one plane would flicker.
            Face(Around(x, 1.08f), {beam.From, beam.From + 0.25f}, TowerNearZ - 0.02f, _joint);
            if (_isLarge) // one runs below them
            {
                constexpr float Far = TowerFarZ + TowerLeg;
                const float x0 = x - 1.08f, x1 = x + 1.08f, low = beam.From - 0.01f;
                // Box has no underside, which would show on beams that are seen from below; this
                // closes it.
                AddQuad(_mesh, {{x0, low, TowerNearZ}, {x1, low, TowerNearZ}, {x1, low, Far}, {x0, low, Far}}, _joint,
                        -Vec3::Up());
            }
        }
    }

    void BuildLeg(float x, Extent y, float z)
    {
        constexpr int Sections = 4;
        const float height = (y.To - y.From) / Sections;
        for (int i = 0; i < Sections; ++i)
        {
            // Each section is narrower than the one under it: half widths of 1.416, 1.272, 1.128
            // and 0.984.
            const float half = 1.416f - 0.144f * static_cast<float>(i), low = y.From + height * static_cast<float>(i),
                        high = low + height;
            Box(Around(x, half), {low, high}, {z, z + TowerLeg}, TowerA, TowerB);
            // The trims lie in layers from 0.01 to 0.04 in front of the leg, and where they
            // overlap the one with the smaller z covers the others. A new one needs an offset of
            // its own.
            Face({x - half, x - half + 0.28f}, {low, high}, z - 0.02f, _bevel);
            Face({x + half - 0.28f, x + half}, {low, high}, z - 0.02f, _bevel);
            Face(Around(x, half + 0.04f), {high - 0.22f, high}, z - 0.04f, _joint);
            // Sections of a tower's leg are 63.8 / 4 = 15.95 high, which leaves room for two ribs,
            // at 5 and 10.
            for (float rib = low + 5; rib < high - 1; rib += 5)
                Face(Around(x, half - 0.3f), {rib, rib + 0.07f}, z - 0.03f, _bevel);
            if (!_isLarge)
                continue;
            Face(Around(x, 0.32f), {low + 0.3f, high - 0.3f}, z - 0.01f, TowerB);
            for (const float side : {-0.33f, 0.33f})
                Face(Around(x + side, 0.03f), {low + 0.3f, high - 0.3f}, z - 0.025f, _joint);
        }
        if (_isLarge) // the light that warns aeroplanes
            Box(Around(x, 0.18f), {y.To, y.To + 0.5f}, {z + 1.02f, z + 1.38f}, {214, 52, 44, 255}, {170, 40, 36, 255});
    }

    void BuildCables()
    {
        const Extent all{_a - _anchorOut, _e + _anchorOut};
        // With a card the cable comes in two runs that stop at its ends, as the deck itself takes
        // the place of the cable between them.
        const std::vector<Extent> runs =
            _card ? std::vector<Extent>{{all.From, _card->From}, {_card->To, all.To}} : std::vector<Extent>{all};
        for (const Extent& run : runs)
        {
            // Pieces are at most 3 m long: 100 m make 34 of them. Neighbours share the point
            // between them, so the curve has no gaps.
            const int count = std::max(1, CeilToInt((run.To - run.From) / 3));
            const auto at = [&](int i)
            {
                const float x = Lerp(run.From, run.To, static_cast<float>(i) / static_cast<float>(count));
                return Vec3{x, CableY(x), CableDepth(x)};
            };
            for (int i = 0; i < count; ++i)
            {
                constexpr float Half = 0.32f, Third = 2 * Half / 3;
                if (!_isLarge)
                {
                    Band(at(i), at(i + 1), -Half, Half, CableCol);
                    continue;
                }
                // Three stripes, dark below and light above, make the flat band look round.
                Band(at(i), at(i + 1), -Half, Third - Half, Mix(CableCol, {40, 44, 52, 255}, 0.4f));
                Band(at(i), at(i + 1), Third - Half, Half - Third, CableCol);
                Band(at(i), at(i + 1), Half - Third, Half, Mix(CableCol, {236, 240, 246, 255}, 0.45f));
            }
        }
    }

    void BuildHangers()
    {
        for (float x = _t0 + HangerStep; x < _t1; x += HangerStep)
        {
            // No hangers on the card or within a metre of it, where they would stand in the way of
            // the deck.
            if (_card && x > _card->From - 1 && x < _card->To + 1)
                continue;
            const float low = H(x) + 0.9f, high = CableY(x), z = _isLarge ? CableDepth(x) : CableZ;
            // Where the cable comes down almost to the course, a hanger would be a stub or upside
            // down.
            if (high - low > 0.4f)
                Band({x, low, z}, {x, high, z}, -0.05f, 0.05f, CableCol);
        }
    }

    // The topmost block has to enclose the end of the cable, which CableY and CableDepth put at
    // _anchorTop and _sideZ: 9.6 lies between 9 and 9.8 on a large bridge, 1.5 between 1.3 and
    // 1.85 on a small one. Change them together.
    void BuildAnchor(float x)
    {
        const float y = H(x), z = _sideZ;
        if (!_isLarge)
        {
            Box(Around(x, 2.4f), {y - 0.6f, y + 0.9f}, {3.3f, 6.8f}, FootingSide, Footing);
            Box(Around(x, 1.5f), {y + 0.9f, y + 1.7f}, {3.5f, 6.2f}, Footing, Footing);
            Box(Around(x, 0.5f), {y + 1.3f, y + 1.85f}, {3.15f, 4.05f}, _joint, _joint);
            return;
        }
        Box(Around(x, 5), {y - 1, y + 3.2f}, {z - 3, z + 6}, FootingSide, Footing);
        Box(Around(x, 3.8f), {y + 3.2f, y + 6.4f}, {z - 2.2f, z + 5}, Footing, Footing);
        Box(Around(x, 2.6f), {y + 6.4f, y + 8.6f}, {z - 1.4f, z + 4}, Footing, FootingSide);
        Box(Around(x, 2.8f), {y + 8.6f, y + 9}, {z - 1.6f, z + 4.2f}, _joint, _joint);
        Box(Around(x, 0.7f), {y + 9, y + 9.8f}, {z - 0.6f, z + 0.6f}, _joint, _joint);
    }

    // Stone piers where the bridge meets the land, and the sea wall beside them.
    void BuildShores()
    {
        constexpr float Piece = 6, Reach = 60;
        // The shapes write to _mesh, so the bridge built so far waits in _shore while the stone
        // gathers in an empty mesh with a material of its own. The last line brings the bridge
        // back for Build to hand over.
        std::swap(_mesh, _shore);
        for (const auto& [x, way] : {std::pair{_a, -1.0f}, {_e, 1.0f}})
        {
            const float y = H(x);
            Box(Around(x, 2.2f), {y - 23, y - 0.15f}, {2.6f, _s.ApronFar()}, Wall, {170, 160, 142, 255});
            Courses(Around(x, 2.2f), y, y - 0.6f, 2.58f);
            Box(Around(x, 2.35f), {y - 0.45f, y - 0.1f}, {2.4f, _s.ApronFar() + 0.2f}, {232, 224, 208, 255},
                {170, 160, 142, 255});
            const float z = WaterScenery::SeaNearZ(_s) + 0.7f;
            // The wall leads away from the bridge on either side: ten pieces, from 2.2 to 62.2 m
            // out.
            for (float out = 2.2f; out < Reach; out += Piece)
            {
                const float from = x + way * out, to = from + way * Piece;
                // Taken at the piece's inner end alone, so each piece has a level top and the wall
                // follows the land in steps.
                const float top = _s.WideHeight(from) - _s.Look.Waters->SeaDrop - 0.2f;
                Face(Between(from, to), {y - 23, top}, z, Wall);
                Courses(Between(from, to), y, top - 0.5f, z - 0.02f);
            }
        }
        _s.MakeMeshObject("BridgeAbutments", std::move(_mesh), _s.Look.Materials->RockMaterial);
        _mesh = std::move(_shore);
    }
    // The lines are counted from y, which is the height at the bridge's end for the whole wall, so
    // they run on from piece to piece. The weed lies in front of the lowest one.
    void Courses(Extent x, float y, float top, float z)
    {
        for (float course = y - 20.8f; course < top; course += 1.2f)
            Face(x, {course, course + 0.08f}, z, Joint);
        Face(x, {y - 23, y - 20.6f}, z - 0.01f, Weed);
    }

    Scenery& _s;
    const float _a, _e, _t0, _t1; // ends and towers
    float _mid;
    // Fields below are initialised from this one, and that happens in the order of their
    // declaration, so it has to stay above them.
    const bool _isLarge;
    const float _anchorOut, _anchorTop, _sideZ;
    const Color32 _bevel, _joint;
    std::optional<Card> _card;
    // Used as they are when the run has no cable deck.
    float _sagLeft = PlainSag, _sagRight = PlainSag;
    MeshData _mesh, _shore;
};
}

void BuildBridge(Scenery& s)
{
    constexpr float Joined = 1; // metres between viaducts of one bridge
    if (!s.Track)
        return;
    const auto& viaducts = s.Track->Viaducts();
    for (std::size_t i = 0; i < viaducts.size();)
    {
        const float from = viaducts[i].Start;
        float to = viaducts[i++].End;
        // Viaducts at 100 to 140, 140.5 to 180 and 200 to 220 give two bridges, 100 to 180 and 200
        // to 220. Each is compared with the one before it, so they have to come in order along the
        // course.
        while (i < viaducts.size() && viaducts[i].Start - to < Joined)
            to = viaducts[i++].End;
        Span(s, from, to).Build();
    }
}

float BridgeWeight(const Scenery& s, float x)
{
    constexpr float Reach = 60;
    float weight = 0;
    // The nearest viaduct decides: 30 m from its end the weight is 0.5. Without a track, or with
    // small bridges, it stays 0.
    if (s.Track && s.Look.Waters->BridgeShoreDip)
        for (const Core::IceSpan& viaduct : s.Track->Viaducts())
            weight = std::max(weight, 1 - SmoothStep(std::max({viaduct.Start - x, x - viaduct.End, 0.0f}) / Reach));
    return weight;
}
}
