#include "UI/Shop/PressAgain.h"

#include "Engine/Clock.h"

namespace Tornik::UI
{
bool PressAgain::IsArmed(std::string_view what) const
{
    return !what.empty() && _what == what && Clock::Frame().Real < _until;
}

void PressAgain::Forget()
{
    _what.clear();
    _end.Cancel();
}

bool PressAgain::Press(std::string_view what)
{
    const bool isSecond = IsArmed(what);
    if (isSecond && _taps.IsSecond())
        return false;
    Forget();
    if (isSecond)
        return true;
    constexpr std::int64_t EndMs = static_cast<std::int64_t>(Seconds * 1000) + 50;
    _what = what;
    _taps.Begin();
    _until = Clock::Frame().Real + Seconds;
    if (_host)
        _end = _host->After(EndMs,
                            [this]
                            {
                                Forget();
                                _changed();
                            });
    _changed();
    return false;
}
}
