#pragma once

namespace Tornik
{
class Camera;

// Draws what a camera sees into a small picture that nobody looks at, so that nothing in it has to be prepared in the
// middle of a race. What is prepared has nothing to do with the picture's size.
void DrawAhead(Camera& camera);
}
