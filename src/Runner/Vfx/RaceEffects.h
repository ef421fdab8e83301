/*
 * Holds a list of bursts for each thing that can happen to a runner, in two sets: plain names for
 * the classic look, names with Toon for the other. The struct has no logic of its own; whoever
 * plays an effect picks the field that fits the look. One filled, constant object serves the whole
 * game through OfTheGame.
 */
#pragma once

#include "Runner/Vfx/VfxBurst.h"

namespace Tornik::Runner
{
// What is played for all that happens to runners. An effect that is empty plays nothing.
struct RaceEffects
{
    // Of the classic look.
    EffectDefinition Hit;
    EffectDefinition HitAbility;
    // Explosion, Freeze and Thaw have no toon field of the same name, so the two sets can't be
    // matched by name alone.
    EffectDefinition Explosion;
    EffectDefinition BalloonPop;
    EffectDefinition ShieldAbsorb;
    EffectDefinition WallBreak;
    EffectDefinition SpringLaunch;
    EffectDefinition Freeze;
    EffectDefinition Thaw;
    EffectDefinition Ignite;
    EffectDefinition Burn;
    EffectDefinition Smolder;

    // Of the toon look.
    EffectDefinition ToonHit;
    EffectDefinition ToonHitAbility;
    EffectDefinition ToonBalloonPop;
    EffectDefinition ToonFormPoof;
    EffectDefinition ToonMissile;
    EffectDefinition ToonZap;
    EffectDefinition ToonAsh;
    EffectDefinition ToonIgnite;
    EffectDefinition ToonBurn;
    EffectDefinition ToonSmolder;
    EffectDefinition ToonRespawn;
    EffectDefinition ToonSplash;
    EffectDefinition ToonHitWater;
    EffectDefinition ToonHitPoison;
    EffectDefinition ToonHitIce;
    EffectDefinition ToonHitStone;
    EffectDefinition ToonHitWind;
    EffectDefinition ToonHitShadow;
    EffectDefinition ToonHitMetal;
    EffectDefinition ToonHitNature;
    EffectDefinition ToonDrip;
    EffectDefinition ToonBubble;
    EffectDefinition ToonIceShatter;
    EffectDefinition ToonPopBack;
    // This one and the next three, like ToonDrip and ToonBubble, are one burst of one particle, so
    // a stream of them takes repeated plays.
    EffectDefinition ToonGust;
    EffectDefinition ToonWisp;
    EffectDefinition ToonBoltDrop;
    EffectDefinition ToonLeafFall;
    EffectDefinition ToonShieldAbsorb;
    EffectDefinition ToonWallBreak;
    EffectDefinition ToonSpringLaunch;
    EffectDefinition ToonOilSlip;
    EffectDefinition ToonBonk;
    EffectDefinition ToonOuch;
    EffectDefinition ToonSlice;
    EffectDefinition ToonDoorIn;
    EffectDefinition ToonDoorOut;
    EffectDefinition ToonWindLaunch;
    EffectDefinition ToonWindLand;
    EffectDefinition ToonMirrorShatter;
    EffectDefinition ToonMirrorCopy;

    // A new field also needs its bursts in RaceEffects.cpp; without them it compiles, but stays
    // empty.
    [[nodiscard]] static const RaceEffects& OfTheGame();
};
}
