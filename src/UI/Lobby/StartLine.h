#pragma once

#include <array>
#include <cstdint>

#include "Core/Net/SeatLayout.h"
#include "Engine/Scene/Object.h"

namespace Tornik
{
class Camera;
}
namespace Tornik::Runner
{
class LobbyStage;
}

namespace Tornik::UI
{
class HomeSets;

// Where the players of a room wait: the start line of the world behind the menu, with a mat for each of them. It is
// built when it is first shown.
class StartLine final : public Component
{
public:
    StartLine(Ref<Tornik::Camera> eye, Ref<HomeSets> sets);

    void Show(bool on);
    void SetSeats(std::int32_t seats);
    enum class Mat : std::uint8_t
    {
        Free,
        Taken,
        Own
    };
    void SetMat(std::int32_t seat, Mat mat);
    [[nodiscard]] Runner::LobbyStage* Stage() const { return _stage.Get(); } // none before it was shown
    [[nodiscard]] const Tornik::Camera* Eye() const { return _eye.Get(); }
    [[nodiscard]] bool CameraBusy() const;
    void LetGoOfCamera(); // for whoever moves it now
    void TakeCameraBack();

private:
    void Build();

    Ref<Tornik::Camera> _eye;
    Ref<HomeSets> _sets;
    Ref<Runner::LobbyStage> _stage;
    std::array<Ref<Object>, Core::SeatLayout::MostSeats> _mats;
};
}
