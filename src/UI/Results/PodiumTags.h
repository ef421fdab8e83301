#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Runner/Menu/PodiumStage.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
// Puts the first three and the player on the podium, and their names above their heads.
class PodiumTags
{
public:
    static constexpr int Slots = Runner::PodiumStage::SlotCount;

    PodiumTags(const ResultsRace& race, Runner::PodiumStage& podium, Ui::Element& scene);

    void Fill(); // with the race's best, or the series' in its ceremony
    void AddCues(ShowClock& show, const std::function<bool()>& isInstant);
    // Every frame, in units of the panel. Names stay between `left` and `right`, and draw closer rather than reach
    // above `top`.
    void Follow(float left, float right, float top);
    [[nodiscard]] Ui::Element* Tag(int slot) const { return _tags[static_cast<std::size_t>(slot)]; } // may be none

    std::function<void(int slot)> OnLand; // nobody is told of those that are simply there

private:
    struct Runner
    {
        Core::Element Element = Core::Element::Water;
        std::string Name;
        std::int32_t Rank = 0;
        bool IsMe = false;
        bool IsSad = false;
        std::optional<std::int32_t> Points;
        std::string ClanFlag;
        const ResultsRace::RunnerLook* Look = nullptr; // none: bare
    };
    [[nodiscard]] std::vector<Runner> RaceRunners() const; // the winner first
    [[nodiscard]] std::vector<Runner> SeriesRunners() const;
    void Stand(int slot, const Runner* runner); // none: the place stays empty
    void AddLanding(ShowClock& show, int slot, float at, const std::function<bool()>& isInstant);
    bool Separate(float left, float right, float top); // false when some had to go above others, but never over `top`
    [[nodiscard]] float Clamp(std::size_t slot, float x, float left, float right) const;

    const ResultsRace& _race;
    Tornik::Runner::PodiumStage& _podium;
    Ui::Element& _scene;
    std::array<Ui::Element*, Slots> _tags{};
    std::array<Rect, Slots> _places{};
    std::array<Vec2, Slots> _aside{};  // how far they have glided from over their heads
    std::array<float, Slots> _heads{}; // x of the heads
    std::array<Ui::Element*, 3> _steps{};
};
}
