#pragma once

#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Scene/Template.h"
#include "Track/Look/LookColor.h"

namespace Tornik::Track
{
// The land: the apron, which joins the course behind it, then hills and peaks.
struct GroundLook
{
    LookColor Apron;
    LookColor ApronAlt;     // patches on it, as strong as its alpha
    float ApronRise = 0;    // metres up to the hills; 0: 3.2
    bool ApronHug = false;  // it follows the course closely
    bool ApronFine = false; // in many rows, for lands with small forms
    std::vector<Vec2> ApronBareSpans, ApronSandSpans;
    float ApronSandFrom = 0; // sand from there to the finish; 0: nowhere

    // Terraces, each higher by SlopeRise metres, and by SlopeRiseGrow of that for each one before it.
    int SlopeSteps = 0;
    float SlopeStart = 7; // metres across
    float SlopeRise = 2.2f, SlopeRiseGrow = 0;
    Vec2 SlopeSpan{0, 1};
    bool SlopeStones = false; // with walls of stone
    // A paved stretch behind the course, CalataDepth metres deep.
    Vec2 CalataSpan;
    float CalataDepth = 9;
    bool CalataNoTrees = false;

    LookColor HillMidA, HillMidB, HillFarA, HillFarB; // top and foot of the near hills and of the far ones
    float HillScale = 1;                              // of their height, 0.2 to 1
    bool RichHills = false;                           // in many tones
    bool MarkHillDip = false;                         // lower before landmarks
    float MarkDipDepth = 0;                           //   that are less than so many metres away; 0: 90
    bool TreeLine = false;                            // woods on the near hills
    LookColor TreeLineColor;

    bool Peaks = false;
    LookColor PeakA, PeakB; // their light and their dark sides
    LookColor PeakSnow, PeakRock;
    bool PeakMassif = false;      // one great mountain before them,
    bool HideMassif = false;      //   but not in this level
    bool PeakMassifFjord = false; //   of the kind that stands behind fjords
    float MassifClipReach = 0;    // metres around landmarks where peaks stay lower; up to 20: 60
    float AlpsSnowLine = 0;       // part of their height where snow begins; 0: 0.72

    // A wall of rock along a rift, with a gap from RiftNotchFrom to RiftNotchTo. Z and height in metres.
    float RiftWallFrom = 0, RiftWallTo = 0, RiftWallZ = 32, RiftWallHeight = 14;
    float RiftNotchFrom = 0, RiftNotchTo = 0;
    // Ready-made mountains or coasts side by side.
    std::vector<TemplatePtr> ValleyWall;
    float ValleyWallFrom = 0, ValleyWallTo = 0, ValleyWallZ = 62;
    float ValleyWallRise = 0.72f; // part of the picture over the course that it fills
    TemplatePtr ValleyWallExit;   // in their place from there on
    float ValleyWallExitFrom = 1;
    TemplatePtr ValleyWallEnd; // the last one
};
}
