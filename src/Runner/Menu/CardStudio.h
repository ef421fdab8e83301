#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Race/Element.h"
#include "Runner/Menu/Studio.h"

namespace Tornik::Services
{
struct ElementTheme;
}

namespace Tornik::Runner
{
// Portraits for player cards: a character as a player dresses it, alive, in a picture that the card shows.
class CardStudio
{
public:
    // None without a mascot to take after.
    static std::unique_ptr<CardStudio> Create(const MenuMascot* like);
    ~CardStudio();

    const RenderTexturePtr Texture;

    void Show(Core::Element element, const Services::ElementTheme& theme, const std::vector<std::string>& cosmetics,
              const std::vector<Color>& tints, Color background);
    void Hide();
    void Dispose(); // frees the picture too; once is enough

private:
    class Framing;

    explicit CardStudio(const MenuMascot& like);
    void Frame();

    Studio _studio;
    Framing* _framing = nullptr; // on the studio's root
};
}
