/*
 * Holds a stereo piece while it is mixed and writes it as Ogg Vorbis. Single samples or whole
 * sounds are added to both channels; echo, fades and scaling then change what is there in place,
 * so they affect nothing added later. Past the end, single samples are dropped or wrap to the
 * start, as the sound's End says, and the echo follows the same choice. Save feeds the channels to
 * the encoder in pieces, gathers the pages in memory and hands them over as one file.
 */
#include "Sound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vorbis/vorbisenc.h>

#include "Base/Errors.h"
#include "Base/Files.h"

using namespace Tornik;

namespace
{
// One comb of a reverberation: what goes in comes back after a while, softer and duller each time.
class Comb
{
public:
    explicit Comb(int delay) : _line(static_cast<std::size_t>(delay)) {}

    float Step(float in)
    {
        // Read before it is overwritten, so a sample comes back after as many steps as the line
        // has places.
        const float out = _line[_at];
        _dull += 0.6f * (out - _dull);
        // The factor must stay below 1, or the echo would grow instead of dying away.
        _line[_at] = in + 0.72f * _dull;
        _at = (_at + 1) % _line.size();
        return out;
    }

private:
    std::vector<float> _line;
    std::size_t _at = 0;
    float _dull = 0;
};

void AddRoom(std::vector<float>& samples, float amount, int spread, bool loops)
{
    // 809 to 997 samples are 25 to 31 ms; unequal lengths keep the echoes from falling together.
    // The right channel's spread of 23 makes the two sides differ.
    std::array combs{Comb(809 + spread), Comb(863 + spread), Comb(929 + spread), Comb(997 + spread)};
    const auto step = [&](float in)
    {
        float out = 0;
        for (auto& comb : combs)
            out += comb.Step(in);
        return out / 4;
    };
    // A loop is heard with the echo of its own end from the first sample on.
    if (loops)
        for (const float sample : samples)
            step(sample);
    for (float& sample : samples)
        sample += amount * step(sample);
}

// The pages of an Ogg stream, gathered in memory.
class OggPages
{
public:
    // The fixed serial number keeps files repeatable; a random one would change the bytes each
    // time.
    OggPages() { ogg_stream_init(&_stream, 1); }
    ~OggPages() { ogg_stream_clear(&_stream); }
    // A copy would share the stream's memory, and both destructors would free it.
    OggPages(const OggPages&) = delete;
    OggPages& operator=(const OggPages&) = delete;

    void Put(ogg_packet& packet) { ogg_stream_packetin(&_stream, &packet); }
    void Write(bool flush)
    {
        ogg_page page;
        while (flush ? ogg_stream_flush(&_stream, &page) : ogg_stream_pageout(&_stream, &page))
        {
            // The page points into the stream's own memory, which the next call may reuse, so its
            // bytes are copied at once.
            Bytes.append(reinterpret_cast<const char*>(page.header), static_cast<std::size_t>(page.header_len));
            Bytes.append(reinterpret_cast<const char*>(page.body), static_cast<std::size_t>(page.body_len));
        }
    }

    std::string Bytes;

private:
    ogg_stream_state _stream;
};
}

// _right takes its size from _left and so must be declared after it.
Sound::Sound(double seconds, End end) : _left(static_cast<std::size_t>(At(seconds))), _right(_left.size()), _end(end) {}

std::int64_t Sound::At(double seconds)
{
    return std::llround(seconds * Rate);
}

// at must not be negative. The modulo lets a tail longer than the loop go round several times. A
// pan of 0.35 leaves the right at full volume and takes the left to 0.65; in the middle both are
// full.
void Sound::Add(std::int64_t at, float sample, float pan)
{
    if (at >= Length() && _end == End::Cut)
        return;
    const auto i = static_cast<std::size_t>(at % Length());
    _left[i] += sample * std::min(1.0f, 1 - pan);
    _right[i] += sample * std::min(1.0f, 1 + pan);
}

void Sound::Add(const Sound& other, std::int64_t at, float volume)
{
    // What doesn't fit is left out, even in a sound that loops; from the end on, nothing is added.
    const auto length = std::min(other.Length(), Length() - at);
    for (std::int64_t i = 0; i < length; i++)
    {
        const auto from = static_cast<std::size_t>(i);
        const auto to = static_cast<std::size_t>(at + i);
        _left[to] += volume * other._left[from];
        _right[to] += volume * other._right[from];
    }
}

void Sound::AddRoom(float amount)
{
    ::AddRoom(_left, amount, 0, _end == End::Loops);
    ::AddRoom(_right, amount, 23, _end == End::Loops);
}

void Sound::Fade(double inSeconds, double outSeconds)
{
    const auto fade = [&](std::int64_t samples, bool fromEnd)
    {
        for (std::int64_t i = 0; i < std::min(samples, Length()); i++)
        {
            const auto at = static_cast<std::size_t>(fromEnd ? Length() - 1 - i : i);
            // The outermost sample becomes 0: a fade out of 0.004 s has 128 samples, the last
            // times 0 and the one before times 1/128. A fade of no samples skips the loop and this
            // division.
            const float volume = static_cast<float>(i) / static_cast<float>(samples);
            _left[at] *= volume;
            _right[at] *= volume;
        }
    };
    fade(At(inSeconds), false);
    fade(At(outSeconds), true);
}

void Sound::Scale(float factor)
{
    for (auto* channel : {&_left, &_right})
        for (float& sample : *channel)
            sample *= factor;
}

float Sound::Peak() const
{
    float peak = 0;
    for (const auto* channel : {&_left, &_right})
        for (const float sample : *channel)
            peak = std::max(peak, std::abs(sample));
    return peak;
}

float Sound::Loudness() const
{
    // A double, as a float would lose small squares once the sum is large.
    double sum = 0;
    for (const auto* channel : {&_left, &_right})
        for (const double sample : *channel)
            sum += sample * sample;
    return static_cast<float>(std::sqrt(sum / (2.0 * static_cast<double>(Length()))));
}

void Sound::Save(const std::string& path, float quality, int channels) const
{
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, Rate, quality) != 0)
        throw Error("No encoder for " + path);
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);

    OggPages pages;
    std::array<ogg_packet, 3> headers;
    vorbis_analysis_headerout(&state, &comment, &headers[0], &headers[1], &headers[2]);
    for (auto& header : headers)
        pages.Put(header);
    // Vorbis wants its sound to begin on a fresh page, so the headers are flushed even if theirs
    // isn't full.
    pages.Write(true);

    const auto encode = [&](std::int64_t count) // 0: that was all
    {
        vorbis_analysis_wrote(&state, static_cast<int>(count));
        while (vorbis_analysis_blockout(&state, &block) == 1)
        {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet))
                pages.Put(packet);
            pages.Write(false);
        }
    };
    constexpr std::int64_t Step = 1024;
    for (std::int64_t from = 0; from < Length(); from += Step)
    {
        const auto count = std::min(Step, Length() - from);
        float** into = vorbis_analysis_buffer(&state, static_cast<int>(count));
        std::copy_n(_left.data() + from, count, into[0]);
        // One channel means the left alone, not a mix of both, so it suits sounds whose sides are
        // equal.
        if (channels == 2)
            std::copy_n(_right.data() + from, count, into[1]);
        encode(count);
    }
    // Tells the encoder that the stream ends, which releases its last blocks. The loop above never
    // passes 0, as from stays below the length.
    encode(0);
    pages.Write(true);

    // The info goes last, since the encoder's state refers to it.
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    Files::Replace(path, pages.Bytes, Files::Access::Shared);
}
