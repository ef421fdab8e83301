/*
 * Checks how names and codes are cleaned, judged, typed and derived. NickRules works on finished
 * text, NickEntry and CodeEntry take it key by key, and KeyboardLayout has to offer the characters
 * they need. Many names are Turkish, so the dotless ı matters throughout. Most tests are tables of
 * input and expected result; the entry tests carry one object through a run of keys.
 */
#include <gtest/gtest.h>

#include <set>

#include "Base/Text.h"
#include "Core/Social/FriendCode.h"
#include "Core/Social/KeyboardLayout.h"
#include "Core/Social/NickEntry.h"
#include "Core/Social/NickRules.h"
#include "Core/Social/SocialRules.h"

using namespace Tornik;
using namespace Core::Social;

TEST(NickRules, CleansWhatPlayersWrite)
{
    // Twelve characters are the most. After eleven a space is dropped, as no letter could follow
    // it, and l takes its place; after ten it stays, and k is the twelfth.
    for (const auto& [raw, clean] : {std::pair("  Ali   Veli ", "Ali Veli"),
                                     {"Çılgın_Kor!", "ÇılgınKor"},
                                     {"abcdefghijklmnopqrst", "abcdefghijkl"},
                                     {"abcdefghijk lm", "abcdefghijkl"},
                                     {"abcdefghij klm", "abcdefghij k"},
                                     {"ab-cd", "abcd"},
                                     {"ab - cd", "ab cd"}})
    {
        EXPECT_EQ(NickRules::Sanitize(raw), clean);
        EXPECT_EQ(NickRules::Sanitize(clean), clean);
    }
}

TEST(NickRules, RefusesRudeNamesHoweverWritten)
{
    using enum NickVerdict;
    // Some words are refused only when they stand alone, so Mod is blocked and Modern isn't;
    // others are found inside a longer one. Digits are read as letters: B0T counts as bot, and
    // 4dmın as admin.
    for (const auto& [nick, verdict] : {std::pair("", Empty),
                                        {"!!!", Empty},
                                        {"ab", TooShort},
                                        {"Ali Veli", Ok},
                                        {"Boss Mod", Blocked},
                                        {"Modern", Ok},
                                        {"B0T", Blocked},
                                        {"Botanik", Ok},
                                        {"Ali 4dmın", Blocked},
                                        {"Badmin", Ok},
                                        {"xT0RN1Kx", Blocked},
                                        {"KAŞAR", Blocked}})
        EXPECT_EQ(NickRules::Judge(nick), verdict) << nick;
}

TEST(NickRules, NamesThatReadAlikeShareAKey)
{
    EXPECT_EQ(NickRules::Key("Işık Hızlı"), "işik_hizli");
    EXPECT_EQ(NickRules::Key("IŞIK hızlı"), NickRules::Key("Işık Hızlı"));
    EXPECT_TRUE(NickRules::KeyReservable("işik_hizli"));
    // Underscores must be single and inside; two characters are too few and thirteen too many.
    for (const std::string_view key : {"", "a__b", "_ab", "ab_", "ab", "café", "abcdefghijklm", "Abc"})
        EXPECT_FALSE(NickRules::KeyReservable(key)) << key;
}

TEST(NickRules, EveryGeneratedNameIsAllowed)
{
    std::set<std::string> names;
    for (std::uint32_t seed = 0; seed < 500; ++seed)
    {
        const std::string nick = NickRules::Generate(seed);
        EXPECT_EQ(NickRules::Judge(nick), NickVerdict::Ok) << nick;
        EXPECT_TRUE(NickRules::IsValid(nick)) << nick;
        names.insert(nick);
    }
    EXPECT_GT(names.size(), 100u);
}

