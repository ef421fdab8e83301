#pragma once

#include <string>

#include "Kit/Painted/Glyph.h"

namespace Tornik::UI
{
// The flag of a country, by its two letters: as high as asked, as wide as that flag is.
class FlagGlyph final : public Glyph
{
public:
    static constexpr float Frame = 2; // the border's width, panel units

    FlagGlyph(std::string_view code, float height);

    [[nodiscard]] static bool Known(std::string_view code);  // the others paint nothing
    [[nodiscard]] static float Ratio(std::string_view code); // width by height; 0 for an unknown one

private:
    void Draw(Ui::Painter& painter, const Rect& area) override;

    std::string _code;
};
}
