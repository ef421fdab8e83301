#include "Core/Social/SocialRules.h"

#include <algorithm>

#include "Base/Text.h"
#include "Core/Social/NickRules.h"
#include "Core/WebOrigin.h"

namespace Tornik::Core::Social::SocialRules
{
namespace
{
constexpr std::string_view JoinPath = "join/";
}

std::string_view PresenceName(std::int32_t presence)
{
    return PresenceNames[presence >= 0 && presence < static_cast<std::int32_t>(PresenceNames.size())
                             ? static_cast<std::size_t>(presence)
                             : 0];
}

void PushRecent(std::vector<PlayerCard>& recent, const PlayerCard& card)
{
    if (card.Id.empty())
        return;
    const PlayerCard newest = card; // may stand in the list
    std::erase_if(recent, [&](const PlayerCard& other) { return other.Id == newest.Id; });
    recent.insert(recent.begin(), newest);
    if (recent.size() > MaxRecent)
        recent.resize(MaxRecent);
}

void SortFriends(std::vector<FriendEntry>& entries)
{
    std::ranges::stable_sort(
        entries, [](const FriendEntry& a, const FriendEntry& b)
        { return a.Presence != b.Presence ? a.Presence > b.Presence : Text::Compare16(a.Card.Nick, b.Card.Nick) < 0; });
}

std::string FoldCase(std::string_view text)
{
    return Text::ToLowerInvariant(Text::Replace(Text::Replace(Text::Replace(text, "I", "i"), "İ", "i"), "ı", "i"));
}
std::string Fold(std::string_view text)
{
    return FoldCase(NickRules::Sanitize(text));
}
bool Matches(std::string_view nick, std::string_view query)
{
    const std::string part = Fold(query);
    return !part.empty() && Fold(nick).find(part) != std::string::npos;
}

std::string JoinLink(std::string_view roomCode)
{
    return std::string(WebOrigin::Address) + std::string(JoinPath) + std::string(roomCode);
}

std::optional<std::string> TryParseJoinLink(std::string_view text)
{
    const std::string upper = Text::ToUpperInvariant(text);
    const std::size_t path = upper.find("JOIN/");
    const std::string candidate = path == std::string::npos ? Text::Trim(upper) : upper.substr(path + JoinPath.size());
    if (path == std::string::npos && Text::Length16(candidate) != static_cast<int>(RoomCodeLength))
        return {};
    std::string code;
    for (const char c : candidate)
    {
        if (RoomCodeAlphabet.find(c) != std::string_view::npos)
            code += c;
        else if (!code.empty())
            break;
        if (code.size() == RoomCodeLength)
            return code;
    }
    return {};
}
}
