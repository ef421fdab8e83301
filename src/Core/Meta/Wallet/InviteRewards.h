#pragma once

#include <array>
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

[[nodiscard]] bool IsItem(std::string_view id);
[[nodiscard]] bool Owns(const MetaState& state, std::string_view id);
}
}
