#pragma once

#include <string>

#include "Engine/Scene/Component.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::UI
{
// Stands in for the menus: shows who runs next and where, then leads into that race. A trial's race begins at once.
class QuickStart final : public Component
{
public:
    static constexpr float ShownSeconds = 1.2f;

    void Started() override;
    void Frame() override;
    void Destroyed() override;

private:
    void ShowNextRace();
    [[nodiscard]] static bool IsCovered();

    Ref<Ui::DocumentRoot> _document; // the panel may go first
    std::string _title;              // of the level
    float _toBeSeen = 0;             // seconds that the player is still to see the menu, uncovered
    bool _started = false;
};
}
