#pragma once

#include <cstdint>
#include <vector>

#include "Sound.h"

enum class Wave : std::uint8_t
{
    Sine,
    Square,
    Saw,
    Bell,  // a struck tube
    Noise, // around its pitch, or all above it from 5 kHz on
    Voice, // sings a vowel
    String // plucked
};

// What holds a note: a voice of the music.
struct Instrument
{
    Wave Shape = Wave::Sine;
    float Volume = 0.5f;
    float Pan = 0;
    float Attack = 0.01f;  // seconds to full volume
    float Decay = 0.3f;    // seconds in which it sinks to what it holds, by two thirds
    float Hold = 0.5f;     // of full volume
    float Release = 0.08f; // seconds after the note's end, by two thirds
    float Brightness = 6;  // overtones up to this multiple of the pitch
    float Vibrato = 0;     // semitones
    float Chorus = 0;      // semitones between two voices of the same note
};

struct Note
{
    double At = 0; // seconds
    double Seconds = 0;
    double Hz = 0;
    float Volume = 1;
};

void Play(Sound& into, const Instrument& instrument, const Note& note);

// What is struck once and sounds by itself: drums and effects are made of a few of these.
struct Hit
{
    Wave Shape = Wave::Sine;
    float Volume = 1;
    float FromHz = 440;
    float ToHz = 440;
    float Seconds = 0.2f; // until it's gone
    float Delay = 0;      // seconds
    float Attack = 0.002f;
    float Flutter = 0; // times a second that it comes and goes
    float Mouth = 0;   // Hz of what a voice's vowel resounds with, as the next
    float Tongue = 0;
};

using Hits = std::vector<Hit>;

void Strike(Sound& into, const Hits& hits, double seconds, float volume, float pan = 0);
[[nodiscard]] double SecondsOf(const Hits& hits);
