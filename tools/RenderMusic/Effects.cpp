#include "Effects.h"

#include <array>
#include <iterator>
#include <string_view>

#include "Speech.h"

namespace
{
// Notes on the strings of a harp, one after the other.
Hits Run(std::initializer_list<float> notes, float each, float seconds, Wave shape = Wave::Bell)
{
    Hits hits;
    for (const float hz : notes)
        hits.push_back({.Shape = shape,
                        .Volume = 0.7f,
                        .FromHz = hz,
                        .ToHz = hz,
                        .Seconds = seconds,
                        .Delay = each * static_cast<float>(hits.size())});
    return hits;
}

Hits operator+(Hits first, const Hits& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

Hits Stretch(Hits hits, float time, float pitch = 1)
{
    for (auto& hit : hits)
    {
        hit.Seconds *= time;
        hit.Delay *= time;
        hit.FromHz *= pitch;
        hit.ToHz *= pitch;
    }
    return hits;
}

Hits Tone(Wave shape, float fromHz, float toHz, float seconds, float volume = 1, float delay = 0)
{
    return {{.Shape = shape, .Volume = volume, .FromHz = fromHz, .ToHz = toHz, .Seconds = seconds, .Delay = delay}};
}

Hits Air(float fromHz, float toHz, float seconds, float volume = 1, float attack = 0.05f, float delay = 0)
{
    return {{.Shape = Wave::Noise,
             .Volume = volume,
             .FromHz = fromHz,
             .ToHz = toHz,
             .Seconds = seconds,
             .Delay = delay,
             .Attack = attack}};
}

Hits Fluttering(Hits hits, float timesASecond)
{
    for (auto& hit : hits)
        hit.Flutter = timesASecond;
    return hits;
}

const Hits Boom = Tone(Wave::Sine, 120, 32, 1.1f) + Air(700, 120, 0.8f, 0.7f, 0.004f);
const Hits Thud = Tone(Wave::Sine, 160, 55, 0.18f) + Air(900, 300, 0.06f, 0.5f, 0.002f);
const Hits Drop = Tone(Wave::Sine, 380, 980, 0.09f, 0.8f);

// What each element sounds like, in their order: water, fire, poison, lightning, ice, stone, wind, shadow, metal,
// nature.
const std::array<Hits, 10> Elements = {
    Air(900, 2600, 0.35f, 0.8f, 0.03f) + Drop + Tone(Wave::Sine, 300, 760, 0.1f, 0.6f, 0.12f),
    Air(500, 1800, 0.45f, 1, 0.02f) + Fluttering(Air(3200, 1200, 0.4f, 0.5f), 23),
    Tone(Wave::Sine, 180, 420, 0.1f) + Tone(Wave::Sine, 220, 560, 0.1f, 0.8f, 0.1f) +
        Tone(Wave::Sine, 160, 380, 0.12f, 0.8f, 0.2f),
    Fluttering(Air(7000, 5200, 0.3f, 1, 0.001f), 37) + Tone(Wave::Saw, 1400, 90, 0.22f, 0.4f),
    Run({2093, 2637, 3136}, 0.04f, 0.35f) + Air(6000, 7500, 0.12f, 0.5f, 0.001f),
    Thud + Air(600, 220, 0.3f, 0.9f, 0.004f) + Tone(Wave::Sine, 130, 50, 0.2f, 0.7f, 0.09f),
    Air(400, 2400, 0.5f, 1, 0.15f),
    Fluttering(Tone(Wave::Saw, 140, 62, 0.5f, 0.5f), 11) + Air(300, 900, 0.5f, 0.5f, 0.2f),
    Tone(Wave::Bell, 620, 610, 0.5f, 0.8f) + Tone(Wave::Bell, 1130, 1125, 0.35f, 0.5f),
    Tone(Wave::Sine, 520, 780, 0.12f, 0.7f) + Tone(Wave::Sine, 780, 1170, 0.14f, 0.6f, 0.07f) +
        Air(2800, 4200, 0.25f, 0.4f, 0.05f),
};

// What goes on while a vehicle is ridden, by its kind: the same few sounds, one after the other, for as long as a loop.
void AddRides(std::vector<Effect>& effects)
{
    struct Ride
    {
        float Peak;
        float Every; // seconds
        int Times;   // in a loop
        Hits Sounds;
    };
    const Ride rides[] = {
        {0.32f, 0.11f, 8, Air(420, 300, 0.3f, 1, 0.03f) + Tone(Wave::Sine, 190, 150, 0.04f, 0.25f)}, // wheels
        {0.3f, 0.045f, 20,
         Tone(Wave::Sine, 96, 84, 0.12f) + Tone(Wave::Bell, 192, 168, 0.1f, 0.7f) +
             Air(260, 180, 0.06f, 0.4f, 0.004f)},                                                      // engine
        {0.23f, 0.1f, 10, Air(1100, 900, 0.4f, 0.9f, 0.1f) + Tone(Wave::Sine, 220, 214, 0.4f, 0.25f)}, // jet
        {0.23f, 0.13f, 8, Air(1500, 700, 0.45f, 1, 0.06f) + Tone(Wave::Sine, 420, 700, 0.06f, 0.2f)},  // water
        {0.48f, 0.16f, 6, Tone(Wave::Sine, 240, 110, 0.07f) + Air(900, 500, 0.05f, 0.6f, 0.002f)},     // legs
        {0.3f, 0.2f, 5, Air(700, 500, 0.35f, 0.7f, 0.02f) + Tone(Wave::Bell, 520, 505, 0.09f, 0.5f)},  // rails
    };
    for (std::size_t kind = 0; kind < std::size(rides); kind++)
    {
        const Ride& ride = rides[kind];
        Effect effect = {"Riding-" + std::to_string(kind), ride.Peak, {}, ride.Every * static_cast<float>(ride.Times)};
        for (int i = 0; i < ride.Times; i++)
            for (Hit hit : ride.Sounds)
            {
                hit.Delay += ride.Every * static_cast<float>(i);
                hit.Volume *= i % 2 == 0 ? 1 : 0.85f; // wheels and feet come in pairs
                effect.Sounds.push_back(hit);
            }
        effects.push_back(std::move(effect));
    }
}

// What the coach calls out, by lesson. All sound equally loud, whatever their vowels.
void AddCoach(std::vector<Effect>& effects)
{
    struct Call
    {
        std::string_view Words;
        float Peak;
    };
    constexpr Call Calls[] = {{"zypla", 0.77f},  {"tepeden zypla", 0.62f}, {"havada eil", 0.42f},     {"eil", 0.53f},
                              {"bas", 0.64f},    {"dokun", 0.58f},         {"bir daha zypla", 0.71f}, {"bekle", 0.56f},
                              {"herkese", 0.56f}};
    for (std::size_t lesson = 0; lesson < std::size(Calls); lesson++)
        effects.push_back({"CoachVoice-" + std::to_string(lesson), Calls[lesson].Peak, Say(Calls[lesson].Words, 235)});

    // And in the menus, where it says what a screen is for.
    constexpr std::string_view Lines[] = {"hadi ilk yarySa",   "ligde yaryS",    "yyldyz topla", "karakterini seC",
                                          "her eSya burada",   "gOrUnUS al",     "puan topla",   "birlikte yarySyn",
                                          "rozetlerin burada", "grubunda yUksel"};
    for (std::size_t line = 0; line < std::size(Lines); line++)
        effects.push_back({"MenuVoice-" + std::to_string(line), 0.58f, Say(Lines[line], 235)});
}

void AddElements(std::vector<Effect>& effects)
{
    for (std::size_t i = 0; i < Elements.size(); i++)
    {
        const auto number = "-" + std::to_string(i);
        const Hits& element = Elements[i];
        effects.push_back({"ElementHit" + number, 0.6f, element + Thud});
        effects.push_back({"AbilityNova" + number, 0.65f, Air(300, 1600, 0.25f, 0.5f, 0.2f) + Stretch(element, 1.5f)});
        effects.push_back({"AbilitySupernova" + number, 0.8f, Boom + Stretch(element, 2.2f, 0.75f)});
        effects.push_back({"ElementAtmo" + number, 0.4f, Stretch(element, 3, 0.6f)});
    }
}

std::vector<Effect> MakeEffects()
{
    std::vector<Effect> effects = {
        // What a runner does.
        {"Jump", 0.45f, Tone(Wave::Sine, 300, 720, 0.14f) + Air(1200, 2400, 0.07f, 0.25f, 0.004f)},
        {"DoubleJump", 0.45f, Tone(Wave::Sine, 460, 1100, 0.15f) + Tone(Wave::Bell, 1320, 1320, 0.12f, 0.2f, 0.03f)},
        {"Land-0", 0.4f, Tone(Wave::Sine, 170, 80, 0.1f) + Air(900, 400, 0.06f, 0.6f, 0.002f)},
        {"Land-1", 0.4f, Tone(Wave::Sine, 155, 72, 0.1f) + Air(800, 380, 0.07f, 0.6f, 0.002f)},
        {"Land-2", 0.4f, Tone(Wave::Sine, 185, 88, 0.09f) + Air(1050, 450, 0.06f, 0.6f, 0.002f)},
        {"LandPerfect", 0.5f, Thud + Run({1047, 1319, 1568}, 0.045f, 0.3f)},
        {"LandBad", 0.5f, Thud + Tone(Wave::Square, 190, 90, 0.25f, 0.25f)},
        {"Slide", 0.3f, Air(2400, 1300, 0.35f, 1, 0.03f)},
        {"Splash", 0.5f, Air(1800, 700, 0.4f, 1, 0.004f) + Drop + Tone(Wave::Sine, 500, 1200, 0.08f, 0.5f, 0.14f)},
        {"Hit-0", 0.65f, Thud + Tone(Wave::Square, 420, 110, 0.18f, 0.3f)},
        {"Hit-1", 0.65f, Thud + Tone(Wave::Square, 370, 100, 0.2f, 0.3f)},
        {"Hit-2", 0.65f, Stretch(Thud, 1.2f, 0.9f) + Tone(Wave::Saw, 480, 120, 0.16f, 0.25f)},
        {"AbilityHit", 0.7f, Stretch(Thud, 1.6f, 0.8f) + Tone(Wave::Saw, 700, 90, 0.35f, 0.3f)},
        // Items.
        {"Pickup", 0.45f, Run({988, 1319, 1976}, 0.05f, 0.2f)},
        {"Use", 0.5f, Air(700, 2200, 0.16f, 0.8f, 0.02f) + Tone(Wave::Sine, 520, 380, 0.12f, 0.6f)},
        {"UseSaw", 0.5f, Fluttering(Tone(Wave::Saw, 330, 620, 0.45f, 0.6f), 31) + Air(5200, 6200, 0.35f, 0.35f)},
        {"UseTrap", 0.5f, Tone(Wave::Bell, 930, 700, 0.08f) + Tone(Wave::Bell, 620, 480, 0.14f, 0.9f, 0.07f)},
        {"UseShield", 0.5f, Tone(Wave::Sine, 330, 880, 0.3f) + Run({880, 1320}, 0.1f, 0.35f)},
        {"UseTransform", 0.55f, Fluttering(Tone(Wave::Sine, 260, 1040, 0.45f), 14) + Air(800, 3000, 0.4f, 0.4f, 0.2f)},
        {"UseLightning", 0.7f, Fluttering(Air(7000, 5200, 0.25f, 1, 0.001f), 41) + Stretch(Boom, 0.7f)},
        {"UseBoost", 0.55f, Air(500, 3200, 0.5f, 1, 0.06f) + Tone(Wave::Saw, 110, 440, 0.4f, 0.3f)},
        {"UseMissile", 0.6f, Air(900, 3600, 0.55f, 1, 0.01f) + Tone(Wave::Sine, 140, 60, 0.2f)},
        {"UseBirds", 0.45f,
         Fluttering(Air(1700, 2300, 0.7f, 1, 0.03f), 15) + Tone(Wave::Sine, 2300, 3100, 0.09f, 0.4f, 0.1f) +
             Tone(Wave::Sine, 2500, 3300, 0.09f, 0.35f, 0.28f)},
        {"UseGum", 0.5f, Tone(Wave::Sine, 420, 150, 0.15f) + Tone(Wave::Sine, 180, 360, 0.08f, 0.7f, 0.12f)},
        {"UseHourglass", 0.55f, Tone(Wave::Bell, 880, 220, 0.9f) + Fluttering(Air(3800, 1800, 0.8f, 0.3f), 9)},
        {"UseMagnet", 0.5f, Fluttering(Tone(Wave::Saw, 90, 260, 0.5f, 0.7f), 19)},
        {"UseOil", 0.5f, Tone(Wave::Sine, 240, 120, 0.14f) + Tone(Wave::Sine, 200, 90, 0.2f, 0.9f, 0.12f)},
        {"UseSwap", 0.5f, Tone(Wave::Sine, 400, 1000, 0.2f) + Tone(Wave::Sine, 1000, 400, 0.2f, 0.8f, 0.14f)},
        {"ItemReflect", 0.5f, Tone(Wave::Bell, 1760, 1760, 0.35f) + Tone(Wave::Bell, 2640, 2640, 0.2f, 0.5f)},
        {"GumStick", 0.5f, Tone(Wave::Sine, 260, 90, 0.2f) + Air(600, 250, 0.1f, 0.5f, 0.01f)},
        {"ShieldPop", 0.5f, Air(6000, 7000, 0.12f, 0.7f, 0.001f) + Run({1568, 1175, 784}, 0.04f, 0.22f)},
        {"TransformEnd", 0.45f, Tone(Wave::Sine, 880, 260, 0.25f) + Air(2600, 700, 0.2f, 0.4f)},
        {"WindPull", 0.5f, Air(2200, 500, 0.7f, 1, 0.3f)},
        {"WindLaunch", 0.55f, Air(400, 3400, 0.5f, 1, 0.04f)},
        {"MirrorGlass", 0.5f, Run({2349, 3136, 2794, 3729}, 0.03f, 0.3f)},
        {"MirrorCopy", 0.5f, Run({784, 784, 1175, 1175}, 0.07f, 0.2f)},
        {"DoorIn", 0.5f, Tone(Wave::Sine, 620, 160, 0.3f) + Fluttering(Air(900, 300, 0.35f, 0.6f), 18)},
        {"DoorOut", 0.5f, Tone(Wave::Sine, 160, 700, 0.3f) + Fluttering(Air(300, 1200, 0.35f, 0.6f), 18)},
        // The course.
        {"BridgeCollapse", 0.6f,
         Boom + Air(900, 500, 0.1f, 0.8f, 0.002f) + Air(700, 350, 0.14f, 0.7f, 0.002f, 0.16f) +
             Air(800, 300, 0.2f, 0.6f, 0.002f, 0.34f)},
        {"GeyserHiss", 0.4f, Air(5200, 3600, 0.9f, 1, 0.08f)},
        {"RockThud", 0.6f, Stretch(Thud, 1.8f, 0.7f)},
        {"Rumble", 0.5f, Fluttering(Air(140, 90, 1.4f, 1.6f, 0.2f), 13) + Tone(Wave::Sine, 55, 38, 1.2f, 0.7f)},
        {"CoconutKnock", 0.5f, Tone(Wave::Sine, 760, 620, 0.07f) + Air(1800, 1200, 0.03f, 0.4f, 0.001f)},
        {"TopacKnock", 0.5f, Tone(Wave::Sine, 980, 820, 0.06f) + Tone(Wave::Bell, 1960, 1900, 0.09f, 0.4f)},
        {"VehicleMount", 0.45f, Tone(Wave::Sine, 300, 600, 0.1f) + Tone(Wave::Sine, 450, 900, 0.12f, 0.9f, 0.09f)},
        {"VehicleTrick", 0.45f, Air(800, 2600, 0.25f, 0.9f, 0.1f) + Run({1175, 1568}, 0.07f, 0.2f)},
        {"VehicleCrash", 0.65f, Thud + Tone(Wave::Bell, 340, 300, 0.3f, 0.6f) + Air(3000, 900, 0.3f, 0.6f, 0.002f)},
        {"OstrichBip", 0.45f,
         Tone(Wave::Square, 700, 900, 0.07f, 0.5f) + Tone(Wave::Square, 700, 900, 0.07f, 0.5f, 0.11f)},
        // The race and its end.
        {"Countdown", 0.5f, Tone(Wave::Bell, 523, 523, 0.28f)},
        {"Go", 0.65f, Run({1047, 1319, 1568}, 0, 0.7f) + Air(900, 3000, 0.3f, 0.4f, 0.02f)},
        {"Ready", 0.45f, Run({659, 988}, 0.08f, 0.25f)},
        {"Finish", 0.4f, Run({784, 1047, 1319, 1568, 2093}, 0.09f, 0.6f)},
        {"RankUp", 0.4f, Run({784, 1175}, 0.06f, 0.18f)},
        {"RankDown", 0.35f, Run({587, 440}, 0.07f, 0.18f)},
        {"ResultFirst", 0.45f, Run({523, 659, 784, 1047, 784, 1047, 1319}, 0.11f, 0.7f)},
        {"ResultPodium", 0.45f, Run({523, 659, 784, 1047}, 0.11f, 0.6f)},
        {"ResultMid", 0.5f, Run({523, 659, 587}, 0.12f, 0.45f)},
        {"ResultLast", 0.5f, Run({440, 415, 392, 330}, 0.16f, 0.4f, Wave::Sine)},
        {"Champion", 0.7f, Run({523, 523, 523, 784, 659, 784, 1047, 1319, 1568}, 0.12f, 0.9f) + Stretch(Boom, 1, 1)},
        // The menus.
        {"CoinTick", 0.35f, Run({1976, 2637}, 0.03f, 0.1f)},
        {"Badge", 0.5f, Run({880, 1109, 1319, 1760}, 0.06f, 0.4f)},
        {"Click", 0.3f, Tone(Wave::Sine, 900, 620, 0.045f) + Air(3000, 2000, 0.015f, 0.3f, 0.001f)},
    };
    AddElements(effects);
    AddRides(effects);
    AddCoach(effects);
    return effects;
}
}

std::span<const Effect> Effects()
{
    static const auto effects = MakeEffects();
    return effects;
}
