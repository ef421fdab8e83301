/*
 * Lets a test open markup in a panel, run frames by hand and read what was logged. Time moves only
 * in Frame, by 1/60 s unless told otherwise, and taps go to the panel between frames. Opening runs
 * one frame, so a test gets a document that has been through the panel once.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <gtest/gtest.h>

#include "Base/Log.h"
#include "Engine/Ui/Document.h"
#include "Engine/Ui/Panel.h"

namespace Tornik::Ui
{
// A panel of 1920 by 1080 units whose frames the test runs, and what was logged meanwhile.
class UiTest : public testing::Test
{
protected:
    // A document of its own, with its own style sheet.
    DocumentRoot* Open(std::string_view markup, std::string_view sheet = {})
    {
        auto root = std::make_shared<DocumentRoot>(StyleSheets{StyleSheet::Parse(sheet, "test.css")});
        const auto content = Document::Parse(markup, "test.xml")->Create();
        // Remove shortens the list, so the next child is at 0 again.
        while (content->Count() > 0)
            root->Add(content->Child(0)->Remove());
        DocumentRoot* opened = Ui.Open(std::move(root));
        Frame();
        return opened;
    }

    void Frame(double ms = 1000.0 / 60)
    {
        ++_time.Number;
        _time.Real += ms / 1000;
        _time.RealDelta = static_cast<float>(ms / 1000);
        Ui.UiEvents(_time);
        Ui.Schedules(_time);
    }
    void Frames(int count)
    {
        for (int i = 0; i < count; ++i)
            Frame();
    }

    void Tap(const Element* element, int pointer = 0)
    {
        Ui.PointerDown(pointer, element->WorldRect().Center());
        Ui.PointerUp(pointer, element->WorldRect().Center());
    }

    Panel Ui;
    std::vector<std::string> Logged;

private:
    FrameTime _time;
    // Declared last and so destroyed first, while Logged still exists.
    Subscription _log = Log::Listen([this](Log::Level, const std::string& line) { Logged.push_back(line); });
};
}
