#include <algorithm>
#include <filesystem>
#include <regex>
#include <set>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Files.h"
#include "Base/Text.h"
#include "Services/Audio/MusicAlbum.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "TestSupport.h"

namespace Tornik
{
namespace
{
struct Row
{
    std::string Turkish;
    std::vector<std::string> English; // for any count, and for one
};

std::vector<Row> Rows()
{
    std::vector<Row> rows;
    for (const std::string& line : Text::Split(Files::ReadText(Tests::SourceFile("assets/texts/english.tsv")), '\n'))
        if (auto cells = Text::Split(Text::Replace(line, "\\n", "\n"), '\t'); cells.size() > 1)
            rows.push_back({cells[0], {cells.begin() + 1, cells.end()}});
    return rows;
}

// Those in assets/ui/show are only for whoever makes the game.
std::vector<std::string> Documents()
{
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Tests::SourceFile("assets/ui")))
        if (file.path().extension() == ".xml" && file.path().parent_path().filename() != "show")
            files.push_back(file.path());
    return files;
}
std::vector<std::string> Sources()
{
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Tests::SourceFile("src")))
        if (file.is_regular_file())
            files.push_back(file.path());
    return files;
}

struct Literal
{
    std::string Text;
    std::string Before; // what stands between it and the literal or line before
};

// What stands between double quotes. Literals with nothing but white space between them are one; comments are none.
std::vector<Literal> LiteralsOf(const std::string& code)
{
    std::vector<Literal> found;
    std::string before;
    for (std::size_t i = 0; i < code.size(); ++i)
    {
        if (code[i] == '/' && i + 1 < code.size() && code[i + 1] == '/')
            i = std::min(code.find('\n', i), code.size()) - 1;
        else if (code[i] == '\'' && i + 2 < code.size() && (code[i + 2] == '\'' || code[i + 1] == '\\'))
            i = code.find('\'', i + 2);
        else if (code[i] != '"')
            before += code[i];
        else
        {
            const bool goesOn = !found.empty() && Text::IsBlank(before);
            if (!goesOn)
                found.push_back({{}, before});
            for (++i; i < code.size() && code[i] != '"'; ++i)
                if (code[i] != '\\')
                    found.back().Text += code[i];
                else
                    found.back().Text += code[++i] == 'n' ? '\n' : code[i];
            before.clear();
        }
    }
    return found;
}

bool IsTurkish(std::string_view text)
{
    return std::ranges::any_of(Text::CodePoints(text), [](char32_t c)
                               { return std::u32string_view(U"çÇğĞıİöÖşŞüÜ").find(c) != std::u32string_view::npos; });
}

bool HasWord(std::string_view text)
{
    const auto points = Text::CodePoints(text);
    return std::ranges::adjacent_find(points, [](char32_t a, char32_t b)
                                      { return Text::IsLetter(a) && Text::IsLetter(b); }) != points.end();
}

// Of the game, typefaces, licences and software: the same in all languages.
bool IsName(std::string_view text)
{
    constexpr std::string_view names[] = {"MOXTIDE", "Dosis · ", "SIL Open Font License", "SDL · "};
    return std::ranges::any_of(names, [&](std::string_view name) { return text.starts_with(name); });
}

// "{0:+0;−0", in the order in which they stand.
std::vector<std::string> Placeholders(std::string_view format)
{
    std::vector<std::string> found;
    for (std::size_t from = format.find('{'); from != format.npos; from = format.find('{', from + 1))
        found.emplace_back(format.substr(from, format.find('}', from) - from));
    return found;
}
}

TEST(Texts, TakeTheSameValuesAndEndsInBothLanguages)
{
    for (const auto& [turkish, all] : Rows())
        for (const std::string& english : all)
        {
            EXPECT_THAT(Placeholders(english), testing::UnorderedElementsAreArray(Placeholders(turkish))) << english;
            EXPECT_EQ(Placeholders(english), Placeholders(all.front())) << "the words of a count follow it";
            if (Text::ToLowerTurkish(turkish) != turkish) // it has capitals
            {
                EXPECT_EQ(Text::ToUpperInvariant(english) == english, Text::ToUpperTurkish(turkish) == turkish)
                    << english;
            }
            for (const char* ending : {"…", "›", "✓", "!", "\n"})
                EXPECT_EQ(english.ends_with(ending), turkish.ends_with(ending)) << english;
        }
}

// Whoever adds a text adds its English to assets/texts/english.tsv. The rules, the race and the screens also keep texts
// in tables and pass them on, so there whatever looks Turkish counts; only names, letters and endings aren't words.
TEST(Texts, HaveEnglishWhereverTheyStand)
{
    std::set<std::string> known;
    for (const Row& row : Rows())
        known.insert(row.Turkish);
    const std::set<std::string> notWords = {
        "BlockedWords.cpp",           "ClanLine.cpp",   "ClanNames.cpp", "ClanNames.h", "IntroScript.cpp",
        "KeyboardLayout.h",           "NewsLinks.cpp",  "NickRules.cpp", "NickRules.h", "RoomText.cpp",
        "SettingsSheet.Language.cpp", "SocialRules.cpp"};
    const std::regex withTables("/src/(Core|Race|Kit|UI)/");

    std::set<std::string> missing;
    const auto check = [&](const std::string& file, const std::string& text)
    {
        if (!known.contains(text))
            missing.insert(std::filesystem::path(file).filename().string() + ": " + text);
    };
    for (const std::string& file : Sources())
    {
        const bool hasTables =
            std::regex_search(file, withTables) && !notWords.contains(std::filesystem::path(file).filename());
        for (const auto& [text, before] : LiteralsOf(Files::ReadText(file)))
            if ((hasTables && IsTurkish(text) && before.find("Log::") == before.npos) || before.ends_with("L::T(") ||
                before.ends_with("L::F(") || before.ends_with("L::N("))
                check(file, text);
    }
    for (const std::string& file : Documents())
        for (const auto& [text, before] : LiteralsOf(Files::ReadText(file)))
            if (IsTurkish(text) || (before.ends_with(" text=") && HasWord(text) && !IsName(text)))
                check(file, text);
    for (const char* file : {"assets/story.json", "assets/costumes/catalog.json"})
        for (const auto& [text, before] : LiteralsOf(Files::ReadText(Tests::SourceFile(file))))
            if (IsTurkish(text))
                check(file, text);
    for (const auto& row : Services::CosmeticCatalog::OfTheGame().Items())
        check("catalog.json", row.DisplayName);
    for (const auto& song : Services::Audio::MusicAlbum::OfTheGame().Worlds)
        for (const std::string& text : {song.Title, song.Artist, song.Genre})
            check("album.json", text);
    EXPECT_THAT(missing, testing::IsEmpty()) << "a row for each of them belongs into assets/texts/english.tsv";
}
}
