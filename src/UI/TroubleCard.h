#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Core/GameScene.h"
#include "Engine/Scene/Component.h"
#include "Engine/Ui/Panel.h"
#include "Kit/FocusNavigator.h"
#include "Services/SaveService.h"

namespace Tornik::UI
{
// Says over everything else what went wrong, and leads on: a scene that can't be built, progress that isn't saved.
// Lives for the whole run.
class TroubleCard final : public Component
{
public:
    void Created() override;
    void Frame() override;
    void Destroyed() override;

private:
    using Health = Services::SaveService::Health;
    struct Way
    {
        std::string Label;
        std::function<void()> Go;
    };

    void TellOfScene(Core::GameScene scene);
    void TellOfSave(Health health);
    void Show(std::string_view title, std::string_view text, std::string_view detail, std::vector<Way> ways);
    void Take(const Way& way);

    Ref<Ui::DocumentRoot> _document; // the panel may go first
    std::optional<FocusNavigator> _focus;
    Subscription _sceneFailed;
    Health _told = Health::Kept;
    bool _isShown = false;
};
}
