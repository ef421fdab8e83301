/*
 * Turns an XML file of animation clips into the states an Animator plays. ReadStates answers from
 * a cache by file name and calls ReadFile on a miss. ReadFile builds the clips first, with
 * ReadTrack and ReadKeys turning the text of a bone into keys, and then makes the states that
 * point at them.
 */
#include <algorithm>
#include <array>
#include <charconv>
#include <map>
#include <pugixml.hpp>

#include "Base/Errors.h"
#include "Engine/Assets.h"
#include "Engine/Scene/Animator.h"

namespace Tornik
{
namespace
{
// "0 30 0 0; 0.3 -30 0 0". There is half a megabyte of it.
std::map<float, Vec3> ReadKeys(std::string_view text)
{
    std::map<float, Vec3> keys;
    std::array<double, 4> numbers{};
    std::size_t count = 0; // of this key
    const char* const end = text.data() + text.size();
    for (const char* at = text.data();; ++at)
    {
        // Whatever isn't a number is skipped one character at a time: from_chars then stops where
        // it began, and max still moves on. The modulo keeps a fifth number inside the array.
        while (at != end && *at != ';')
        {
            const auto [stop, error] = std::from_chars(at, end, numbers[count % numbers.size()]);
            count += error == std::errc() ? 1 : 0;
            at = std::max(stop, at + 1);
        }
        // Only exactly four numbers make a key; the exchange also resets the count for the next
        // one. A key at the same time as an earlier one replaces it.
        if (std::exchange(count, 0) == numbers.size())
        {
            const auto [time, x, y, z] = numbers;
            keys[static_cast<float>(time)] = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
        }
        if (at == end)
            return keys;
    }
}

Vec3 At(const std::map<float, Vec3>& keys, float time)
{
    const auto next = keys.lower_bound(time);
    if (next == keys.end())
        return keys.rbegin()->second;
    if (next == keys.begin())
        return next->second;
    const auto before = std::prev(next);
    return Lerp(before->second, next->second, InverseLerp(before->first, next->first, time));
}

AnimationClip::Track ReadTrack(const pugi::xml_node& node)
{
    const auto turns = ReadKeys(node.attribute("turn").value());
    const auto moves = ReadKeys(node.attribute("move").value());
    const auto scales = ReadKeys(node.attribute("scale").value());
    AnimationClip::Track track{node.attribute("name").value(), {}, !moves.empty(), !scales.empty()};
    std::vector<float> times;
    for (const auto* keys : {&turns, &moves, &scales})
        for (const auto& [time, value] : *keys)
            times.push_back(time);
    // Turns, moves and scales may have different times, so the track gets a key at each time in
    // use. Turns at 0 and 0.6 with moves at 0 and 0.3 make keys at 0, 0.3 and 0.6; the last holds
    // the final move. Sorting comes first, as unique drops only neighbours.
    std::sort(times.begin(), times.end());
    times.erase(std::unique(times.begin(), times.end()), times.end());
    for (const float time : times)
        track.Keys.push_back({time, turns.empty() ? Quaternion() : Quaternion::Euler(At(turns, time)),
                              moves.empty() ? Vec3() : At(moves, time),
                              scales.empty() ? Vec3::One() : At(scales, time)});
    return track;
}

std::vector<Animator::State> ReadFile(const std::string& file)
{
    pugi::xml_document document;
    const std::string text = Assets::ReadText(file);
    if (const auto result = document.load_buffer(text.data(), text.size()); !result)
        throw FileError(file + ": " + result.description());
    std::map<std::string, AnimationClipPtr> clips;
    const auto nodes = document.document_element().children("clip");
    for (const auto& node : nodes)
    {
        const std::string name = node.attribute("name").value();
        AnimationClip clip{name,
                           node.attribute("seconds").as_float(1),
                           node.attribute("loops").as_string("yes") == std::string_view("yes"),
                           {}};
        for (const auto& bone : node.children("bone"))
            clip.Tracks.push_back(ReadTrack(bone));
        clips[name] = std::make_shared<AnimationClip>(std::move(clip));
    }
    // A second pass, so that a clip may blend with one that comes later in the file. A name not
    // found leaves the state with its own clip alone.
    std::vector<Animator::State> states;
    for (const auto& node : nodes)
    {
        const std::string name = node.attribute("name").value();
        const auto other = clips.find(node.attribute("with").value());
        states.push_back(
            {name, clips[name], other == clips.end() ? nullptr : other->second, node.attribute("by").value()});
    }
    return states;
}
}

const std::vector<Animator::State>& Animator::ReadStates(const std::string& file)
{
    static auto& known = *new std::map<std::string, std::vector<State>>;
    const auto found = known.find(file);
    // ReadFile runs before the entry is made, so a file that throws isn't remembered as empty. Map
    // entries stay where they are, which keeps references handed out earlier valid.
    return found != known.end() ? found->second : known[file] = ReadFile(file);
}
}
