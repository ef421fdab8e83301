/*
 * Closes the view through gaps in the street with flat painted house backs. Build walks over the
 * gaps that the street has noted, skips those that are narrow or lie where something else is to be
 * seen, and draws a plain or a rich facade for the rest. The faces gather in one silhouette, which
 * becomes a single set of pieces at the end. Colours and variants come from the scenery's random
 * numbers, so the order of the draws decides how the facades look.
 */
#include "Track/Look/AirLook.h"
#include "Track/Scenery/City/CityLook.h"
#include "Track/Scenery/City/MeshPieces.h"
#include "Track/Scenery/City/Silhouette.h"
#include "Track/Scenery/City/StreetDressing.h"
#include "Track/Scenery/City/StreetFronts.h"
#include "Track/Scenery/DecorLook.h"

// The back of the lanes that open between houses: what one sees for a moment in passing.
namespace Tornik::Track::StreetDressing
{
namespace
{

template <std::size_t Count>
Color32 One(Scenery& s, const std::array<Color32, Count>& of)
{
    // The remainder keeps the index in range even if the product reaches Count.
    return of[static_cast<std::size_t>(s.Next01() * Count) % Count];
}

constexpr std::array<Color32, 5> Walls = {
    {{205, 179, 135, 255}, {201, 164, 116, 255}, {194, 152, 140, 255}, {160, 172, 146, 255}, {172, 160, 186, 255}}};
constexpr std::array<Color32, 4> Awnings = {
    {{52, 82, 128, 255}, {64, 116, 88, 255}, {176, 128, 58, 255}, {92, 70, 104, 255}}};
constexpr std::array<Color32, 4> Signs = {
    {{122, 59, 50, 255}, {43, 62, 98, 255}, {63, 78, 71, 255}, {176, 132, 58, 255}}};

class Facades
{
public:
    // _z reads _isRich, so _isRich has to stay declared before it: members are initialised in the
    // order of their declaration. With a StreetZ of 10 the facades stand at 16 when rich and at 14
    // when plain.
    explicit Facades(Scenery& s)
        : _s(s), _isRich(s.Look.PeraRich), _z(s.Look.City->StreetZ - 4 + (_isRich ? 10.0f : 8.0f)),
          _fog(ColorOr(s.Look.Air->FogColor, {230, 220, 210, 255}))
    {
    }

    void Build()
    {
        const auto& gaps = _s.City.StreetGaps;
        for (std::size_t i = 0; i < gaps.size(); ++i)
            if (IsOpen(gaps[i]))
            {
                // Seen aslant it must reach past the gap's houses, but not into the facade beside it.
                const float reach = _isRich ? 1.2f : 1;
                // The houses between two gaps are shared by the facades on both sides. If they are
                // 1.6 wide, each facade reaches 0.8 behind them and the two meet in the middle.
                // The first and the last gap have no neighbour on one side and get the full reach
                // there.
                const float before = i > 0 ? gaps[i].From - gaps[i - 1].To : 2 * reach;
                const float behind = i + 1 < gaps.size() ? gaps[i + 1].From - gaps[i].To : 2 * reach;
                const Extent wall{gaps[i].From - std::clamp(before / 2, 0.0f, reach),
                                  gaps[i].To + std::clamp(behind / 2, 0.0f, reach)};
                _isRich ? Rich(wall) : Plain(wall);
            }
        // Without an open gap no object is made.
        if (!_to.IsEmpty())
            MakePieces(_s, "BackdropAlleys", _to.Take());
    }

private:
    [[nodiscard]] Color32 Faded(Color32 color) const { return Mix(color, _fog, _isRich ? 0.2f : 0.12f); }

    [[nodiscard]] bool IsOpen(const Extent& gap) const
    {
        constexpr float Narrow = 2.5f;
        const float middle = gap.Middle();
        // Leaves out gaps on bridges, at open water, around landmarks and remembered buildings,
        // and where houses have to stay low, since a facade would close a view that is meant to be
        // open.
        return gap.To - gap.From >= Narrow && !_s.OnBridge(middle) && !_s.InGalata(middle) &&
               !_s.City.InQuayOpen(middle) && !_s.InHeroClear(gap.From - 1, gap.To + 1) &&
               !_s.City.InHeroFront(gap.From, gap.To) && _s.LowFrontFactor(middle) >= 0.99f;
    }

    void Face(float x0, float x1, float y0, float y1, float near, Color32 color)
    {
        // A larger near brings the face closer to the course. Layers of one facade need different
        // values, or they would flicker where they overlap.
        _to.Face({x0, x1}, {y0, y1}, _z - near, color);
    }

    [[nodiscard]] float Ground(float x0, float x1) const
    {
        // The lower end counts, so the facade doesn't float above falling ground.
        return std::min(_s.ApronHeight(x0, _z), _s.ApronHeight(x1, _z));
    }

    // ---- Two or three storeys under a gable

