#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Shop/Look.h"
#include "Core/Net/SeatLayout.h"
#include "Core/Race/Element.h"
#include "Engine/Render/Camera.h"

namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::Runner
{
class MenuMascot;

// The players of an online room, each on a seat of a start line. It moves the menu's camera there and back, and tells
// where heads and feet are, for the plates with their names.
//
// Its first seat must be given; further ones are made like it. Without it nothing happens.
class LobbyStage final : public Component
{
public:
    static constexpr std::size_t MostSeats = Core::SeatLayout::MostSeats;

    std::vector<Ref<MenuMascot>> Slots;
    Ref<Tornik::Camera> Eye;  // the menu's
    Ref<Object> MenuStage;    // the home screen's, hidden meanwhile
    float HeadHeight = 1.15f; // metres above a character's origin, where it can't be measured

    void Show(bool on);
    void Layout(std::int32_t seats);
    void SetCountdown(bool on); // comes a little closer
    void SetSlot(std::int32_t slot, bool isOccupied, Core::Element element, const Services::ElementTheme& theme,
                 const std::vector<std::string>& cosmetics, const std::vector<Color>& tints);
    void Hop(std::int32_t slot);
    void Cheer(std::int32_t slot);
    void PlayCheer(std::int32_t slot, Core::Meta::CheerKind kind);
    // Keeps heads and feet between two lines of the screen, 0 at its top, 1 at its bottom, and neighbours at least
    // `minGap` of its width apart.
    void FitBand(float top, float bottom, float minGap);
    void SetCameraTarget(Vec3 position, Quaternion rotation, float fieldOfView);

    [[nodiscard]] std::int32_t Count() const { return _count; }
    [[nodiscard]] bool CameraBusy() const { return _isMoving; }
    // Somebody else moves it now, and gives it back. Of a lobby that was just left it is home at once.
    void LetGoOfCamera();
    void TakeCameraBack();
    [[nodiscard]] MenuMascot* Template() const;
    [[nodiscard]] bool IsOccupied(std::int32_t slot) const;
    [[nodiscard]] bool IsBackRow(std::int32_t slot) const;
    [[nodiscard]] float MeasureHead(const MenuMascot& mascot) const;
    [[nodiscard]] Vec3 HeadWorld(std::int32_t slot) const;
    [[nodiscard]] Vec3 FeetWorld(std::int32_t slot) const;

    void LateFrame() override;

private:
    struct View
    {
        Vec3 Position;
        Quaternion Rotation;
        float FieldOfView = 44;
    };
    // Head and feet of a seat as the camera sees them, x and y by z.
    struct Seen
    {
        Vec3 Head;
        Vec3 Feet;
        bool IsBack = false;
    };
    using AllSeen = std::array<Seen, MostSeats>;

    [[nodiscard]] MenuMascot* At(std::int32_t slot) const;
    [[nodiscard]] float HeadOf(std::int32_t slot) const;
    void Grow(std::int32_t seats);
    [[nodiscard]] float CentreX() const;
    [[nodiscard]] View BaseView() const;
    void AimCamera();
    void MoveCamera(float dt);
    void Arrive();
    [[nodiscard]] std::size_t See(const View& from, AllSeen& into) const;
    [[nodiscard]] Vec3 BandOffset(float top, float bottom, float minGap) const;

    std::array<Core::SeatLayout::Seat, MostSeats> _seats;
    std::array<float, MostSeats> _heads{}; // above each origin; 0 isn't measured
    std::int32_t _count = 4;
    float _aspect = 0; // of the last layout
    float _restScale = 2.2f;
    bool _isShown = false;
    bool _isCountdown = false;
    bool _isMoving = false;
    bool _isLent = false;      // the camera
    std::optional<View> _home; // of the camera, once it was away
    View _target;
    Vec3 _bandOffset;
};
}
