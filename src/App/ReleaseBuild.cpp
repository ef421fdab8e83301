/*
 * Makes the released program answer no wherever development-only behaviour is asked for.
 */
#include "Base/Build.h"

bool Tornik::IsDevelopmentBuild()
{
    return false;
}
