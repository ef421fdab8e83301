/*
 * Turns a word into a list of timed sounds in one pass over its letters. A running time places
 * each sound after the one before it, and a running pitch climbs from vowel to vowel. Vowels
 * become voiced sounds shaped by two numbers from a table, hissing and bursting consonants become
 * short noises, and other letters leave only a gap.
 */
#include "Speech.h"

#include <algorithm>
#include <iterator>

namespace
{
struct Vowel
{
    char Letter;
    float Mouth;
    float Tongue;
};
constexpr Vowel Vowels[] = {{'a', 800, 1250}, {'e', 500, 1900}, {'i', 300, 2300}, {'y', 400, 1400},
                            {'o', 480, 850},  {'u', 330, 750},  {'O', 450, 1500}, {'U', 300, 1750}};
constexpr std::string_view Hissing = "szSCfhcj";
// C stands in both lists; Say asks for the hiss first, so C gets the longer and higher noise.
constexpr std::string_view Bursting = "pbtdkgC";

bool Has(std::string_view letters, char letter)
{
    return letters.find(letter) != std::string_view::npos;
}

const Vowel* VowelOf(char letter)
{
    const auto* const found = std::ranges::find(Vowels, letter, &Vowel::Letter);
    return found == std::end(Vowels) ? nullptr : found;
}
}

Hits Say(std::string_view word, float hz)
{
    constexpr float Short = 0.12f; // seconds of a vowel
    constexpr float Last = 0.3f;
    Hits hits;
    float time = 0;
    // The vowels are counted beforehand so that the loop knows the last one, even when consonants
    // follow it.
    auto left = std::ranges::count_if(word, [](char letter) { return VowelOf(letter) != nullptr; });
    for (const char letter : word)
        if (const Vowel* const vowel = VowelOf(letter))
        {
            // It rises from one to the next and falls in the last: a call, not a question.
            const bool isLast = --left == 0;
            const float seconds = isLast ? Last : Short;
            hits.push_back({.Shape = Wave::Voice,
                            .FromHz = hz,
                            .ToHz = isLast ? 0.78f * hz : 1.06f * hz,
                            .Seconds = seconds,
                            .Delay = time,
                            .Attack = 0.012f,
                            .Mouth = vowel->Mouth,
                            .Tongue = vowel->Tongue});
            time += seconds;
            // "ata" at 200 Hz: the first a slides to 212, the t fills 0.12 to 0.15 seconds, and
            // the second a falls from 220 to 171.6.
            hz *= 1.1f;
        }
        else if (letter == ' ')
            time += 0.07f;
        else
        {
            const float seconds = Has(Hissing, letter) ? 0.07f : 0.03f;
            if (Has(Hissing, letter) || Has(Bursting, letter))
                hits.push_back({.Shape = Wave::Noise,
                                .Volume = 0.3f,
                                .FromHz = Has(Hissing, letter) ? 4200.0f : 1500.0f,
                                .ToHz = Has(Hissing, letter) ? 4600.0f : 900.0f,
                                .Seconds = seconds,
                                .Delay = time});
            time += seconds;
        }
    return hits;
}
