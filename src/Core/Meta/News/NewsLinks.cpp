#include "Core/Meta/News/NewsLinks.h"

#include <algorithm>
#include <utility>

#include "Base/Text.h"
#include "Core/Meta/Save/Lists.h"

namespace Tornik::Core::Meta::NewsLinks
{
namespace
{
constexpr std::string_view Scheme = "https://";
constexpr std::string_view Letters = "abcdefghijklmnopqrstuvwxyz";
constexpr std::string_view Digits = "0123456789";
// Blanks of every kind, and what could end the text in which a link stands.
constexpr std::u32string_view Unsafe = U"<>\"'\\\t\n\v\f\r \u00A0\u1680\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007"
                                       U"\u2008\u2009\u200A\u2028\u2029\u202F\u205F\u3000\uFEFF";

// Takes the longest start that consists of the given characters off the text.
template <typename... Sets>
std::string_view TakeWhile(std::string_view& text, Sets... sets)
{
    const auto end =
        std::ranges::find_if(text, [&](char c) { return ((sets.find(c) == std::string_view::npos) && ...); });
    const auto taken = text.substr(0, static_cast<std::size_t>(end - text.begin()));
    text.remove_prefix(taken.size());
    return taken;
}

bool Take(std::string_view& text, std::string_view start)
{
    const bool found = text.starts_with(start);
    if (found)
        text.remove_prefix(start.size());
    return found;
}

struct Address
{
    std::string_view Host;
    std::string_view Path; // empty or with its slash
};

std::optional<Address> Split(std::string_view url)
{
    if (!Take(url, Scheme))
        return {};
    const std::string_view host = TakeWhile(url, Letters, Digits, std::string_view(".-"));
    const bool clean =
        std::ranges::none_of(Text::CodePoints(url), [](char32_t c) { return Unsafe.find(c) != Unsafe.npos; });
    return !host.empty() && (url.empty() || url.front() == '/') && clean ? std::optional(Address{host, url})
                                                                         : std::nullopt;
}

// <host>/news/<name>-v<number>.png or .jpg
bool IsNewsPicture(std::string_view url)
{
    if (!Take(url, Scheme) || !Take(url, WebOrigin::Host) || !Take(url, "/news/"))
        return false;
    const std::string_view name = TakeWhile(url, Letters, Digits, std::string_view("-"));
    const auto version = name.rfind("-v");
    return version != std::string_view::npos && version > 0 && version + 2 < name.size() &&
           name.find_first_not_of(Digits, version + 2) == std::string_view::npos && (url == ".png" || url == ".jpg");
}

std::optional<std::int32_t> Hex(char c)
{
    const auto value = std::string_view("0123456789abcdef").find(AsciiLower({&c, 1}));
    return value == std::string_view::npos ? std::nullopt : std::optional(static_cast<std::int32_t>(value));
}

// Broken sequences are replaced on the way to UTF-16, so they don't come back the same.
bool IsUtf8(const std::string& bytes)
{
    return Text::FromUtf16(Text::ToUtf16(bytes)) == bytes;
}

char32_t Fold(char32_t c)
{
    constexpr std::pair<std::u32string_view, char32_t> marked[] = {{U"àáâä", U'a'},  {U"ç", U'c'},    {U"èéêë", U'e'},
                                                                   {U"ìíîİı", U'i'}, {U"òóôö", U'o'}, {U"ùúûü", U'u'},
                                                                   {U"ğ", U'g'},     {U"ş", U's'}};
    for (const auto& [letters, plain] : marked)
        if (letters.find(c) != std::u32string_view::npos)
            return plain;
    return c;
}
}

bool TargetOk(std::string_view target)
{
    return Lists::Contains(Targets, target);
}

std::string LinkError(std::string_view url)
{
    if (url.empty())
        return "link missing";
    if (Text::Length16(url) > LinkMax)
        return "link over " + std::to_string(LinkMax) + " characters";
    const std::string lowered = AsciiLower(url);
    if (!lowered.starts_with(Scheme))
        return "link must be https";
    const auto address = Split(lowered);
    if (!address)
        return "link must be https://<name>/<path>: no user, port, spaces, quotes or < >";
    if (!HostAllowed(address->Host))
        return "link host " + std::string(address->Host) + " is not allowed (" +
               Text::Join({Hosts.begin(), Hosts.end()}, ", ") + ")";
    const auto path = TryDecode(address->Path);
    if (!path)
        return "link has a broken percent code";
    if (path->find('%') != std::string::npos)
        return "link is percent-encoded twice";
    const std::string flat = Flat(*path);
    for (const std::string_view word : PayWords)
        if (flat.find(Flat(word)) != std::string::npos)
            return "link goes to a payment page (" + std::string(word) + ")";
    return {};
}

std::string ImageUrlError(std::string_view url)
{
    if (url.empty())
        return "img.url missing";
    if (Text::Length16(url) > ImageUrlMax)
        return "img.url over " + std::to_string(ImageUrlMax) + " characters";
    if (!IsNewsPicture(url))
        return "img.url must be https://" + std::string(WebOrigin::Host) + "/news/<name>-v<n>.png or .jpg";
    return {};
}

std::string ForBrowser(std::string_view url)
{
    constexpr std::string_view HexDigits = "0123456789ABCDEF";
    std::string address = AsciiLower(url.substr(0, Scheme.size()));
    for (const char c : url.substr(address.size()))
        if (const auto byte = static_cast<unsigned char>(c); byte < 0x80)
            address += c;
        else
            address.append({'%', HexDigits[byte / 16], HexDigits[byte % 16]});
    return address;
}

std::string AsciiLower(std::string_view text)
{
    std::string lowered(text);
    for (char& c : lowered)
        if (c >= 'A' && c <= 'Z')
            c = static_cast<char>(c - 'A' + 'a');
    return lowered;
}

bool HostAllowed(std::string_view host)
{
    return std::ranges::any_of(
        HostPrefixes, [host](std::string_view prefix)
        { return host.starts_with(prefix) && Lists::Contains(Hosts, host.substr(prefix.size())); });
}

std::optional<std::string> TryDecode(std::string_view text)
{
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i)
    {
        if (text[i] != '%')
        {
            decoded += text[i];
            continue;
        }
        if (i + 2 >= text.size())
            return {};
        const auto high = Hex(text[i + 1]);
        const auto low = Hex(text[i + 2]);
        if (!high || !low)
            return {};
        decoded += static_cast<char>(*high * 16 + *low);
        i += 2;
    }
    return IsUtf8(decoded) ? std::optional(decoded) : std::nullopt;
}

std::string Flat(std::string_view text)
{
    std::string flat;
    for (const char32_t c : Text::CodePoints(Text::ToLowerInvariant(text)))
        if (const char32_t plain = Fold(c); (plain >= U'a' && plain <= U'z') || (plain >= U'0' && plain <= U'9'))
            flat += static_cast<char>(plain);
    return flat;
}
}
