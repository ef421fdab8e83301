#pragma once

#include <functional>
#include <memory>

#include "Engine/Ui/Controls.h"
#include "Services/Ads/ITestAdOverlay.h"

namespace Tornik::UI
{
// An ad of the game's own over everything else, three seconds long, that can be closed early. Its screen makes and
// keeps it. When the screen goes while it runs, it was not watched.
class TestAdOverlay final : public Services::ITestAdOverlay
{
public:
    static constexpr double Seconds = 3;

    explicit TestAdOverlay(Ui::Element& root);
    // The one that test ads are shown on for as long as it is kept.
    [[nodiscard]] static std::shared_ptr<TestAdOverlay> Over(Ui::Element& root);
    ~TestAdOverlay() override;
    TestAdOverlay(const TestAdOverlay&) = delete;
    TestAdOverlay& operator=(const TestAdOverlay&) = delete;
    void Play(Core::Meta::AdKind kind, std::function<void(bool watched)> done) override;
    bool Close(); // early; false when none runs

private:
    void Tick();
    void Finish(bool watched);

    Ref<Ui::Element> _layer;
    Ui::Label* _what;
    Ui::Element* _fill;
    Ui::Label* _count;
    double _start = -1; // real time; below 0 while none runs
    std::function<void(bool)> _done;
};
}
