#include "Core/Track/TrackProfile.h"
#include "Track/Scenery/DecorLook.h"
#include "Track/Scenery/Dressing.h"

// Signs that warn of a drop, and a loose row of poles.
namespace Tornik::Track::Dressing
{
namespace
{
constexpr float SignZ = 6.4f;
constexpr float PoleZ = 6.6f;

bool IsFree(const Scenery& s, float x, float half, float toBox)
{
    return !s.OnBridge(x - half) && !s.OnBridge(x + half) && !s.DeckNear(x, x) && !s.InHeroClear(x - half, x + half) &&
           !s.NearObstacle(x, half + 5) && !s.NearItemBox(x, half + toBox);
}

struct Piece
{
    float X;
    float Z;
    float Turn;
    float Clear; // metres to both sides
    bool IsPole;
};
void Put(Scenery& s, const std::vector<TemplatePtr>& set, const Piece& piece)
{
    const TemplatePtr what = s.Pick(set);
    if (!what)
        return;
    Object& placed = s.Place(*what, s.P(piece.X, piece.Z, -0.04f), piece.Turn);
    if (s.Look.SnowSeat || (piece.IsPole && s.Look.Decor->SinkRoadKit))
        s.SinkToLowest(placed);
    const Bounds of = Scenery::WorldBounds(placed);
    s.HeroClear.push_back({of.Min.X - piece.Clear, of.Max.X + piece.Clear, true});
    Scenery::NoShadows(placed);
}

// Returns where the last one stands.
std::optional<float> PlaceSigns(Scenery& s)
{
    constexpr float Before = 9;   // metres of warning
    constexpr float Between = 45; // drops that get one
    std::optional<float> last;
    float lastDrop = std::numeric_limits<float>::lowest();
    for (float x = 20; x < s.LevelLength - 20 && !s.Look.Decor->RoadSigns.empty(); x += 2)
    {
        const float y = s.CourseHeight(x);
        if (y - s.CourseHeight(x - 6) < -0.1f || s.CourseHeight(x + 6) - y > -0.35f || x - lastDrop < Between)
            continue;
        lastDrop = x;
        if (!IsFree(s, x - Before, 2, 2))
            continue;
        Put(s, s.Look.Decor->RoadSigns, {x - Before, SignZ, 0, 3, false});
        last = x - Before;
    }
    return last;
}
}

void PlaceRoadside(Scenery& s)
{
    constexpr float ToSign = 8;
    const float clear = s.Look.Decor->RoadPoleClear;
    if (!s.Track)
        return;
    const std::optional<float> sign = PlaceSigns(s);
    if (s.Look.Decor->RoadPoles.empty())
        return;
    for (float x = 14 + 10 * s.Next01(); x < s.LevelLength - 10; x += 34 + 22 * s.Next01())
    {
        const bool isLevel =
            clear >= 3 || std::abs(s.ApronHeight(x + 1.5f, PoleZ) - s.ApronHeight(x - 1.5f, PoleZ)) <= 0.6f;
        if ((sign && std::abs(x - *sign) < ToSign) || !IsFree(s, x, 3, 5) || !isLevel)
            continue;
        const float turn = (s.Next01() - 0.5f) * 8;
        Put(s, s.Look.Decor->RoadPoles, {x, PoleZ, turn, clear, true});
    }
}
}
