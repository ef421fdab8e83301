#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "Engine/Math/Vectors.h"
#include "Engine/Render/Gpu.h"

namespace Tornik::Ui
{
class Atlas;

// A rectangle of pixels on the graphics card, given back when it goes.
class AtlasSlot
{
public:
    AtlasSlot() = default;
    AtlasSlot(std::weak_ptr<Atlas> atlas, int page, int x, int y, int width, int height)
        : Page(page), X(x), Y(y), Width(width), Height(height), _atlas(std::move(atlas))
    {
    }
    AtlasSlot(AtlasSlot&& other) noexcept { Swap(other); }
    AtlasSlot& operator=(AtlasSlot&& other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~AtlasSlot();

    [[nodiscard]] std::shared_ptr<Atlas> Owner() const { return _atlas.lock(); }

    int Page = 0;
    int X = 0;
    int Y = 0;
    int Width = 0;
    int Height = 0;

private:
    void Swap(AtlasSlot& other)
    {
        std::swap(Page, other.Page);
        std::swap(X, other.X);
        std::swap(Y, other.Y);
        std::swap(Width, other.Width);
        std::swap(Height, other.Height);
        std::swap(_atlas, other._atlas);
    }
    std::weak_ptr<Atlas> _atlas;
};

// Keeps many small pictures in few textures, so that a screen is drawn in few steps. Pages are cut into shelves, and
// those into places from left to right.
class Atlas : public std::enable_shared_from_this<Atlas>
{
public:
    explicit Atlas(int pageSize) : PageSize(pageSize) {}
    // Takes over the pages of one that has had its day: all that lies on them is gone.
    Atlas(Atlas&& before) noexcept;

    const int PageSize;

    // A place for a picture of `width` by `height`, neither beyond half of PageSize.
    [[nodiscard]] AtlasSlot Take(int width, int height);
    // Red, green, blue, alpha with alpha multiplied in.
    void Fill(const AtlasSlot& slot, const std::uint8_t* pixels) const;
    [[nodiscard]] unsigned TextureOf(int page) const { return _pages[static_cast<std::size_t>(page)].Texture.Id(); }
    // Every page has a white spot here, for what is only a colour.
    [[nodiscard]] Vec2 WhiteUv() const { return Vec2{1, 1} * (1.5f / static_cast<float>(PageSize)); }
    [[nodiscard]] bool Has(unsigned texture) const;
    [[nodiscard]] unsigned AnyPage();

private:
    friend class AtlasSlot;

    struct Span
    {
        int Begin = 0;
        int End = 0;
    };
    struct Shelf
    {
        int Y = 0;
        int Height = 0;
        std::vector<Span> Free;
    };
    struct Page
    {
        Gpu::Name Texture{Gpu::Kind::Texture};
        int Used = 0; // from the top
        std::vector<Shelf> Shelves;
    };

    void AddPage();
    void Empty(int page); // but for the white spot
    [[nodiscard]] bool TakeIn(int page, int width, int height, int& x, int& y);
    void Give(const AtlasSlot& slot);

    std::vector<Page> _pages;
};
}
