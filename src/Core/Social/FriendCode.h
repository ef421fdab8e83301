#pragma once

#include <optional>
#include <string>
#include <string_view>

// A short code for each account, derived from its id; the backend derives the same. It is also the code that brings
// friends into the game.
namespace Tornik::Core::Social
{
namespace FriendCode
{
constexpr std::string_view Alphabet = "ABCDEFGHJKMNPQRSTUVWXYZ23456789"; // nothing that looks like another
constexpr std::size_t Length = 6;

[[nodiscard]] std::string FromId(std::string_view accountId); // empty without one
[[nodiscard]] std::string Normalize(std::string_view raw);    // the first letters of the alphabet in it
[[nodiscard]] bool IsValid(std::string_view code);
[[nodiscard]] std::optional<std::string> TryParse(std::string_view raw); // finds the code in a message
}

// A code that is being typed.
class CodeEntry
{
public:
    static constexpr std::string_view Keys = FriendCode::Alphabet;

    std::string Code;

    [[nodiscard]] bool Complete() const { return Code.size() == FriendCode::Length; }
    bool Type(char32_t c);
    bool Backspace();
    void Clear() { Code.clear(); }
    bool Paste(std::string_view text); // false leaves the code as it is
};
}
