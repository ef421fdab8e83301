#include "UI/Story/HowToSheet.h"

#include <algorithm>

#include "Core/Items/ItemPool.h"
#include "Core/Lessons/CampStrip.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Items/ItemGlyph.h"
#include "Kit/Kit.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Album/AlbumSheet.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Story/LessonPreview.h"

namespace Tornik::UI
{
using Core::ItemKind;
using Core::Lessons::CampStrip;
using Core::Meta::CampStep;
using Core::Meta::MoveKind;
using Services::SaveService;
namespace Camp = Core::Meta::Camp;
namespace PlayerMastery = Core::Meta::PlayerMastery;

namespace
{
struct Lesson
{
    CampStep Step;
    const char* Icon; // a class; empty: the picture of the item, or of the character's own skill
    ItemKind Item;
    const char* Line;
    std::array<const char*, 4> Words; // empty ones at the end
    std::int32_t Seconds;
    std::optional<MoveKind> Counts; // how often the player has done it
};
constexpr std::array<Lesson, 8> Lessons = {{
    {CampStep::Jump,
     "move--jump",
     ItemKind::None,
     "Dokun: zıpla. Basılı tut: yüksek. Havada bir daha: çift zıpla.",
     {"Zıpla", "Basılı tut", "Çift zıpla", ""},
     35,
     MoveKind::Jump},
    {CampStep::Duck,
     "move--down",
     ItemKind::None,
     "Aşağı: barın altından kay. Duvar gelince zıpla.",
     {"Eğil", "Zıpla veya kay", "", ""},
     45,
     MoveKind::Slide},
    {CampStep::Slam,
     "move--slam",
     ItemKind::None,
     "Havada aşağı: slam. Yokuşa uygun in: MÜKEMMEL, hız ve kombo.",
     {"Slam", "Mükemmel iniş", "", ""},
     30,
     MoveKind::Slam},
    {CampStep::Box,
     "",
     ItemKind::Boost,
     "Mavi kutu sol düğmeye: HIZ, YAY, KALKAN. Bas: kullan.",
     {"HIZ", "YAY", "KALKAN", ""},
     35,
     MoveKind::ItemUse},
    {CampStep::Dodge,
     "",
     ItemKind::Missile,
     "Füze gelirken halka turuncu. Yeşile dönünce EĞİL.",
     {"Füze", "KUSURSUZ", "SIYIRDIN", ""},
     40,
     MoveKind::Dodge},
    {CampStep::Skill,
     "",
     ItemKind::None,
     "Kırmızı kutu sağ düğmeye: TOPAÇ ve kendi yeteneğin. Yetenekten kaçılmaz.",
     {"TOPAÇ", "Tekli yetenek", "Üçlü yetenek", "İsabet hızı"},
     35,
     MoveKind::Skill},
    {CampStep::Mixed,
     "move--mixed",
     ItemKind::None,
     "Hepsi bir arada: duvar, bar, tepe, mavi ve kırmızı kutu; sonda bir füze.",
     {"BALON", "TUZAK", "Çatal", "Değişim"},
     35,
     std::nullopt},
    {CampStep::Vault,
     "move--vault",
     ItemKind::None,
     "Bara son anda zıpla: üstünden aş, hız kazan.",
     {"Son anda zıpla", "+HIZ", "", ""},
     20,
     MoveKind::TimedVault},
}};

std::string_view PathLabel(CampStep step)
{
    return step == CampStep::Mixed ? "KARIŞIK" : step == CampStep::Vault ? "AŞ" : CampStrip::Title(step);
}

std::optional<std::size_t> IndexOf(CampStep step)
{
    const auto found = std::ranges::find(Lessons, step, &Lesson::Step);
    return found == Lessons.end() ? std::nullopt : std::optional(static_cast<std::size_t>(found - Lessons.begin()));
}
}

HowToSheet::HowToSheet(MenuContext& context) : MenuSheet(context, "howto-sheet")
{
    auto* const watch = Find("reh-watch");
    if (!watch)
        return;
    BindBack("howto-close");
    _preview = watch->Insert<LessonPreview>(0);
    OnClick("reh-play", [this] { Play(); });
    OnClick("reh-watch", [this] { Watch(); });
    OnClick("reh-all", [this] { PlayAll(); });
    OnClick("reh-album",
            [this]
            {
                if (auto* const album = Context.Nav.Get<AlbumSheet>())
                    album->Open();
            });
    OnClick("reh-skills",
            [this]
            {
                if (auto* const room = Context.Nav.Get<CharactersSheet>())
                    room->OpenTry();
            });
    BuildStrip();
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
}

void HowToSheet::BuildStrip()
{
    auto* const strip = Find("reh-strip");
    if (!strip)
        return;
    for (std::size_t i = 0; i < Lessons.size(); ++i)
    {
        const Lesson& lesson = Lessons[i];
        auto* const node = strip->Add<Ui::Button>("", "reh__node");
        node->SetClass("reh__node--extra", !Camp::IsCore(lesson.Step));
        Kit::OnClick(*node,
                     [this, i]
                     {
                         _selected = i;
                         Refresh();
                     });
        auto* const dot = Kit::Box(*node, "reh__dot");
        auto* const icon = Kit::Box(*dot, "reh__node-icon");
        icon->AddClass(lesson.Icon);
        if (lesson.Step == CampStep::Skill)
            _skillIcon = icon;
        if (lesson.Item != ItemKind::None)
            Items::ShowItemGlyph(*icon, lesson.Item);
        Kit::Box(*dot, "reh__badge fit-ok");
        Kit::Text(*node, L::T(PathLabel(lesson.Step)), "reh__node-label", true);
        _nodes[i] = node;
    }
}

void HowToSheet::Open()
{
    const auto& state = SaveService::State();
    OpenAt(Camp::AllLessons(state) ? Lessons[_selected].Step : Camp::Next(state));
}

void HowToSheet::OpenAt(CampStep step)
{
    if (!_preview)
        return;
    _selected = IndexOf(step).value_or(0);
    Refresh();
    Services::Analytics::Log("howto_open", {{"lesson", static_cast<std::int32_t>(Lessons[_selected].Step)}});
    Show();
    _preview->Play(true);
}

void HowToSheet::Hide()
{
    MenuSheet::Hide();
    if (_preview)
        _preview->Play(false);
}

bool HowToSheet::IsNext(std::size_t lesson) const
{
    const auto& state = SaveService::State();
    return Camp::Owed(state, Context.CampOn()) && !Camp::AllLessons(state) &&
           IndexOf(Camp::Next(state)).value_or(0) == lesson;
}

void HowToSheet::Refresh()
{
    const auto& state = SaveService::State();
    const bool isWhole = Camp::AllLessons(state);
    const std::size_t next = IndexOf(Camp::Next(state)).value_or(0);
    for (std::size_t i = 0; i < _nodes.size(); ++i)
    {
        const bool isDone = Camp::LessonDone(state, Lessons[i].Step);
        _nodes[i]->SetClass("reh__node--done", isDone);
        _nodes[i]->SetClass("reh__node--on", i == _selected);
        _nodes[i]->SetClass("reh__node--next", !isWhole && !isDone && i == next);
    }
    const auto element = Services::PlayerProgress::SelectedElement();
    const std::string skill = Services::ElementThemes::Shared().Get(element).IconClass;
    WorldArt::Swap(_skillIcon, _skill, skill);
    WorldArt::Swap(Find("reh-skills-icon"), _wayToSkills, skill);
    if (auto* const progress = Find("reh-progress"))
        progress->SetClass("reh__progress--done", isWhole);
    SetText("reh-progress", (isWhole ? "✓ " : "") + Format("{0}/{1}", Camp::LessonsDone(state), Camp::Steps));
    SetText("reh-all-text", L::T(isWhole ? "Hepsini oyna · 5 dk" : "Baştan başla"));
    const auto pool = static_cast<std::int32_t>(Core::ItemPool::Order.size());
    const std::int32_t used = Core::Meta::ItemAlbum::UsedPoolCount(state);
    SetText("reh-album-count", L::F("Kullandın {0}/{1}", used, pool));
    if (auto* const fill = Find("reh-album-fill"))
        Kit::SetRatio(*fill, static_cast<float>(used) / static_cast<float>(pool));
    RefreshLesson();
}

void HowToSheet::RefreshLesson()
{
    const auto& state = SaveService::State();
    const Lesson& lesson = Lessons[_selected];
    const bool isDone = Camp::LessonDone(state, lesson.Step);
    const std::int32_t times = lesson.Counts ? PlayerMastery::Moves(state, *lesson.Counts) : 0;
    SetText("reh-name", L::T(CampStrip::Title(lesson.Step)));
    SetText("reh-count", !lesson.Counts        ? std::string()
                         : isDone || times > 0 ? L::N("{0} kez", times)
                                               : L::T("Henüz yok"));
    SetText("reh-line", L::T(lesson.Line));
    SetText("reh-play-text", IsNext(_selected) ? L::F("DEVAM · {0}. ders", _selected + 1)
                                               : L::F("BU DERSİ OYNA · {0} sn", lesson.Seconds));
    _preview->Show(lesson.Step);
    auto* const words = Find("reh-chips");
    if (!words)
        return;
    words->Clear();
    for (const std::string_view word : lesson.Words)
        if (!word.empty())
            Kit::Text(*words, L::T(word), "chip reh__chip", true);
    if (!isDone && Camp::Pays(lesson.Step))
        Kit::Text(*words, L::F("+{0} coin", Camp::CoinsPerStep), "chip chip--prize reh__chip", true);
}

void HowToSheet::Fit() const
{
    const Rect place = SheetElement()->LayoutRect();
    if (!(place.Width > 1 && place.Height > 1))
        return;
    constexpr float Widest = 2.1f; // of its height, that is compact
    const bool isNarrow = Kit::IsNarrow(*SheetElement());
    SheetElement()->SetClass("reh--narrow", isNarrow);
    SheetElement()->SetClass("reh--compact", !isNarrow && place.Width < place.Height * Widest);
}

void HowToSheet::Play()
{
    const bool isNext = IsNext(_selected);
    Hide();
    if (isNext)
        Context.StartCamp("guide");
    else
        Context.StartLesson(Lessons[_selected].Step, false);
}

void HowToSheet::Watch()
{
    Hide();
    Context.StartLesson(Lessons[_selected].Step, true);
}

void HowToSheet::PlayAll()
{
    Hide();
    Context.StartCamp("settings");
}
}
