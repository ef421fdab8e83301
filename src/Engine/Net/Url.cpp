/*
 * Takes a web address apart and escapes text for queries. The constructor goes from left to right:
 * the scheme gives TLS and the default port, the fragment is dropped, the rest is split into
 * authority and target, and the authority into host and port. What doesn't fit ends in Fail.
 */
#include "Engine/Net/Url.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Tornik
{
namespace
{
struct Scheme
{
    std::string_view Name;
    bool IsSecure;
    std::uint16_t Port;
};
constexpr Scheme Schemes[] = {
    {"https://", true, 443}, {"http://", false, 80}, {"wss://", true, 443}, {"ws://", false, 80}};

[[noreturn]] void Fail(const std::string& text)
{
    // Queries hold secrets, and this is logged.
    throw ArgumentError("not a web address: " + text.substr(0, text.find('?')), "url");
}
}

Url::Url(const std::string& text)
{
    const auto scheme =
        std::find_if(std::begin(Schemes), std::end(Schemes), [&](const Scheme& s) { return text.starts_with(s.Name); });
    // Refuses spaces, control characters and all bytes beyond ASCII, whether char is signed or
    // not.
    const bool isPlain = std::all_of(text.begin(), text.end(), [](char c) { return c > ' ' && c < '\x7F'; });
    if (scheme == std::end(Schemes) || !isPlain)
        Fail(text);
    IsSecure = scheme->IsSecure;
    Port = scheme->Port;

    // Without a '#', find gives npos, and even less the scheme's length that reaches past the end,
    // so everything is taken.
    const std::string rest = text.substr(scheme->Name.size(), text.find('#') - scheme->Name.size());
    const std::size_t end = std::min(rest.find_first_of("/?"), rest.size());
    Authority = rest.substr(0, end);
    Target = rest.substr(end);
    // A request needs a path: example.com?q=1 gets the target /?q=1.
    if (!Target.starts_with('/'))
        Target.insert(Target.begin(), '/');

    // In [::1]:8080 the bracket closes at 4, so the host is the first 5 characters and the colon
    // comes next. With no closing bracket npos + 1 is 0, the host is empty and the check for a
    // colon below fails.
    const std::size_t hostEnd = Authority.starts_with('[') ? Authority.find(']') + 1 : Authority.find(':');
    Host = Authority.substr(0, hostEnd);
    if (Host.size() < Authority.size())
    {
        const auto port =
            Authority[Host.size()] == ':' ? Text::ParseInt(Authority.substr(Host.size() + 1)) : std::nullopt;
        if (!port || *port < 1 || *port > 65535)
            Fail(text);
        Port = static_cast<std::uint16_t>(*port);
    }
    if (Host.starts_with('['))
        Host = Host.substr(1, Host.size() - 2);
    if (Host.empty() || Host.find('@') != std::string::npos)
        Fail(text);
}

std::string Url::Escape(std::string_view text)
{
    std::string escaped;
    for (const char c : text)
    {
        const bool isPlain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' ||
                             c == '.' || c == '_' || c == '~';
        constexpr std::string_view digits = "0123456789ABCDEF";
        // Unsigned, so the shift can't bring in a sign: a space, 0x20, gives the digits 2 and 0,
        // hence %20.
        const auto byte = static_cast<std::uint8_t>(c);
        if (isPlain)
            escaped += c;
        else
            (escaped += '%').append({digits[byte >> 4], digits[byte & 15]});
    }
    return escaped;
}
}
