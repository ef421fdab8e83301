/*
 * Checks how element themes fall back when an entry is missing or unset, and how two readers of
 * hex colours treat bad text: one throws, the other returns a colour that stands out.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Services/ArtPalette.h"
#include "Services/ElementThemes.h"

using namespace Tornik;
using namespace Tornik::Services;

TEST(ElementThemes, FallBackToTheirDefaults)
{
    ElementThemes themes;
    // The list is left shorter than the set of elements. Fire finds the name set on its entry,
    // while Metal gets the default one.
    themes.Themes.resize(2);
    themes.Themes[1].CharacterName = "Kor";
    EXPECT_EQ(themes.Get(Core::Element::Fire).CharacterName, "Kor");
    EXPECT_EQ(themes.Get(Core::Element::Metal).CharacterName, "Vida");
    EXPECT_EQ(ElementThemes::DefaultFor(static_cast<Core::Element>(12)).CharacterName, "Pipo");
}

TEST(ElementThemes, ReadColours)
{
    const Color orange = Color::FromHex(0xFF8000);
    EXPECT_EQ(ElementThemes::Hex("FF8000"), orange);
    // Four digits are refused with an exception instead of being filled up. The cast only discards
    // the result.
    EXPECT_THROW(static_cast<void>(ElementThemes::Hex("FF80")), FormatError);
    EXPECT_EQ(ArtPalette::Hex("FF8000"), orange);
    EXPECT_EQ(ArtPalette::Hex("GG8000"), (Color{1, 0, 1, 1})); // so that it's seen
}
