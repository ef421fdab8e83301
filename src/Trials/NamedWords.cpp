#include "Trials/NamedWords.h"

#include "Base/Text.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Services/AutoTest.h"

namespace Tornik::AutoTest
{
Core::ItemKind ItemWord(std::string_view command, std::string_view word)
{
    const std::string name = WordAfter(command, word);
    for (auto item = Core::ItemKind::Saw; item <= Core::ItemKind::Door;
         item = static_cast<Core::ItemKind>(static_cast<int>(item) + 1))
        if (Text::EqualsIgnoreCase(Core::ItemKinds::NameOf(item), name))
            return item;
    return Core::ItemKind::None;
}

std::optional<Core::Element> CharacterOf(std::string_view command)
{
    const std::string name = WordAfter(command, "as");
    for (std::size_t i = 0; i < Core::ElementNames.size(); ++i)
        if (Text::EqualsIgnoreCase(Core::ElementNames[i], name))
            return static_cast<Core::Element>(i);
    return std::nullopt;
}

std::string FlyerWord(std::string_view command)
{
    const std::string flyer = WordAfter(command, "flyer");
    return Core::Meta::Flyers::Known(flyer) ? flyer : std::string();
}
}
