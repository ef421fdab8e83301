#pragma once

#include <gtest/gtest.h>

#include "../TestSupport.h"
#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/InputDevices.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Panel.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI
{
// A screen on a window of its own that nobody sees, in frames of 1/60 s.
class ScreenTest : public testing::Test
{
protected:
    ScreenTest()
    {
        Device::KeepFilesIn(_folder.Path);
        Services::MotionSettings::SetReduced(false);
        _application.AddPart(Panel);
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            _application.RunFrame();
    }
    void Seconds(double seconds) { Frames(static_cast<int>(seconds * 60 + 0.5)); }
    void Tap(Vec2 place)
    {
        Panel.PointerDown(0, place);
        Panel.PointerUp(0, place);
    }

    Tests::TemporaryFolder _folder;
    Application _application{{.Width = 1920, .Height = 1080, .OffScreen = true, .DrawnFrames = 1 << 30}};
    InputDevices _devices{_application};
    Ui::Panel Panel;
    Ui::Element* Root = Panel.Open(std::make_shared<Ui::DocumentRoot>());
};
}
