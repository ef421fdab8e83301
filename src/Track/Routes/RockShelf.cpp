/*
 * Builds a shelf of coastal rock from boxes, lumps and sloping faces, and puts water into its
 * gaps. For one deck, Build first fills each floor between the gaps and then the gaps themselves,
 * and spawns the rock last, because the pools add stones to the same mesh. Water is spawned apart,
 * with a material of its own. One running count picks lengths, depths and tones and moves on with
 * the pieces, so a change in their order or number alters the look of what follows. A tinted shelf
 * is thinner, takes the course's colours and has broken edges.
 */
#include "Core/Track/TrackProfile.h"
#include "Track/Look/BiomeProfile.h"
#include "Track/Look/CoursePalette.h"
#include "Track/Routes/CoastDecks.h"
#include "Track/Routes/RouteLook.h"
#include "Track/Shapes/PropMesh.h"

namespace Tornik::Track::CoastDecks
{
using namespace CoursePalette;
using TrackMesh::AddBox;

namespace
{
// A shelf of coastal rock. What varies along it follows one number that counts its pieces.
class Shelf
{
public:
    Shelf(const RouteSite& site, const Core::LedgeSpan& deck) : _site(site), _deck(deck)
    {
        const Color32 side = ToColor32(site.Colors.DeckSide), floor = ToColor32(site.Colors.DeckTop);
        // The fields have their values before this body runs, so the palette's colours stand until
        // they are replaced here. The tones read _rock, which therefore has to be set first.
        if (_isTinted)
        {
            _rock = {floor, Mix(side, floor, 0.45f), Darken(side, 0.35f)};
            _tones = {_rock.Side,
                      side,
                      Mix(_rock.Side, floor, 0.4f),
                      _rock.Side,
                      Mix(side, _rock.Dark, 0.3f),
                      side,
                      Mix(_rock.Side, floor, 0.25f)};
        }
        // A deck that starts at 100 begins at 137 % 12 = 5. Twelve holds whole cycles of 2, 3, 4
        // and 6, by which the pieces vary, and abs keeps the count from being negative left of
        // zero.
        if (site.Look.Routes->ShelfVary)
            _count = std::abs(RoundHalfEvenToInt(static_cast<double>(1.37f * deck.Start))) % 12;
    }

    void Build(int index)
    {
        for (const Extent& run : FloorsOf(_deck))
            AddRun(run);
        // Counts only gaps that exist: if the second alone is open on shelf 3, its water is still
        // Pool_3_0.
        int pool = 0;
        for (const Extent hole : {Extent{_deck.Gap0Start, _deck.Gap0End}, Extent{_deck.Gap1Start, _deck.Gap1End}})
            if (hole.From < hole.To)
                AddPool(hole, "Pool_" + std::to_string(index) + "_" + std::to_string(pool++));
        _site.Spawn("Route_RockShelf_" + std::to_string(index), _mesh, _site.Ledge);
    }

private:
    // Seven shares no factor with the cycles that shape the pieces, so a shape meets the same tone
    // again only after 84 counts.
    [[nodiscard]] Color32 Tone(int k) const { return _tones[static_cast<std::size_t>(k) % _tones.size()]; }
    void Lump(Vec3 center, Vec3 half, float seed) { TrackMesh::RockLump(_mesh, center, half, seed, _rock); }

    void AddRun(Extent run)
    {
        // The body stays 0.05 below the top and 0.3 behind the front, which leaves room for the
        // slab over it and the blocks before it.
        AddBox(_mesh, run.Wider(-0.05f), {_bottom + 0.1f, _top - 0.05f}, {_front + 0.3f, _back}, _rock.Dark,
               _rock.Side);
        AddBox(_mesh, run.Wider(0.05f), {_top - 0.3f, _top}, {_front - 0.02f, _back}, _rock.Side, _rock.Top);
        if (_isTinted)
            AddEdges(run);
        AddBlocks(run);
        AddWedges(run);
        AddWeed(run);
        AddBoulders(run);
        if (_isTinted && _site.Look.Routes->ShelfR3)
            AddFrontLumps(run);
        AddSupports(run);
    }

