#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "Engine/Scene/Object.h"
#include "Track/Scenery/BoxWindow.h"

namespace Tornik::Track
{
class Scenery;

// Keeps item boxes in sight: what would hide one moves along the course, or goes. Landmarks only move, and houses that
// find no place stay and are named in the report.
class BoxClearance
{
public:
    explicit BoxClearance(Scenery& scenery) : _s(scenery) {}

    [[nodiscard]] bool BoxClearOn() const;
    // Everything below a root, when all of it is placed.
    void ClearBoxWindowsIn(Object& root);
    // One thing that was just placed; false when there was no room and it is hidden now. A street's house keeps its
    // face where it is.
    bool ShiftClearOfBoxes(Object& object, bool street);
    // The same for a ferry, which has no ground; false when it had to go.
    bool ShiftAfloat(Object& ferry);
    // The first x from there on where a house front of this size hides none.
    [[nodiscard]] float StreetClearX(float x, float width, float faceZ, float height, float depth) const;

    // By how much a landmark has to move. It stays behind the end of the one before, and hides no more of the course.
    struct Mark
    {
        Object& Of;
        float PrevEnd;
        bool IsFar;
        bool IsWet;
    };
    [[nodiscard]] float LandmarkBoxShift(const Mark& mark);
    [[nodiscard]] float LandmarkShiftY(float from, float to) const;           // its ground after that
    [[nodiscard]] bool LandmarkFaceSeat() const { return _landmarkFaceSeat; } // it fits there with its front only
    void NoteSeatDrop(const Object& object, float drop);

    [[nodiscard]] bool IsLandmarkObject(const Object& object) const;
    [[nodiscard]] bool IsLooseDecor(const Object& object) const;
    [[nodiscard]] bool IsStreetKit(const Object& object) const;

    struct Report
    {
        std::string Text;  // how many boxes, and how many things went, moved and stayed
        std::string Seats; // the ground of what moved, before and after
    };
    [[nodiscard]] Report ReportBoxClear();

private:
    class MarkSearch;
    struct Span
    {
        float High;
        float Low;
        [[nodiscard]] float Size() const { return High - Low; }
    };
    struct Neighbour // a building on the land
    {
        Ref<Object> Of;
        std::uint32_t Stamp;
        Bounds Box;
        bool IsStreetKit;
    };

    void ClearChildren(Object& parent, std::vector<Bounds>& removed, int depth);
    void ClearObject(Object& object, std::vector<Bounds>& removed);
    [[nodiscard]] Span SeatSpan(const Bounds& b, bool faceLine) const;
    [[nodiscard]] bool SeatOk(const Bounds& from, const Bounds& to, bool faceLine, bool toFace, float slack) const;
    [[nodiscard]] bool CrowdOk(const Object& self, const Bounds& to);
    [[nodiscard]] bool StreetOverlap(const Object& self, const Bounds& to);
    [[nodiscard]] bool LandmarkViewOk(const Bounds& from, const Bounds& to);
    [[nodiscard]] bool MarksOk(const Bounds& from, const Bounds& to) const;
    [[nodiscard]] const std::vector<Neighbour>& Neighbours();
    [[nodiscard]] Bounds SteamAwareBounds(Object& object) const;
    void NoteSeat(const std::string& name, const Bounds& from, float shift, bool faceLine, bool toFace = false);
    float Shifted(const Mark& mark, const Bounds& from, float shift, bool isSeated);
    float KeepMark(const Bounds& from, float shift);
    void NoteMark(const std::string& name, const Bounds& from, float shift, const std::string& detail);

    Scenery& _s;
    int _removed = 0;
    int _shifted = 0;
    int _kept = 0;
    std::vector<std::string> _clearNotes;
    std::vector<std::string> _seatNotes;
    std::unordered_set<const Object*> _seated; // had their turn
    std::vector<Neighbour> _neighbours;
    int _known = 0; // children of the root that were looked at for it
    std::int64_t _knownInFrame = -1;
    struct Place
    {
        Bounds Home;
        Bounds Final;
    };
    std::vector<Place> _marks;
    const Object* _lastShiftedMark = nullptr;
    bool _landmarkFaceSeat = false;
};
}
