#include "UI/Story/StoryText.h"

#include "Core/Meta/Shop/CharacterUnlocks.h"
#include "Core/Meta/Shop/Flyers.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"

namespace Tornik::UI::StoryText
{
std::string WorldFlyerName(std::int32_t world)
{
    const auto* const item = Services::CosmeticCatalog::OfTheGame().Get(Core::Meta::Flyers::ForWorld(world));
    return L::T(item ? std::string_view(item->DisplayName) : "dünya uçanı");
}

std::optional<Core::Element> CharacterOf(std::int32_t world)
{
    using namespace Core::Meta::CharacterUnlocks;
    if (world < 0 || world >= WorldUnlockCount)
        return {};
    return static_cast<Core::Element>(FreeCount + world);
}

std::string CharacterName(Core::Element element)
{
    return Services::ElementThemes::DefaultFor(element).CharacterName;
}

Core::Element SpeakerFor(Core::Element speaker)
{
    if (speaker != Services::PlayerProgress::SelectedElement())
        return speaker;
    return static_cast<Core::Element>((static_cast<std::size_t>(speaker) + 1) % Core::ElementNames.size());
}
}