    // Broken ends, and grains along the front edge.
    void AddEdges(Extent run)
    {
        const float height = _top - _bottom;
        for (const float side : {-1.0f, 1.0f})
        {
            const float end = side < 0 ? run.From : run.To;
            for (int i = 0; i < 3; ++i)
            {
                const auto n = static_cast<float>(i);
                const float size = 0.3f + 0.25f * Fraction(1.7f * end + 0.61f * n);
                // The centre lies at 0.45 of the height and the half height is at most 0.55 of it,
                // so together they come to the deck's top and no further. At 0.72 m this limit,
                // 0.40, always rules, since 0.62 * 0.72 alone is 0.45.
                Lump({end + side * (0.15f + 0.2f * static_cast<float>(i % 2)), _bottom + 0.45f * height,
                      Lerp(_front + 0.5f, _back - 0.4f, (n + 0.5f) / 3)},
                     {0.45f + 0.2f * size, std::min(0.62f * height + 0.3f * size, 0.55f * height), 0.7f},
                     3.1f * end + n);
            }
        }
        // The sine turns a place into a number from 0 to 1, and places below 0.3 stay bare. A
        // bigger grain lies lower by as much as it is higher, which keeps it level with the floor.
        for (float x = run.From + 0.4f; x < run.To - 0.3f; x += 0.85f)
            if (const float size = Fraction(std::sin(7.13f * x) * 43758.547f); size >= 0.3f)
                Lump({x, _top - 0.12f - 0.1f * size, _front + 0.12f}, {0.32f + 0.25f * size, 0.12f + 0.1f * size, 0.3f},
                     5.3f * x);
    }

    void AddBlocks(Extent run)
    {
        for (float x = run.From - 0.15f; x < run.To + 0.1f;)
        {
            // Six lengths from 0.7 to 2.3 m, cut off 0.15 beyond the run's end. A rest under 0.4 m
            // gets no blocks.
            const float length = std::min(0.7f + 0.32f * static_cast<float>(7 * _count % 6), run.To + 0.15f - x);
            if (length < 0.4f)
                return;
            const int blocks = _count % 3 + 1, first = 3 * _count;
            float y = _isTinted ? _bottom + 0.02f : _bottom - 0.05f;
            for (int i = 0; i < blocks; ++i, ++_count)
            {
                const int k = first + 3 * i;
                const float left = _top - 0.3f - y;
                // A block takes 0.65 to 1.4 of an even share of what is left. With count 2, a
                // tinted shelf whose top is at 0 gets three: from -0.70 to -0.55, as 1.15 / 3 of
                // 0.40 is 0.15, then to -0.44, and the last to -0.26.
                const float part = (0.65f + 0.25f * static_cast<float>(k % 4)) / static_cast<float>(blocks - i);
                // The last one goes 0.04 into the slab above, so that no slit shows. The others
                // stop at 0.42 below the top, which leaves it at least 0.16 m.
                const float high = i + 1 == blocks ? _top - 0.26f : std::min(y + left * part, _top - 0.42f);
                AddBlock({x, x + length}, {y, high});
                y = high;
            }
            x += length;
        }
    }
    void AddBlock(Extent x, Extent y)
    {
        const float inset = 0.04f * static_cast<float>(_count % 2);
        // 5 * _count % 6 runs 0, 5, 4, 3, 2, 1, so a block juts out 0.08 to 0.38 m and never as
        // far as the one before it.
        const float front = _front - 0.08f - 0.06f * static_cast<float>(5 * _count % 6);
        const Color32 tone = Tone(_count);
        const Extent along{x.From + inset, x.To - 0.05f - inset};
        AddBox(_mesh, along, {y.From, y.To + 0.03f}, {front, _front + 0.35f}, Mix(tone, _rock.Dark, 0.45f), tone);
        if (_count % 3 != 1)
            Wedge(along, {y.To + 0.03f, y.To + 0.14f + 0.06f * static_cast<float>(_count % 2)}, {front, front + 0.3f},
                  Mix(tone, _rock.Top, 0.5f));
        // The crack is a thin box that stands 0.015 m before the block, as a face flush with it
        // would compete for the same depth.
        if (const float crack = x.From + 0.45f * (x.To - x.From); _count % 4 == 1)
            AddBox(_mesh, {crack, crack + 0.05f}, {y.From + 0.06f, y.To - 0.08f}, {front - 0.015f, front + 0.05f},
                   ShelfCrack);
    }
    void Wedge(Extent x, Extent y, Extent z, Color32 color)
    {
        TrackMesh::Face(_mesh, {x.From, y.From, z.From}, {x.From, y.To, z.To}, {x.To, y.To, z.To},
                        {x.To, y.From, z.From}, color);
    }

