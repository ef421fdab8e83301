#pragma once

#include <cstdint>
#include <string>

namespace Tornik::Services::Backend
{
// What shows the backend who asks. It is a secret, and so is what renews it.
struct SessionToken
{
    std::string Text;
    std::string Renewal; // empty when it can't be renewed
    std::string UserId;
    std::int64_t Ends = 0; // Unix seconds
    std::int64_t RenewalEnds = 0;
    bool IsNewAccount = false; // was made for it

    // The token says itself whose it is and how long it holds. Raises FormatError for text that is none.
    [[nodiscard]] static SessionToken Read(std::string text, std::string renewal);
};
}
