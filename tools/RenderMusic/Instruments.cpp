/*
 * Computes notes and hits sample by sample and adds them to a Sound. Play holds a pitch for a
 * note's length under an instrument's envelope, vibrato and filter, but hands strings to Pluck,
 * which lets a wave run round a delay line. Strike lays a list of hits over each other, each
 * gliding between two pitches and dying by itself, and SecondsOf tells how long such a list needs.
 * Phases, filters and noise start afresh for each voice or hit, so calls share nothing but the
 * Sound they add to.
 */
#include "Instruments.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Base/Xorshift.h"

namespace
{
constexpr float Pi = std::numbers::pi_v<float>;

// From -1 to 1. Every sound starts from the same seed, so the same score gives the same file.
class NoiseMaker
{
public:
    // The lowest 16 bits, 0 to 65535, become -1 to just under 1.
    float Next() { return static_cast<float>(Tornik::NextXorshift(_state) & 0xFFFF) / 32768 - 1; }

private:
    // A xorshift never leaves 0, so the seed must be another number.
    std::uint32_t _state = 0x6D2B79F5;
};

// Parts what lies below a frequency, around and above it; up to 5 kHz.
class Filter
{
public:
    // The order counts: Below moves by the old Around, Above is what the new Below leaves, and
    // Around then moves by this new Above. A higher resonance damps Around less, so it rings
    // longer near hz.
    void Step(float in, float hz, float resonance)
    {
        // 0.16 of 32000 is 5120 Hz; a higher hz is held there, since a filter stepped like this
        // grows unstable when pitch gets large.
        const float pitch = 2 * std::sin(Pi * std::min(hz / Sound::Rate, 0.16f));
        Below += pitch * Around;
        Above = in - Below - Around / resonance;
        Around += pitch * Above;
    }

    float Below = 0;
    float Around = 0;
    float Above = 0;
};

// Rounds the jump of a saw or square where it lies between two samples; without this, high notes whistle.
float Corner(float phase, float step)
{
    // Just after the wrap: -1 at phase 0, rising to 0 one step later. A saw at phase 0 is thus -1
    // less -1, which is 0, the middle of its jump.
    if (phase < step)
    {
        const float x = phase / step;
        return x + x - x * x - 1;
    }
    if (phase > 1 - step)
    {
        const float x = (phase - 1) / step;
        return x * x + x + x + 1;
    }
    return 0;
}

float Sample(Wave shape, float phase, float step)
{
    switch (shape)
    {
    case Wave::Saw:
        return 2 * phase - 1 - Corner(phase, step);
    case Wave::Square:
        // A square jumps up at 0 and down at 0.5, so the second rounding looks half a turn ahead
        // and has the opposite sign.
        return (phase < 0.5f ? 1.0f : -1.0f) + Corner(phase, step) - Corner(std::fmod(phase + 0.5f, 1.0f), step);
    case Wave::Bell:
        return std::sin(2 * Pi * phase + 1.2f * std::sin(2 * Pi * 3.5f * phase));
    default:
        return std::sin(2 * Pi * phase);
    }
}

float Semitones(float count)
{
    return std::exp2(count / 12);
}

// A string is a loop as long as one swing, pulled to a corner near its end and let go; it grows duller with every turn.
void Pluck(Sound& into, const Instrument& instrument, const Note& note)
{
    // At 440 Hz a swing takes 72.73 samples; less 0.5 that is 72.23, so length is 72, part 0.23
    // and the line has 73 places.
    const double swing = Sound::Rate / note.Hz - 0.5; // the averaging below takes half a sample
    const auto length = static_cast<std::size_t>(swing);
    const auto part = static_cast<float>(swing - std::floor(swing));
    const float corner = 1 / instrument.Brightness;
    std::vector<float> line(length + 1);
    for (std::size_t i = 0; i < line.size(); i++)
    {
        const float place = static_cast<float>(i) / static_cast<float>(line.size());
        // Climbs from -0.5 to 0.5 at the corner and falls back. More Brightness moves the corner
        // towards the start, which gives the string more overtones.
        line[i] = (place < corner ? place / corner : (1 - place) / (1 - corner)) - 0.5f;
    }

    const float turns = static_cast<float>(note.Hz) * instrument.Decay;
    // At 440 Hz and a Decay of 0.3 there are 132 turns; keeping 0.9925 at each leaves 0.37 after
    // those 0.3 seconds.
    const float kept = std::exp(-1 / turns);
    const auto start = Sound::At(note.At);
    const auto end = Sound::At(note.Seconds);
    const auto gone = end + Sound::At(4.0 * static_cast<double>(instrument.Release));
    const float damping = std::exp(-1 / (instrument.Release * Sound::Rate));
    float volume = 1.6f * instrument.Volume * note.Volume;
    constexpr float Touch = 0.002f * Sound::Rate; // samples in which the finger lets go
    float before = 0;
    std::size_t at = 0;
    for (std::int64_t i = 0; i < gone; i++)
    {
        const std::size_t next = (at + 1) % line.size();
        // With a line of 73, line[at] is 73 samples old and line[next] 72. Mixing them by part
        // gives a delay of 72.23, so the pitch isn't rounded to whole samples.
        const float now = line[at] * part + line[next] * (1 - part);
        line[at] = kept * 0.5f * (now + before);
        before = now;
        at = next;
        if (i > end)
            volume *= damping;
        into.Add(start + i, now * volume * std::min(static_cast<float>(i) / Touch, 1.0f), instrument.Pan);
    }
}
}

