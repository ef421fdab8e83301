#pragma once

#include <chrono>
#include <string>

#include "Base/Event.h"
#include "Engine/Scene/Component.h"

namespace Tornik::Services::Net
{
class NetService;
}

namespace Tornik::UI
{
// Leads a development build from one online race into the next: "online 2 pilot pace 4" races twice, with a bot at the
// wheel and four times as fast as the clock on the wall, makes friends with whom it meets, and ends the program.
class OnlineTrial final : public Component
{
public:
    // The first call begins; menus that come later find it at work.
    static void Start(const std::string& command);

    explicit OnlineTrial(const std::string& command);

    void Created() override;
    void Frame() override;

private:
    void KeepPace() const;
    void Befriend();
    void GoOn();
    void EnterRace() const;
    void EndRace();

    const bool _hasPilot;
    const int _races;
    const double _pace; // 0: as fast as it goes
    const double _begun;
    const std::chrono::steady_clock::time_point _begunAt = std::chrono::steady_clock::now();
    Services::Net::NetService* _net = nullptr; // on the same object
    int _raced = 0;
    int _friendsSeen = 0;      // at once
    double _resultsSince = -1; // seconds since the start; -1 before the race is over
    Subscription _starting;
};
}
