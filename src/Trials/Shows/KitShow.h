#pragma once

#include <memory>

#include "Engine/Scene/Component.h"
#include "Engine/Ui/Controls.h"
#include "Kit/PlayerCard/PlayerCardPanel.h"

namespace Tornik::UI
{
// All parts of the kit in all states, to be looked at: a development build shows it for the trial "kit 1" and so on.
class KitShow final : public Component
{
public:
    explicit KitShow(int page) : _page(page) {}
    void Started() override;
    void Destroyed() override;

private:
    void ShowCard(Ui::Element& page);

    int _page;
    Ref<Ui::DocumentRoot> _document;
    std::unique_ptr<PlayerCardPanel> _card;
};
}
