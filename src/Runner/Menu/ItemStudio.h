#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Meta/Shop/CosmeticItem.h"
#include "Core/Race/Element.h"
#include "Runner/Menu/IconCacheOrder.h"
#include "Runner/Menu/Studio.h"

namespace Tornik
{
class Renderer;
}
namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::Runner
{
// Pictures of what can be worn, ridden or flown with, without whoever does so. Each is drawn once and kept, as long as
// there aren't too many of them.
class ItemStudio
{
public:
    static constexpr int MaxCached = 64;

    // None without a mascot to take after.
    static std::unique_ptr<ItemStudio> Create(const MenuMascot* like);
    ~ItemStudio();

    // None for what has no shape.
    RenderTexturePtr Render(const std::string& id, Core::Meta::CosmeticSlot slot, Core::Element element,
                            const Services::ElementTheme& theme, Color background);
    [[nodiscard]] RenderTexturePtr Cached(const std::string& id);
    void Pin(const void* owner, const std::vector<std::string>& ids) { _order.Pin(owner, ids); }
    void Unpin(const void* owner);
    void Clear();

private:
    explicit ItemStudio(const MenuMascot& like);
    void Dress(const std::string& id, Core::Meta::CosmeticSlot slot, Core::Element element,
               const Services::ElementTheme& theme);
    RenderTexturePtr TakePicture(const std::string& id, const std::vector<Renderer*>& item, Color background);
    void Aim(const Bounds& item);
    void Drop(const std::vector<std::string>& ids);

    Studio _studio;
    std::map<std::string, RenderTexturePtr> _icons;
    IconCacheOrder _order{MaxCached};
    RenderTexturePtr _work;
    std::optional<Core::Element> _element; // that the character is of
};
}
