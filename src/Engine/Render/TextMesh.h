#pragma once

#include <string>

#include "Engine/Render/Renderer.h"

namespace Tornik
{
// A text in the world, centred at its object, read from the side of -z. Its size is known at once.
class TextMesh final : public MeshRenderer
{
public:
    struct Style
    {
        std::string Font = "Sans Bold"; // family and style
        int Pixels = 96;                // height of the letters in their texture
        float Height = 0.5f;            // of a line, metres
        Color Fill = Color::White();
    };

    TextMesh(std::string text, Style style, MaterialPtr material = nullptr); // none: plain letters in their colour

    void SetText(std::string text);
    [[nodiscard]] const std::string& Text() const { return _text; }
    [[nodiscard]] Kind GetKind() const override { return Kind::Text; }

private:
    void Build();

    std::string _text;
    Style _style;
};
}
