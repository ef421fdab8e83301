#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Engine/Ui/Controls.h"
#include "UI/Results/ResultsRace.h"

namespace Tornik::UI
{
// Below the ranking of a race from a clan's room: what it brought the clan, as soon as the backend says so.
class ClanLine
{
public:
    ClanLine(const ResultsRace& race, Ui::Element& panel);

    [[nodiscard]] static std::string Genitive(std::string_view name); // Kartal'ın, Efe'nin

private:
    void Show(std::int32_t points); // below 0: not known yet

    Ui::Label* _text = nullptr;
    std::string _clan;
    Subscription _result;
};
}
