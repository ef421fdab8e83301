#include "Services/EdgeOutlineFeature.h"

namespace Tornik::Services
{
bool EdgeOutlineFeature::Active = true;
}
