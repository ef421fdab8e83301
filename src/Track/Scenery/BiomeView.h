#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>

#include "Engine/Scene/Object.h"
#include "Track/Look/BiomeProfilePtr.h"

namespace Tornik::Core
{
class TrackProfile;
}

namespace Tornik::Track
{
class Scenery;
struct CampStation;

// The scenery around a course, or behind a menu. What it holds is built by the steps of src/Track/Scenery, in the order
// that BiomeView.cpp lists; a new kind of scenery is a function there and a line here.
class BiomeView final : public Component
{
public:
    BiomeView();
    ~BiomeView() override;

    void ApplyBiome(BiomeProfilePtr look); // for the next build; none changes nothing
    void Build(const Core::TrackProfile& profile);
    // Without a course: a strip of that many metres.
    void BuildBackdrop(float length, bool farOnly);
    void SetBuiltVisible(bool visible);
    void Clear();

    void SetClearZone(Rect zone) { _clearZone = zone; } // x and z of what the next build leaves empty
    // For the next build: a lesson with its board at the start.
    void SetCampStation(int number, std::string title, float exitX);
    // Where the way out of the training camp is; not a number outside of it.
    [[nodiscard]] float CampExitX() const;
    void TriggerFlock(); // birds rise

    // What became of scenery that would have hidden item boxes, and the ground of what moved.
    [[nodiscard]] const std::string& BoxClearReport() const { return _boxReport; }
    [[nodiscard]] const std::string& BoxClearSeats() const { return _boxSeats; }
    [[nodiscard]] std::string UnplacedHero() const;    // buildings that found no place in any street, by name
    [[nodiscard]] std::string FrontBoatReport() const; // how many boats lie before the course, and why others don't

private:
    void BuildAll(std::shared_ptr<const Core::TrackProfile> track, float length, bool farOnly);

    BiomeProfilePtr _look = PlainLook();
    Rect _clearZone;
    std::unique_ptr<CampStation> _camp;
    std::unique_ptr<Scenery> _built;
    std::string _boxReport;
    std::string _boxSeats;
};
}
