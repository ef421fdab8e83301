#pragma once

// How the application drives clocks and waits. Nobody else calls this.
namespace Tornik::MainLoop
{
void StartClocks(bool exactFrames);
void AdvanceClocks();
// True for as long as another fixed step is due in this frame; each true moves the fixed time on.
[[nodiscard]] bool TakeFixedStep();

void ResumeWaits(); // next frames, seconds
void ResumeEndOfFrame();
void DropWaits();
}
