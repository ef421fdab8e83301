#include "UI/Ads/TestAdOverlay.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
using Core::Meta::AdKind;

namespace
{
constexpr std::int64_t TickMs = 50;
constexpr std::array<std::string_view, 4> Names = {"Reklam Yolu", "2x coin", "Vitrini yenile", "Hedefi değiştir"};
}

TestAdOverlay::TestAdOverlay(Ui::Element& root)
{
    const auto* const toast = root.Find("menu-toast"); // lies above all sheets, and so does an ad
    _layer = Kit::Box(toast ? *toast->Parent() : root, "testad hidden", true);
    auto* const card = Kit::Box(*_layer, "testad__card");
    Kit::Text(*card, L::T("TEST REKLAMI"), "testad__title", true);
    _what = Kit::Text(*card, "", "testad__what");
    _fill = Kit::Box(*Kit::Box(*card, "testad__bar"), "testad__fill");
    _count = Kit::Text(*card, "", "testad__count", true);
    Kit::CloseButton(*_layer, "testad__close", [this] { Finish(false); });
    _layer->Every(TickMs, [this] { Tick(); });
}

std::shared_ptr<TestAdOverlay> TestAdOverlay::Over(Ui::Element& root)
{
    auto overlay = std::make_shared<TestAdOverlay>(root);
    Services::ServiceLocator::Register<Services::ITestAdOverlay>(*overlay);
    return overlay;
}

TestAdOverlay::~TestAdOverlay()
{
    Finish(false);
    if (_layer)
        _layer->Remove();
}

void TestAdOverlay::Play(AdKind kind, std::function<void(bool)> done)
{
    if (!_layer || !_layer->Panel())
    {
        done(false);
        return;
    }
    Finish(false); // of one that still ran
    _done = std::move(done);
    _what->SetText(L::T(Names[static_cast<std::size_t>(kind)]) + " · " + L::T("ödülü sunucu verir"));
    _start = Clock::Frame().Real;
    _layer->RemoveClass("hidden");
    _layer->BringToFront();
    AudioMixer::Current().SetPaused(true);
    Tick();
}

bool TestAdOverlay::Close()
{
    const bool isRunning = _start >= 0;
    Finish(false);
    return isRunning;
}

void TestAdOverlay::Tick()
{
    if (_start < 0)
        return;
    const double way = std::clamp((Clock::Frame().Real - _start) / Seconds, 0.0, 1.0);
    Kit::SetRatio(*_fill, static_cast<float>(way));
    _count->SetText(std::to_string(static_cast<int>(std::ceil((1 - way) * Seconds))));
    if (way >= 1)
        Finish(true);
}

void TestAdOverlay::Finish(bool watched)
{
    if (_start < 0)
        return;
    _start = -1;
    if (_layer)
        _layer->AddClass("hidden");
    AudioMixer::Current().SetPaused(false);
    UiSound::Click();
    if (const auto done = std::exchange(_done, {}))
        done(watched);
}
}
