#pragma once

#include <string>

#include "Engine/Render/Renderer.h"

namespace Tornik
{
struct TextStyle
{
    std::string Font = "TornikText"; // as in a style sheet
    int Pixels = 96;                 // size of the letters in their texture
    float Height = 0.5f;             // of a line, metres
    Color Fill = Color::White();
};

// A text in the world, centred at its object, read from the side of -z. Its size is known at once.
class TextMesh final : public MeshRenderer
{
public:
    TextMesh(std::string text, TextStyle style, MaterialPtr material = nullptr); // none: plain letters in their colour

    void SetText(std::string text);
    [[nodiscard]] const std::string& Text() const { return _text; }
    [[nodiscard]] Kind GetKind() const override { return Kind::Text; }

private:
    void Build();

    std::string _text;
    TextStyle _style;
};
}
