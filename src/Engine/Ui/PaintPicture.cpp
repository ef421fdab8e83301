#include "Engine/Ui/PaintPicture.h"

#include <cairo.h>
#include <cstring>
#include <memory>

#include "Engine/Ui/Painter.h"

namespace Tornik::Ui
{
Picture PaintPicture(int width, int height, const std::function<void(Painter&)>& paint)
{
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> target(cairo_create(surface.get()), cairo_destroy);
    Painter painter(target.get());
    paint(painter);
    cairo_surface_flush(surface.get());

    Picture picture(width, height);
    const unsigned char* row = cairo_image_surface_get_data(surface.get());
    for (int y = 0; row && y < height; ++y, row += cairo_image_surface_get_stride(surface.get()))
        for (int x = 0; x < width; ++x)
        {
            std::uint32_t pixel = 0;
            std::memcpy(&pixel, row + 4 * x, sizeof pixel);
            const std::uint32_t alpha = pixel >> 24;
            const auto channel = [&](int shift) // without the alpha that is in it
            { return static_cast<std::uint8_t>(alpha == 0 ? 0 : ((pixel >> shift & 255) * 255 + alpha / 2) / alpha); };
            picture.At(x, y) = {channel(16), channel(8), channel(0), static_cast<std::uint8_t>(alpha)};
        }
    return picture;
}
}
