#pragma once

namespace Tornik
{
class Object;
class Transform;
}

// Things that are known to stand. Who keeps what was worked out from thousands of them needs to look again only once
// one has moved.
namespace Tornik::Standing
{
void Add(const Object& object);    // with all that it is part of
[[nodiscard]] bool TakeAnyMoved(); // since the last call; those are no longer known to stand

void Moved(const Transform& one); // or gone: called by the thing itself
}
