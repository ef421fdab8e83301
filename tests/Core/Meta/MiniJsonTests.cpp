#include <gtest/gtest.h>
#include <limits>

#include "Base/Text.h"
#include "Core/Meta/Save/MiniJson.h"

namespace Tornik::Core::Meta::MiniJson
{
namespace
{
std::string Nested(int depth)
{
    return std::string(static_cast<std::size_t>(depth), '[') + std::string(static_cast<std::size_t>(depth), ']');
}

TEST(MiniJson, ReadsLooselyButWholeTexts)
{
    for (const char* json :
         {"{}", "{ }\u00a0\u2028", "[ ]", "[null]", "007", "+1", ".5", "1.", "true", " \"a\" ", R"({"a":[{}]})"})
        EXPECT_TRUE(Parse(json)) << json;
    for (const char* json :
         {"",  "  ",  "null", "True",  "truex", "{} x", "[1,]",       "{\"a\":1,}",  "{a:1}", "{\"a\" 1}", "[1 2]",
          "-", "1-2", "1e",   "1e999", "٣",     "\"a",  R"("\u004")", R"("\u00g1")", "[",     "{\"a\":"})
        EXPECT_FALSE(Parse(json)) << json;
    EXPECT_TRUE(Parse(Nested(MaxDepth)));
    EXPECT_FALSE(Parse(Nested(MaxDepth + 1)));
    EXPECT_FALSE(Parse(std::string(1'000'000, '[')));
    EXPECT_TRUE(ParseObject("{\"a\":1}"));
    EXPECT_FALSE(ParseObject("[1]"));
}

TEST(MiniJson, GivesDefaultsForOtherTypes)
{
    const Value reply = Parse(
        R"({"n":3,"text":"3","up":2.9,"down":-2.9,"huge":1e30,"n2":1,"n2":2,"none":null,"yes":true,"list":[1,"a"]})");
    struct
    {
        const char* Key;
        std::int64_t Number;
        std::int32_t Small;
        const char* Text;
    } const cases[] = {{"n", 3, 3, ""},
                       {"text", -1, -1, "3"},
                       {"up", 2, 2, ""},
                       {"down", -2, -2, ""},
                       {"huge", std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int32_t>::max(), ""},
                       {"n2", 2, 2, ""},
                       {"none", -1, -1, ""},
                       {"missing", -1, -1, ""}};
    for (const auto& c : cases)
    {
        EXPECT_EQ(Num(reply, c.Key, -1), c.Number) << c.Key;
        EXPECT_EQ(Int(reply, c.Key, -1), c.Small) << c.Key;
        EXPECT_EQ(Str(reply, c.Key), c.Text) << c.Key;
    }
    EXPECT_TRUE(reply["yes"].IsTrue());
    EXPECT_FALSE(reply["n"].IsTrue());
    EXPECT_TRUE(reply.Find("none"));
    EXPECT_FALSE(reply.Find("missing"));
    EXPECT_EQ(reply["list"].Items().size(), 2u);
    EXPECT_EQ(reply.Members().size(), 9u);
    EXPECT_TRUE(reply["n"]["deeper"].Items().empty());
}

TEST(MiniJson, TextsSurviveTheWayOutAndBack)
{
    EXPECT_EQ(*Parse(R"("\u0041\q\/\b\ud83c\udfc1|\ud83c|")").AsText(), "Aq/\b🏁|\ufffd|");
    EXPECT_EQ(Quote("\t\"\x01"), R"("\t\"\u0001")");
    std::string all;
    for (char32_t c = 0; c < 0x250; ++c)
        Text::AppendCodePoint(all, c);
    EXPECT_EQ(*Parse(Quote(all)).AsText(), all);
}
}
}