    void AddWedges(Extent run)
    {
        for (float x = run.From; x < run.To - 0.3f; ++_count)
        {
            // The step below is 0.05 longer than the wedge, which leaves a joint. Both use this
            // number, as the count moves on only after the body.
            const float more = 0.4f * static_cast<float>(_count % 2);
            const float front = _front - 0.02f - 0.04f * static_cast<float>(_count % 3);
            Wedge({x, std::min(x + 1.05f + more, run.To)}, {_top - 0.3f, _top - 0.02f}, {front, _front + 0.28f},
                  Mix(Tone(_count), _rock.Top, 0.55f));
            x += 1.1f + more;
        }
    }

    // What grows where the sea reaches.
    void AddWeed(Extent run)
    {
        const bool isAlive = !_isTinted || !_site.Look.Routes->ShelfR3;
        for (float x = run.From + 0.6f; x < run.To - 0.5f; x += 1.7f, ++_count)
        {
            // On a tinted shelf it clings to the foot of the front; on the other it hangs below
            // the underside.
            const Extent y = _isTinted
                                 ? Extent{_bottom + 0.03f, _bottom + 0.15f}
                                 : Extent{_bottom - 0.16f - 0.05f * static_cast<float>(_count % 3), _bottom - 0.02f};
            AddBox(_mesh, {x, x + 0.6f + 0.4f * static_cast<float>(_count % 2)}, y, {_front - 0.2f, _front + 0.1f},
                   !isAlive          ? _rock.Dark
                   : _count % 2 != 0 ? Lichen
                                     : Barnacle);
        }
    }

    void AddBoulders(Extent run)
    {
        for (float x = run.From + 1.2f; x < run.To - 1; x += 2.4f, ++_count)
            AddBox(_mesh, {x, x + 0.8f + 0.5f * static_cast<float>(_count % 2)},
                   {_top, _top + 0.12f + 0.09f * static_cast<float>(_count % 3)},
                   {_site.HalfWidth - 0.6f + 0.4f * static_cast<float>(_count % 2), _back}, _rock.Side, Tone(_count));
    }

    void AddFrontLumps(Extent run)
    {
        const float height = _top - _bottom;
        // Place and size come from x, so these lumps lie the same whatever was built before them.
        // Only their tone follows the count.
        for (float x = run.From + 0.5f; x < run.To - 0.3f; x += 1.2f + 0.5f * Hash(1.7f * x), ++_count)
            TrackMesh::RockLump(_mesh, {x, _bottom + height * Clamp01(0.42f + 0.2f * Hash(2.3f * x)), _front - 0.06f},
                                {0.38f + 0.3f * Hash(3.1f * x), height * (0.42f + 0.18f * Hash(4.7f * x)), 0.3f},
                                5.3f * x, {_rock.Top, Tone(_count), _rock.Dark});
    }

    // Behind the lanes: three pieces from the ground up.
    void AddSupports(Extent run)
    {
        const float front = Lanes::DeepLaneBackZ, top = _bottom + 0.15f;
        // The count's parity sets the spacing and adding 4 keeps it: a run's supports stand 6.5 m
        // apart from an even count, 5.2 m from an odd one. Since 4 % 3 is 1, the order of sizes
        // still shifts between supports.
        for (float x = run.From + 1.4f; x < run.To - 0.8f;
             x += 5.2f + 1.3f * static_cast<float>((_count + 3) % 2), _count += 4)
        {
            // It starts 0.3 m in the ground, whose height is taken at x alone and may differ
            // beside it.
            float y = _site.Profile.HeightAt(x) - 0.3f;
            const float step = (top - y) / 3;
            for (int i = 0; i < 3; ++i)
            {
                const int n = _count + i;
                const float size = 0.2f * static_cast<float>(n % 3) + 0.55f;
                const float z = front + 0.25f * static_cast<float>(n % 2);
                // Three counts in a row give 0.8, 1 and 1.2 steps in some order, 3 in all, so the
                // last piece fits as well. From -0.3 to 3.0 a step is 1.1, and count 0 ends its
                // pieces at 0.58, 1.68 and 3.0.
                const float until = i == 2 ? top : y + step * (size + 0.25f);
                const Color32 tone = Tone(n + 2);
                if (_isTinted && _site.Look.Routes->ShelfR3)
                    TrackMesh::RockLump(
                        _mesh, {x + 0.15f * (Hash(x + static_cast<float>(i)) - 0.5f), (y + until) / 2, (_back + z) / 2},
                        {0.62f * size, 0.62f * (until - y), 0.55f * (_back - z)}, 3.7f * x + static_cast<float>(i),
                        {tone, Mix(tone, _rock.Dark, 0.4f), _rock.Dark});
                else
                    AddBox(_mesh, Around(x, size / 2), {y, until + 0.03f}, {z, _back}, Mix(tone, _rock.Dark, 0.5f),
                           tone);
                y = until;
            }
        }
    }

