#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Two channels of samples that are being made.
class Sound
{
public:
    static constexpr int Rate = 32000; // samples a second

    enum class End : std::uint8_t
    {
        Cut,  // what still rings there is lost
        Loops // it rings on at the start
    };

    explicit Sound(double seconds, End end = End::Cut);

    [[nodiscard]] static std::int64_t At(double seconds);
    [[nodiscard]] std::int64_t Length() const { return static_cast<std::int64_t>(_left.size()); }

    void Add(std::int64_t at, float sample, float pan); // pan -1 left, 1 right
    void Add(const Sound& other, std::int64_t at = 0, float volume = 1);
    void AddRoom(float amount); // the echo of a small hall
    void Fade(double inSeconds, double outSeconds);
    void Scale(float factor);

    [[nodiscard]] float Peak() const;
    [[nodiscard]] float Loudness() const; // root mean square

    // Ogg Vorbis; the same samples give the same bytes.
    void Save(const std::string& path, float quality, int channels = 2) const;

private:
    std::vector<float> _left, _right;
    End _end;
};
