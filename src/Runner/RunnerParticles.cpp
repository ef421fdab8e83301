/*
 * Builds the ten particle systems of a runner from one table and recolours them on demand. Make
 * walks the table, hangs one child object per row below a common "Particles" object and stores
 * each system in the member that its row names; the speed lines then get settings of their own.
 * The alpha of a system's colours holds an atlas cell instead of opacity, so SetColors and
 * EmitColored carry that alpha over to the new colours.
 */
#include "Runner/RunnerParticles.h"

#include "Runner/SlimeShapes.h"
#include "Runner/Vfx/ToonAtlas.h"

namespace Tornik::Runner
{
namespace
{
using Facing = ParticleSettings::Facing;

struct Kind
{
    // A pointer to member lets the loop in Make fill the right field without a switch. A field
    // that no row names stays null.
    ParticleSystem* RunnerParticles::*Member;
    const char* Name;
    VfxCell Cell;
    Color From;
    Color To;
    Range Size;  // metres
    Range Life;  // seconds
    Range Speed; // metres a second
    float Gravity;
    float Angle;  // degrees to each side, of the way up
    float Height; // above the feet, metres
};
constexpr Color Hex(std::uint32_t rgb)
{
    return Color::FromHex(rgb);
}
const Kind Kinds[] = {
    {&RunnerParticles::LandDust,
     "LandDust",
     VfxCell::Smoke,
     Hex(0xFFFFFF),
     Hex(0xF6E2BE),
     {0.28f, 0.55f},
     {0.28f, 0.5f},
     {1.4f, 3.6f},
     0.05f,
     84,
     0.05f},
    {&RunnerParticles::RunDust,
     "RunDust",
     VfxCell::Glow,
     Hex(0xFFFFFF),
     Hex(0xF6E2BE),
     {0.22f, 0.44f},
     {0.25f, 0.45f},
     {0.4f, 1.3f},
     -0.05f,
     50,
     0.08f},
    {&RunnerParticles::SpeedLines,
     "SpeedLines",
     VfxCell::Streak,
     Hex(0xFFFFFF),
     Hex(0xDDF4FF),
     {0.1f, 0.16f},
     {0.16f, 0.26f},
     {5, 9},
     0,
     3,
     0.7f},
    {&RunnerParticles::Sparkle,
     "Sparkle",
     VfxCell::Sparkle,
     Hex(0xFFE27A),
     Hex(0xFFFFFF),
     {0.16f, 0.42f},
     {0.35f, 0.6f},
     {1, 3.4f},
     0.1f,
     90,
     0.7f},
    {&RunnerParticles::TransformPop,
     "TransformPop",
     VfxCell::Smoke,
     Hex(0xFFFFFF),
     Hex(0xFFFFFF),
     {0.25f, 0.5f},
     {0.3f, 0.55f},
     {1.5f, 4},
     0,
     170,
     0.6f},
    {&RunnerParticles::Stars,
     "Stars",
     VfxCell::Star,
     Hex(0xFFE27A),
     Hex(0xFFB020),
     {0.16f, 0.32f},
     {0.4f, 0.7f},
     {2.5f, 5},
     0.9f,
     75,
     0.9f},
    {&RunnerParticles::Confetti,
     "Confetti",
     VfxCell::Chip,
     Hex(0xFFFFFF),
     Hex(0xFFFFFF),
     {0.1f, 0.2f},
     {1.2f, 2.2f},
     {4, 8.5f},
     0.55f,
     42,
     1.2f},
    {&RunnerParticles::UseBurst,
     "UseBurst",
     VfxCell::Star,
     Hex(0xFFFFFF),
     Hex(0xFFE27A),
     {0.12f, 0.26f},
     {0.3f, 0.5f},
     {2, 4.5f},
     0.2f,
     170,
     0.7f},
    {&RunnerParticles::Zap,
     "Zap",
     VfxCell::Bolt,
     Hex(0xFFFFFF),
     Hex(0x9AF5FF),
     {0.2f, 0.42f},
     {0.18f, 0.35f},
     {2.5f, 6},
     0,
     170,
     0.7f},
    {&RunnerParticles::Splash,
     "Splash",
     VfxCell::Drop,
     Hex(0xDDF4FF),
     Hex(0x4FB8F5),
     {0.14f, 0.3f},
     {0.4f, 0.7f},
     {3, 6.5f},
     1.2f,
     40,
     0.1f},
};

// Which picture a particle shows travels where others have their opacity.
Color Celled(Color color, VfxCell cell)
{
    // Cell 3 becomes alpha 3/255. From and To get the same value, so the cell doesn't change while
    // the colour runs from one to the other.
    return color.WithAlpha(static_cast<float>(cell) / 255);
}

ParticleSystem& MakeOne(Object& parent, const Kind& kind)
{
    Object& object = parent.AddChild(kind.Name);
    // Kind counts heights from the feet, but the runner's origin lies HalfHeight above them, hence
    // the subtraction.
    object.SetLocalPosition({0, kind.Height - SlimeShapes::HalfHeight, -0.1f});
    auto& system = object.Add<ParticleSystem>(ToonAtlas::SpriteMaterial());
    ParticleSettings& settings = system.Settings;
    settings.Lifetime = kind.Life;
    settings.Speed = kind.Speed;
    settings.Size = kind.Size;
    settings.Rotation = {0, 360};
    settings.Spin = {-160, 160};
    settings.From = Celled(kind.From, kind.Cell);
    settings.To = Celled(kind.To, kind.Cell);
    settings.Gravity = kind.Gravity;
    settings.InWorld = true;
    settings.Capacity = 128;
    settings.Shape.Angle = kind.Angle;
    settings.Shape.Radius = 0.2f;
    // A particle of 0.4 m starts at 0.24 m, is full after a quarter of its life and ends at 0.14
    // m.
    settings.SizeOver = {{0, 0.6f}, {0.25f, 1}, {1, 0.35f}};
    return system;
}
}

RunnerParticles RunnerParticles::Make(Object& runner)
{
    Object& parent = runner.AddChild("Particles");
    RunnerParticles particles;
    for (const Kind& kind : Kinds)
        particles.*kind.Member = &MakeOne(parent, kind);

    // These fly by the runner, against its way.
    ParticleSettings& lines = particles.SpeedLines->Settings;
    lines.Faces = Facing::Flight;
    lines.Stretch = 6;
    // Takes back the random turn and spin from MakeOne, which would set the streaks askew to their
    // flight.
    lines.Rotation = lines.Spin = 0;
    // Replaces the whole shape, so the Angle and Radius that MakeOne set no longer hold for these
    // lines.
    lines.Shape = {.Is = ParticleShape::Kind::Box, .Size = {1.2f, 1.3f, 0.8f}, .Rotation = {0, -90, 0}};
    return particles;
}

void RunnerParticles::SetColors(ParticleSystem& system, Color from, Color to)
{
    // Read before From is overwritten. The alpha of the colours passed in is dropped.
    const float cell = system.Settings.From.A;
    system.Settings.From = from.WithAlpha(cell);
    system.Settings.To = to.WithAlpha(cell);
}

void RunnerParticles::EmitColored(ParticleSystem& system, Color color, int count)
{
    ParticleSystem::Start start;
    // The colour goes with this one burst; Settings stay as they are for later ones.
    start.Color = ToColor32(color.WithAlpha(system.Settings.From.A));
    system.Emit(start, count);
}
}
