#pragma once

#include "Track/Scenery/Scenery.h"

// What lies behind the course: the ground beside it, and rows of hills and peaks beyond.
namespace Tornik::Track::Backdrop
{
void BuildApron(Scenery& s);
void BuildHills(Scenery& s); // by the look's kind of backdrop, sea and city included
void BuildPeaks(Scenery& s);

// A row of hills or peaks as one curtain. Its height follows the course at large, so that it stands as high over a
// valley as over a summit.
struct Ridge
{
    const char* Name;
    float From;
    float To;
    float Z;
    float Base; // of its crest over the course
    float Amp;  // by which the crest goes up and down
    float Step; // metres between its corners
    Color32 Top;
    Color32 Bottom;
    float Freq;
    float Offset;
    bool Jagged = false; // peaks, not hills
};
void BuildRidge(Scenery& s, const Ridge& ridge);
[[nodiscard]] float RidgeY(const Scenery& s, const Ridge& ridge, float x);
}
