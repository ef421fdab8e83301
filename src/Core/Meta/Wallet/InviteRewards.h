#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Tornik::Core::Meta
{
struct MetaState;

// What players get for the friends they bring. Never sold.
namespace InviteRewards
{
constexpr std::string_view Pal = "Invite_Pal";
constexpr std::string_view Cheer = "Invite_Cheer";
constexpr std::string_view Pattern = "Invite_Pattern";
constexpr std::string_view Costume = "Invite_Costume";
constexpr std::string_view Title = "Invite_Title";
constexpr std::string_view Frame = "Invite_Frame";
constexpr std::array<std::string_view, 6> Items = {Pal, Cheer, Pattern, Costume, Title, Frame};

constexpr std::int32_t JointRaces = 3;    // together, and both get the road mate's badge
constexpr std::int32_t BroughtRaces = 10; // make a friend one who was brought
constexpr std::int32_t DailyFriends = 3;  // count on one day
constexpr std::int32_t CoinFriends = 20;  // bring coins
constexpr std::string_view PalBadge = "Y1";
constexpr std::string_view TitleBadge = "Y10";
constexpr std::int32_t GoldFrame = 6;

struct Step
{
    std::int32_t Brought; // friends
    std::string_view Item;
    std::string_view SecondItem; // empty without one
    std::string_view Text;
};
constexpr std::array<Step, 4> Ladder = {{
    {1, Cheer, {}, "İlk arkadaşını getirdin: yeni kutlama hareketi senin"},
    {3, Pattern, {}, "3 arkadaş getirdin: araç deseni senin"},
    {5, Costume, {}, "5 arkadaş getirdin: yeni kostüm senin"},
    {10, Title, Frame, "10 arkadaş getirdin: Yol Açan unvanı ve altın çerçeve senin"},
}};

[[nodiscard]] bool IsItem(std::string_view id);
[[nodiscard]] bool Owns(const MetaState& state, std::string_view id);
[[nodiscard]] std::int32_t StepsFor(std::int32_t brought);
[[nodiscard]] std::string_view BadgeOf(std::string_view item); // empty for those without one
[[nodiscard]] std::string_view ItemForBadge(std::string_view badge);
}
}
