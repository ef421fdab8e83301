#include "Engine/Ui/Image.h"

#include <cairo.h>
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

std::shared_ptr<const Image> Made(ImageKind kind, std::string name, Picture picture)
{
    auto image = std::make_shared<Image>();
    image->Kind = kind;
    image->Name = std::move(name);
    image->Width = picture.Width;
    image->Height = picture.Height;
    image->Pixels = std::move(picture);
    return image;
}
}

std::shared_ptr<const Image> Image::FromPicture(std::string name, Picture picture)
{
    return Made(ImageKind::Sprite, std::move(name), std::move(picture));
}

std::shared_ptr<const Image> Image::FromCamera(RenderTexturePtr texture)
{
    auto image = std::make_shared<Image>();
    image->Kind = ImageKind::RenderTexture;
    image->Name = texture->Name;
    image->Width = texture->Width();
    image->Height = texture->Height();
    image->Camera = std::move(texture);
    return image;
}

std::shared_ptr<const Image> Image::Drawn(std::string name, std::function<void(Painter&, Vec2)> draw)
{
    auto image = std::make_shared<Image>();
    image->Kind = ImageKind::Vector;
    image->Name = std::move(name);
    image->Draw = std::move(draw);
    return image;
}

void Image::Register(std::shared_ptr<const Image> image)
{
    Known()[image->Name] = std::move(image);
}

std::shared_ptr<const Image> Image::Find(const std::string& name)
{
    const auto [found, isNew] = Known().try_emplace(name);
    if (isNew)
        try
        {
            found->second = name.ends_with(".svg") ? Drawn(name, ReadVectorPicture(Assets::ReadText(name), name))
                                                   : Made(ImageKind::Texture, name, Picture::Load(Assets::Path(name)));
        }
        catch (const Error& error)
        {
            Log::Warning(error.what());
        }
    return found->second;
}

void Image::PaintOn(Painter& painter, Vec2 size) const
{
    if (Kind == ImageKind::Vector)
        return Draw(painter, size);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, Width, Height);
    auto* row = cairo_image_surface_get_data(surface);
    for (int y = 0; y < Height; ++y, row += cairo_image_surface_get_stride(surface))
        for (int x = 0; x < Width; ++x)
        {
            const Color32 pixel = Pixels.At(x, y);
            const auto premultiplied = [&pixel](int channel)
            { return static_cast<unsigned char>((channel * pixel.A + 127) / 255); };
            const unsigned char bytes[4] = {premultiplied(pixel.B), premultiplied(pixel.G), premultiplied(pixel.R),
                                            pixel.A};
            std::copy(std::begin(bytes), std::end(bytes), row + x * 4);
        }
    cairo_surface_mark_dirty(surface);
    cairo_t* target = painter.Target();
    cairo_save(target);
    cairo_scale(target, static_cast<double>(size.X) / Width, static_cast<double>(size.Y) / Height);
    cairo_set_source_surface(target, surface, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(target), CAIRO_FILTER_GOOD);
    cairo_pattern_set_extend(cairo_get_source(target), CAIRO_EXTEND_PAD);
    cairo_rectangle(target, 0, 0, Width, Height);
    cairo_fill(target);
    cairo_restore(target);
    cairo_surface_destroy(surface);
}
}
