#include "Base/Files.h"
#include "Core/WebOrigin.h"
#include "Engine/Waits.h"
#include "OnlineTest.h"
#include "Services/NewsImageCache.h"

namespace Tornik::Services
{
namespace
{
using Bytes = NewsImageCache::Bytes;

Bytes Png(int width, int height, std::size_t size = 0)
{
    Bytes file = Picture(width, height, {10, 20, 30, 255}).ToPng();
    file.resize(std::max(size, file.size()));
    return file;
}

class NewsImages : public Tests::OnlineTest
{
protected:
    std::string Get(const std::string& url) { return Wait(Cache.FileFor(url)); }
    static std::string Url(const std::string& name)
    {
        return "https://" + std::string(Core::WebOrigin::Host) + "/news/" + name;
    }

    std::map<std::string, std::optional<Bytes>> Web;
    int Downloads = 0;
    NewsImageCache Cache{Folder.File("news"), 500'000,
                         [this](std::string url) -> Task<std::optional<Bytes>>
                         {
                             ++Downloads;
                             const auto file = Web[url];
                             co_await NextFrame();
                             co_return file;
                         }};
};

TEST_F(NewsImages, FitOrStayAway)
{
    // A table before the frame's head, which says how large the picture is; and none.
    const Bytes jpeg = {0xFF, 0xD8, 0xFF, 0xC4, 0, 4, 1, 2, 0xFF, 0xC2, 0, 17, 8, 2, 0, 4, 0, 3, 1, 2};
    Bytes headless = jpeg;
    headless[9] = 0xDA;
    const std::pair<Bytes, bool> cases[] = {{Png(1024, 512), true},      {Png(1025, 512), false},
                                            {Png(1024, 513), false},     {Png(8, 8, 200'000), true},
                                            {Png(8, 8, 200'001), false}, {jpeg, true},
                                            {headless, false},           {{}, false},
                                            {{0xFF, 0xD8}, false},       {{0xFF, 0xD8, 0xFF, 0xC0, 0, 9}, false}};
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(NewsImageCache::Fits(cases[i].first), cases[i].second) << i;
}

TEST_F(NewsImages, AreFetchedOnceAndMakeRoomForEachOther)
{
    const std::string first = Url("a-v1.png");
    Web[first] = Png(8, 8, 190'000);
    const auto one = Cache.Image(first);
    const auto two = Cache.Image(first);
    EXPECT_EQ(Wait(one)->Width(), 8);
    EXPECT_NE(Wait(two), nullptr);
    EXPECT_EQ(Downloads, 1);

    Files::SetWritten(Cache.PathFor(first), 1000);
    for (const char* name : {"b-v1.png", "c-v1.png"})
    {
        Web[Url(name)] = Png(8, 8, 190'000);
        EXPECT_TRUE(Files::Exists(Get(Url(name))));
    }
    EXPECT_FALSE(Files::Exists(Cache.PathFor(first))) << "the oldest goes";

    const std::string gone = Url("gone-v1.png");
    EXPECT_EQ(Get(gone), "");
    Web[gone] = Png(8, 8);
    EXPECT_NE(Get(gone), "") << "a failed download may be tried again";

    Bytes broken = Png(8, 8);
    broken.resize(40);
    const std::string bad = Url("bad-v1.png");
    Web[bad] = broken;
    Downloads = 0;
    EXPECT_EQ(Wait(Cache.Image(bad)), nullptr);
    EXPECT_EQ(Wait(Cache.Image(bad)), nullptr);
    EXPECT_EQ(Downloads, 1);
    EXPECT_FALSE(Files::Exists(Cache.PathFor(bad)));
}

TEST_F(NewsImages, StopAtTheLimit)
{
    const std::string address = "http://127.0.0.1:" + std::to_string(Server.Settings().Port) + "/";
    const auto get = [&](std::size_t size, int status)
    {
        Server.Fault = [=](auto&) { return Tests::TestBackend::Answer{status, std::string(size, 'x')}; };
        const auto bytes = Wait(NewsImageCache::FromWeb(address));
        return bytes ? static_cast<int>(bytes->size()) : -1;
    };
    EXPECT_EQ(get(200'000, 200), 200'000);
    EXPECT_EQ(get(200'001, 200), 0);
    EXPECT_EQ(get(10, 404), -1);
}
}
}
