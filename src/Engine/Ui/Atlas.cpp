#include "Engine/Ui/Atlas.h"

#include <algorithm>

#include <epoxy/gl.h>

namespace Tornik::Ui
{
namespace
{
constexpr int Margin = 1;    // empty pixels around each picture, so that neighbours don't shine in
constexpr int WhiteSize = 3; // pixels of the white spot in the first corner of each page
constexpr int Step = 8;      // shelves are multiples of this high, so that they suit more than one picture
}

AtlasSlot::~AtlasSlot()
{
    if (const auto atlas = _atlas.lock())
        atlas->Give(*this);
}

Atlas::Atlas(Atlas&& before) noexcept : PageSize(before.PageSize), _pages(std::move(before._pages))
{
    for (int page = 0; page < static_cast<int>(_pages.size()); ++page)
        Empty(page);
}

AtlasSlot Atlas::Take(int width, int height)
{
    int x = 0;
    int y = 0;
    int page = 0;
    while (page < static_cast<int>(_pages.size()) && !TakeIn(page, width + 2 * Margin, height + 2 * Margin, x, y))
        ++page;
    if (page == static_cast<int>(_pages.size()))
    {
        AddPage();
        (void)TakeIn(page, width + 2 * Margin, height + 2 * Margin, x, y);
    }
    return {weak_from_this(), page, x + Margin, y + Margin, width, height};
}

void Atlas::AddPage()
{
    Page& page = _pages.emplace_back();
    (void)page.Texture.Make();
    glBindTexture(GL_TEXTURE_2D, page.Texture.Id());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, PageSize, PageSize);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    const std::vector<std::uint8_t> white(WhiteSize * WhiteSize * 4, 255);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, WhiteSize, WhiteSize, GL_RGBA, GL_UNSIGNED_BYTE, white.data());
    Empty(static_cast<int>(_pages.size()) - 1);
}

void Atlas::Empty(int page)
{
    _pages[static_cast<std::size_t>(page)].Used = 0;
    _pages[static_cast<std::size_t>(page)].Shelves.clear();
    int x = 0;
    int y = 0;
    (void)TakeIn(page, WhiteSize, WhiteSize, x, y);
}

bool Atlas::Has(unsigned texture) const
{
    return std::any_of(_pages.begin(), _pages.end(),
                       [texture](const Page& page) { return page.Texture.Id() == texture; });
}

unsigned Atlas::AnyPage()
{
    if (_pages.empty())
        AddPage();
    return _pages.front().Texture.Id();
}

bool Atlas::TakeIn(int number, int width, int height, int& x, int& y)
{
    Page& page = _pages[static_cast<std::size_t>(number)];
    const int high = (height + Step - 1) / Step * Step;
    const auto takeFrom = [&](Shelf& shelf)
    {
        const auto span = std::find_if(shelf.Free.begin(), shelf.Free.end(),
                                       [width](const Span& s) { return s.End - s.Begin >= width; });
        if (span == shelf.Free.end())
            return false;
        x = span->Begin;
        y = shelf.Y;
        span->Begin += width;
        if (span->Begin == span->End)
            shelf.Free.erase(span);
        return true;
    };
    for (Shelf& shelf : page.Shelves)
        if (shelf.Height >= high && shelf.Height <= high + high / 2 && takeFrom(shelf))
            return true;
    if (page.Used + high > PageSize)
        return false;
    page.Shelves.push_back({page.Used, high, {{0, PageSize}}});
    page.Used += high;
    return takeFrom(page.Shelves.back());
}

void Atlas::Give(const AtlasSlot& slot)
{
    Page& page = _pages[static_cast<std::size_t>(slot.Page)];
    const auto shelf =
        std::find_if(page.Shelves.begin(), page.Shelves.end(), [&](const Shelf& s) { return s.Y == slot.Y - Margin; });
    Span span{slot.X - Margin, slot.X + slot.Width + Margin};
    std::erase_if(shelf->Free,
                  [&](const Span& other)
                  {
                      const bool touches = other.End == span.Begin || other.Begin == span.End;
                      if (touches)
                          span = {std::min(span.Begin, other.Begin), std::max(span.End, other.End)};
                      return touches;
                  });
    shelf->Free.push_back(span);
    // Empty shelves at the end make room for others.
    const auto isEmpty = [this](const Shelf& s)
    { return s.Free.size() == 1 && s.Free.front().End == PageSize && s.Free.front().Begin == 0; };
    while (!page.Shelves.empty() && isEmpty(page.Shelves.back()))
    {
        page.Used = page.Shelves.back().Y;
        page.Shelves.pop_back();
    }
}

void Atlas::Fill(const AtlasSlot& slot, const std::uint8_t* pixels) const
{
    // With the margin, which still shows what lay there before.
    const int width = slot.Width + 2 * Margin;
    const int height = slot.Height + 2 * Margin;
    std::vector<std::uint8_t> framed(static_cast<std::size_t>(width * height * 4));
    for (int row = 0; row < slot.Height; ++row)
        std::copy_n(pixels + row * slot.Width * 4, slot.Width * 4, &framed[((row + Margin) * width + Margin) * 4]);
    glBindTexture(GL_TEXTURE_2D, TextureOf(slot.Page));
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage2D(GL_TEXTURE_2D, 0, slot.X - Margin, slot.Y - Margin, width, height, GL_RGBA, GL_UNSIGNED_BYTE,
                    framed.data());
}
}
