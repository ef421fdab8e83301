#pragma once

#include "Base/Dates.h"
#include "Core/Meta/Save/MetaState.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
// The player, the services, the language and the clock as they are now. Whatever a trial makes up is gone with the end
// of this, and none of it is ever written.
class KeptGame
{
public:
    KeptGame() = default;
    KeptGame(const KeptGame&) = delete;
    KeptGame& operator=(const KeptGame&) = delete;
    ~KeptGame() { PutBack(); }

    void PutBack() const
    {
        Services::SaveService::State() = _state;
        Services::ServiceLocator::PutBack(_services);
        Dates::SetClockOff(_clockOff);
        L::Override(L::Language::Auto);
    }

private:
    const Services::SaveTogether _unwritten;
    const Core::Meta::MetaState _state = Services::SaveService::State();
    const Services::ServiceLocator::All _services = Services::ServiceLocator::Kept();
    const std::int64_t _clockOff = Dates::ClockOff();
};
}
