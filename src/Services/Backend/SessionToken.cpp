/*
 * Builds a SessionToken from the claims that the token's text carries.
 */
#include "Services/Backend/SessionToken.h"

#include "Base/Crypto.h"
#include "Base/Errors.h"
#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Services::Backend
{
namespace MiniJson = Core::Meta::MiniJson;

namespace
{
MiniJson::Value ReadClaims(const std::string& text)
{
    const std::vector<std::string> parts = Text::Split(text, '.');
    // The text must have three parts between dots, the middle one JSON in Base64Url. Otherwise the
    // claims are empty, and Read raises for want of a user.
    const auto claims = parts.size() == 3 ? Crypto::FromBase64Url(parts[1]) : std::nullopt;
    return claims ? MiniJson::ParseObject(std::string(claims->begin(), claims->end())) : MiniJson::Value();
}
}

SessionToken SessionToken::Read(std::string text, std::string renewal)
{
    const MiniJson::Value claims = ReadClaims(text);
    SessionToken token;
    token.UserId = MiniJson::Str(claims, "uid");
    token.Ends = MiniJson::Num(claims, "exp", 0);
    if (token.UserId.empty())
        throw FormatError("the session's token is unreadable");
    // An unreadable renewal raises nothing; its end is then 0.
    token.RenewalEnds = MiniJson::Num(ReadClaims(renewal), "exp", 0);
    // Moved only now, after the claims were read from both.
    token.Text = std::move(text);
    token.Renewal = std::move(renewal);
    return token;
}
}
