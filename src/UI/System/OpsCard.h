#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "Core/Meta/News/OpsRules.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::UI
{
// What the backend has to say on the home screen: that it is being worked on, or a notice. Closed by the player, a
// notice never comes back, a maintenance not in this run. Invitations and the way back into a race go before it.
class OpsCard
{
public:
    using Clock = std::function<std::int64_t()>; // the backend's time, Unix milliseconds

    explicit OpsCard(Ui::Element& root);
    void Show(Core::Meta::OpsState state, Clock serverNow);
    void Hide();
    void Tick(); // every frame

private:
    void Evaluate();
    void Fill(bool isMaintenance) const;
    void Apply() const;
    void Dismiss();
    [[nodiscard]] bool IsShown(std::string_view part) const;

    Ui::Element& _root;
    Ref<Ui::Element> _card;
    std::optional<Core::Meta::OpsState> _state;
    Clock _serverNow;
    std::string _key;      // of what it says; empty for nothing
    double _nextCheck = 0; // real time

    inline static std::string s_closedMaintenance;
};
}
