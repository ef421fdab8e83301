#pragma once

#include <array>
#include <string_view>

#include "Core/Clan/ClanFlag.h"
#include "Engine/Ui/Element.h"
#include "Kit/ClanFlag/ClanFlagMesh.h"

namespace Tornik::UI
{
// Shows a clan's flag, or one emblem alone. The style sheet gives the pictures as --flag-atlas, and the colours: one
// for each name in ClanFlagTable::Colors (--flag-teal), and --flag-pole, -top, -edge, -corner, -season and -glyph.
class ClanFlagView final : public Ui::Element
{
public:
    explicit ClanFlagView(bool wave = false);

    void SetCode(std::string_view code); // one that can't be read shows nothing
    [[nodiscard]] const Core::Clan::ClanFlag& Flag() const { return _flag; }
    void SetFlag(const Core::Clan::ClanFlag& flag);
    [[nodiscard]] bool HasFlag() const { return _isValid; }
    [[nodiscard]] bool Wave() const { return _mayWave; }
    void SetWave(bool wave);
    [[nodiscard]] int Glyph() const { return _glyph; } // -1: the flag
    void SetGlyph(int emblem);

    [[nodiscard]] ClanFlagPalette Palette() const;
    [[nodiscard]] float Phase() const { return _phase; }
    [[nodiscard]] bool Animating() const;

private:
    void ReadStyle();
    void ReadAtlas();
    void Follow(); // after whatever may start or stop the waving
    void Build(Ui::Mesh& mesh) const;

    std::array<Color, Core::Clan::ClanFlagTable::Colors.size()> _colors{};
    Color _pole = Color::Clear();
    Color _top = Color::Clear();
    Color _edge = Color::Clear();
    Color _corner = Color::Clear();
    Color _season = Color::Clear();
    Color _glyphColor = Color::Clear();
    std::shared_ptr<const Ui::Image> _atlas;

    Core::Clan::ClanFlag _flag;
    bool _isValid = false;
    float _phase = 0;
    bool _mayWave;
    int _glyph = -1;
    Ui::Job _waving;
};

void AddClanFlag(Ui::Element& in, std::string_view code, std::string_view classes = {}, bool wave = true);
}