    void Plain(const Extent& along)
    {
        const float x0 = along.From, x1 = along.To, middle = (x0 + x1) / 2, ground = Ground(x0, x1);
        // A cap of 12 gives 12 * 0.55 / 3 = 2.2 and so two storeys; from about 16.4 on there are
        // three.
        const int storeys = std::clamp(static_cast<int>(StreetFronts::CityFrontCap(_s, middle, _z) * 0.55f / 3), 2, 3);
        const float top = ground + 3 * static_cast<float>(storeys) + 0.8f;
        const Color32 trim = Faded({222, 208, 184, 255});
        // The wall starts 3 metres below the ground, which hides its lower edge on uneven land.
        Face(x0, x1, ground - 3, top, 0, Faded(One(_s, Walls)));
        for (int storey = 0; storey < storeys; ++storey)
        {
            const float floor = ground + 0.8f + 3 * static_cast<float>(storey);
            Face(x0, x1, floor - 0.1f, floor + 0.06f, 0.06f, trim);
            // Openings repeat every 1.6 metres as long as they end before the right edge; the
            // ground floor gets doors, the others windows with a sill.
            for (float x = x0 + 0.7f; x + 0.7f < x1 - 0.5f; x += 1.6f)
                if (storey == 0)
                    Face(x, x + 0.9f, ground, ground + 2.3f, 0.05f, Faded({62, 78, 70, 255}));
                else
                {
                    Face(x, x + 0.7f, floor + 0.5f, floor + 1.8f, 0.05f, Faded({70, 74, 92, 255}));
                    Face(x - 0.1f, x + 0.8f, floor + 0.36f, floor + 0.5f, 0.07f, trim);
                }
        }
        Face(x0 - 0.2f, x1 + 0.2f, top - 0.35f, top, 0.08f, trim);
        const float z = _z - 0.04f;
        // The gable rises by a quarter of the width, but 2 metres at most: a wall of 6 gets 1.5,
        // one of 10 gets 2. It lies just before the wall and behind the cornice.
        _to.Triangle({x0 - 0.3f, top, z}, {middle, top + std::min((x1 - x0) * 0.25f, 2.0f), z}, {x1 + 0.3f, top, z},
                     Faded({182, 90, 68, 255}));
    }

    // ---- Shops under awnings, shuttered windows over them

    void Rich(const Extent& along)
    {
        const float x0 = along.From, x1 = along.To, middle = (x0 + x1) / 2, ground = Ground(x0, x1);
        const Color32 wall = Faded(One(_s, Walls));
        // Where even the tallest house of the district is below 6 metres, a shop front would tower
        // over the street, so a garden wall takes its place.
        const bool isLow =
            _s.IsCity() &&
            StreetFronts::Tallest(_s.Look.City->Districts[static_cast<std::size_t>(_s.DistrictAt(middle))].Fronts,
                                  _s.Look.City->StreetModule) < 6;
        if (isLow || _s.NearLandmark(middle, 20))
            return Court(x0, x1, ground, wall);
        // The random number is drawn first, so it is used up whatever the cap allows.
        const bool isTall = _s.Next01() < 0.5f && StreetFronts::CityFrontCap(_s, middle, _z) > 10.5f;
        // One upper floor puts the top 6.4 above the ground, two put it at 9.5.
        const float first = ground + 3.3f, top = first + 3.1f * (isTall ? 2 : 1);
        Face(x0, x1, ground - 3, top, 0, wall);
        Face(x0, x1, ground - 3, ground + 3.1f, 0.02f, Mix(wall, {186, 170, 146, 255}, 0.35f));
        // A wall of 8 metres gets shops at 0.45, 2.55 and 4.65; a fourth at 6.75 would pass the
        // right edge.
        for (float x = x0 + 0.45f; x + 1.6f < x1 - 0.3f; x += 2.1f)
            Shop(x, ground);
        const Color32 shade = Mix(wall, {70, 60, 56, 255}, 0.45f);
        // The metre of slack stops the loop before the roof line even when the added floats are
        // slightly off.
        for (float floor = first; floor < top - 1; floor += 3.1f)
        {
            Face(x0, x1, floor - 0.12f, floor + 0.04f, 0.07f, Trim());
            Face(x0, x1, floor - 0.2f, floor - 0.12f, 0.03f, shade);
            for (float x = x0 + 0.75f; x + 0.75f < x1 - 0.6f; x += 2.1f)
                Window(x, floor, shade);
        }
        Face(x0 - 0.15f, x1 + 0.15f, top - 0.32f, top, 0.16f, Trim());
        for (float x = x0; x < x1 - 0.1f; x += 0.3f)
            Face(x, x + 0.13f, top - 0.46f, top - 0.32f, 0.11f, Trim());
        Face(x0, x1, top - 0.54f, top - 0.46f, 0.04f, shade);
        const float slope = std::min((x1 - x0) * 0.18f, 1.5f);
        // The roof leans back as far as it rises, and its sides draw in by the same amount. A wall
        // 5 wide gets 0.9, and from about 8.3 on it stays at 1.5.
        _to.Quad({{x0 + slope, top + slope, _z + slope},
                  {x1 - slope, top + slope, _z + slope},
                  {x1 + 0.3f, top, _z - 0.2f},
                  {x0 - 0.3f, top, _z - 0.2f}},
                 Faded({184, 92, 70, 255}));
    }

