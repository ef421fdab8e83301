#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "Engine/Math/Vectors.h"

namespace Tornik
{
// Pixels in memory, the top row first, alpha not multiplied in.
struct Picture
{
    int Width = 0;
    int Height = 0;
    std::vector<Color32> Pixels;

    Picture() = default;
    Picture(int width, int height, Color32 fill = {0, 0, 0, 0})
        : Width(width), Height(height), Pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), fill)
    {
    }

    // PNG or JPEG, told apart by their content; safe on files from anywhere, on any thread. What can't be read raises
    // FileError that names the file.
    static Picture Load(const std::string& path);
    static Picture Decode(std::span<const std::uint8_t> file, const std::string& name);

    [[nodiscard]] std::vector<std::uint8_t> ToPng() const;
    void SavePng(const std::string& path) const;

    [[nodiscard]] Color32& At(int x, int y) { return Pixels[Index(x, y)]; }
    [[nodiscard]] const Color32& At(int x, int y) const { return Pixels[Index(x, y)]; }

private:
    [[nodiscard]] std::size_t Index(int x, int y) const
    {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(Width) + static_cast<std::size_t>(x);
    }
};
}
