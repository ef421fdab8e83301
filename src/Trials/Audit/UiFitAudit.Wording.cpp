// Is it worded and set as the rest of the game?
#include <algorithm>

#include "Base/Text.h"
#include "Engine/Ui/Image.h"
#include "Trials/Audit/FitMeasures.h"
#include "Trials/Audit/FitType.h"
#include "Trials/Audit/UiFitAudit.h"

namespace Tornik::UI
{
using namespace FitMeasures;

namespace
{
constexpr float HeadingMax = 32;
constexpr float HeadingSpacing = 0.5f;
constexpr float TeachMinFont = 30;
constexpr int TeachWords = 3;
constexpr int TeachLineWords = 6;
constexpr float CardLineFont = 32;
constexpr int CardLineWords = 8;
constexpr float AlbumMinFont = 26;
constexpr int AlbumFieldWords = 14;
constexpr int AlbumTotalWords = 60;

// But for "the", which Turkish hasn't.
int WordsIn(std::string_view text)
{
    return static_cast<int>(std::ranges::count_if(Text::Split(text, ' '), [](const auto& w)
                                                  { return !w.empty() && w != "the" && w != "THE"; }));
}

// "Altın", "Gold 3", "Elmas · 2": a league without its emblem or the word for it.
bool IsBareLeague(std::string_view text)
{
    for (const std::string_view league :
         {"Demir", "Bronz", "Gümüş", "Altın", "Elmas", "Elit", "Iron", "Bronze", "Silver", "Gold", "Diamond", "Elite"})
        if (text.starts_with(league))
        {
            const std::string_view rest = text.substr(league.size());
            if (rest.empty() || rest.starts_with(" ·") ||
                (rest.size() > 1 && rest[0] == ' ' && rest[1] >= '0' && rest[1] <= '9'))
                return true;
        }
    return false;
}

bool NearEmblem(const Ui::Element& element)
{
    const auto isEmblem = [](const auto& child)
    {
        return std::ranges::any_of(child->Classes(),
                                   [](const std::string& name) { return name.starts_with("icon--league-"); });
    };
    const Ui::Element* const parent = element.Parent();
    return parent && (std::ranges::any_of(parent->Hierarchy(), isEmblem) ||
                      (parent->Parent() && std::ranges::any_of(parent->Parent()->Hierarchy(), isEmblem)));
}

bool IsCaps(std::string_view text)
{
    constexpr int LeastLetters = 3;
    int letters = 0;
    for (const char32_t c : Text::CodePoints(text))
        letters += Text::IsLetter(c);
    return letters >= LeastLetters && Text::ToUpperTurkish(text) == text;
}

bool Muted(const Color& color)
{
    const float most = std::max({color.R, color.G, color.B});
    const float least = std::min({color.R, color.G, color.B});
    const float brightness = 0.2126f * color.R + 0.7152f * color.G + 0.0722f * color.B;
    return color.A < 0.85f || (most - least < 0.35f * most && brightness > 0.2f && brightness < 0.8f);
}
}

void UiFitAudit::CheckWords(const Ui::TextElement& text)
{
    if (dynamic_cast<const Ui::Button*>(&text) || text.HasClass("btn") || text.Above<Ui::Button>())
        return;
    const std::string words = Text::Trim(text.Text());
    if (IsBareLeague(words) && !NearEmblem(text))
        Add("CIPLAK LIG", text, "lig adi amblemsiz ya da \"Ligi\" eki olmadan");
    const Ui::Style& style = text.Resolved();
    if (style.LetterSpacing > HeadingSpacing && style.FontSize > 0 && style.FontSize < HeadingMax && IsCaps(words) &&
        Muted(style.Color))
        Add("KUCUK BASLIK", text, "buyuk harf {0:0} birim, harf araligi {1:0.#}", style.FontSize, style.LetterSpacing);
}

void UiFitAudit::CheckDevText(const Ui::TextElement& text)
{
    if (text.Text().find("UTC") != std::string::npos)
        Add("UTC", text, "oyuncuya UTC yazilmaz; goreli sure ya da yerel saat");
}

void UiFitAudit::CheckOutline(const Ui::TextElement& text)
{
    if (FitType::HasOutline(text) && !FitType::Heavy(text) && !Text::IsBlank(text.Text()))
        Add("INCE KONTUR", text, "ince yaziya {0:0.#} birim kontur (yazi {1:0}); kalin yazi ya da zemin karti",
            text.Resolved().TextOutlineWidth, text.Resolved().FontSize);
}

void UiFitAudit::CheckTeaching(const Ui::TextElement& text)
{
    const bool isLine = text.HasClass("teach-line");
    if ((!isLine && !text.HasClass("teach")) || Text::IsBlank(text.Text()))
        return;
    if (const float size = text.Resolved().FontSize; size < TeachMinFont)
        Add("OGRETICI YAZI", text, "{0:0} birim < {1:0} (buyuk dugme yazisi)", size, TeachMinFont);
    const int most = isLine ? TeachLineWords : TeachWords;
    if (const int words = WordsIn(Text::Trim(text.Text())); words > most)
        Add("OGRETICI YAZI", text, "{0} kelime > {1}", words, most);
}

void UiFitAudit::CheckCardFont(const Ui::TextElement& text)
{
    const std::string words = Text::Trim(text.Text());
    const Ui::Element* const card = AncestorWith(text, "card-text");
    if (!card || words.empty())
        return;
    const Ui::Style& style = text.Resolved();
    if (!FitType::NameHasOneOf(style.FontFamily, {"TornikDisplay", "TornikLogo", "TornikExo"}))
        Add("KART YAZISI", text, "yazi tipi {0} (kartta etiket ya da gosteri fontu; Yolculuk Cilasi: Exo 2)",
            style.FontFamily);
    const Ui::Element* const line = AncestorWith(text, "card-line");
    if (!line || !card->Contains(line))
        return;
    if (style.FontSize < CardLineFont)
        Add("KART YAZISI", text, "satir yazisi {0:0} birim < {1:0}", style.FontSize, CardLineFont);
    if (words.ends_with('.') || words.find(". ") != std::string::npos)
        Add("KART YAZISI", text, "cumle: kart satiri kisa ifade (nokta yok)");
}

void UiFitAudit::CheckCardLine(Ui::Element& element)
{
    if (!element.HasClass("card-line"))
        return;
    const auto& children = element.Hierarchy();
    const auto first = std::ranges::find_if(children, [](const auto& child) { return Visible(*child); });
    if (first == children.end())
        return;
    int words = 0;
    int keys = 0;
    for (const Ui::TextElement* const text : element.All<Ui::TextElement>())
        if (Visible(*text))
        {
            words += WordsIn(text->Text());
            keys += text->HasClass("card-key");
        }
    const auto& icon = (*first)->Resolved().BackgroundImage;
    if (dynamic_cast<const Ui::TextElement*>(first->get()) || !icon || icon->Kind == Ui::ImageKind::RenderTexture)
        Add("KART YAZISI", element, "kart satiri ikonla baslamiyor");
    if (words > CardLineWords)
        Add("KART YAZISI", element, "{0} kelime > {1}", words, CardLineWords);
    if (keys > 1)
        Add("KART YAZISI", element, "{0} renkli anahtar kelime (en cok 1)", keys);
}

void UiFitAudit::CheckAlbumText(const Ui::TextElement& text)
{
    if (!text.HasClass("album-text") || Text::IsBlank(text.Text()))
        return;
    if (const float size = text.Resolved().FontSize; size < AlbumMinFont)
        Add("ALBUM METNI", text, "{0:0} birim < {1:0}", size, AlbumMinFont);
    if (const int words = WordsIn(Text::Trim(text.Text())); words > AlbumFieldWords)
        Add("ALBUM METNI", text, "{0} kelime > {1}", words, AlbumFieldWords);
}

void UiFitAudit::CheckAlbumTotal(Ui::Element& element)
{
    if (!element.HasClass("album__detail"))
        return;
    int words = 0;
    for (const Ui::TextElement* const text : element.All<Ui::TextElement>("album-text"))
        if (Visible(*text))
            words += WordsIn(text->Text());
    if (words > AlbumTotalWords)
        Add("ALBUM METNI", element, "kart toplami {0} kelime > {1}", words, AlbumTotalWords);
}
}
