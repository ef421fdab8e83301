#include "Track/Scenery/Life/Wildlife.h"

namespace Tornik::Track::Wildlife
{
void PlaceLife(Scenery&) {}
void TriggerFlock(Scenery&) {}
}
