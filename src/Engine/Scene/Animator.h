#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Scene/Object.h"

namespace Tornik
{
class Renderer;

// How the bones of a rig move over a time: keys for each bone, by its name. What a clip says nothing about stays as the
// rig was built.
struct AnimationClip
{
    struct Key
    {
        float Time = 0; // seconds
        Quaternion Rotation = {};
        Vec3 Position = {}; // local; counts when the track has positions
        Vec3 Scale = Vec3::One();
    };
    struct Track
    {
        std::string Bone;
        std::vector<Key> Keys = {}; // in order of time
        bool HasPositions = false;
        bool HasScales = false;
    };

    std::string Name;
    float Seconds = 1;
    bool Loops = true;
    std::vector<Track> Tracks = {};
};
using AnimationClipPtr = std::shared_ptr<const AnimationClip>;

// A state's name in short. The same everywhere, also in tables made by the compiler.
struct AnimationState
{
    std::uint32_t Hash = 0;

    constexpr AnimationState() = default;
    constexpr AnimationState(std::string_view name) : Hash(2166136261u)
    {
        for (const char c : name)
            Hash = (Hash ^ static_cast<std::uint8_t>(c)) * 16777619u;
    }
    constexpr AnimationState(const char* name) : AnimationState(std::string_view(name)) {}
    constexpr bool operator==(const AnimationState&) const = default;
};

// Poses the bones below its object. Each layer plays one state at a time and fades over to the next; higher layers go
// over lower ones by their weight. Bones are posed after Frame and before LateFrame, from the clip anew in every frame.
class Animator final : public Component
{
public:
    // What the rig can do: states by name, each a clip, or two that blend by a value: Run from a jog to a sprint by
    // "Speed".
    struct State
    {
        std::string Name;
        AnimationClipPtr Clip;
        AnimationClipPtr Other = nullptr; // at 1 of the value
        std::string BlendsBy = {};
        float Speed = 1;
    };
    explicit Animator(std::vector<State> states, int layers = 1);
    // From a file of the assets, one state for each clip in it; read once:
    //
    //     <clip name="Run" seconds="0.6">
    //       <bone name="thigh.L" turn="0 30 0 0; 0.3 -30 0 0; 0.6 30 0 0" move="0 0 0.4 0; 0.3 0 0.45 0"/>
    //       <bone name="spine" scale="0 1 1 1; 0.3 1.1 0.9 1.1; 0.6 1 1 1"/>
    //     </clip>
    //
    // Keys are a time and three numbers: degrees, metres within the parent, or scales. loops="no" stops at the end;
    // with="Sprint" by="Speed" blends towards another clip of the file.
    [[nodiscard]] static const std::vector<State>& ReadStates(const std::string& file);

    float PlaybackSpeed = 1;
    bool SleepsUnseen = false; // leaves the bones alone while no renderer below is seen; the time goes on

    [[nodiscard]] int LayerCount() const { return static_cast<int>(_layers.size()); }
    void SetLayerWeight(int layer, float weight); // the lowest always counts whole

    // An unknown state changes nothing.
    void Play(AnimationState state, int layer = 0, float normalizedTime = 0); // at once
    void PlayAt(AnimationState state, int layer, float seconds);
    void CrossFade(AnimationState state, float fadeSeconds, int layer = 0, float offsetSeconds = 0);
    void SetValue(std::string_view name, float value);
    [[nodiscard]] bool Has(AnimationState state) const;

    // Times count clips: 1.5 is in the middle of the second round.
    struct Status
    {
        AnimationState Current;
        float CurrentTime = 0;
        AnimationState Next; // fades in, when IsFading
        float NextTime = 0;
        bool IsFading = false;
    };
    [[nodiscard]] Status GetStatus(int layer = 0) const;

    void Update(float seconds); // poses the bones now; 0 shows what was just asked for
    // Whether the bones stand as the clips have them, to be bent further in this frame. Not while it sleeps.
    [[nodiscard]] bool IsPosed() const { return _isPosed; }

    void Enabled() override;
    void Disabled() override;

private:
    friend class SceneLoop;

    struct Placing
    {
        Quaternion Rotation;
        Vec3 Position;
        Vec3 Scale = Vec3::One();
    };
    struct Bone
    {
        Ref<Object> Of;
        Placing Rest;          // as the rig was built
        bool IsScaled = false; // by some clip
    };
    struct Playing
    {
        int State = -1;    // none
        float Seconds = 0; // into the clip, rounds and all
    };
    using BonePoses = std::vector<std::optional<Placing>>; // none for a bone that is left alone
    struct Layer
    {
        Playing Current;
        Playing Next;
        float Fade = 0;        // seconds so far
        float FadeSeconds = 0; // 0: none is fading in
        float Weight = 0;
        BonePoses Shown;  // the last pose
        BonePoses Frozen; // what a fade starts from that came into another one; else empty
    };
    struct Value
    {
        std::string Name;
        float Amount = 0;
    };

    static void PoseAll();
    [[nodiscard]] int IndexOf(AnimationState state) const;
    [[nodiscard]] float ValueOf(const std::string& name) const;
    [[nodiscard]] float NormalizedTime(const Playing& playing) const;
    void Begin(Layer& layer, int state, float seconds);
    void FindBones();
    [[nodiscard]] bool IsSeen();
    void Advance(float seconds);
    void Pose();
    [[nodiscard]] static Placing Mix(const Placing& a, const Placing& b, float share);
    // None when the state or the layer doesn't move the bone.
    [[nodiscard]] std::optional<Placing> Sample(const Playing& playing, std::size_t bone) const;
    [[nodiscard]] std::optional<Placing> Sample(const Layer& layer, std::size_t bone) const;

    std::vector<State> _states;
    std::vector<Layer> _layers;
    std::vector<Value> _values;
    std::vector<Bone> _bones;
    // Of each state, by bone: the track of its clip and that of the other one; none where they have none.
    std::vector<std::vector<std::array<const AnimationClip::Track*, 2>>> _tracks;
    std::vector<Ref<Renderer>> _renderers;
    bool _isPosed = false;
};
}
