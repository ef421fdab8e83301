#include <gtest/gtest.h>

#include <sys/stat.h>

#include "Base/Crypto.h"
#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Records.h"
#include "TestSupport.h"

using namespace Tornik;

namespace
{
struct Friend
{
    std::string Name;
    int Level = 1;
    static constexpr auto Fields() { return std::tuple{Field("Name", &Friend::Name), Field("Level", &Friend::Level)}; }
    bool operator==(const Friend&) const = default;
};
struct Account
{
    std::int64_t Coins = 5;
    float Volume = 0.8f;
    bool Muted = false;
    std::uint8_t Slot = 0;
    std::vector<int> Days = {1, 2};
    std::vector<Friend> Friends;
    Friend Best;
    static constexpr auto Fields()
    {
        return std::tuple{Field("Coins", &Account::Coins), Field("Volume", &Account::Volume),
                          Field("Muted", &Account::Muted), Field("Slot", &Account::Slot),
                          Field("Days", &Account::Days),   Field("Friends", &Account::Friends),
                          Field("Best", &Account::Best)};
    }
    bool operator==(const Account&) const = default;
};
}

TEST(Records, ReadBackWhatTheyWrite)
{
    const Account account{9007199254740993, 0.1f, true, 3, {}, {{"Şule \"\n\x01", 2}}, {"🏃", -4}};
    const std::string json = ToJson(account);
    EXPECT_EQ(json, R"({"Coins":9007199254740993,"Volume":0.1,"Muted":true,"Slot":3,"Days":[],)"
                    R"("Friends":[{"Name":"Şule \"\n\u0001","Level":2}],"Best":{"Name":"🏃","Level":-4}})");
    Account copy;
    FromJson(json, copy);
    EXPECT_EQ(copy, account);
}

// One broken byte in a name must not make the whole save unreadable.
TEST(Records, ReadBackTextThatWasCutInACharacter)
{
    Friend copy;
    FromJson(ToJson(Friend{"Ay\xC5", 3}), copy);
    EXPECT_EQ(copy, (Friend{"Ay\uFFFD", 3}));
}

TEST(Records, KeepWhatTheTextDoesNotSay)
{
    Account account;
    FromJson(R"({"Coins":"many","Slot":999,"Days":[7],"Unknown":{"a":[1]},"Best":{"Level":2.0}})", account);
    EXPECT_EQ(account.Coins, 5);
    EXPECT_EQ(account.Slot, 255);
    EXPECT_EQ(account.Days, std::vector{7});
    EXPECT_EQ(account.Best.Level, 2);
    for (const std::string& text :
         {std::string("{"), std::string("[]"), std::string(100000, '['), std::string("{\"Coins\":1}x")})
        EXPECT_THROW(FromJson(text, account), FormatError);
    EXPECT_EQ(account.Coins, 5);
    constexpr std::size_t deep = 1'000'000;
    FromJson(R"({"Unknown":)" + std::string(deep, '[') + std::string(deep, ']') + R"(,"Coins":6})", account);
    EXPECT_EQ(account.Coins, 6);
}

TEST(Files, AreReplacedWholeAndBelongToTheUser)
{
    const Tests::TemporaryFolder folder;
    const std::string path = folder.File("deep/save.json");
    Files::Replace(path, "first");
    Files::Replace(path, "second");
    struct stat status;
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    EXPECT_EQ(Files::ReadText(path), "second");
    EXPECT_EQ(Files::List(folder.File("deep")).size(), 1u); // nothing stays beside it
    Files::Append(path, "!");
    EXPECT_EQ(Files::Length(path), 7);
    EXPECT_THROW(Files::Replace("/proc/none/file", "x"), FileError);
    EXPECT_FALSE(Files::TryReadText(folder.File("missing")));
    Files::Delete(folder.File("missing"));
}

TEST(Crypto, AgreesWithTheStandards)
{
    // RFC 4231, case 2, and a key longer than one block (case 6).
    EXPECT_EQ(Crypto::Hex(Crypto::HmacSha256(Crypto::Bytes("Jefe"), Crypto::Bytes("what do ya want for nothing?"))),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    const std::string longKey(131, '\xaa');
    const Crypto::HmacKey key(Crypto::Bytes(longKey));
    Crypto::Digest digest;
    for (int i = 0; i < 2; ++i)
    {
        key.Compute(Crypto::Bytes("Test Using Larger Than "), Crypto::Bytes("Block-Size Key - Hash Key First"), digest);
        EXPECT_EQ(Crypto::Hex(digest), "60e431591ee0b67f0d8a26aacbf5b77f8e0bc6213728c5140546040f0ee37f54");
    }
    EXPECT_EQ(Crypto::Sha1Hex("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(Crypto, Base64HasOneTextForOneContent)
{
    EXPECT_EQ(Crypto::Base64(Crypto::Bytes("ab\xff\xfe")), "YWL//g==");
    EXPECT_EQ(Crypto::Base64Url(Crypto::Bytes("ab\xff\xfe")), "YWL__g");
    EXPECT_EQ(Crypto::FromBase64Url("YWL__g")->size(), 4u);
    for (const char* text : {"YWL__h", "YWL//g", "Y", "YW L"})
        EXPECT_FALSE(Crypto::FromBase64Url(text)) << text;
    EXPECT_FALSE(Crypto::FromBase64("YWL//g"));
}
