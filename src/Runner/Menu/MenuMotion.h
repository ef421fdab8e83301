#pragma once

// The curves by which characters in menus hop, bob to the music and dance.
namespace Tornik::Runner::MenuMotion
{
constexpr float HopSeconds = 0.95f; // crouch, push, air, impact and settling

// `t` is seconds into a hop.
[[nodiscard]] float HopHeight(float t); // metres
[[nodiscard]] float HopSquash(float t); // of the height; the width takes 2 minus it

[[nodiscard]] float BeatDip(double beat);               // 1 on the beat, 0 between two
[[nodiscard]] float BarSway(double beat);               // -1..1, once in four beats
[[nodiscard]] double InBar(double beat, int bar);       // beats since the bar began
[[nodiscard]] float GroovePlayback(double beatSeconds); // of clips made to one tempo, with music of another

// Of two layers that lie over the base one. `blend` runs from the older groove to the current one.
struct LayerWeights
{
    float Bottom = 0;
    float Top = 0;
};
[[nodiscard]] LayerWeights GrooveWeights(float energy, float blend, bool isCurrentOnTop);
}