TEST(NickEntry, WritesNamesInProperCase)
{
    NickEntry entry;
    const auto type = [&](std::u32string_view keys)
    {
        bool all = true;
        // &= doesn't stop at a refusal, so the keys after it are still typed.
        for (const char32_t key : keys)
            all &= key == U' ' ? entry.Space() : entry.Type(key);
        return all;
    };
    EXPECT_FALSE(entry.Space() || entry.Backspace());
    EXPECT_TRUE(type(U"ALI VELI"));
    EXPECT_EQ(entry.Text(), "Alı Velı");
    EXPECT_FALSE(entry.Type(U'!') || entry.Type(U' '));
    EXPECT_TRUE(type(U"12"));
    // The text has ten characters now. Typing ends there, though Sanitize lets twelve stand.
    EXPECT_FALSE(entry.Type(U'3')) << "ten is the most";
    EXPECT_TRUE(entry.Backspace());
    EXPECT_FALSE(entry.Space()) << "no room for a letter behind it";
    entry.Clear();
    // An empty entry starts with a capital, so the toggle turns that off.
    entry.ToggleShift();
    EXPECT_TRUE(type(U"A"));
    EXPECT_EQ(entry.Text(), "a");
}

TEST(KeyboardLayout, WritesEveryNameAndCode)
{
    EXPECT_TRUE(KeyboardLayout::CanType("Çılgın Kor 7"));
    EXPECT_FALSE(KeyboardLayout::CanType("café") || KeyboardLayout::CanType(""));
    std::string keys;
    for (const std::string_view row : KeyboardLayout::CodeRows)
        keys += row;
    // Sets ignore order and repeats: the keys must offer exactly the characters of the code
    // alphabet.
    EXPECT_EQ(std::set<char>(keys.begin(), keys.end()),
              std::set<char>(FriendCode::Alphabet.begin(), FriendCode::Alphabet.end()));
}

TEST(FriendCode, IsWhatTheBackendDerives)
{
    // The codes are fixed values, so a change to the derivation shows here. Case counts: abc and
    // ABC differ.
    for (const auto& [id, code] :
         {std::pair("", ""), {"abc", "A43247"}, {"a", "PS7TVR"}, {"ABC", "RMGMFB"}, {"ğ", "H7UU7E"}})
        EXPECT_EQ(FriendCode::FromId(id), code);
}

TEST(FriendCode, IsFoundInWhatPlayersPaste)
{
    // A code split by a dash or a space is found only when no other words are there. Among words
    // it must be unbroken, and the last one wins.
    for (const auto& [text, code] : {std::pair("k7m-x2p", "K7MX2P"),
                                     {"#K7M X2P", "K7MX2P"},
                                     {"Davet kodum: K7MX2P", "K7MX2P"},
                                     {"AAAAAA ya da BBBBBB", "BBBBBB"},
                                     {"Kodum: #K7M-X2P", ""},
                                     {"", ""}})
        EXPECT_EQ(FriendCode::TryParse(text).value_or(""), code) << text;
    EXPECT_EQ(FriendCode::Normalize("k7m-x2p!"), "K7MX2P");
    EXPECT_EQ(FriendCode::Normalize("0O1IL"), "");

    CodeEntry entry;
    EXPECT_TRUE(entry.Type(U'k'));
    EXPECT_FALSE(entry.Type(U'O') || entry.Type(U'1') || entry.Type(U'ç'));
    // A failed paste leaves what was typed; a good one replaces it.
    EXPECT_FALSE(entry.Paste("nothing"));
    EXPECT_EQ(entry.Code, "K");
    EXPECT_TRUE(entry.Paste("K7MX2P"));
    EXPECT_TRUE(entry.Complete() && !entry.Type(U'K') && entry.Backspace());
}

TEST(SocialRules, FindsTheRoomInALink)
{
    // After join/ a leading dash is skipped, and what follows the five characters is ignored.
    // Without join/ the text must be just five long.
    for (const auto& [text, code] : {std::pair("https://x.example/join/ab1cd", "AB1CD"),
                                     {"  ab1cd ", "AB1CD"},
                                     {"JOIN/-AB1CD9", "AB1CD"},
                                     {"join/AB-1CD", ""},
                                     {"abcd", ""},
                                     {"ab1cd9", ""}})
        EXPECT_EQ(SocialRules::TryParseJoinLink(text).value_or(""), code) << text;
    EXPECT_EQ(SocialRules::TryParseJoinLink(SocialRules::JoinLink("AB1CD")), "AB1CD");
}
