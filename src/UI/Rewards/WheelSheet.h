#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Shop/WheelCodec.h"
#include "Core/Meta/Shop/WheelOutlook.h"
#include "Services/Backend/IWalletService.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Rewards/WheelTurn.h"

namespace Tornik::UI
{
class WheelDisc;

// A reward wheel that was won: the backend says what it brings, and the disc stops there. Without one it shows the next
// wheel to be won, and how.
class WheelSheet final : public MenuSheet
{
public:
    explicit WheelSheet(MenuContext& context);

    void OpenOrOutlook();
    // The wanted one if it still waits, else whichever is next. False when there is none.
    bool Open(const Core::Meta::PendingWheel* wanted = nullptr);
    [[nodiscard]] bool HidesChrome() const override { return true; }
    [[nodiscard]] bool Blocking() const override; // while it turns
    void Back() override;
    void Hide() override;
    [[nodiscard]] std::string Describe() const; // how the disc stands, in a line for reports

private:
    using PendingWheel = Core::Meta::PendingWheel;
    using OpenReply = Core::Meta::WheelOpenReply;
    using OpenStatus = Services::Backend::WheelOpenStatus;
    enum class Phase : std::uint8_t
    {
        Idle,
        Spinning, // until the backend answers
        Landing,
        Halting, // nothing was won
        Won,
        Collected // until the next wheel
    };

    // ---- WheelSheet.cpp
    void Load(const PendingWheel& wheel, const Core::Meta::RewardWheel::Slices& all);
    void LoadOutlook();
    bool LoadNext();
    void Follow();
    void Press();
    void GoOn(); // from the outlook
    void Spin();
    void Opened(const PendingWheel& wheel, std::int32_t spin, OpenStatus status, const std::optional<OpenReply>& reply);
    void Step();
    void Land(bool atOnce);
    void Turn(float angle);
    void Reveal();
    void Collect();
    void Fail(OpenStatus status);

    // ---- WheelSheet.Parts.cpp: what it shows
    void ShowSlices();
    void ShowTier(std::int32_t tier) const;
    void ShowPrize(const Core::Meta::WheelReward& reward) const;
    void ShowBalance() const;
    void ShowButton(std::string_view text, bool collects = false) const;
    void HideButton() const;
    void Fit() const;
    void PlaceGlow() const;
    void OpenOdds();
    void OpenGuide();
    void AddGuideRow(Ui::Element& rows, std::int32_t tier) const;

    WheelDisc* _disc = nullptr;
    Ui::Job _motion;
    WheelTurn _turn;
    float _angle = 0;
    std::int32_t _slice = -1; // below the pointer
    double _tickAt = 0;       // real time of the last sound

    PendingWheel _wheel;                        // without an id while the next one is still to be won
    std::optional<Core::Meta::WheelNext> _next; // what it takes
    Core::Meta::RewardWheel::Slices _slices;    // of the wheel, as they lie on the disc
    Phase _phase = Phase::Idle;
    std::int32_t _spin = 0; // how often one was asked for
    std::optional<OpenReply> _reply;
    OpenStatus _failure = OpenStatus::Offline;
    std::set<std::string, std::less<>> _revealed; // wheels whose prize the player knows
};
}
