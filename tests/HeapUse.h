#pragma once

namespace Tornik::Tests
{
// How often this thread has taken or given back memory.
int HeapUse();
}
