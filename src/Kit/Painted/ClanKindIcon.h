#pragma once

#include "Core/Clan/ClanFeedCard.h"
#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// What a card of the clan's feed is about. --kind-glyph draws it, --kind-tile is the colour of what lies behind it.
class ClanKindIcon final : public Glyph
{
public:
    explicit ClanKindIcon(Core::Clan::ClanFeedKind kind);
    [[nodiscard]] Core::Clan::ClanFeedKind Kind() const { return _kind; }

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    Core::Clan::ClanFeedKind _kind;
    Color _glyph = Color::Clear();
    Color _tile = Color::Clear();
};
}
