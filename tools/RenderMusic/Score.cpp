/*
 * Turns a tune's written bars into sound. Render goes through one part: PlayLine reads signs as
 * pitches and lengths for Play, PlayDrum reads beats for Strike, and both place them by the tune's
 * seconds per bar. RenderLoop does this over the tune's chords and lets the tails wrap to the
 * start; RenderIntro takes the intro's chords, replaces the notes of lines counted in the key, and
 * cuts the end.
 */
#include "Score.h"

#include <cctype>
#include <cmath>

namespace
{
constexpr std::size_t TunePart = 2;
constexpr float Room = 0.35f;

// The scale's step of a sign, 0 for its first note.
int StepOf(char sign)
{
    // Tested from the highest character code down: a is 7, A is -7, G is -1, and 1 is 0.
    if (sign >= 'a')
        return sign - 'a' + 7;
    return sign >= 'A' ? sign - 'A' - 7 : sign - '1';
}

double HzOf(const Tune& tune, int step, int octave)
{
    // Rounds down below 0 too: step -1 becomes octave -1 and index 6, where integer division would
    // give octave 0 and index -1.
    const int octaves = static_cast<int>(std::floor(step / 7.0));
    const int key = tune.Root + 12 * (octave + octaves) + tune.Steps[static_cast<std::size_t>(step - 7 * octaves)];
    return 440 * std::exp2((key - 69) / 12.0);
}

// Plays the notes of a line, or what it rests on, bar after bar.
void PlayLine(Sound& into, const Tune& tune, const Line& line, const Bars& notes, std::string_view chords)
{
    for (std::size_t bar = 0; bar < chords.size(); bar++)
    {
        // Too few bars of notes start over, but there must be at least one.
        const auto signs = notes[bar % notes.size()];
        const double length = tune.SecondsPerBar() / static_cast<double>(signs.size());
        const int root = line.Count == Line::Steps::OfChord ? StepOf(chords[bar]) : 0;
        for (std::size_t i = 0; i < signs.size(); i++)
        {
            if (std::isalnum(static_cast<unsigned char>(signs[i])) == 0)
                continue;
            // At 120 beats a minute each sign of "1--." takes 0.5 s, so the note lasts (3 - 0.15)
            // * 0.5 = 1.425 s. No note crosses into the next bar: a dash that opens one is silent.
            std::size_t end = i + 1;
            while (end < signs.size() && signs[end] == '-')
                end++;
            Note note;
            note.At = static_cast<double>(bar) * tune.SecondsPerBar() + static_cast<double>(i) * length;
            note.Seconds = (static_cast<double>(end - i) - 0.15) * length;
            note.Volume = 4 * i % signs.size() == 0 ? 1 : 0.85f; // the beats stand out
            for (int voice = 0; voice < line.Together; voice++)
            {
                note.Hz = HzOf(tune, root + StepOf(signs[i]) + 2 * voice, line.Octave);
                Play(into, *line.Voice, note);
            }
        }
    }
}

void PlayDrum(Sound& into, const Tune& tune, const DrumLine& line, std::size_t bars)
{
    for (std::size_t bar = 0; bar < bars; bar++)
    {
        const auto signs = line.Beats[bar % line.Beats.size()];
        const double length = tune.SecondsPerBar() / static_cast<double>(signs.size());
        for (std::size_t i = 0; i < signs.size(); i++)
            if (signs[i] != '.')
                Strike(into, *line.Drum,
                       static_cast<double>(bar) * tune.SecondsPerBar() + static_cast<double>(i) * length,
                       line.Volume * (signs[i] == 'o' ? 0.45f : 1), line.Pan);
    }
}

Sound Render(const Tune& tune, const Part& part, std::string_view chords, Sound::End end, const Bars* tuneNotes)
{
    const double seconds = static_cast<double>(chords.size()) * tune.SecondsPerBar();
    Sound voices(seconds, end);
    for (const auto& line : part.Lines)
        PlayLine(voices, tune, line, tuneNotes && line.Count == Line::Steps::OfKey ? *tuneNotes : line.Notes, chords);
    // Done before the drums are added, so these get no echo.
    voices.AddRoom(Room);
    Sound drums(seconds, end);
    for (const auto& line : part.Drums)
        PlayDrum(drums, tune, line, chords.size());
    voices.Add(drums);
    return voices;
}
}

Sound RenderLoop(const Tune& tune, std::size_t part)
{
    return Render(tune, tune.Parts[part], tune.Chords, Sound::End::Loops, nullptr);
}

Sound RenderIntro(const Tune& tune, std::size_t part)
{
    static const Bars Silence = {"."};
    Sound intro = Render(tune, tune.Parts[part], tune.IntroChords, Sound::End::Cut,
                         part == TunePart ? &tune.IntroTune : &Silence);
    intro.Fade(0, 0.005);
    return intro;
}