// Strings ignore Attack, Hold, Vibrato and Chorus. For other shapes Attack and Decay must be above
// 0, as the first sample divides 0 by them. Noise and Voice come out as a sine here.
void Play(Sound& into, const Instrument& instrument, const Note& note)
{
    if (instrument.Shape == Wave::String)
        return Pluck(into, instrument, note);

    const int voices = instrument.Chorus > 0 ? 2 : 1;
    for (int voice = 0; voice < voices; voice++)
    {
        const float side = voices == 2 ? static_cast<float>(2 * voice - 1) : 0;
        // A Chorus of 0.1 puts one voice 0.05 semitones lower and to the left, the other as much
        // higher and to the right, each at half volume.
        const float hz = static_cast<float>(note.Hz) * Semitones(side * instrument.Chorus / 2);
        const float pan = std::clamp(instrument.Pan + 0.35f * side, -1.0f, 1.0f);
        const float volume = instrument.Volume * note.Volume / static_cast<float>(voices);
        const auto end = static_cast<float>(note.Seconds);
        const float gone = end + 4 * instrument.Release;
        const auto start = Sound::At(note.At);

        Filter filter;
        float phase = 0.37f * static_cast<float>(voice);
        float released = 1;
        for (std::int64_t i = 0;; i++)
        {
            const float t = static_cast<float>(i) / Sound::Rate;
            if (t >= gone)
                break;
            // After four releases the exponential is still at 0.018; the second factor brings it
            // to 0 at gone, so the end doesn't click.
            if (t > end)
                released = std::exp(-(t - end) / instrument.Release) * (1 - (t - end) / (gone - end));
            // Also closes the filter: with a Hold of 0.5 its frequency sinks from hz * Brightness
            // to 0.7 of that.
            const float sinking = instrument.Hold + (1 - instrument.Hold) * std::exp(-t / instrument.Decay);
            const float loudness = std::min(t / instrument.Attack, 1.0f) * sinking * released;
            const float swing = instrument.Vibrato * std::min(4 * t, 1.0f) * std::sin(2 * Pi * 5.5f * t);
            const float step = hz * (instrument.Vibrato > 0 ? Semitones(swing) : 1) / Sound::Rate;
            // Summed up rather than taken from t, because vibrato changes the step and the wave
            // would jump.
            phase = std::fmod(phase + step, 1.0f);
            filter.Step(Sample(instrument.Shape, phase, step), hz * instrument.Brightness * (0.4f + 0.6f * sinking), 1);
            into.Add(start + i, filter.Below * loudness * volume, pan);
        }
    }
}

void Strike(Sound& into, const Hits& hits, double seconds, float volume, float pan)
{
    for (const auto& hit : hits)
    {
        const auto start = Sound::At(seconds + static_cast<double>(hit.Delay));
        const auto length = Sound::At(static_cast<double>(hit.Seconds));
        NoiseMaker noise;
        Filter filter;
        Filter second;
        float phase = 0;
        for (std::int64_t i = 0; i < length; i++)
        {
            const float t = static_cast<float>(i) / Sound::Rate;
            const float done = t / hit.Seconds;
            // Equal times cover equal intervals: from 200 to 50 Hz, half the time reaches 100.
            // FromHz must therefore be above 0.
            const float hz = hit.FromHz * std::pow(hit.ToHz / hit.FromHz, done);
            const float step = hz / Sound::Rate;
            float sample = 0;
            if (hit.Shape == Wave::Noise)
            {
                filter.Step(noise.Next(), hz, 1.4f);
                sample = hz > 5000 ? 0.7f * filter.Above : 1.3f * filter.Around;
            }
            else
            {
                phase = std::fmod(phase + step, 1.0f);
                sample = Sample(hit.Shape == Wave::Voice ? Wave::Saw : hit.Shape, phase, step);
            }
            if (hit.Shape == Wave::Voice)
            {
                filter.Step(sample, hit.Mouth, 7);
                second.Step(sample, hit.Tongue, 9);
                sample = 0.25f * filter.Around + 0.16f * second.Around + 0.1f * filter.Below;
            }
            const float flutter = hit.Flutter > 0 ? 0.5f - 0.5f * std::cos(2 * Pi * hit.Flutter * t) : 1;
            // Halfway, a voice still has 0.875 of its volume and other shapes 0.068. Both reach 0
            // when the hit is done.
            const float fading = hit.Shape == Wave::Voice ? 1 - done * done * done : std::exp(-4 * done) * (1 - done);
            const float loudness = std::min(t / hit.Attack, 1.0f) * fading * flutter;
            into.Add(start + i, sample * loudness * hit.Volume * volume, pan);
        }
    }
}

// The latest end, not the sum: a hit of 0.2 s and one of 0.3 s after a Delay of 0.1 s need 0.4 s.
// No hits need 0.
double SecondsOf(const Hits& hits)
{
    float longest = 0;
    for (const auto& hit : hits)
        longest = std::max(longest, hit.Delay + hit.Seconds);
    return static_cast<double>(longest);
}
