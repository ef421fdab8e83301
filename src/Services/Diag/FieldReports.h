#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Base/Repeater.h"
#include "Base/Task.h"
#include "Engine/Scene/Component.h"
#include "Services/Diag/FieldReport.h"
#include "Services/Diag/StallWatch.h"

namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::Services::Diag
{
// Remembers what happened last, and tells the makers of the game about errors, hangs and runs that ended badly: how it
// came about, and never whose game it was. Lives for the whole run.
class FieldReports final : public Component
{
public:
    static FieldReports& Install();

    // ---- From any thread, also while nothing is installed
    static void Crumb(std::string_view line);   // "net …" is of its own kind
    static void AddName(std::string_view name); // that no report may show
    [[nodiscard]] static std::string Redact(std::string_view text);

    // "0.1.0 20261224.0900"; the version alone until the menu has said which build it is.
    [[nodiscard]] static std::string BuildLabel();
    static void SetBuild(std::string_view stamp);

    static void LiveOff(); // nothing more of this player is watched
    static void Forget();  // what this player did: the next report is another one's

    void Created() override;
    void Started() override;
    void Frame() override;
    void Destroyed() override;

private:
    struct Seen // of the game, as numbers that are quick to compare
    {
        std::int32_t Scene = -1;
        bool IsLoading = false;
        std::int32_t Context = -1;
        std::int32_t Net = -1;
        std::int32_t Tier = -1;
        std::int32_t ThermalStep = -1;
        std::int32_t TargetRate = -1;
        bool operator==(const Seen&) const = default;
    };

    [[nodiscard]] Seen Look();
    void FollowConsent();
    void FollowContext();
    void FollowRoster(Net::NetService* net);
    void Beat();
    void Watch();
    static void ReadBadEnds();
    void OnPause(bool isPaused);
    Task<> TestItself();

    Seen _seen;
    bool _isSharing = true;
    bool _hasReadEnds = false;
    Net::NetService* _net = nullptr;
    Subscription _roster;
    Subscription _pause;
    Subscription _focus;
    std::atomic<std::int64_t> _lastBeat = 0; // of the main thread, milliseconds of the reports' clock
    std::atomic<bool> _isForeground = true;
    HangWatch _hangs; // this and the next are the watchdog's
    int _watched = 0;
    std::int64_t _lastLook = -1;
    std::optional<Repeater> _watchdog;
};
}
