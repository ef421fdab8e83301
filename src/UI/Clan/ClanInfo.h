#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
class ClanSheet;

// How clans work: for each page of the sheet a list of short facts.
class ClanInfo
{
public:
    enum class Tone : std::uint8_t
    {
        Gold,
        Teal,
        Sky,
        Coral,
        Mist
    };
    struct Fact
    {
        std::string_view Picture; // of ui/icons, among those that Kit.css lists
        std::string Key;
        std::string Line;
        std::string More;
        Tone Color = Tone::Gold;
    };
    struct Section
    {
        std::string Title;
        std::vector<Fact> Facts;
    };
    struct Page
    {
        std::string Title;
        std::string About;
        std::vector<Section> Sections;
    };

    ClanInfo(ClanSheet& sheet, Ui::Element& root);
    void Open();
    bool Close(); // false when it isn't open

private:
    [[nodiscard]] Page PageOf() const; // for what is open in the sheet

    ClanSheet& _sheet;
    Ui::Element& _layer;
};
}