    [[nodiscard]] Color32 Trim() const { return Faded({222, 208, 184, 255}); }

    // A garden wall with a tree looking over it.
    void Court(float x0, float x1, float ground, Color32 wall)
    {
        Face(x0, x1, ground - 2, ground + 2.3f, 0, wall);
        Face(x0 - 0.1f, x1 + 0.1f, ground + 2.3f, ground + 2.5f, 0.1f, Trim());
        // The set may yield no tree, and then the wall stands alone. The tree goes 2.5 behind the
        // wall, so its lower part is hidden.
        if (const TemplatePtr tree = _s.Pick(_s.Look.Decor->Trees))
            _s.Spawn({tree}, (x0 + x1) / 2, _z + 2.5f, 0.85f + 0.2f * _s.Next01());
    }

    void Shop(float x, float ground)
    {
        constexpr float Width = 1.6f;
        const float end = x + Width;
        Face(x, end, ground + 0.1f, ground + 2.3f, 0.03f,
             Faded(_s.Next01() < 0.4f ? Color32{255, 214, 150, 255} : Color32{64, 70, 86, 255}));
        Face(x - 0.08f, end + 0.08f, ground + 2.3f, ground + 2.4f, 0.1f, Trim());
        Face(x - 0.05f, end + 0.05f, ground + 2.45f, ground + 2.85f, 0.08f, Faded(One(_s, Signs)));
        // The colour is drawn for shops with an awning alone, so this choice shifts all later
        // random numbers.
        if (_s.Next01() < 0.7f)
            Awning(x - 0.05f, end + 0.05f, ground + 2.42f, Faded(One(_s, Awnings)));
    }

    void Awning(float x0, float x1, float y, Color32 color)
    {
        constexpr float Out = 0.8f;
        constexpr float Down = 0.35f;
        // A shop's awning is 1.7 wide: 1.7 / 0.3 rounds to 6 stripes of about 0.28. At least two
        // are kept, so that both colours appear.
        const int stripes = std::max(RoundHalfEvenToInt(static_cast<double>((x1 - x0) / 0.3f)), 2);
        const float width = (x1 - x0) / static_cast<float>(stripes), z = _z - 0.1f;
        for (int i = 0; i < stripes; ++i)
        {
            const float from = x0 + width * static_cast<float>(i), to = from + width;
            const Color32 stripe = i % 2 == 0 ? color : Trim();
            _to.Quad({{from, y, z}, {to, y, z}, {to, y - Down, z - Out}, {from, y - Down, z - Out}}, stripe);
            // The hanging edge continues its stripe and stands a centimetre farther out than the
            // cloth.
            _to.Face({from, to}, {y - Down - 0.2f, y - Down}, z - Out - 0.01f, stripe);
        }
    }

    void Window(float x, float floor, Color32 shade)
    {
        constexpr float Width = 0.75f;
        const float end = x + Width, low = floor + 0.6f, high = floor + 2;
        Face(x, end, low, high, 0.01f, Faded({64, 70, 86, 255}));
        Face(x - 0.12f, x, low, high + 0.12f, 0.09f, Trim());
        Face(end, end + 0.12f, low, high + 0.12f, 0.09f, Trim());
        Face(x - 0.16f, end + 0.16f, high + 0.12f, high + 0.3f, 0.11f, Trim());
        Face(x - 0.16f, end + 0.16f, low - 0.1f, low, 0.18f, Trim());
        const float front = _z - 0.18f, glass = _z - 0.01f, frame = _z - 0.09f;
        // The top of the sill joins the glass to the front of the ledge, so from above there is no
        // slit between the flat faces.
        _to.Quad(
            {{x - 0.16f, low, glass}, {end + 0.16f, low, glass}, {end + 0.16f, low, front}, {x - 0.16f, low, front}},
            Trim());
        for (const float jamb : {x, end})
            _to.Quad({{jamb, high, frame}, {jamb, high, glass}, {jamb, low, glass}, {jamb, low, frame}}, shade);
        // Both shutters start a centimetre outside the frame. A window with them spans 1.69
        // metres, which fits the spacing of 2.1 in Rich.
        for (const float shutter : {x - 0.47f, end + 0.13f})
        {
            Face(shutter, shutter + 0.34f, low + 0.04f, high - 0.04f, 0.06f, Faded({95, 125, 102, 255}));
            for (float slat = low + 0.25f; slat < high - 0.1f; slat += 0.3f)
                Face(shutter + 0.03f, shutter + 0.31f, slat, slat + 0.04f, 0.07f, shade);
        }
    }

    Scenery& _s;
    const bool _isRich;
    const float _z;
    const Color32 _fog;
    Silhouette _to;
};
}

// Needs the finished StreetGaps, so it has to run after the street has been placed.
void BuildBackFacades(Scenery& s)
{
    if (s.Look.City->GapBackRow)
        Facades(s).Build();
}
}
