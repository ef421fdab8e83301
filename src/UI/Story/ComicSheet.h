#pragma once

#include <functional>

#include "Track/Story/WorldDefinition.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::UI
{
// A few speech bubbles that open a world, one after the other. Read or skipped, a world's comic comes once.
class ComicSheet final : public MenuSheet
{
public:
    explicit ComicSheet(MenuContext& context);
    // `then` runs when it closes in whatever way, `start` after it when it was read to its end. Both may be none.
    void Open(std::int32_t world, std::function<void()> then, std::function<void()> start);
    void Back() override;

private:
    void AddPanel(Ui::Element& row, const Track::WorldStoryPanel& panel);
    void Refresh() const;
    void Advance();
    void Finish(bool start);

    std::int32_t _world = 0;
    std::size_t _shown = 0; // the last panel that is
    std::vector<Ui::Element*> _panels;
    std::function<void()> _then;
    std::function<void()> _start;
};
}
