#pragma once

#include <cstdint>
#include <string>

#include "Core/Meta/Cups/CupLiveCodec.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// The cup of the week: where it is raced, what it brings, and how the player's group stands.
class CupSheet final : public MenuSheet
{
public:
    explicit CupSheet(MenuContext& context);

    void Open();
    void Resume() override;
    [[nodiscard]] std::optional<Core::Meta::ScreenCard> Card() const override { return Core::Meta::ScreenCard::Cup; }
    [[nodiscard]] Ui::Element* CardTarget() const override { return Find("cup-run"); }

private:
    using CupLiveState = Core::Meta::CupLiveState;
    enum class Door : std::uint8_t // where the button leads
    {
        Run,
        Story,
        League
    };

    void Run();
    void ShowWeek();
    void AskForGroup();
    void ShowPoster(const CupLiveState& cup);
    void ShowPrize(const CupLiveState& cup) const;
    void ShowGroup(std::int32_t players, std::int32_t league) const;
    void ShowView(const Core::Meta::CupLiveView& view);
    void AddBand(Ui::Element& in, std::int32_t band) const;
    void Hint(std::string_view text) const;
    [[nodiscard]] std::string LockLine() const;
    [[nodiscard]] static bool IsCupOpen();

    std::string _art; // the class that shows
    Door _door = Door::Run;
    bool _saysHowItOpens = false; // where the group would stand
};
}
