#include "Engine/Ui/Image.h"

#include <unordered_map>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/Assets.h"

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
            found->second = Made(ImageKind::Texture, name, Picture::Load(Assets::Path(name)));
        }
        catch (const Error& error)
        {
            Log::Warning(error.what());
        }
    return found->second;
}
}
