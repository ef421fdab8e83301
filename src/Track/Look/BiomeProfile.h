#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/BackdropKind.h"
#include "Track/Look/BiomeProfilePtr.h"
#include "Track/Look/LookPart.h"

namespace Tornik::Track
{
struct AirLook;
struct BankLook;
struct CityLook;
struct CourseLook;
struct DecorLook;
struct GroundLook;
struct LifeLook;
struct MarkLook;
struct MaterialLook;
struct PropLook;
struct RouteLook;
struct SoundLook;
struct WaterLook;

// Whether one of the stretches that a look names holds that part of the course, from 0 to 1.
[[nodiscard]] inline bool InSpans(const std::vector<Vec2>& spans, float part)
{
    return std::ranges::any_of(spans, [part](Vec2 span) { return span.X <= part && part <= span.Y; });
}

// How a world looks and sounds. One file of assets/looks per world, and one more for each level that has another hour
// of the day. Nothing changes a look once it is read.
//
// Whatever a look leaves open is left out of the picture, or the views have something plain for it. Places along the
// course are parts of its length, 0 to 1; stretches are (from, to).
//
// No look of the game asks for all of it yet: LookWishesTests.cpp and SceneryTests.cpp try most of the rest.
struct BiomeProfile
{
    BiomeProfile();
    BiomeProfile(const BiomeProfile& other);
    BiomeProfile& operator=(const BiomeProfile& other);
    ~BiomeProfile();

    // assets/looks/NAME.json, the same one at every call. None, and a line in the log, when it can't be read.
    [[nodiscard]] static std::shared_ptr<const BiomeProfile> Find(const std::string& name);

    // The obstacles for a wall of that height, and for a place on the course: 0 at the start, 1 at the finish. In a
    // city the last district wins that begins before the place and has one. None leaves it to the views.
    [[nodiscard]] TemplatePtr WallFor(float top) const;
    [[nodiscard]] TemplatePtr BarAt(float part) const;
    [[nodiscard]] TemplatePtr SlidePassAt(float part) const;
    // Its decks are the rock itself.
    [[nodiscard]] bool IsOfLava() const;

    void FollowWorld(); // after its Id has changed

    std::string Name; // of the file; its last part tells the hour: Biome_Alpler_sabah
    std::string Id = "seker", DisplayName = "Şeker Vadisi";

    BackdropKind Backdrop = BackdropKind::Hills;
    // How things are built in its world. All of it follows from the Id, unless the file says otherwise.
    bool AlpsRoutes = false;                          // of wood and stone, with mines, rack lines and crags
    bool SnowSeat = false;                            // under snow
    bool IzlandaR2Views = false;                      // of basalt under moss
    bool TrackR2 = false, BasaltStepsColumns = false; //   with wide boardwalks and pits; with steps of columns
    bool IstanbulCity = false;                        // a city along a quay
    bool BogazRules = false;                          //   beside the strait
    bool PeraRich = false;                            //   with rich facades

    // The landmarks: each has the same number in all of these lists, as far as they go. All else makes room for them.
    std::vector<TemplatePtr> Landmarks;
    std::vector<float> LandmarkAt;                // none, or not as many: they are strewn
    std::vector<float> LandmarkDepth;             // metres across; 0: at the street, or in the sea
    std::vector<float> LandmarkScales;            // 0: as that of all
    std::vector<float> LandmarkYaw;               // degrees
    std::vector<float> LandmarkTopFit;            // part of the picture over the course that one may fill; 0: 1.15
    std::vector<bool> LandmarkSea, LandmarkSink;  // in the sea, sunk into the ground
    std::vector<bool> LandmarkSeat, LandmarkFlat; // far ones: on a plinth, flat on the ground
    std::vector<bool> LandmarkHero;               // valley walls leave the sight of it free

    // The rest by subjects, whose records stand beside those who read them.
    LookPart<CourseLook> Course;
    LookPart<RouteLook> Routes;
    LookPart<PropLook> Props;
    LookPart<MaterialLook> Materials;
    LookPart<AirLook> Air;
    LookPart<SoundLook> Sounds;
    LookPart<GroundLook> Ground;
    LookPart<WaterLook> Waters;
    LookPart<BankLook> Bank;
    LookPart<CityLook> City;
    LookPart<MarkLook> Marks;
    LookPart<DecorLook> Decor;
    LookPart<LifeLook> Life;
};
}
