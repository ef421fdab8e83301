/*
 * Keeps a table of images by name and fills each one as late as it can. Find makes an entry for a
 * file without reading it; Pixels loads the picture when first asked, or collects what ReadAhead
 * has started, and Drawing does the same for vector files. PaintOn and Aspect go through these
 * two, so either may read a file. The table and the mutable members have no lock: just the loading
 * itself runs on another thread.
 */
#include "Engine/Ui/Image.h"

#include <cairo.h>
#include <chrono>
#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/Assets.h"
#include "Engine/Ui/Painter.h"
#include "Engine/Ui/VectorPicture.h"

namespace Tornik::Ui
{
namespace
{
std::unordered_map<std::string, std::shared_ptr<const Image>>& Known()
{
    static std::unordered_map<std::string, std::shared_ptr<const Image>> known;
    return known;
}
}

std::shared_ptr<const Image> Image::FromPicture(std::string name, Picture picture)
{
    auto image = std::make_shared<Image>();
    image->Kind = ImageKind::Sprite;
    image->Name = std::move(name);
    image->_pixels = std::move(picture);
    return image;
}

const Picture& Image::Pixels() const
{
    // The flag is set before the attempt, so a file that fails is logged once and stays empty
    // until ForgetFiles clears the flag.
    if (!std::exchange(_isRead, true))
        try
        {
            // get() waits for an unfinished load, rethrows its error here and leaves _ahead
            // invalid, so that ReadAhead can start anew after ForgetFiles.
            _pixels = _ahead.valid() ? _ahead.get() : Picture::Load(Assets::Path(Name));
        }
        catch (const Error& error)
        {
            Log::Warning(error.what());
        }
    return _pixels;
}

bool Image::IsRead() const
{
    return _isRead || (_ahead.valid() && _ahead.wait_for(std::chrono::seconds(0)) == std::future_status::ready);
}

void Image::ReadAhead() const
{
    // The task gets its own copy of the path and never touches the image.
    if (!_isRead && !_ahead.valid())
        _ahead = std::async(std::launch::async, [path = Assets::Path(Name)] { return Picture::Load(path); });
}

std::shared_ptr<const Image> Image::FromCamera(RenderTexturePtr texture)
{
    auto image = std::make_shared<Image>();
    image->Kind = ImageKind::RenderTexture;
    image->Name = texture->Name;
    image->Camera = std::move(texture);
    return image;
}

std::shared_ptr<const Image> Image::Drawn(std::string name, std::function<void(Painter&, Vec2)> draw)
{
    auto image = std::make_shared<Image>();
    image->Kind = ImageKind::Vector;
    image->Name = std::move(name);
    image->_drawing.Paint = std::move(draw);
    return image;
}

void Image::Register(std::shared_ptr<const Image> image)
{
    Known()[image->Name] = std::move(image);
}

std::shared_ptr<const Image> Image::Find(const std::string& name)
{
    // A new name starts with a null entry. It stays when there is no such file, so later calls
    // return null without another look or warning, until Register replaces it.
    const auto [found, isNew] = Known().try_emplace(name);
    if (!isNew)
        return found->second;
    if (!Assets::Exists(name))
        Log::Warning("there is no picture " + name);
    else
    {
        auto image = std::make_shared<Image>();
        image->Kind = name.ends_with(".svg") ? ImageKind::Vector : ImageKind::Texture;
        image->Name = name;
        image->_isRead = image->Kind == ImageKind::Vector; // a drawing has no pixels
        found->second = std::move(image);
    }
    return found->second;
}

void Image::ForgetFiles()
{
    // Null entries are names that weren't found. Sprites keep their pixels, since no file could
    // bring them back.
    for (const auto& [name, image] : Known())
        if (image && image->Kind == ImageKind::Texture && std::exchange(image->_isRead, false))
            image->_pixels = {};
}

const VectorPicture& Image::Drawing() const
{
    if (!_drawing.Paint)
        _drawing = ReadVectorPicture(Assets::ReadText(Name), Name);
    return _drawing;
}

float Image::Aspect() const
{
    if (Kind == ImageKind::Vector)
        return Drawing().Aspect;
    return Height() > 0 ? static_cast<float>(Width()) / static_cast<float>(Height()) : 0;
}

void Image::PaintOn(Painter& painter, Vec2 size) const
{
    if (Kind == ImageKind::Vector)
        return Drawing().Paint(painter, size);
    const Picture& pixels = Pixels();
    if (pixels.Width <= 0 || pixels.Height <= 0)
        return;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixels.Width, pixels.Height);
    auto* row = cairo_image_surface_get_data(surface);
    // Rows advance by cairo's stride, which may be more than four bytes per pixel.
    for (int y = 0; y < pixels.Height; ++y, row += cairo_image_surface_get_stride(surface))
        for (int x = 0; x < pixels.Width; ++x)
        {
            const Color32 pixel = pixels.At(x, y);
            // Cairo expects colours already multiplied by alpha. Adding 127 rounds to the nearest:
            // 150 at alpha 100 gives 15127 / 255 = 59, not 58.
            const auto premultiplied = [&pixel](int channel)
            { return static_cast<unsigned char>((channel * pixel.A + 127) / 255); };
            const unsigned char bytes[4] = {premultiplied(pixel.B), premultiplied(pixel.G), premultiplied(pixel.R),
                                            pixel.A};
            std::copy(std::begin(bytes), std::end(bytes), row + x * 4);
        }
    cairo_surface_mark_dirty(surface);
    cairo_t* target = painter.Target();
    cairo_save(target);
    // From here on one unit is one picture pixel, so the rectangle below covers exactly `size`.
    cairo_scale(target, static_cast<double>(size.X) / pixels.Width, static_cast<double>(size.Y) / pixels.Height);
    cairo_set_source_surface(target, surface, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(target), CAIRO_FILTER_GOOD);
    // Repeats the edge pixels outwards; otherwise filtering would blend the border with
    // transparency.
    cairo_pattern_set_extend(cairo_get_source(target), CAIRO_EXTEND_PAD);
    cairo_rectangle(target, 0, 0, pixels.Width, pixels.Height);
    cairo_fill(target);
    cairo_restore(target);
    cairo_surface_destroy(surface);
}
}
