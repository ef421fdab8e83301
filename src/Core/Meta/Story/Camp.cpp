#include "Core/Meta/Story/Camp.h"

#include <algorithm>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::Camp
{
std::int32_t LessonsFromPointer(const MetaState& state)
{
    const std::int32_t next = state.CampDone ? Steps + 1 : std::clamp(state.CampStep, 0, Steps + 1);
    return ((1 << next) - 1) & LessonMask;
}

void Skip(MetaState& state)
{
    state.TutorialDone = true;
    state.GuideSkipped = true;
    state.CampV2Seen = true;
}
}
