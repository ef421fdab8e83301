#pragma once

#include "Engine/Ui/Element.h"
#include "Services/Input/Pad.h"

namespace Tornik::UI
{
// Shows which element a gamepad or the keyboard is about to use. Its looks are in ui/Focus.css.
class FocusRing
{
public:
    explicit FocusRing(Ui::Element& root); // over which it lies

    void Show(Ui::Element* target); // none hides it
    void Hide();
    void Track();                        // every frame: follows the target
    void Bump(Services::NavDir towards); // there is nothing
    [[nodiscard]] bool Visible() const { return _isVisible; }
    [[nodiscard]] Ui::Element* Target() const { return _target.Get(); }

private:
    void Round(float radius);

    Ref<Ui::Element> _root;
    std::shared_ptr<Ui::Element> _ring; // comes back when the root's children were replaced
    Ui::Element* _glow;
    Ref<Ui::Element> _target;
    bool _isVisible = false;
    Rect _shown; // in the ring's parent
    float _radius = -1;
};
}
