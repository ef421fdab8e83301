#pragma once

#include <cstdint>

#include "Base/Task.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
// A wait of a tour, in the game's time. Whoever waits goes with the element:
//
//     co_await After(*menu.Root, 500);
inline Task<> After(Ui::Element& element, std::int64_t ms)
{
    const TaskSource<> source;
    element.After(ms, [source] { source.Complete(); });
    return source.GetTask();
}
}
