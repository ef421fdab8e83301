#pragma once

#include <deque>
#include <string>
#include <vector>

#include "Engine/Render/Texture.h"
#include "Engine/Ui/Element.h"

namespace Tornik::UI
{
struct MenuContext;

// Pictures of things to wear, for walls full of them. Each is made once and kept; those that aren't there yet come a
// few in a frame, so that no wall holds one up, and first where the player looks.
class ItemPictures
{
public:
    ItemPictures(MenuContext& context, Ui::Element* host);
    ItemPictures(const ItemPictures&) = delete;
    ItemPictures& operator=(const ItemPictures&) = delete;

    // As the element's background, in place of any that it waits for.
    void Show(Ui::Element& on, const std::string& itemId);
    void Forget(const Ui::Element& on); // it waits for none
    void Clear();                       // nobody looks at them any more

    // Files show each thing as it is sold. None for what has no cup's colour.
    [[nodiscard]] static RenderTexturePtr DrawInCupColor(MenuContext& context, const std::string& id);

private:
    struct Wish
    {
        Ref<Ui::Element> On;
        std::string Id;
    };
    [[nodiscard]] std::shared_ptr<const Ui::Image> Find(const std::string& id) const; // none before it is made
    [[nodiscard]] std::shared_ptr<const Ui::Image> Make(const std::string& id);
    void DrawAnew();
    void Step();

    MenuContext& _context;
    Ref<Ui::Element> _host;
    std::deque<Wish> _wishes;
    std::vector<std::string> _drawn; // by the studio, which keeps them meanwhile
    Subscription _deviceRenewed;
    Ui::Job _making;
};
}
