#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tornik::Core::Meta
{
// A piece of news as the backend publishes it. Times are milliseconds since 1970 by the server's clock.
struct NewsItem
{
    std::string Id;
    std::string Kind; // sezon, dunya, magaza, etkinlik, guncelleme or topluluk
    std::string Title;
    std::string Line; // the headline's second line
    std::vector<std::string> Points;
    std::int32_t Prio = 0;
    std::int64_t Pub = 0;
    std::int64_t Start = 0;
    std::int64_t End = 0; // the first moment without it
    std::string ImageKey; // of a picture that the game has
    std::string ImageUrl;
    std::string Target; // of the button: a place in the game …
    std::string Link;   // … or an address

    bool operator==(const NewsItem&) const = default;
};
}
