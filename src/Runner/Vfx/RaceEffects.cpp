/*
 * Builds the list of bursts for each effect of the race, once for the classic look and once for
 * the toon look. Small builders turn a size, a speed and a count into a whole VfxBurst, with fixed
 * factors for the spread of sizes, speeds and lives. MakeClassic and Make put these bursts
 * together into the fields of one RaceEffects. OfTheGame runs Make at its first call and then
 * hands out the same constant object.
 */
#include "Runner/Vfx/RaceEffects.h"

namespace Tornik::Runner
{
namespace
{
using Shape = ToonShape;
using Ramp = ToonRamp;

// What effects are made of: a flash, clouds around it, bits that fly off and fall, and a mark on the ground.

VfxBurst Flash(Ramp ramp, float size, Shape shape = Shape::Star)
{
    // Count and Speed keep their defaults of 1 and 0, so a flash is one picture that stays in
    // place. A size of 1.5 gives 1.35 to 1.65 metres. Star is the first picture of a moving one;
    // StarB to StarD are not, as IsFlipbook accepts only the first of each four.
    return {.Channel = VfxChannel::ToonFlash,
            .Size = {size * 0.9f, size * 1.1f},
            .Life = {0.16f, 0.22f},
            .Shape = shape,
            .Ramp = ramp};
}
// A flash in the shape of a ring. Everything but the shape and the life comes from Flash, so a
// change there changes waves too.
VfxBurst Wave(Ramp ramp, float size)
{
    VfxBurst wave = Flash(ramp, size, Shape::Ring);
    // One number instead of a range: each wave lasts 0.26 seconds, a little longer than the
    // longest flash at 0.22.
    wave.Life = 0.26f;
    return wave;
}
// Round puffs that drift apart. The default spread of 180 degrees to both sides covers all
// directions; callers pass less to send them one way.
VfxBurst Clouds(Ramp ramp, int count, float speed, float size, float spread = 180)
{
    // The slowest cloud has half the given speed, so 2.2 gives 1.1 to 2.2 metres a second and the
    // puffs don't form a clean circle. Four variants from Billow on are Billow to BillowD.
    return {.Channel = VfxChannel::ToonBillow,
            .Count = count,
            .Speed = {speed * 0.5f, speed},
            .Size = {size * 0.9f, size * 1.5f},
            .Life = {0.3f, 0.55f},
            .Spread = spread,
            .Spin = 50,
            .Jitter = 0.15f,
            .Shape = Shape::Billow,
            .Variants = 4,
            .Ramp = ramp};
}
// Solid pieces that are thrown up whatever the direction of the effect. The variants are pictures
// that follow shape in ToonShape, so that many must belong together there: Chunk has 3, Nut goes
// on to Gear, and Leaf to LeafB, which is the last.
VfxBurst Bits(Shape shape, int variants, Ramp ramp, int count, float speed, float size, float spread = 75)
{
    // The given speed is the upper end, but the given size is below the lower one: a size of 0.3
    // gives 0.33 to 0.54 metres.
    return {.Channel = VfxChannel::ToonDebris,
            .Count = count,
            .Speed = {speed * 0.6f, speed},
            .Size = {size * 1.1f, size * 1.8f},
            .Life = {0.45f, 0.75f},
            .Spread = spread,
            .Spin = 420,
            .Jitter = 0.15f,
            .Shape = shape,
            .Variants = variants,
            .Ramp = ramp,
            .Upward = true};
}
// In one place, slowly: what a runner gives off for a while.
VfxBurst Whiff(Shape shape, int variants, Ramp ramp, int count, float speed, float size)
{
    // Life, count and the factors for size and speed stay those of Bits; only the cone is
    // narrower, 40 degrees instead of 75.
    VfxBurst whiff = Bits(shape, variants, ramp, count, speed, size, 40);
    // Bits has set the debris channel, so it has to be replaced after the call, as do the spin,
    // the jitter and the direction below.
    whiff.Channel = VfxChannel::ToonBillow;
    whiff.Spin = 30;
    // Three times the jitter of Bits, since a single particle a time would otherwise start at
    // nearly the same spot.
    whiff.Jitter = 0.45f;
    // Without this the particles would go up like debris instead of following the direction of the
    // effect.
    whiff.Upward = false;
    return whiff;
}
// Thin streaks from the sheet. Their size and life are the same for all callers; only colour,
// count, speed and spread differ.
VfxBurst Sparks(Color color, int count, float speed, float spread = 180)
{
    // Upright keeps the streaks from being turned by chance, unlike the other builders here, which
    // leave that flag off.
    return {.Channel = VfxChannel::Spark,
            .Cell = VfxCell::Streak,
            .Count = count,
            .Speed = {speed * 0.6f, speed},
            .Size = {0.2f, 0.34f},
            .Life = {0.2f, 0.35f},
            .Spread = spread,
            .Color = color,
            .Upright = true};
}
// Small lights that float off slowly. The lower speed is fixed at 0.3, so the given speed has to
// be above that for the range to be in order; the callers pass 1.6 to 2.2.
VfxBurst Twinkles(Color color, int count, float speed)
{
    return {.Channel = VfxChannel::Glow,
            .Cell = VfxCell::Sparkle,
            .Count = count,
            .Speed = {0.3f, speed},
            .Size = {0.2f, 0.45f},
            .Life = {0.3f, 0.55f},
            .Spread = 180,
            .Color = color,
            .Jitter = 0.4f};
}
// Pictures of the sheet, for the classic look. Light stays where it is, puffs rise, chunks fall.
VfxBurst Light(VfxCell cell, Color color, float size)
{
    // As in Flash, one particle without speed. What differs is the source: a cell of the sheet and
    // a colour, not a shape and a ramp.
    return {.Channel = VfxChannel::Glow,
            .Cell = cell,
            .Size = {size * 0.9f, size * 1.1f},
            .Life = {0.18f, 0.26f},
            .Color = color};
}
VfxBurst Puffs(VfxCell cell, Color color, int count, float speed, float size)
{
    return {.Channel = VfxChannel::Puff,
            .Cell = cell,
            .Count = count,
            .Speed = {speed * 0.4f, speed},
            .Size = {size * 0.7f, size * 1.2f},
            .Life = {0.35f, 0.6f},
            .Spread = 180,
            .Color = color,
            .Spin = 60,
            .Jitter = 0.2f};
}
// The counterpart of Bits for the sheet: also thrown up whatever the effect's direction, and with
// the same life, but each chunk is of one cell, without variants.
VfxBurst Chunks(VfxCell cell, Color color, int count, float speed, float size)
{
    return {.Channel = VfxChannel::Chunk,
            .Cell = cell,
            .Count = count,
            .Speed = {speed * 0.5f, speed},
            .Size = {size * 0.7f, size * 1.3f},
            .Life = {0.45f, 0.75f},
            .Spread = 80,
            .Color = color,
            .Spin = 360,
            .Jitter = 0.2f,
            .Upward = true};
}
VfxBurst Mark(Shape shape, Ramp ramp, float size)
{
    return {.Channel = VfxChannel::ToonDecal,
            .Size = size,
            .Life = 1.4f,
            .Offset = {0, -0.5f, 0.6f},
            .Shape = shape,
            .Ramp = ramp};
}

// These colours go to the bursts from the sheet, whose pictures are white. Toon effects use them
// only for sparks and twinkles; their other bursts take a ToonRamp, so Dust here and Ramp::Dust
// are two separate settings.
constexpr Color Yellow = Color::FromHex(0xFFE27A);
constexpr Color Cyan = Color::FromHex(0x9AF5FF);
constexpr Color Red = Color::FromHex(0xFF7A5A);
constexpr Color Orange = Color::FromHex(0xFF9A2E);
constexpr Color Frost = Color::FromHex(0xC8F2FF);
constexpr Color Dust = Color::FromHex(0xFFEBC4);
constexpr Color Soot = Color::FromHex(0x57506A);
constexpr Color Brick = Color::FromHex(0xB98A6A);

// Wraps a finished burst and changes only its colour mode, from Fixed to Tint. The burst comes by
// value, so the builders can be nested inside it.
VfxBurst Tinted(VfxBurst burst)
{
    burst.ColorMode = VfxColorMode::Tint;
    return burst;
}

// For flames: their pictures have the tip at the top, and a turn by chance would lay them on their
// side. A spin set by the builder stays in the burst.
VfxBurst Upright(VfxBurst burst)
{
    burst.Upright = true;
    return burst;
}

// Fills the fields without Toon in their names and touches no others, so it doesn't matter whether
// it runs before or after the toon ones are set.
void MakeClassic(RaceEffects& e)
{
    using Cell = VfxCell;
    const Color white = Color::White();
    e.Hit = {Light(Cell::Glow, Yellow, 1.5f), Light(Cell::Star, white, 0.8f), Chunks(Cell::Star, Yellow, 6, 5, 0.3f),
             Sparks(Yellow, 8, 8)};
    // All but the ring are tinted; the ring stays white whatever the tint is.
    e.HitAbility = {Tinted(Light(Cell::Glow, white, 2)), Light(Cell::Ring, white, 2),
                    Tinted(Puffs(Cell::Smoke, white, 6, 2.6f, 0.5f)), Tinted(Sparks(white, 12, 10))};
    // Two sets of smoke of one size: the orange one flies at 1.6 to 4 metres a second, the dark
    // one at 0.88 to 2.2, so the dark one stays nearer to the middle.
    e.Explosion = {Light(Cell::Glow, Yellow, 2.8f), Puffs(Cell::Smoke, Orange, 10, 4, 0.9f),
                   Puffs(Cell::Smoke, Soot, 7, 2.2f, 0.9f), Chunks(Cell::Debris, Soot, 9, 8, 0.28f),
                   Sparks(Yellow, 14, 12)};
    e.BalloonPop = {Light(Cell::Ring, white, 1.7f), Chunks(Cell::Chip, Cyan, 12, 6, 0.26f)};
    e.ShieldAbsorb = {Light(Cell::Ring, Cyan, 2.4f), Chunks(Cell::Shard, Frost, 8, 5, 0.3f), Sparks(Cyan, 10, 8)};
    e.WallBreak = {Light(Cell::Glow, white, 1.8f), Chunks(Cell::Debris, Brick, 16, 8, 0.42f),
                   Puffs(Cell::Smoke, Dust, 8, 3, 0.8f)};
    // Sparks get a spread of 30 instead of 180, which makes a narrow jet along the effect's
    // direction.
    e.SpringLaunch = {Light(Cell::Ring, white, 1.6f), Puffs(Cell::Smoke, Dust, 6, 2.6f, 0.45f),
                      Sparks(Yellow, 8, 8, 30)};
    e.Freeze = {Light(Cell::Glow, Frost, 1.8f), Puffs(Cell::Ice, white, 10, 2, 0.4f),
                Puffs(Cell::Smoke, Frost, 5, 1.4f, 0.5f)};
    e.Thaw = {Chunks(Cell::Shard, Frost, 9, 5, 0.3f), Chunks(Cell::Drop, Cyan, 7, 4, 0.2f)};
    e.Ignite = {Light(Cell::Glow, Orange, 1.7f), Upright(Puffs(Cell::Flame, Orange, 8, 2.2f, 0.5f))};
    // Three flames a time. The yellow one is 0.18 to 0.31 metres and the orange ones are 0.29 to
    // 0.5, so the bright one is the smallest.
    e.Burn = {Upright(Puffs(Cell::Flame, Orange, 2, 1.2f, 0.42f)), Upright(Puffs(Cell::Flame, Yellow, 1, 1, 0.26f))};
    e.Smolder = {Puffs(Cell::Smoke, Soot, 6, 1.2f, 0.45f)};
}

// Starts with all lists empty. A field that gets no bursts here or in MakeClassic stays empty and
// plays nothing.
RaceEffects Make()
{
    RaceEffects e;
    MakeClassic(e);
    // Hits.
    e.ToonHit = {Flash(Ramp::FlashWarm, 1.5f), Clouds(Ramp::Dust, 5, 2.2f, 0.42f), Sparks(Yellow, 8, 8)};
    // Only clouds and sparks are tinted. The clouds use Ramp::Pure, which is white in all tones
    // and ages, so the ramp adds no colour of its own.
    e.ToonHitAbility = {Flash(Ramp::FlashWarm, 1.9f), Wave(Ramp::White, 2.2f),
                        Tinted(Clouds(Ramp::Pure, 6, 2.8f, 0.45f)), Tinted(Sparks(Yellow, 12, 10))};
    // Fire flies out faster than the dark smoke, 3.6 against 2 at most, and the scorch mark
    // outlives both.
    e.ToonMissile = {Flash(Ramp::FlashWarm, 2.6f),
                     Wave(Ramp::FlashWarm, 2.8f),
                     Clouds(Ramp::Fire, 9, 3.6f, 0.75f),
                     Clouds(Ramp::SmokeDark, 6, 2, 0.8f),
                     Bits(Shape::Ember, 1, Ramp::Ember, 8, 8, 0.18f),
                     Mark(Shape::Scorch, Ramp::Scorch, 1.9f)};
    // A spread of 170 sends the bolts nearly all round, where Bits would otherwise keep them
    // within 75 degrees of up.
    e.ToonZap = {Flash(Ramp::Electric, 2.2f), Bits(Shape::Bolt, 1, Ramp::Electric, 6, 5, 0.5f, 170),
                 Sparks(Cyan, 14, 10)};
    e.ToonBonk = {Flash(Ramp::White, 1.4f), Bits(Shape::Spark, 1, Ramp::FlashWarm, 5, 4, 0.34f)};
    e.ToonOuch = {Flash(Ramp::FlashWarm, 1.2f), Sparks(Red, 8, 7), Clouds(Ramp::Dust, 3, 1.5f, 0.3f)};
    e.ToonSlice = {Flash(Ramp::White, 2.4f, Shape::Slash), Sparks(Color::White(), 10, 9, 40)};
    e.ToonOilSlip = {Bits(Shape::GooDrop, 1, Ramp::Char, 6, 4, 0.2f), Clouds(Ramp::SmokeDark, 2, 1, 0.3f)};

    e.ToonHitWater = {Flash(Ramp::Water, 1.8f, Shape::GooSplat), Bits(Shape::GooDrop, 1, Ramp::Water, 10, 6, 0.24f),
                      Mark(Shape::Puddle, Ramp::Water, 1.6f)};
    e.ToonHitPoison = {Flash(Ramp::Goo, 1.6f, Shape::GooSplatB), Clouds(Ramp::Poison, 7, 1.8f, 0.55f),
                       Bits(Shape::Bubble, 1, Ramp::Goo, 5, 2.4f, 0.24f)};
    e.ToonHitIce = {Flash(Ramp::Ice, 1.7f), Bits(Shape::Shard, 1, Ramp::Ice, 9, 6, 0.34f),
                    Clouds(Ramp::Ice, 4, 1.6f, 0.4f)};
    // The 3 stands for Chunk, ChunkB and ChunkC; a fourth variant would be Ash.
    e.ToonHitStone = {Flash(Ramp::White, 1.5f), Bits(Shape::Chunk, 3, Ramp::Stone, 9, 6, 0.3f),
                      Clouds(Ramp::Dust, 6, 2.4f, 0.55f)};
    e.ToonHitWind = {Flash(Ramp::White, 2, Shape::Swirl), Clouds(Ramp::White, 5, 3, 0.4f),
                     Sparks(Color::White(), 8, 9)};
    e.ToonHitShadow = {Flash(Ramp::Shadow, 1.9f, Shape::SwirlB), Clouds(Ramp::Shadow, 8, 2, 0.5f)};
    e.ToonHitMetal = {Flash(Ramp::White, 1.5f), Bits(Shape::Nut, 2, Ramp::Metal, 8, 6, 0.28f), Sparks(Yellow, 10, 9)};
    e.ToonHitNature = {Flash(Ramp::Leaf, 1.5f), Bits(Shape::Leaf, 2, Ramp::Leaf, 10, 5, 0.34f)};

    // What a hit runner gives off.
    e.ToonDrip = {Whiff(Shape::GooDrop, 1, Ramp::Water, 1, 2.4f, 0.16f)};
    e.ToonBubble = {Whiff(Shape::Bubble, 1, Ramp::Goo, 1, 1.2f, 0.22f)};
    e.ToonWisp = {Whiff(Shape::Billow, 4, Ramp::Shadow, 1, 1.1f, 0.26f)};
    e.ToonGust = {Whiff(Shape::Streak, 1, Ramp::White, 1, 4, 0.5f)};
    // The one in this group that uses Bits for its single particle: a nut or gear is thrown up and
    // falls as debris, while the whiffs follow the effect's direction.
    e.ToonBoltDrop = {Bits(Shape::Nut, 2, Ramp::Metal, 1, 3, 0.24f)};
    e.ToonLeafFall = {Whiff(Shape::Leaf, 2, Ramp::Leaf, 1, 1.2f, 0.26f)};
    e.ToonIceShatter = {Flash(Ramp::Ice, 1.8f), Bits(Shape::Shard, 1, Ramp::Ice, 14, 7, 0.38f, 120)};
    e.ToonPopBack = {Wave(Ramp::White, 1.5f), Clouds(Ramp::Dust, 4, 1.8f, 0.32f)};

    // Forms, fire and the way back.
    e.ToonFormPoof = {Flash(Ramp::White, 1.5f), Clouds(Ramp::Smoke, 9, 2.4f, 0.62f), Twinkles(Yellow, 5, 1.6f)};
    // Both bursts are tinted and use the white ramp. ChunkC is the last of the chunks, hence a
    // single variant.
    e.ToonBalloonPop = {Tinted(Flash(Ramp::Pure, 1.7f)), Tinted(Bits(Shape::ChunkC, 1, Ramp::Pure, 8, 5, 0.24f, 170))};
    e.ToonAsh = {Clouds(Ramp::Ash, 6, 1.2f, 0.4f), Bits(Shape::Ash, 1, Ramp::Ash, 6, 2.4f, 0.4f),
                 Mark(Shape::Scorch, Ramp::Ash, 1.7f)}; // until they are back one sees where they are
    e.ToonIgnite = {Flash(Ramp::FlashWarm, 1.4f), Clouds(Ramp::Fire, 5, 2, 0.42f)};
    // One variant, because FlameB to FlameD are the later pictures of the moving flame and not
    // other flames.
    e.ToonBurn = {Upright(Whiff(Shape::Flame, 1, Ramp::Fire, 2, 1.6f, 0.42f))};
    e.ToonSmolder = {Clouds(Ramp::SmokeDark, 5, 1.1f, 0.38f, 40)};
    e.ToonRespawn = {Flash(Ramp::White, 1.8f), Wave(Ramp::White, 2), Twinkles(Cyan, 8, 2)};

    // Drops go up steeply within 35 degrees, foam spreads wider within 80. The rings are marks and
    // not waves, so they lie there for 1.4 seconds, a white one inside a wider one of water.
    e.ToonSplash = {Flash(Ramp::Water, 2.2f, Shape::GooSplat), Bits(Shape::GooDrop, 1, Ramp::Water, 14, 7, 0.26f, 35),
                    Clouds(Ramp::White, 8, 2.6f, 0.42f, 80), Mark(Shape::Ring, Ramp::White, 1.6f),
                    Mark(Shape::Ring, Ramp::Water, 2.6f)};

    // Things that runners do.
    e.ToonShieldAbsorb = {Wave(Ramp::Ice, 2.4f), Bits(Shape::Shard, 1, Ramp::Ice, 7, 5, 0.26f, 170),
                          Sparks(Cyan, 10, 8)};
    e.ToonWallBreak = {Flash(Ramp::White, 2), Bits(Shape::Chunk, 3, Ramp::Stone, 14, 8, 0.4f),
                       Clouds(Ramp::Dust, 8, 3, 0.7f)};
    e.ToonSpringLaunch = {Wave(Ramp::White, 1.6f), Clouds(Ramp::Dust, 6, 2.6f, 0.4f), Sparks(Yellow, 8, 8, 30)};

    // Doors, wind and mirrors.
    e.ToonDoorIn = {Flash(Ramp::Ice, 1.8f, Shape::Swirl), Wave(Ramp::Ice, 2), Sparks(Cyan, 10, 7)};
    // Only the flash takes the tint; the wave, clouds and sparks look the same for everyone.
    e.ToonDoorOut = {Tinted(Flash(Ramp::Pure, 1.9f)), Wave(Ramp::Ice, 2.4f), Clouds(Ramp::White, 6, 2.8f, 0.42f),
                     Sparks(Cyan, 14, 9)};
    e.ToonWindLaunch = {Flash(Ramp::White, 1.9f, Shape::Swirl), Clouds(Ramp::White, 7, 3.4f, 0.45f, 60)};
    e.ToonWindLand = {Wave(Ramp::White, 2), Clouds(Ramp::Dust, 7, 2.8f, 0.42f)};
    e.ToonMirrorShatter = {Flash(Ramp::Ice, 1.6f), Bits(Shape::Shard, 1, Ramp::Ice, 10, 5, 0.3f, 170)};
    e.ToonMirrorCopy = {Flash(Ramp::White, 1.5f), Twinkles(Cyan, 9, 2.2f)};
    return e;
}
}

const RaceEffects& RaceEffects::OfTheGame()
{
    // Made at the first call and kept until the program ends, so callers may hold on to the
    // reference.
    static const RaceEffects effects = Make();
    return effects;
}
}
