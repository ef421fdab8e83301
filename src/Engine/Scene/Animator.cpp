/*
 * Moves the bones of a rig by playing states on layers. Play, PlayAt and CrossFade only note what
 * a layer plays; Advance moves the times and ends fades, and Pose then samples the layers from the
 * lowest up, mixes them and writes the result to the bones. PoseAll does this for the enabled
 * animators, Update for one at once. The first Pose runs FindBones, which takes the rest pose and
 * fixes the bone order that the tracks and the kept poses share.
 */
#include "Engine/Scene/Animator.h"

#include <algorithm>
#include <cmath>

#include "Engine/Clock.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"

namespace Tornik
{
namespace
{
// Never destroyed, so that animators disabled while the program ends still find the list.
std::vector<Animator*>& All()
{
    static auto& all = *new std::vector<Animator*>;
    return all;
}

// Loops start over, the others stay at their end.
float TimeIn(const AnimationClip& clip, float seconds)
{
    if (clip.Seconds <= 0)
        return 0;
    // At 1.5 s a looping clip of 0.6 s has two rounds behind it and stands at 0.3 s. The floor
    // also brings negative times into the clip: -0.1 s becomes 0.5 s.
    return clip.Loops ? seconds - std::floor(seconds / clip.Seconds) * clip.Seconds
                      : std::clamp(seconds, 0.0f, clip.Seconds);
}
}

Animator::Animator(std::vector<State> states, int layers)
    : _states(std::move(states)), _layers(static_cast<std::size_t>(std::max(layers, 1)))
{
    // Layers above the lowest start with weight 0 and no state, so they don't show until they are
    // given both.
    _layers.front().Weight = 1;
    if (!_states.empty())
        _layers.front().Current.State = 0;
}

void Animator::Enabled()
{
    All().push_back(this);
}
void Animator::Disabled()
{
    std::erase(All(), this);
}

void Animator::PoseAll()
{
    const float seconds = Clock::Frame().GameDelta;
    // Nothing called in here may enable or disable an animator, as that would change the list
    // being walked.
    for (Animator* animator : All())
    {
        if (animator->Owner().Scene().IsBeingBuilt())
            continue;
        // Time moves before the question of being seen, so an animator that wakes up shows the
        // moment it would have reached anyway.
        animator->Advance(seconds);
        animator->_isPosed = !animator->SleepsUnseen || animator->IsSeen();
        if (animator->_isPosed)
            animator->Pose();
    }
}

// Compares hashes, not the names themselves; of two states with the same name the first is found.
int Animator::IndexOf(AnimationState state) const
{
    for (std::size_t i = 0; i < _states.size(); ++i)
        if (AnimationState(_states[i].Name) == state)
            return static_cast<int>(i);
    return -1;
}
bool Animator::Has(AnimationState state) const
{
    return IndexOf(state) >= 0;
}

void Animator::SetLayerWeight(int layer, float weight)
{
    if (layer > 0 && layer < LayerCount())
        _layers[static_cast<std::size_t>(layer)].Weight = Clamp01(weight);
}

void Animator::SetValue(std::string_view name, float value)
{
    const auto known = std::find_if(_values.begin(), _values.end(), [&](const Value& one) { return one.Name == name; });
    if (known == _values.end())
        _values.push_back({std::string(name), value});
    else
        known->Amount = value;
}

// A value that was never set counts as 0, which shows the state's own clip without the other.
float Animator::ValueOf(const std::string& name) const
{
    const auto known = std::find_if(_values.begin(), _values.end(), [&](const Value& one) { return one.Name == name; });
    return known == _values.end() ? 0 : known->Amount;
}

void Animator::Begin(Layer& layer, int state, float seconds)
{
    layer.Current = {state, seconds};
    // FadeSeconds of 0 is what marks a layer as not fading; Next may keep its old content, as it
    // isn't read then. Frozen has to go too, or Sample would take it instead of Current.
    layer.FadeSeconds = 0;
    layer.Frozen.clear();
}

void Animator::Play(AnimationState state, int layer, float normalizedTime)
{
    if (const int index = IndexOf(state); index >= 0)
        PlayAt(state, layer, normalizedTime * _states[static_cast<std::size_t>(index)].Clip->Seconds);
}

void Animator::PlayAt(AnimationState state, int layer, float seconds)
{
    if (const int index = IndexOf(state); index >= 0 && layer >= 0 && layer < LayerCount())
        Begin(_layers[static_cast<std::size_t>(layer)], index, seconds);
}

void Animator::CrossFade(AnimationState state, float fadeSeconds, int layer, float offsetSeconds)
{
    const int index = IndexOf(state);
    if (index < 0 || layer < 0 || layer >= LayerCount())
        return;
    Layer& on = _layers[static_cast<std::size_t>(layer)];
    // With no time to fade, or nothing to fade from, the state starts at once.
    if (fadeSeconds <= 0 || on.Current.State < 0)
    {
        Begin(on, index, offsetSeconds);
        return;
    }
    // A layer has room for two states only. A fade that comes into another one therefore starts
    // from the mix last shown, held still; going back to Current would make the bones jump. If the
    // layer was never posed, Shown is empty and the fade starts from Current after all.
    if (on.FadeSeconds > 0)
        on.Frozen = on.Shown;
    on.Next = {index, offsetSeconds};
    on.Fade = 0;
    on.FadeSeconds = fadeSeconds;
}

// Rounds are not taken off: 0.9 s into a clip of 0.6 s is 1.5. A clip that doesn't loop also goes
// on past 1, though its pose stays at the end.
float Animator::NormalizedTime(const Playing& playing) const
{
    if (playing.State < 0)
        return 0;
    const float length = _states[static_cast<std::size_t>(playing.State)].Clip->Seconds;
    return length > 0 ? playing.Seconds / length : 0;
}

Animator::Status Animator::GetStatus(int layer) const
{
    Status status;
    if (layer < 0 || layer >= LayerCount())
        return status;
    const Layer& of = _layers[static_cast<std::size_t>(layer)];
    const auto nameOf = [&](const Playing& playing)
    {
        return playing.State < 0 ? AnimationState()
                                 : AnimationState(_states[static_cast<std::size_t>(playing.State)].Name);
    };
    // During a fade, Current is still the state being left; the new one takes its place once the
    // fade is over.
    status.Current = nameOf(of.Current);
    status.CurrentTime = NormalizedTime(of.Current);
    status.IsFading = of.FadeSeconds > 0;
    if (status.IsFading)
    {
        status.Next = nameOf(of.Next);
        status.NextTime = NormalizedTime(of.Next);
    }
    return status;
}

// Poses even when SleepsUnseen is set and nothing is seen.
void Animator::Update(float seconds)
{
    Advance(seconds);
    Pose();
    _isPosed = true;
}

void Animator::Advance(float seconds)
{
    // This scales the fades as well: at a PlaybackSpeed of 2, a fade of 0.4 s is over after 0.2 s.
    // The Speed of a state counts for its own time only.
    seconds *= PlaybackSpeed;
    const auto move = [&](Playing& playing)
    {
        if (playing.State >= 0)
            playing.Seconds += seconds * _states[static_cast<std::size_t>(playing.State)].Speed;
    };
    for (Layer& layer : _layers)
    {
        move(layer.Current);
        if (layer.FadeSeconds <= 0)
            continue;
        move(layer.Next);
        layer.Fade += seconds;
        // The new state keeps the time it gathered while fading in, so its clip runs on without a
        // jump.
        if (layer.Fade >= layer.FadeSeconds)
            Begin(layer, layer.Next.State, layer.Next.Seconds);
    }
}

bool Animator::IsSeen()
{
    // The renderers are kept between calls and looked up again when one of them is gone or none
    // was found. With none at all, the animator counts as unseen.
    if (std::any_of(_renderers.begin(), _renderers.end(), [](const auto& renderer) { return !renderer; }) ||
        _renderers.empty())
    {
        _renderers.clear();
        for (Renderer* renderer : Owner().GetAllBelow<Renderer>(Object::Which::All))
            _renderers.emplace_back(renderer);
    }
    return std::any_of(_renderers.begin(), _renderers.end(),
                       [](const auto& renderer) { return renderer->WasVisible(); });
}

// At the first pose: the bones stand as the rig was built.
void Animator::FindBones()
{
    // Names and _bones grow together, so an index means the same bone in both, and later in
    // _tracks and the poses of the layers. Tracks for bones the rig doesn't have are left out.
    std::vector<std::string> names;
    const auto trackOf = [](const AnimationClipPtr& clip, const std::string& bone) -> const AnimationClip::Track*
    {
        if (!clip)
            return nullptr;
        const auto track =
            std::find_if(clip->Tracks.begin(), clip->Tracks.end(), [&](const auto& one) { return one.Bone == bone; });
        // A track without keys counts as none, because Sample takes its first or last key without
        // asking.
        return track == clip->Tracks.end() || track->Keys.empty() ? nullptr : &*track;
    };
    for (const State& state : _states)
        for (const auto& clip : {state.Clip, state.Other})
            if (clip)
                for (const auto& track : clip->Tracks)
                    if (std::find(names.begin(), names.end(), track.Bone) == names.end())
                        if (Object* bone = Owner().Find(track.Bone))
                        {
                            names.push_back(track.Bone);
                            _bones.push_back(
                                {bone, {bone->LocalRotation(), bone->LocalPosition(), bone->LocalScale()}});
                        }
    for (const State& state : _states)
    {
        // One row for each state, even without bones, so an empty _tracks tells Pose that this
        // hasn't run. The pointers lead into clips that _states keeps alive.
        auto& tracks = _tracks.emplace_back();
        for (std::size_t i = 0; i < names.size(); ++i)
        {
            tracks.push_back({trackOf(state.Clip, names[i]), trackOf(state.Other, names[i])});
            for (const auto* track : tracks.back())
                _bones[i].IsScaled |= track && track->HasScales;
        }
    }
}

std::optional<Animator::Placing> Animator::Sample(const Playing& playing, std::size_t bone) const
{
    if (playing.State < 0)
        return {};
    const State& state = _states[static_cast<std::size_t>(playing.State)];
    const auto& tracks = _tracks[static_cast<std::size_t>(playing.State)][bone];
    const auto at = [&](const AnimationClip& clip, const AnimationClip::Track& track, float seconds)
    {
        const auto& keys = track.Keys;
        const float time = TimeIn(clip, seconds);
        // Finds the first key after the time. With keys at 0, 0.3 and 0.6, a time of 0.45 lies
        // between the second and third with a share of 0.5. Before the first key or from the last
        // one on, a and b are the same key.
        const auto next =
            std::upper_bound(keys.begin(), keys.end(), time,
                             [](float moment, const AnimationClip::Key& key) { return moment < key.Time; });
        const auto& b = next == keys.end() ? keys.back() : *next;
        const auto& a = next == keys.begin() ? keys.front() : *std::prev(next);
        const float share = InverseLerp(a.Time, b.Time, time);
        return Placing{Slerp(a.Rotation, b.Rotation, share),
                       track.HasPositions ? Lerp(a.Position, b.Position, share) : _bones[bone].Rest.Position,
                       track.HasScales ? Lerp(a.Scale, b.Scale, share) : _bones[bone].Rest.Scale};
    };
    // None differs from the rest pose: it lets the layers below show through. If just one of the
    // two clips has a track, the rest pose stands in for the other.
    if (!tracks[0] && !tracks[1])
        return {};
    const Placing own = tracks[0] ? at(*state.Clip, *tracks[0], playing.Seconds) : _bones[bone].Rest;
    const float share = state.Other ? Clamp01(ValueOf(state.BlendsBy)) : 0;
    if (share <= 0)
        return own;
    // Both clips count their rounds together, however long each is.
    const float seconds = NormalizedTime(playing) * state.Other->Seconds;
    return Mix(own, tracks[1] ? at(*state.Other, *tracks[1], seconds) : _bones[bone].Rest, share);
}

std::optional<Animator::Placing> Animator::Sample(const Layer& layer, std::size_t bone) const
{
    const auto from = layer.Frozen.empty() ? Sample(layer.Current, bone) : layer.Frozen[bone];
    if (layer.FadeSeconds <= 0)
        return from;
    const auto to = Sample(layer.Next, bone);
    if (!from && !to)
        return {};
    const Placing& rest = _bones[bone].Rest;
    // A bone moved by only one side fades from or to its rest pose. After 0.1 s of a 0.4 s fade
    // the share is 0.25; FadeSeconds is above 0 here, so the division holds.
    return Mix(from.value_or(rest), to.value_or(rest), layer.Fade / layer.FadeSeconds);
}

Animator::Placing Animator::Mix(const Placing& a, const Placing& b, float share)
{
    return {Slerp(a.Rotation, b.Rotation, share), Lerp(a.Position, b.Position, share), Lerp(a.Scale, b.Scale, share)};
}

void Animator::Pose()
{
    if (_tracks.empty())
        FindBones();
    for (std::size_t i = 0; i < _bones.size(); ++i)
    {
        Object* bone = _bones[i].Of.Get();
        if (!bone)
            continue;
        // Starts from the rest pose and not from where the bone stands, so that nothing adds up
        // from frame to frame.
        Placing pose = _bones[i].Rest;
        for (Layer& layer : _layers)
        {
            if (layer.Weight <= 0)
                continue;
            // The number of bones is known only after FindBones. What is kept here is the layer's
            // own pose before its weight, for CrossFade to freeze.
            layer.Shown.resize(_bones.size());
            layer.Shown[i] = Sample(layer, i);
            // A layer of weight 0.5 pulls the bone halfway from what the lower layers made of it
            // to its own pose.
            if (layer.Shown[i])
                pose = Mix(pose, *layer.Shown[i], layer.Weight);
        }
        bone->SetLocalRotation(pose.Rotation);
        bone->SetLocalPosition(pose.Position);
        // A bone that no clip scales keeps whatever scale it was given elsewhere.
        if (_bones[i].IsScaled)
            bone->SetLocalScale(pose.Scale);
    }
}
}