    // ---- Pools

    void AddPool(Extent hole, const std::string& name)
    {
        const float ground = _site.Profile.HeightAt(hole.Middle());
        for (float x = hole.From + 0.5f; x < hole.To - 0.6f; x += 1.3f, ++_count)
        {
            const float z = _back - 1.1f - 0.5f * static_cast<float>(_count % 3);
            AddBox(_mesh, {x, x + 0.5f}, {ground - 0.05f, ground + 0.16f + 0.08f * static_cast<float>(_count % 2)},
                   {z, z + 0.5f}, _rock.Dark, PoolPebble);
        }
        MeshLists water;
        const Color32 color = ToColor32(_site.Colors.Water);
        if (_isTinted)
        {
            AddRim(hole, ground);
            AddSurface(water, hole, ground + 0.07f, color);
        }
        else
            AddBox(water, hole.Wider(-0.05f), {ground - 0.3f, ground + 0.14f}, {_front - 0.02f, _back + 0.02f}, color);
        _site.Spawn(name, water, _site.Surface.Water).Get<MeshRenderer>()->CastsShadows = false;
    }
    void AddRim(Extent hole, float ground)
    {
        for (float x = hole.From + 0.2f; x < hole.To - 0.1f; x += 0.7f)
        {
            const float size = Hash(x, 0);
            Lump({x, ground + 0.05f, _front + 0.25f + 0.3f * size}, {0.32f + 0.18f * size, 0.16f + 0.14f * size, 0.3f},
                 7.3f * x);
        }
        for (const float x : {hole.From + 0.2f, hole.To - 0.2f})
            for (int i = 0; i < 3; ++i)
            {
                const auto n = static_cast<float>(i);
                Lump({x, ground + 0.08f, Lerp(_front + 0.6f, _back - 0.6f, (n + 0.5f) / 3)},
                     {0.4f, 0.24f + 0.08f * n, 0.5f}, 2.3f * x + n);
            }
    }
    void AddSurface(MeshLists& to, Extent hole, float y, Color32 color) const
    {
        constexpr int Sides = 12;
        const Vec3 center{hole.Middle(), y, (_front + _back) / 2};
        // Smaller than the hole, so that the water's edge ends among the stones of the rim.
        const Vec2 half{(hole.To - hole.From) / 2 - 0.35f, (_back - _front) / 2 - 0.55f};
        const auto rim = [&](int i)
        {
            // Corner 12 has to be corner 0 again: the hash of another number would leave the
            // outline open.
            const auto k = static_cast<float>(i % Sides);
            const float angle = 2 * Pi * k / Sides;
            const float out = 0.82f + 0.18f * Hash(center.X + k, 0);
            return center + Vec3{half.X * std::cos(angle), 0, half.Y * std::sin(angle)} * out;
        };
        for (int i = 0; i < Sides; ++i)
            AddTriangle(to, center, rim(i + 1), rim(i), color);
    }

    const RouteSite& _site;
    const Core::LedgeSpan& _deck;
    // Fields are set in the order they are declared, which has to stay: _bottom reads _top and
    // _isTinted, and the colours come before the constructor's body.
    const bool _isTinted = _site.Look.Routes->ShelfTint;
    const float _top = _deck.TopY, _bottom = _top - (_isTinted ? 0.72f : 1.15f);
    const float _front = _site.DeckFrontZ(), _back = _site.HalfWidth + 0.4f;
    TrackMesh::RockColors _rock{ShelfRockTop, ShelfRock, ShelfRockDark};
    std::array<Color32, 7> _tones{ShelfRock,     ShelfRockWarm, ShelfRockPale, ShelfRock,
                                  ShelfRockCool, ShelfRockWarm, ShelfRockPale};
    int _count = 0;
    MeshLists _mesh;
};
}

bool BuildRockShelf(const RouteSite& site, int index, const Core::LedgeSpan& deck)
{
    Shelf(site, deck).Build(index);
    // It never declines, so a later row for this kind in the table of decks would never be asked.
    return true;
}
}
