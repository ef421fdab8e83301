#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Instruments.h"

// Notes are written as text, one string a bar, whose signs share the bar evenly:
//   1 to 7   a step of the scale; a to g the octave above, A to G the one below
//   -        the note before goes on
//   .        silence
// A drum's signs are x, a soft o, and the dot.
using Bars = std::vector<std::string_view>;

struct Line
{
    enum class Steps : std::uint8_t
    {
        OfKey,
        OfChord // counted from the chord's root: 135 is the chord, whatever it is
    };

    const Instrument* Voice = nullptr;
    Steps Count = Steps::OfKey;
    int Octave = 0;
    Bars Notes = {};  // over and over
    int Together = 1; // 3: each note bears a chord
};

struct DrumLine
{
    const Hits* Drum = nullptr;
    float Volume = 1;
    Bars Beats = {};
    float Pan = 0;
};

struct Part
{
    std::vector<Line> Lines = {};
    std::vector<DrumLine> Drums = {};
};

// A piece of music in four parts that can come and go: what bears it, the beat with its chords, the tune, and the rush.
struct Tune
{
    static constexpr std::size_t PartCount = 4;
    using Scale = std::array<int, 7>; // semitones

    std::string_view Name;
    std::string_view Title = {};
    double BeatsPerMinute = 120; // four to a bar
    int Root = 60;               // 60 is the middle C
    Scale Steps = {};
    std::string_view Chords; // the step each bar's chord stands on
    std::array<Part, PartCount> Parts = {};
    std::string_view IntroChords = "1155";
    Bars IntroTune = {"........", "........", "........", "........"};

    [[nodiscard]] double SecondsPerBar() const { return 240 / BeatsPerMinute; }
};

// One part for as long as the chords are, made to be played over and over.
[[nodiscard]] Sound RenderLoop(const Tune& tune, std::size_t part);
// What leads into it: the tune's line plays IntroTune, all else the intro's chords.
[[nodiscard]] Sound RenderIntro(const Tune& tune, std::size_t part);
