#pragma once

#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>

#include "Engine/Picture.h"
#include "Engine/Render/Texture.h"
#include "Engine/Ui/VectorPicture.h"

namespace Tornik::Ui
{
enum class ImageKind : std::uint8_t
{
    Texture,       // a picture file
    Sprite,        // a picture made by code
    RenderTexture, // what a camera draws
    Vector,        // a drawing, sharp at every size
};

// What can fill an element's background. Style sheets name one with url("name"): a registered image of that name, else
// the file in assets: a picture, or a drawing (.svg, see VectorPicture).
class Image
{
public:
    static std::shared_ptr<const Image> FromPicture(std::string name, Picture picture);
    static std::shared_ptr<const Image> FromCamera(RenderTexturePtr texture);
    // Drawn at the size at which it is shown, from 0, 0 to `size`.
    static std::shared_ptr<const Image> Drawn(std::string name, std::function<void(Painter&, Vec2 size)> draw);

    // From now on style sheets find it by its name.
    static void Register(std::shared_ptr<const Image> image);
    // None, and a line in the log, when there is neither a registered image nor a picture file.
    static std::shared_ptr<const Image> Find(const std::string& name);

    // Gives back the memory of all picture files. What is shown again is read again.
    static void ForgetFiles();

    // Reads its file on another thread, for a large one that will be shown in a moment.
    void ReadAhead() const;
    [[nodiscard]] bool IsRead() const; // nobody has to wait for it

    // Draws it into 0, 0 to `size`. Not for what a camera draws.
    void PaintOn(Painter& painter, Vec2 size) const;

    // Width by height; 0 for what takes any shape.
    [[nodiscard]] float Aspect() const;
    // Pixels; 0 for a drawing.
    [[nodiscard]] int Width() const { return Camera ? Camera->Width() : Pixels().Width; }
    [[nodiscard]] int Height() const { return Camera ? Camera->Height() : Pixels().Height; }
    // Of a texture or sprite. A file is read when they are first asked for, which is when it is first shown; one that
    // can't be read is empty.
    [[nodiscard]] const Picture& Pixels() const;

    ImageKind Kind = ImageKind::Texture;
    std::string Name;
    RenderTexturePtr Camera;

private:
    [[nodiscard]] const VectorPicture& Drawing() const; // a file is read when it is first shown

    mutable VectorPicture _drawing;
    mutable Picture _pixels;
    mutable bool _isRead = true;
    mutable std::future<Picture> _ahead;
};
}
