/*
 * Holds the music of the races and of the menu as plain data: scales, instruments, drum sounds and
 * the tunes made of them. A tune points at its instruments and drums, so a change to one of these
 * is heard wherever it is used. Each tune has sixteen chord digits, four parts, and a melody of
 * sixteen strings in its third part; shorter patterns come in lists of one, two or four, which
 * divide sixteen evenly. The two functions at the end gather the tunes into lists and hand out
 * views of them.
 */
#include "Tunes.h"

namespace
{
constexpr auto OfKey = Line::Steps::OfKey;
// The short accompanying figures name this, so that one pattern such as 1353 serves under changing
// chords. The sixteen-string melodies leave Count out, and so does one short line, the drone of
// North.
constexpr auto OfChord = Line::Steps::OfChord;

// Semitones above the root. The digits in chords and notes run from 1 to 7, so a scale needs all
// seven entries. Thirds stacked on step 1 give 0, 4 and 7, a major chord.
constexpr Tune::Scale Major = {0, 2, 4, 5, 7, 9, 11};
// Steps 3, 6 and 7 lie a semitone lower than in Major: 3, 8 and 10 instead of 4, 9 and 11. Thirds
// on step 1 give 0, 3 and 7, a minor chord.
constexpr Tune::Scale Minor = {0, 2, 3, 5, 7, 8, 10};
// Differs from Minor in the sixth step alone, 9 instead of 8. That turns the chord on step 4 into
// a major one, 5, 9 and 12, which North has once among its sixteen.
constexpr Tune::Scale Dorian = {0, 2, 3, 5, 7, 9, 10};
// The leap of three semitones from 1 to 4 gives this scale its colour; no other scale here has
// one. Step 2 is a semitone above the root, so the chord on it, 1, 5 and 8, is a major chord just
// above the home chord 0, 4 and 7.
constexpr Tune::Scale Hicaz = {0, 1, 4, 5, 7, 8, 10};

// Carries the melody of Alps, so it holds at 0.8 and is louder than Squeeze, which shares its wave
// but plays the chords behind it.
const Instrument Accordion = {
    .Shape = Wave::Saw, .Volume = 0.34f, .Attack = 0.02f, .Hold = 0.8f, .Brightness = 7, .Chorus = 0.14f};
// The low Hold and the release of 0.04 seconds keep the offbeat strokes of Alps apart. The volume
// is low for a voice that sounds three notes together.
const Instrument Squeeze = {.Shape = Wave::Saw,
                            .Volume = 0.13f,
                            .Pan = -0.3f,
                            .Decay = 0.1f,
                            .Hold = 0.3f,
                            .Release = 0.04f,
                            .Brightness = 5,
                            .Chorus = 0.1f};
// A note starts with a push and sinks to 0.4 of it within 0.15 seconds, which leaves room for the
// next one.
const Instrument Tuba = {
    .Shape = Wave::Square, .Volume = 0.5f, .Attack = 0.015f, .Decay = 0.15f, .Hold = 0.4f, .Brightness = 3};
// A note takes 0.05 seconds to swell, as under a bow, and Hold near 1 then keeps it up.
const Instrument Fiddle = {.Shape = Wave::Saw,
                           .Volume = 0.36f,
                           .Attack = 0.05f,
                           .Hold = 0.85f,
                           .Release = 0.1f,
                           .Brightness = 8,
                           .Vibrato = 0.2f};
// Has a single pattern in North and does not count from the chord, so it stays on one note while
// the chords move above it.
const Instrument Drone = {
    .Shape = Wave::Saw, .Volume = 0.12f, .Pan = 0.3f, .Attack = 0.08f, .Hold = 0.9f, .Brightness = 4, .Chorus = 0.1f};
// Shared by North, Mediterranean, Istanbul and PaperBoats, each time at Octave -2. A change made
// for one of them is heard in all four.
const Instrument PluckedBass = {
    .Shape = Wave::String, .Volume = 0.6f, .Decay = 0.5f, .Release = 0.05f, .Brightness = 5};
// Strikes three notes together in North, Mediterranean and Istanbul but picks single ones in
// PaperBoats, so its volume has to suit both.
const Instrument Guitar = {
    .Shape = Wave::String, .Volume = 0.2f, .Pan = -0.35f, .Decay = 0.4f, .Release = 0.04f, .Brightness = 8};
// The brightest of the string voices, 14 against 8 for Guitar. It leads in Mediterranean, and in
// Istanbul it runs through sixteen-character figures an octave up.
const Instrument Bouzouki = {.Shape = Wave::String, .Volume = 0.5f, .Decay = 0.45f, .Release = 0.08f, .Brightness = 14};
// Darker and shorter than Bouzouki, 6 against 14 in brightness and 0.35 against 0.45 in decay.
// That keeps the two apart in Istanbul, where both play.
const Instrument Oud = {.Shape = Wave::String, .Volume = 0.55f, .Decay = 0.35f, .Release = 0.06f, .Brightness = 6};
// In Istanbul it has nothing but dots for four strings and then joins the Oud with longer notes.
// In NightTram it has the melody to itself, at Octave -1.
const Instrument Reed = {.Shape = Wave::Square,
                         .Volume = 0.2f,
                         .Pan = 0.25f,
                         .Attack = 0.03f,
                         .Hold = 0.85f,
                         .Brightness = 7,
                         .Vibrato = 0.25f};
// The attack of 0.04 seconds and the long decay to 0.7 let a note swell and settle slowly, which
// suits the long notes of Iceland.
const Instrument Horns = {.Shape = Wave::Saw,
                          .Volume = 0.42f,
                          .Attack = 0.04f,
                          .Decay = 0.4f,
                          .Hold = 0.7f,
                          .Release = 0.12f,
                          .Brightness = 4,
                          .Chorus = 0.1f};
// Iceland uses it twice, as the bass at Octave -2 and for a running figure two octaves higher;
// NightTram has it as the bass. The quick decay to 0.35 keeps repeated notes distinct.
const Instrument DeepSynth = {
    .Shape = Wave::Saw, .Volume = 0.55f, .Decay = 0.12f, .Hold = 0.35f, .Release = 0.04f, .Brightness = 4};
// Has the lowest volume of the instruments, as it holds three notes through a whole pattern. The
// attack of 0.12 seconds fades a chord in, and the release of 0.2 lets it run into the next.
const Instrument Strings = {.Shape = Wave::Saw,
                            .Volume = 0.1f,
                            .Attack = 0.12f,
                            .Hold = 0.9f,
                            .Release = 0.2f,
                            .Brightness = 3,
                            .Chorus = 0.16f};
// With Hold at 0 a note dies in its decay however long it is written, so the figures ring as
// separate drops.
const Instrument Chimes = {
    .Shape = Wave::Bell, .Volume = 0.16f, .Pan = 0.35f, .Attack = 0.002f, .Decay = 0.12f, .Hold = 0, .Release = 0.1f};
// Dies in its decay as Chimes does, but has the plainer tone of a sine. It fills in the chords of
// Mediterranean and SlowLapHome, yet carries the melody of PaperBoats, so a change of volume
// shifts its role there.
const Instrument Marimba = {
    .Shape = Wave::Sine, .Volume = 0.4f, .Attack = 0.003f, .Decay = 0.14f, .Hold = 0, .Release = 0.1f};
// Has the wave of Chimes, but a decay of 0.7 seconds and a little Hold let its chords linger. Both
// tunes that use it strike three notes together.
const Instrument SoftKeys = {.Shape = Wave::Bell,
                             .Volume = 0.13f,
                             .Attack = 0.006f,
                             .Decay = 0.7f,
                             .Hold = 0.1f,
                             .Release = 0.15f,
                             .Brightness = 4,
                             .Chorus = 0.08f};
// A sine has no overtones, so no Brightness is set; the soft attack and the vibrato shape the tone
// instead.
const Instrument Whistle = {
    .Shape = Wave::Sine, .Volume = 0.36f, .Attack = 0.05f, .Hold = 0.85f, .Release = 0.1f, .Vibrato = 0.22f};
// As loud as PluckedBass but without overtones, which makes a rounder bass. SlowLapHome alone uses
// it.
const Instrument RoundBass = {
    .Shape = Wave::Sine, .Volume = 0.6f, .Attack = 0.01f, .Decay = 0.4f, .Hold = 0.5f, .Release = 0.05f};

// The sine drops from 150 to 42 Hz for the thump, and 0.02 seconds of noise add the click in
// front. Tunes set their own volume on top, from 0.55 to 0.7.
const Hits Kick = {{.Shape = Wave::Sine, .Volume = 1, .FromHz = 150, .ToHz = 42, .Seconds = 0.26f},
                   {.Shape = Wave::Noise, .Volume = 0.3f, .FromHz = 2500, .ToHz = 900, .Seconds = 0.02f}};
// The noise outlasts the tone, 0.2 against 0.12 seconds, so the stroke ends as a rattle and not as
// a note.
const Hits Snare = {{.Shape = Wave::Noise, .Volume = 0.8f, .FromHz = 2600, .ToHz = 1800, .Seconds = 0.2f},
                    {.Shape = Wave::Sine, .Volume = 0.5f, .FromHz = 220, .ToHz = 160, .Seconds = 0.12f}};
// The attack of 0.015 seconds softens the front of the stroke, and no tone lies under it as in
// Snare.
const Hits Brush = {
    {.Shape = Wave::Noise, .Volume = 0.6f, .FromHz = 4200, .ToHz = 3000, .Seconds = 0.16f, .Attack = 0.015f}};
// Begins and ends at 8000 Hz, so nothing slides, and it is short enough for running patterns.
const Hits Hat = {{.Shape = Wave::Noise, .Volume = 0.4f, .FromHz = 8000, .ToHz = 8000, .Seconds = 0.06f}};
// Two bursts sound like more than one pair of hands. The second starts at 0.02 seconds, before the
// first ends at 0.03, and the whole lasts 0.18.
const Hits Clap = {
    {.Shape = Wave::Noise, .Volume = 0.6f, .FromHz = 1500, .ToHz = 1300, .Seconds = 0.03f},
    {.Shape = Wave::Noise, .Volume = 0.8f, .FromHz = 1500, .ToHz = 1200, .Seconds = 0.16f, .Delay = 0.02f}};
// The one drum here whose pitch rises. The attack takes 0.025 of its 0.09 seconds, so it swells
// where others strike.
const Hits Shaker = {
    {.Shape = Wave::Noise, .Volume = 0.35f, .FromHz = 6000, .ToHz = 7000, .Seconds = 0.09f, .Attack = 0.025f}};
// Two squares about a fifth apart, 845 / 562 = 1.5, ring like struck metal. The higher one stops
// first, after 0.1 seconds.
const Hits Cowbell = {{.Shape = Wave::Square, .Volume = 0.22f, .FromHz = 562, .ToHz = 560, .Seconds = 0.14f},
                      {.Shape = Wave::Square, .Volume = 0.16f, .FromHz = 845, .ToHz = 842, .Seconds = 0.1f}};
// Starts lower than Kick and lasts longer, 0.4 seconds against 0.26. Its noise begins at 500 Hz,
// so it lands with a dull thud and no bright click.
const Hits Stomp = {{.Shape = Wave::Sine, .Volume = 1, .FromHz = 105, .ToHz = 48, .Seconds = 0.4f},
                    {.Shape = Wave::Noise, .Volume = 0.5f, .FromHz = 500, .ToHz = 200, .Seconds = 0.12f}};
// Falls from 210 to 110 Hz, nearly an octave. That is above where Stomp begins, so the two stay
// apart in Iceland.
const Hits Tom = {{.Shape = Wave::Sine, .Volume = 0.9f, .FromHz = 210, .ToHz = 110, .Seconds = 0.3f},
                  {.Shape = Wave::Noise, .Volume = 0.2f, .FromHz = 900, .ToHz = 500, .Seconds = 0.05f}};
// The low stroke of the hand drum in Istanbul. It ends at 82 Hz, well above the 42 of Kick, and so
// keeps more of a pitch.
const Hits Dum = {{.Shape = Wave::Sine, .Volume = 1, .FromHz = 135, .ToHz = 82, .Seconds = 0.34f},
                  {.Shape = Wave::Noise, .Volume = 0.2f, .FromHz = 700, .ToHz = 400, .Seconds = 0.04f}};
// The high stroke: noise leads at 0.7 over a tone at 0.35, the reverse of Dum. Three parts of
// Istanbul strike it, at volumes 0.3, 0.6 and 0.45, so a change here counts three times.
const Hits Tek = {{.Shape = Wave::Noise, .Volume = 0.7f, .FromHz = 3800, .ToHz = 3200, .Seconds = 0.07f},
                  {.Shape = Wave::Sine, .Volume = 0.35f, .FromHz = 760, .ToHz = 640, .Seconds = 0.06f}};
// A faint bell at 0.06 lies under the steady noise for the jingles, and both last 0.12 seconds.
const Hits Tambourine = {{.Shape = Wave::Noise, .Volume = 0.4f, .FromHz = 7500, .ToHz = 7500, .Seconds = 0.12f},
                         {.Shape = Wave::Bell, .Volume = 0.06f, .FromHz = 4700, .ToHz = 4700, .Seconds = 0.12f}};

// A village band that is late for its own feast.
const Tune Alps = {
    .Name = "alps",
    .Title = "Alpler",
    .BeatsPerMinute = 132,
    .Root = 60,
    .Steps = Major,
    .Chords = "1145165144115511",
    .Parts = {{{.Lines = {{.Voice = &Tuba, .Count = OfChord, .Octave = -2, .Notes = {"1-.5..1-", "1-.5..5-"}}},
                .Drums = {{.Drum = &Kick, .Volume = 0.7f, .Beats = {"x...x..."}}}},
               {.Lines = {{.Voice = &Squeeze, .Count = OfChord, .Notes = {".1.1.1.1"}, .Together = 3}},
                .Drums = {{.Drum = &Snare, .Volume = 0.45f, .Beats = {"..x...x.", "..x...x.", "..x...x.", "..x..oxx"}},
                          {.Drum = &Hat, .Volume = 0.5f, .Beats = {"xoxoxoxo"}, .Pan = 0.3f}}},
               {.Lines = {{.Voice = &Accordion,
                           .Notes = {"1.3.5.3.", "a.5.3.5.", "4.6.a.6.", "5.7.b---", "a.5.3.5.", "6.a.6.3.", "5.4.2.G.",
                                     "1.5.1---", "6-a---6-", "4-6---45", "5-a---5-", "3-5---34", "b-5-b-5-", "b.a.7.5.",
                                     "a.a.5.3.", "1---5.5."}}}},
               {.Lines = {{.Voice = &Chimes, .Count = OfChord, .Octave = 1, .Notes = {"1353a535"}}},
                .Drums = {{.Drum = &Cowbell, .Volume = 0.8f, .Beats = {"x.xx.xx.", "x.xx.xxx"}, .Pan = -0.4f},
                          {.Drum = &Clap, .Volume = 0.5f, .Beats = {"....x.......x..."}}}}}},
    .IntroTune = {"........", "5...5...", "5.5.5.5.", "5.6.7..."},
};

// A fiddler and his foot, in the dark, with lights in the sky.
const Tune North = {
    .Name = "north",
    .Title = "Kuzey",
    .BeatsPerMinute = 126,
    .Root = 62,
    .Steps = Dorian,
    .Chords = "1714175137113751",
    .Parts = {{{.Lines = {{.Voice = &PluckedBass, .Count = OfChord, .Octave = -2, .Notes = {"1--1--5-", "1--1--1-"}},
                          {.Voice = &Drone, .Octave = -1, .Notes = {"1-------"}}},
                .Drums = {{.Drum = &Stomp, .Volume = 0.6f, .Beats = {"x.....x."}}}},
               {.Lines = {{.Voice = &Guitar, .Count = OfChord, .Notes = {"1.11.1.1"}, .Together = 3}},
                .Drums = {{.Drum = &Snare, .Volume = 0.4f, .Beats = {"..x..x..", "..x..xx."}},
                          {.Drum = &Shaker, .Volume = 0.8f, .Beats = {"xoxxoxxo"}, .Pan = 0.35f}}},
               {.Lines = {{.Voice = &Fiddle,
                           .Notes = {"1-3-5-43", "2-4-2-G-", "1-3-5-6-", "6-4-6---", "a-7-5-3-", "4-2-4-7-", "5-4-2-4-",
                                     "3-2-1---", "7---5-3-", "4---2---", "1-2-3-5-", "a---5---", "7---5-3-", "4-5-4-2-",
                                     "5-4-3-2-", "1---1-.."}}}},
               {.Lines = {{.Voice = &Chimes, .Count = OfChord, .Octave = 1, .Notes = {"a5351535"}}},
                .Drums = {{.Drum = &Stomp, .Volume = 0.45f, .Beats = {"x.xx.xx."}},
                          {.Drum = &Tambourine, .Volume = 0.8f, .Beats = {"..x...x."}, .Pan = -0.3f}}}}},
    .IntroChords = "1177",
    .IntroTune = {"1-------", "3-------", "2-------", "2-3-4-5-"},
};

// Strings over a harbour; everybody claps.
const Tune Mediterranean = {
    .Name = "mediterranean",
    .Title = "Akdeniz",
    .BeatsPerMinute = 140,
    .Root = 62,
    .Steps = Major,
    .Chords = "1551415162516251",
    .Parts = {{{.Lines = {{.Voice = &PluckedBass, .Count = OfChord, .Octave = -2, .Notes = {"1-.1-.5-"}}},
                .Drums = {{.Drum = &Kick, .Volume = 0.6f, .Beats = {"x..x..x."}}}},
               {.Lines = {{.Voice = &Guitar, .Count = OfChord, .Notes = {".11.11.1"}, .Together = 3}},
                .Drums = {{.Drum = &Tambourine, .Volume = 0.8f, .Beats = {"..x...x.", "..x..xxx"}, .Pan = 0.3f},
                          {.Drum = &Snare, .Volume = 0.3f, .Beats = {"....x.......x..."}}}},
               {.Lines = {{.Voice = &Bouzouki,
                           .Notes = {"3.4.5.5.", "4.3.2.2.", "2.3.4.4.", "3.2.1.1.", "6.6.a.6.", "5.5.3.5.", "4.3.2.G.",
                                     "1.1.1.56", "a-b-c-c-", "b-a-6-6-", "7-a-b-b-", "a-5-3-3-", "c-b-a-6-", "4-6-a-b-",
                                     "a-7-6-5-", "a-..a-.."}}}},
               {.Lines = {{.Voice = &Marimba, .Count = OfChord, .Octave = 1, .Notes = {"1353135313531353"}}},
                .Drums = {{.Drum = &Clap, .Volume = 0.55f, .Beats = {"..x...x.", "..x.x.x."}},
                          {.Drum = &Shaker, .Volume = 0.7f, .Beats = {"xoxoxoxoxoxoxoxo"}, .Pan = -0.35f}}}}},
    .IntroTune = {"1.......", "3.......", "5.5.....", "5.5.5.67"},
};

// Drums under the ground, horns above it.
const Tune Iceland = {
    .Name = "iceland",
    .Title = "İzlanda",
    .BeatsPerMinute = 130,
    .Root = 64,
    .Steps = Minor,
    .Chords = "1671164567116755",
    .Parts = {{{.Lines = {{.Voice = &DeepSynth, .Count = OfChord, .Octave = -2, .Notes = {"1.111.11"}}},
                .Drums = {{.Drum = &Stomp, .Volume = 0.7f, .Beats = {"x...x..x", "x...x..."}}}},
               {.Lines = {{.Voice = &Strings, .Count = OfChord, .Notes = {"1-------"}, .Together = 3}},
                .Drums = {{.Drum = &Snare, .Volume = 0.5f, .Beats = {"..x...x."}},
                          {.Drum = &Tom, .Volume = 0.5f, .Beats = {"........", ".....xxx"}, .Pan = -0.3f},
                          {.Drum = &Hat, .Volume = 0.5f, .Beats = {"xxoxxxox"}, .Pan = 0.3f}}},
               {.Lines = {{.Voice = &Horns,
                           .Octave = -1,
                           .Notes = {"1-----5-", "3---2-1-", "2-----4-", "3-2-1---", "5-----a-", "a---7-6-", "6---4---",
                                     "5---2---", "c-b-a---", "b-a-7---", "a-7-5---", "3-5-5---", "c-b-a---", "b-a-b---",
                                     "7---5-7-", "b---5---"}}}},
               {.Lines = {{.Voice = &DeepSynth, .Count = OfChord, .Notes = {"1.5.a.5.3.5.a.5."}}},
                .Drums = {{.Drum = &Tom, .Volume = 0.55f, .Beats = {"x.xx.xx.x.xx.xxx"}, .Pan = 0.3f},
                          {.Drum = &Clap, .Volume = 0.5f, .Beats = {"....x.......x..."}}}}}},
    .IntroChords = "1115",
    .IntroTune = {"1-------", "1-------", "5-------", "5---7---"},
};

// The bazaar at closing time: a hand drum that never rests.
const Tune Istanbul = {
    .Name = "istanbul",
    .Title = "İstanbul",
    .BeatsPerMinute = 128,
    .Root = 62,
    .Steps = Hicaz,
    .Chords = "1121772144112211",
    .Parts = {{{.Lines = {{.Voice = &PluckedBass, .Count = OfChord, .Octave = -2, .Notes = {"1--1--1-"}}},
                .Drums = {{.Drum = &Dum, .Volume = 0.8f, .Beats = {"x...x...", "x...x..."}},
                          {.Drum = &Tek, .Volume = 0.3f, .Beats = {".x.x..x."}}}},
               {.Lines = {{.Voice = &Guitar, .Count = OfChord, .Notes = {".1.11.1."}, .Together = 3}},
                .Drums = {{.Drum = &Tek, .Volume = 0.6f, .Beats = {".ox.o.x.", ".ox.oxxo"}, .Pan = 0.25f},
                          {.Drum = &Tambourine, .Volume = 0.7f, .Beats = {"o.x.o.x."}, .Pan = -0.3f}}},
               {.Lines = {{.Voice = &Oud,
                           .Notes = {"3-4-5-5-", "5.4.3.2.", "6-5-4-2-", "3-2-1-1-", "7.7.6.5.", "4-5-4-2-", "2.3.4.2.",
                                     "1-1-1-..", "a-a-6-4-", "6-5-4---", "5.4.3.5.", "3-2-1---", "6-5-4-2-", "4-3-2---",
                                     "5.4.3.2.", "1-1-1-.."}},
                          {.Voice = &Reed,
                           .Notes = {"........", "........", "........", "........", "7-------", "4---2---", "2-------",
                                     "1-------", "a-------", "6-5-4---", "5-------", "3-2-1---", "6-------", "4---2---",
                                     "5-4-3-2-", "1-------"}}}},
               {.Lines = {{.Voice = &Bouzouki, .Count = OfChord, .Octave = 1, .Notes = {"1111333355553333"}}},
                .Drums = {{.Drum = &Tek, .Volume = 0.45f, .Beats = {"oxooxoxooxooxoxo"}, .Pan = -0.25f},
                          {.Drum = &Clap, .Volume = 0.5f, .Beats = {"..x...x."}}}}}},
    .IntroTune = {"1-------", "3-------", "5-------", "5.4.3.2."},
};

// The way home after the last race of the day.
const Tune SlowLapHome = {
    .Name = "slow-lap-home",
    .Title = "Slow Lap Home",
    .BeatsPerMinute = 92,
    .Root = 65,
    .Steps = Major,
    .Chords = "4361436144531451",
    .Parts = {{{.Lines = {{.Voice = &RoundBass, .Count = OfChord, .Octave = -2, .Notes = {"1--5--1-", "1--1--5-"}}},
                .Drums = {{.Drum = &Kick, .Volume = 0.6f, .Beats = {"x.....x.", "x..x..x."}}}},
               {.Lines = {{.Voice = &SoftKeys, .Count = OfChord, .Notes = {"1---1---", "1--1----"}, .Together = 3}},
                .Drums = {{.Drum = &Brush, .Volume = 0.6f, .Beats = {"..x...x."}},
                          {.Drum = &Shaker, .Volume = 0.5f, .Beats = {"xoxoxoxo"}, .Pan = 0.35f}}},
               {.Lines = {{.Voice = &Whistle,
                           .Notes = {"a---6-5-", "5-------", "a---6-5-", "3-------", "a---b-a-", "7---5---", "6---5-3-",
                                     "5-------", "a---c---", "b---a-6-", "7---5---", "5-------", "6---a---", "b---7---",
                                     "a-------", "........"}}}},
               {.Lines = {{.Voice = &Marimba, .Count = OfChord, .Octave = 1, .Notes = {"1.3.5.3.", "5.3.1.3."}}}}}},
};

// The Marimba has the melody here, and the Guitar picks single notes, as its line sets no
// Together. The last part has two lines and no drums, so the passages 013 and 012 swap strings and
// chimes for the melody over the same beat.
const Tune PaperBoats = {
    .Name = "paper-boats",
    .Title = "Paper Boats",
    .BeatsPerMinute = 108,
    .Root = 67,
    .Steps = Major,
    .Chords = "1564156414561451",
    .Parts = {{{.Lines = {{.Voice = &PluckedBass, .Count = OfChord, .Octave = -2, .Notes = {"1-.1-.5-"}}},
                .Drums = {{.Drum = &Kick, .Volume = 0.55f, .Beats = {"x...x..."}}}},
               {.Lines = {{.Voice = &Guitar, .Count = OfChord, .Notes = {"1.35.35.", "1.35.353"}}},
                .Drums = {{.Drum = &Clap, .Volume = 0.3f, .Beats = {"..x...x."}},
                          {.Drum = &Tambourine, .Volume = 0.4f, .Beats = {"o.o.o.o."}, .Pan = 0.3f}}},
               {.Lines = {{.Voice = &Marimba,
                           .Notes = {"5-3-5-a-", "b-7-5---", "a-6-3-6-", "a-6-4---", "5-3-5-a-", "b-7-b-c-", "c-a-6-a-",
                                     "a---....", "3-5-a---", "6-a-6---", "7-b-7---", "c-b-a---", "3-5-a-5-", "6-a-d-a-",
                                     "b-7-5-7-", "a---...."}}}},
               {.Lines = {{.Voice = &Strings, .Count = OfChord, .Notes = {"1-------"}, .Together = 3},
                          {.Voice = &Chimes, .Count = OfChord, .Octave = 1, .Notes = {"a...5...", "3...5..."}}}}}},
};

// The keys enter on the third and seventh characters, just where the clap falls, while the kick
// takes the first and fifth and the hat the ones between. Shift one and the others have to follow.
// The last part has no drums, so the passage 03 keeps the kick but drops clap and hat.
const Tune NightTram = {
    .Name = "night-tram",
    .Title = "Night Tram",
    .BeatsPerMinute = 100,
    .Root = 69,
    .Steps = Minor,
    .Chords = "1637163746371475",
    .Parts = {{{.Lines = {{.Voice = &DeepSynth, .Count = OfChord, .Octave = -2, .Notes = {"1.1..1.1"}}},
                .Drums = {{.Drum = &Kick, .Volume = 0.6f, .Beats = {"x...x...", "x...x..x"}}}},
               {.Lines = {{.Voice = &SoftKeys, .Count = OfChord, .Notes = {"..1-..1-"}, .Together = 3}},
                .Drums = {{.Drum = &Clap, .Volume = 0.35f, .Beats = {"..x...x."}},
                          {.Drum = &Hat, .Volume = 0.45f, .Beats = {".x.x.x.x", ".x.x.xxx"}, .Pan = 0.3f}}},
               {.Lines = {{.Voice = &Reed,
                           .Octave = -1,
                           .Notes = {"5---3-1-", "3---1---", "7---5-3-", "4---2---", "5---a-5-", "6---a---", "7---b-7-",
                                     "b-------", "a---6-4-", "a---c---", "b---7---", "4---7---", "5---3---", "6---4---",
                                     "4---2---", "5-------"}}}},
               {.Lines = {{.Voice = &Chimes, .Count = OfChord, .Notes = {"1.5.a.5.3.5.a.5."}}}}}},
};
}

// The view looks into a list that lives until the program ends, so a caller may keep it.
std::span<const Tune> WorldTunes()
{
    // Built once, at the first call, from copies of the tunes above. Those are filled while the
    // program starts, so this must not be called from the start-up code of another file, which may
    // run before them. The copies still point at the same instruments and drums, which last as
    // long as the program.
    static const std::vector<Tune> tunes = {Alps, North, Mediterranean, Iceland, Istanbul};
    return tunes;
}

std::span<const MenuSong> MenuSongs()
{
    // The digits count the four parts from 0: in these songs 0 is bass and kick, 1 the
    // accompaniment with the lighter drums, 2 the melody and 3 the added figures. So 01, 012, 0123
    // starts SlowLapHome without its melody and grows until all four play. A digit above 3 would
    // name no part, and 0 is in every passage, so the bass never drops out.
    static const std::vector<MenuSong> songs = {
        {SlowLapHome, "Moxtide Trio", "Lo-fi", {"01", "012", "0123"}},
        {PaperBoats, "Liman Çocukları", "Folk", {"013", "012", "0123"}},
        {NightTram, "Son Durak", "Synthwave", {"03", "0123", "012"}},
    };
    return songs;
}
