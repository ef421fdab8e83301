#pragma once

#include <array>
#include <limits>
#include <memory>
#include <string>
#include <string_view>

#include "Base/Task.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Services
{
// What covers the screen between scenes: the splash card with its load bar at the start, later a curtain with a title.
// Lives on for the whole run. How its parts look and move is written in ui/overlay.css; what the document lacks is left
// out.
class SceneOverlay final : public Component
{
public:
    static constexpr int StopCount = 5;
    static constexpr float BarEngine = 0.12f; // where the bar stands before the first scene loads
    static constexpr float BarLoadTo = 0.8f;  // and when it has loaded

    void Created() override;
    void Frame() override;
    void Destroyed() override;

    void ShowLoading();
    void SetLoadProgress(float progress); // the bar only grows
    void TrackLoad(std::shared_ptr<SceneLoad> load);
    [[nodiscard]] bool BarFull() const { return _barShown >= 0.999f; }
    [[nodiscard]] bool BarSettled() const; // full, and the last stop has been seen
    [[nodiscard]] static bool Covering();  // never where there is none
    [[nodiscard]] bool SplashOn() const { return _splashOn; }

    Task<> ShowSplashAsync(bool plain);
    Task<> HideSplashAsync();
    // Nothing while something covers the screen already.
    Task<> CloseCurtainAsync(std::string title, std::string subtitle);
    Task<> OpenCurtainAsync();

    [[nodiscard]] static float StopAt(int stop) { return (static_cast<float>(stop) + 0.5f) / StopCount; }

private:
    void FollowLoad();
    void LightStops();

    Ref<Ui::DocumentRoot> _document; // the panel may go first
    Ui::Element* _card = nullptr;
    Ui::Element* _face = nullptr;
    Ui::Element* _wordmark = nullptr;
    Ui::Element* _curtain = nullptr;
    Ui::Element* _fill = nullptr;
    std::array<Ui::Element*, StopCount> _stops{};
    Ui::Label* _title = nullptr;
    Ui::Label* _subtitle = nullptr;

    int _stopsLit = 0;
    double _lastLitAt = -std::numeric_limits<double>::infinity(); // real time
    std::shared_ptr<SceneLoad> _load;
    float _barShown = 0;
    float _barTarget = 0;
    bool _splashOn = false;
    bool _curtainOn = false;
};
}
