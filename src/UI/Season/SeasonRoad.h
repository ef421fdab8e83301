#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "Core/Meta/Season/SeasonPass.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// The road of a season's rewards: what everybody gets, and below it what the premium pass adds. It shows the state;
// what a tap does is its owner's.
class SeasonRoad
{
public:
    using Reward = Core::Meta::SeasonTierReward;
    struct Place
    {
        std::int32_t Tier = 0; // 0 for none
        bool IsPremium = false;

        bool operator==(const Place&) const = default;
    };

    SeasonRoad(Ui::Element& sheet, std::function<void(Place)> onTier, std::function<void()> onBonus);

    void Build(bool scrolls); // to what can be claimed, else to where the player is
    void SetLanes(float box); // how high a reward is; below 0 with one lane alone

    [[nodiscard]] static Reward RewardAt(std::int32_t season, Place place);
    [[nodiscard]] static Place PlaceOf(std::int32_t season, std::string_view cosmetic);
    [[nodiscard]] static std::string NameOf(const Reward& reward);

private:
    Ui::Button* AddCell(Ui::Element& lane, Place place, std::int32_t reached);
    Ui::Button* AddBonus(std::int32_t reached);
    void Fill(Ui::Element& box, const Reward& reward, bool isWide) const;
    void Align(std::int32_t attempt);

    Ui::Element& _sheet;
    Ui::Element* _cells;        // of the upper lane
    Ui::Element* _premiumCells; // may be none, as the next
    Ui::ScrollView* _view;
    std::function<void(Place)> _onTier;
    std::function<void()> _onBonus;

    // Of the last building.
    Ui::Element* _track = nullptr;
    Ui::Element* _here = nullptr;
    Ui::Element* _target = nullptr; // what is scrolled to
    Ui::Element* _last = nullptr;
    bool _isBegun = false; // a tier is reached
};
}
