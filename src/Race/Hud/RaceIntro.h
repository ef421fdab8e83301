#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls.h"
#include "Race/RaceStage.h"

namespace Tornik::Race
{
// Before the start: which level this is, who the runners are that stand in a row, and what one of them has to say.
class RaceIntro
{
public:
    // `root` is the race's document and outlives the intro. What it lacks isn't shown.
    RaceIntro(const RaceStage& stage, Ui::Element& root);

    void Update(); // every frame

private:
    struct Tag
    {
        Ui::Element* Root = nullptr;
        Ui::Element* Plate = nullptr;
        Ui::Element* Bubble = nullptr; // of the one who speaks
    };

    void ShowLevel(Ui::Element& root) const;
    void AddTag(Ui::Element& layer, std::int32_t entrant);
    void AddCard(std::int32_t entrant);
    void AddKind(Ui::Element& in, std::int32_t entrant) const; // whether it's a bot, and which
    void AddCharacter(Ui::Element& in, std::int32_t entrant, std::string_view classes) const;
    static void AddProfile(Ui::Element& row, Ui::Element& face, const std::string& title,
                           const std::vector<std::string>& showcase);
    void PlaceTags() const;

    const RaceStage& _stage;
    Ui::Element* _root;
    Ui::Element* _level;
    Ui::Element* _tagLayer;
    Ui::Element* _cardLayer;
    std::vector<Tag> _tags; // by entrant, like the next
    std::vector<Ui::Element*> _cards;
    bool _isOver = false;
};
}
