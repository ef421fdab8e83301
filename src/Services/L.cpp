#include "Services/L.h"

#include <algorithm>
#include <array>
#include <deque>
#include <unordered_set>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Base/Text.h"
#include "Engine/Assets.h"
#include "Engine/Device/Device.h"
#include "Engine/Ui/Controls.h"
#include "Services/SaveService.h"

namespace Tornik::L
{
namespace
{
constexpr std::string_view FileName = "texts/english.tsv";

struct Row
{
    std::size_t Table;
    std::string Turkish;
    std::string English;
    std::string One; // the same for counts of 1, when that differs
};

// The file, in its order: a line without a tab names the table of the rows below it. A text may stand in several
// tables, since its meaning is that of a screen; the first one shows.
struct Words
{
    Words()
    {
        std::unordered_set<std::string_view> inThisTable;
        std::size_t number = 0;
        for (const std::string& line : Text::Split(ReadFile(), '\n'))
        {
            ++number;
            const auto cells = Text::Split(line, '\t');
            if (cells.size() == 1)
            {
                if (line.empty())
                    continue;
                Tables.push_back(line);
                inThisTable.clear();
                continue;
            }
            const Row& row = Rows.emplace_back(RowOf(cells));
            if (Tables.empty() || cells.size() > 3 || row.Turkish.empty() || row.English.empty() ||
                !inThisTable.insert(row.Turkish).second)
                throw FormatError(Tornik::Format("{0}, line {1}: a row is a Turkish text that its table doesn't have "
                                                 "yet, its English, and perhaps the English for one",
                                                 FileName, number));
            ByTurkish.try_emplace(row.Turkish, &row);
        }
    }

    [[nodiscard]] const Row* Find(std::string_view turkish) const
    {
        const auto found = ByTurkish.find(turkish);
        return found == ByTurkish.end() ? nullptr : found->second;
    }
    [[nodiscard]] bool IsIn(const Row& row, std::initializer_list<std::string_view> tables) const
    {
        return std::ranges::count(tables, Tables[row.Table]) > 0;
    }

    std::vector<std::string> Tables;
    std::deque<Row> Rows; // stay where they are, for ByTurkish
    std::unordered_map<std::string_view, const Row*> ByTurkish;

private:
    // Without the file everything reads in Turkish, also what tells the player that files are missing.
    [[nodiscard]] static std::string ReadFile()
    {
        try
        {
            return Assets::ReadText(std::string(FileName));
        }
        catch (const FileError& error)
        {
            Log::Error(error.what());
            return {};
        }
    }
    [[nodiscard]] Row RowOf(const std::vector<std::string>& cells) const
    {
        const auto cell = [&](std::size_t i)
        { return i < cells.size() ? Text::Replace(cells[i], "\\n", "\n") : std::string(); };
        return {Tables.size() - 1, cell(0), cell(1), cell(2)};
    }
};

const Words& TheWords()
{
    static const Words words;
    return words;
}

Language s_override = Language::Auto;
}

Language Setting()
{
    return static_cast<Language>(std::clamp(Services::SaveService::State().Language, 0, 2));
}
void SetSetting(Language language)
{
    Services::SaveService::State().Language = static_cast<std::int32_t>(language);
    Services::SaveService::Save();
}
void Override(Language language)
{
    s_override = language;
}
Language Overriding()
{
    return s_override;
}
std::string Number(std::int64_t value)
{
    return Text::Replace(FormatNumber(value, "N0"), ",", English() ? "," : ".");
}

bool English()
{
    const Language language = s_override != Language::Auto ? s_override : Setting();
    return language == Language::Auto ? Device::Language() != "tr" : language == Language::English;
}

std::string T(std::string_view turkish)
{
    return Counted(turkish, {});
}
std::string Counted(std::string_view turkishFormat, std::initializer_list<bool> areOne)
{
    const Row* row = !turkishFormat.empty() && English() ? TheWords().Find(turkishFormat) : nullptr;
    if (!row)
        return std::string(turkishFormat);
    if (row->One.empty() || std::ranges::count(areOne, true) == 0)
        return row->English;
    // What a count is of stands behind its placeholder: "{0} races · {1} win".
    std::vector<std::string> parts = Text::Split(row->English, '{');
    if (parts.size() == 1) // the count has a place of its own
        return row->One;
    const std::vector<std::string> ofOne = Text::Split(row->One, '{');
    for (std::size_t i = 1; i < parts.size(); ++i)
        if (const auto argument = static_cast<std::size_t>(parts[i].front() - '0');
            argument < areOne.size() && areOne.begin()[argument])
            parts[i] = ofOne[i];
    return Text::Join(parts, "{");
}
std::string Upper(std::string_view text)
{
    return English() ? Text::ToUpperInvariant(Text::Replace(text, "ı", "I")) : Text::ToUpperTurkish(text);
}

void LocalizeTree(Ui::Element& root)
{
    if (!English())
        return;
    for (auto* text : root.All<Ui::TextElement>())
        if (!text->Above<Ui::TextField>())
            text->SetText(T(text->Text()));
    for (auto* field : root.All<Ui::TextField>())
        field->SetPlaceholder(T(field->Placeholder()));
}

std::string NewsKind(std::string_view kind)
{
    struct Caption
    {
        std::string_view Kind, Turkish, English;
    };
    static constexpr std::array<Caption, 6> Captions{{{"guncelleme", "Güncelleme", "Update"},
                                                      {"sezon", "Sezon", "Season"},
                                                      {"dunya", "Dünya", "World"},
                                                      {"magaza", "Mağaza", "Shop"},
                                                      {"etkinlik", "Etkinlik", "Event"},
                                                      {"topluluk", "Topluluk", "Community"}}};
    const auto* found = std::ranges::find(Captions, kind, &Caption::Kind);
    const Caption& caption = found == Captions.end() ? Captions.front() : *found;
    return std::string(English() ? caption.English : caption.Turkish);
}

bool HasTranslation(std::string_view turkish)
{
    const Words& words = TheWords();
    const Row* row = words.Find(turkish);
    return row && !words.IsIn(*row, {"ClanTable", "ClanHelpTable", "NewsTable", "InviteTable"});
}
const std::unordered_map<std::string, std::string>& ClanTexts()
{
    static const auto texts = []
    {
        std::unordered_map<std::string, std::string> all;
        for (const Row& row : TheWords().Rows)
            if (TheWords().IsIn(row, {"ClanTable", "ClanHelpTable"}))
                all[row.Turkish] = row.English;
        return all;
    }();
    return texts;
}
const Pairs& PlacePairs()
{
    static const auto places = []
    {
        Pairs all;
        for (const Row& row : TheWords().Rows)
            if (TheWords().Tables[row.Table].starts_with("Places"))
                all.emplace_back(row.Turkish, row.English);
        return all;
    }();
    return places;
}
}
