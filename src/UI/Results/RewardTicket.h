#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "UI/Results/ResultsRace.h"
#include "UI/Results/ShowClock.h"

namespace Tornik::UI
{
// The ticket that says what the race brought: coins, which fly to it from the player's row, and whatever else moved on.
// What doesn't fit on it is told behind a button.
class RewardTicket
{
public:
    RewardTicket(const ResultsRace& race, Ui::Element& root);

    void Build(); // anew for the ceremony
    // The coins fly from `from`, unless it is none or `isQuick` says that nobody waits for them.
    void AddCues(ShowClock& show, float at, std::function<Ui::Element*()> from, std::function<bool()> isQuick);
    void AddCoins(std::int32_t coins);                                // paid later
    [[nodiscard]] Ui::Element* CoinPart() const { return _coinPart; } // none where the race paid nothing
    [[nodiscard]] bool IsMoreOpen() const;
    void CloseMore();

    std::function<void(std::int32_t coin)> OnCoin; // has landed
    std::function<void()> OnCounted;               // all have
    std::int32_t ReservedCoins = 0;                // that may still come: there is room for them

private:
    struct Part
    {
        Ui::Element* Box;
        std::string Label; // where it is told in words
        std::string Value;
        std::string_view Icon; // a class, for what may go behind the button
        bool Stays;            // never goes there
    };

    // ---- What there is to tell: RewardTicket.Parts.cpp
    Ui::Element* AddPart(std::string label, std::string value, bool stays, std::string_view icon = {});
    void AddLine(std::string_view icon, std::string label, std::string value, bool stays = false);
    void AddIcon(std::string text, std::string_view icon);
    static Ui::Element* AddTexts(Ui::Element& part, std::string_view main, std::string_view sub);
    void AddParts();
    void AddCoinPart(bool stays);
    void AddLeague();
    [[nodiscard]] bool AddPromotion();
    void AddWeeklyStars();
    void AddStory();
    void AddNewCharacter();
    void AddCup();
    void AddLiveCup();
    void AddStanding();
    void AddExtras();
    void AddGoals();
    void AddCeremony();

    // ---- Room and coins: RewardTicket.cpp
    void Fit();
    void ShowMore();
    void OpenMore();
    [[nodiscard]] float MoreWidth(std::size_t folded, bool brief) const;
    void FlyCoins(Ui::Element* from, bool isQuick);
    void ShowCoins(bool pops);

    const ResultsRace& _race;
    Ui::Element& _root;
    Ui::Element* _ticket; // may be missing, as the row
    Ui::Element* _row;
    std::vector<Part> _parts;
    std::vector<Part> _folded; // behind the button, in the ticket's order
    Ui::Job _fitting;
    Ui::Element* _coinPart = nullptr;
    Ui::Element* _coinIcon = nullptr;
    Ui::Label* _coinText = nullptr;
    std::int32_t _coins = 0;
    std::int32_t _landed = 0;
};
}
