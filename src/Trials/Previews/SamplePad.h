#pragma once

namespace Tornik::Ui
{
class Element;
}

// A gamepad that nobody holds: one of PlayStation's, in use. It goes with whatever else a trial makes up (KeptGame).
namespace Tornik::UI::SamplePad
{
void Connect(Ui::Element& root); // soon
void Remove(); // if there is one
}
