#include "Kit/ToastView.h"

#include "Engine/Clock.h"

namespace Tornik::UI
{
ToastView::ToastView(const Ui::Element& root) : _label(root.Find<Ui::Label>("menu-toast")) {}

void ToastView::Show(std::string_view text)
{
    if (!_label)
        return;
    _label->SetText(text);
    _label->RemoveClass("hidden");
    _label->BringToFront();
    _until = Clock::Frame().Real + Seconds;
}

void ToastView::Tick()
{
    if (_until < 0 || Clock::Frame().Real < _until)
        return;
    _until = -1;
    if (_label)
        _label->AddClass("hidden");
}
}
