#include <gtest/gtest.h>

#include "Core/Meta/News/NewsArt.h"
#include "Core/Meta/News/NewsLinks.h"

using namespace Tornik::Core;
using namespace Tornik::Core::Meta;

namespace
{
const std::string Home = "https://" + std::string(WebOrigin::Host);
}

TEST(NewsLinks, OpensCleanAddressesOfKnownHosts)
{
    const std::string full =
        Home + "/" + std::string(static_cast<std::size_t>(NewsLinks::LinkMax) - Home.size() - 1, 'a');
    for (const std::string& url : {Home, Home + "/", std::string("https://www.youtube.com/watch?v=a1&t=5"),
                                   std::string("https://m.tiktok.com/x"), std::string("HTTPS://DISCORD.GG/ABC"),
                                   Home + "/a%2Fb", Home + "/%C3%A7i%C4%9Fdem", Home + "/çiğdem", full})
        EXPECT_EQ(NewsLinks::LinkError(url), "") << url;

    const std::string form = "link must be https://<name>/<path>: no user, port, spaces, quotes or < >";
    const std::pair<std::string, std::string> refused[] = {
        {"", "link missing"},
        {full + "a", "link over 120 characters"},
        {"http://youtube.com/x", "link must be https"},
        {Home + ":443/", form},
        {"https://me@youtube.com/", form},
        {"https:///x", form},
        {Home + "/a b", form},
        {Home + "/a\xE2\x80\x83"
                "b",
         form}, // an em space
        {Home + "/a\"b", form},
        {Home + "?x", form},
        {Home + "/a%", "link has a broken percent code"},
        {Home + "/a%2", "link has a broken percent code"},
        {Home + "/a%g0", "link has a broken percent code"},
        {Home + "/%E2%82", "link has a broken percent code"},
        {Home + "/%C0%AF", "link has a broken percent code"}, // a slash in two bytes
        {Home + "/a%252e", "link is percent-encoded twice"},
        {Home + "/Satın-Al", "link goes to a payment page (satin-al)"},
        {Home + "/b%C3%BCy%C3%BCk", "link goes to a payment page (buy)"},
        {Home + "/ödeme", "link goes to a payment page (odeme)"},
        {Home + "/p-a.y", "link goes to a payment page (pay)"},
    };
    for (const auto& [url, error] : refused)
        EXPECT_EQ(NewsLinks::LinkError(url), error) << url;
    for (const char* host : {"notyoutube.com", "youtube.com.evil.org", "x.youtube.com", "www.m.youtube.com", ""})
        EXPECT_FALSE(NewsLinks::HostAllowed(host)) << host;
}

TEST(NewsLinks, ReachTheBrowserInAscii)
{
    EXPECT_EQ(NewsLinks::ForBrowser("HTTPS://Discord.gg/AbC"), "https://Discord.gg/AbC");
    EXPECT_EQ(NewsLinks::ForBrowser(Home + "/çiğ?a=%C3%A7"), Home + "/%C3%A7i%C4%9F?a=%C3%A7");
}

TEST(NewsLinks, LoadsPicturesFromTheNewsFolderAlone)
{
    for (const char* path : {"/news/kupa-v1.png", "/news/a-v2-v10.jpg", "/news/--v3.png"})
        EXPECT_EQ(NewsLinks::ImageUrlError(Home + path), "") << path;
    for (const char* path :
         {"/news/kupa-v.png", "/news/kupa-v1.jpeg", "/news/Kupa-v1.png", "/news/-v1.png", "/news/kupa-v1x.png",
          "/news/a/b-v1.png", "/news/kupa-v1.png\n", "/news/kupa-v1.png?x", "/kupa-v1.png"})
        EXPECT_FALSE(NewsLinks::ImageUrlOk(Home + path)) << path;
    EXPECT_FALSE(NewsLinks::ImageUrlOk("https://youtube.com/news/kupa-v1.png"));
    EXPECT_EQ(NewsLinks::ImageUrlError(Home + "/news/" + std::string(80, 'a')), "img.url over 80 characters");
}

TEST(NewsArt, FindsThePictureOfAnItem)
{
    NewsItem item;
    item.Kind = "etkinlik";
    item.ImageKey = "poster:kis-5";
    item.ImageUrl = Home + "/news/kupa-v1.png";
    EXPECT_EQ(NewsArt::Resolve(item).Class, "vote-poster--kis-5");
    EXPECT_EQ(NewsArt::Resolve(item).Url, item.ImageUrl);
    item.ImageKey = "poster:kis-10";
    item.ImageUrl = "https://youtube.com/news/kupa-v1.png";
    EXPECT_EQ(NewsArt::Resolve(item).Class, "news-ph--etkinlik");
    EXPECT_EQ(NewsArt::Resolve(item).Url, "");
    item.Kind = "other";
    EXPECT_EQ(NewsArt::Resolve(item).Class, "news-ph--guncelleme");

    const auto keys = NewsArt::Keys();
    ASSERT_EQ(keys.size(), 55u);
    EXPECT_EQ(keys.front(), "pano:alpler");
    EXPECT_EQ(keys.back(), "char:wind");
}
