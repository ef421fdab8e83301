/*
 * Turns PNG and JPEG bytes into RGBA pixels and pixels back into PNG. Decode picks the decoder by
 * the first bytes; both decoders read the header, let Allocate judge the claimed size and only
 * then unpack into the new picture. Failures of either library become a FileError with the file's
 * name.
 */
#include "Engine/Picture.h"

#include <csetjmp>
#include <cstdio> // jpeglib.h needs it
#include <jpeglib.h>
#include <png.h>

#include "Base/Errors.h"
#include "Base/Files.h"

namespace Tornik
{
namespace
{
// A small file can claim any size. Nothing the game shows comes near this.
constexpr std::int64_t MostPixels = 32 << 20;

[[noreturn]] void Fail(const std::string& name, const std::string& why)
{
    throw FileError(name + ": " + why);
}

Picture Allocate(std::int64_t width, std::int64_t height, const std::string& name)
{
    // Counted in 64 bits, so the product of two large sides doesn't wrap as an int would. 8192 by
    // 4096 is just allowed, 8192 by 4097 is not.
    if (width <= 0 || height <= 0 || width * height > MostPixels)
        Fail(name, "the picture is empty or too large");
    return Picture(static_cast<int>(width), static_cast<int>(height));
}

Picture DecodePng(std::span<const std::uint8_t> file, const std::string& name)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // Leaves by an exception, after the library's memory is freed; nothing behind a call of it
    // runs.
    const auto fail = [&]
    {
        const std::string why = image.message;
        png_image_free(&image);
        Fail(name, why);
    };
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size()))
        fail();
    // Makes the library convert palettes, greys and 16-bit channels to four bytes a pixel, the
    // layout in which Pixels is filled below.
    image.format = PNG_FORMAT_RGBA;
    Picture picture;
    // Allocate may throw while the library still holds its reading state, which has no destructor
    // of its own.
    try
    {
        picture = Allocate(image.width, image.height, name);
    }
    catch (...)
    {
        png_image_free(&image);
        throw;
    }
    // A row stride of 0 means rows without gaps, top row first, as Picture keeps them.
    if (!png_image_finish_read(&image, nullptr, picture.Pixels.data(), 0, nullptr))
        fail();
    return picture;
}

// The library reports an error by a call that must not return, so each step that may fail lies behind one setjmp, and
// nothing with a destructor is made between it and the jump.
struct JpegReader
{
    jpeg_decompress_struct Data{};
    jpeg_error_mgr Errors{};
    std::jmp_buf Jump{};
    char Message[JMSG_LENGTH_MAX] = {};

    explicit JpegReader(std::span<const std::uint8_t> file)
    {
        Data.err = jpeg_std_error(&Errors);
        // Creating the decompressor clears its struct except for the error manager and this
        // pointer, so both are set before. The pointer also means that a reader must not be moved
        // or copied.
        Data.client_data = this;
        // The library's own handler would end the process. This one keeps the text and jumps back
        // to the latest setjmp, which then returns 1.
        Errors.error_exit = [](j_common_ptr data)
        {
            auto& self = *static_cast<JpegReader*>(data->client_data);
            self.Errors.format_message(data, self.Message);
            std::longjmp(self.Jump, 1);
        };
        // Warnings would otherwise be printed to stderr.
        Errors.output_message = [](j_common_ptr) {};
        jpeg_create_decompress(&Data);
        jpeg_mem_src(&Data, file.data(), static_cast<unsigned long>(file.size()));
    }
    ~JpegReader() { jpeg_destroy_decompress(&Data); }

    bool ReadHeader()
    {
        if (setjmp(Jump))
            return false;
        jpeg_read_header(&Data, TRUE);
        // Reading the header sets a default here, so this must come after it, and before
        // decompression starts. It gives four bytes a pixel with an opaque alpha.
        Data.out_color_space = JCS_EXT_RGBA;
        return true;
    }
    // The picture is made by the caller, so that a jump out of here skips no destructor.
    bool ReadRows(Picture& into)
    {
        if (setjmp(Jump))
            return false;
        jpeg_start_decompress(&Data);
        while (Data.output_scanline < Data.output_height)
        {
            // Rows are unpacked straight into the picture; each read moves output_scanline on.
            auto* row = reinterpret_cast<JSAMPLE*>(&into.At(0, static_cast<int>(Data.output_scanline)));
            jpeg_read_scanlines(&Data, &row, 1);
        }
        return true;
    }
};

Picture DecodeJpeg(std::span<const std::uint8_t> file, const std::string& name)
{
    JpegReader reader(file);
    if (!reader.ReadHeader())
        Fail(name, reader.Message);
    Picture picture = Allocate(reader.Data.image_width, reader.Data.image_height, name);
    if (!reader.ReadRows(picture))
        Fail(name, reader.Message);
    return picture;
}
}

Picture Picture::Load(const std::string& path)
{
    return Decode(Files::ReadBytes(path), path);
}

Picture Picture::Decode(std::span<const std::uint8_t> file, const std::string& name)
{
    // The sizes are checked first because the comparisons read that many bytes; shorter files fall
    // through to the error.
    if (file.size() >= 8 && png_sig_cmp(file.data(), 0, 8) == 0)
        return DecodePng(file, name);
    if (file.size() >= 3 && file[0] == 0xFF && file[1] == 0xD8 && file[2] == 0xFF)
        return DecodeJpeg(file, name);
    Fail(name, "neither PNG nor JPEG");
}

std::vector<std::uint8_t> Picture::ToPng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(Width);
    image.height = static_cast<png_uint_32>(Height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // Room for the largest file such a picture can give, so that one write is enough. The write
    // puts the true length into size, and the rest is cut off.
    std::vector<std::uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(image));
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, Pixels.data(), 0, nullptr))
        throw Error(std::string("a picture can't be written: ") + image.message);
    file.resize(size);
    return file;
}

void Picture::SavePng(const std::string& path) const
{
    Files::Replace(path, ToPng(), Files::Access::Shared);
}
}
