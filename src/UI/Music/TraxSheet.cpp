#include "UI/Music/TraxSheet.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Core/Meta/News/OpeningSong.h"
#include "Core/Meta/Save/MetaState.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/SongText.h"
#include "UI/Music/TraxGlyph.h"

namespace Tornik::UI
{
using namespace Services;
using Audio::AudioDirector;
using Audio::SoundSettings;
namespace OpeningSong = Core::Meta::OpeningSong;

namespace
{
constexpr std::int64_t StepMs = 100;
constexpr std::int64_t LayoutMs = 50;
constexpr double BarsPeriod = 0.9; // seconds in which the bars swing once
constexpr float BarsStill = 60;    // percent, with reduced motion
constexpr float LeastThumb = 0.18f;
constexpr float NoRail = 0.999f; // from here on everything is in view

std::string CoverClass(const Audio::Song* song)
{
    return "trx-c--" + (song ? song->Id : std::string("none"));
}
}

TraxSheet::TraxSheet(MenuContext& context) : MenuSheet(context, "trax-sheet")
{
    if (!SheetElement())
        return;
    const auto glyph = [this](const char* host, TraxGlyph::Kind kind)
    {
        auto* const found = Find(host);
        return found ? found->Add<TraxGlyph>(kind) : nullptr;
    };
    glyph("trax-opener-icon", TraxGlyph::Kind::Home);
    glyph("trax-prev-icon", TraxGlyph::Kind::Prev);
    glyph("trax-next-icon", TraxGlyph::Kind::Next);
    glyph("trax-dash", TraxGlyph::Kind::Dash);
    _play = glyph("trax-play-icon", TraxGlyph::Kind::Play);
    BindBack("trax-close");
    OnClick("trax-tab-0", [this] { ShowTab(TraxList::Album); });
    OnClick("trax-tab-1", [this] { ShowTab(TraxList::Race); });
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&)
                       { SheetElement()->SetClass("trx--narrow", Kit::IsNarrow(*SheetElement())); });
    if (auto* const view = Find<Ui::ScrollView>("trax-rows"))
    {
        const auto follow = [this](Ui::UiEvent&) { ShowThumb(); };
        view->On(Ui::EventKind::Changed, follow);
        view->On(Ui::EventKind::GeometryChanged, follow);
        view->Content()->On(Ui::EventKind::GeometryChanged, follow);
    }
    _audio = Ref<AudioDirector>(ServiceLocator::TryGet<AudioDirector>());
    if (!_audio)
        return;
    const auto control = [this](const char* button, std::function<void()> act)
    {
        OnClick(button,
                [this, act = std::move(act)]
                {
                    if (!_audio)
                        return;
                    act();
                    Refresh();
                });
    };
    control("trax-prev", [this] { _audio->PrevSong(); });
    control("trax-next", [this] { _audio->NextSong(); });
    control("trax-play", [this] { TogglePlay(); });
    control("trax-opener",
            [this]
            {
                if (const Place shown = Shown(); SongAt(shown) && shown.List == TraxList::Album)
                    SetOpening(SongAt(shown)->Id);
            });
    control("trax-shuffle", [this] { ToggleShuffle(); });
    BuildRows();
    _songs = _audio->SongChanged.Subscribe(
        [this]
        {
            if (IsOpen())
                Refresh();
        });
}

void TraxSheet::Open()
{
    if (!SheetElement())
        return;
    ShowTab(_audio && _audio->CurrentSong() ? _audio->CurrentList() : TraxList::Album);
    Show();
    _step.Cancel();
    _step = SheetElement()->Every(StepMs, [this] { Step(); });
    SheetElement()->After(LayoutMs, [this] { ScrollToCurrent(); });
}

void TraxSheet::Hide()
{
    _step.Cancel();
    MenuSheet::Hide();
}

void TraxSheet::ShowTab(TraxList list)
{
    for (const auto& [tab, its] : {std::pair{"trax-tab-0", TraxList::Album}, {"trax-tab-1", TraxList::Race}})
        if (auto* const button = Find(tab))
            button->SetClass("trx__tab--on", its == list);
    for (const Row& row : _rows)
        row.Root->SetClass("hidden", row.Song.List != list);
    if (auto* const view = Find<Ui::ScrollView>("trax-rows"))
        view->SetOffset({0, 0});
    Refresh();
}

// ---- The songs

const Audio::Song* TraxSheet::SongAt(Place place) const
{
    const auto* const album = _audio ? _audio->Album() : nullptr;
    return album ? album->At(place.List, place.Index) : nullptr;
}

TraxSheet::Place TraxSheet::Shown() const
{
    return _audio->CurrentSong() ? Place{_audio->CurrentList(), _audio->CurrentIndex()} : _audio->UpcomingSong();
}

void TraxSheet::BuildRows()
{
    auto* const view = Find<Ui::ScrollView>("trax-rows");
    const auto* const album = _audio->Album();
    if (!view || !album)
        return;
    for (const TraxList list : {TraxList::Album, TraxList::Race})
    {
        SetText(list == TraxList::Album ? "trax-tab-0-count" : "trax-tab-1-count",
                std::to_string(album->CountOf(list)));
        for (std::int32_t i = 0; i < album->CountOf(list); ++i)
            AddRow(*view, {list, i});
    }
}

void TraxSheet::AddRow(Ui::Element& in, Place place)
{
    const Song* const song = SongAt(place);
    Row row{in.Add<Ui::Button>("", "trx-row"), place, song->Id, {}};
    Kit::OnClick(*row.Root,
                 [this, place]
                 {
                     if (!_audio)
                         return;
                     _audio->PlaySong(place.List, place.Index);
                     Refresh();
                 });
    auto* const number = Kit::Box(*row.Root, "trx-row__num");
    Kit::Text(*number, std::to_string(place.Index + 1), "trx-row__num-text", true);
    auto* const bars = Kit::Box(*number, "trx-row__eq");
    for (auto*& bar : row.Bars)
        bar = Kit::Box(*bars, "trx-row__eq-bar");
    PaintCover(*Kit::Box(*row.Root, "trx-cover trx-cover--row"), song, place.List);
    auto* const text = Kit::Box(*row.Root, "trx-row__text");
    Kit::Text(*text, SongText::Title(song, place.List), "trx-row__title", true);
    Kit::Text(*text, SongText::Artist(song, place.List), "trx-row__artist");
    auto* const pin = Kit::Box(*row.Root, "trx-row__pin");
    if (place.List == TraxList::Album)
        Kit::Box(*pin, "trx-row__pin-icon")->Add<TraxGlyph>(TraxGlyph::Kind::Home);
    Kit::Number(*row.Root, SongText::Clock(song->Clip ? song->Clip->Seconds() : 0), "trx-row__dur");
    _rows.push_back(std::move(row));
}

// One without a picture shows its letters.
void TraxSheet::PaintCover(Ui::Element& cover, const Song* song, TraxList list) const
{
    if (cover.Count() == 0)
    {
        Kit::Box(cover, "trx-cover__diag fit-ignore");
        Kit::Text(cover, {}, "trx-cover__mono", true);
    }
    cover.AddClass(CoverClass(song));
    cover.FindClass<Ui::Label>("trx-cover__mono")->SetText(SongText::Monogram(song, list));
}

// ---- What plays

void TraxSheet::Refresh()
{
    if (!SheetElement() || !_audio)
        return;
    const Place shown = Shown();
    const Song* const song = SongAt(shown);
    const bool hasCurrent = _audio->CurrentSong();
    const bool isPlaying = hasCurrent && !_audio->AlbumStopped();
    const std::string opening = Opening();
    const bool isShuffled = opening == OpeningSong::Shuffle;
    const bool isAlbum = song && shown.List == TraxList::Album;
    const bool isOpener = isAlbum && song->Id == opening;
    SetText("trax-label", L::T(isPlaying ? "Şimdi çalıyor" : "Sıradaki"));
    SetText("trax-title", SongText::Title(song, shown.List));
    SetText("trax-artist", SongText::Artist(song, shown.List));
    ShowText("trax-genre", SongText::Genre(song, shown.List));
    if (auto* const cover = Find("trax-cover"))
    {
        cover->RemoveClass(std::exchange(_cover, CoverClass(song)));
        PaintCover(*cover, song, shown.List);
    }
    SetHidden("trax-opener", !isAlbum);
    SetText("trax-opener-text", L::T(isOpener ? "Açılış şarkın" : "Açılış yap"));
    if (auto* const opener = Find("trax-opener"))
        opener->SetClass("trx__opener--is", isOpener);
    if (auto* const shuffle = Find("trax-shuffle"))
        shuffle->SetClass("trx__shuffle--on", isShuffled);
    if (_play)
        _play->SetShape(isPlaying ? TraxGlyph::Kind::Pause : TraxGlyph::Kind::Play);
    for (const Row& row : _rows)
    {
        const bool isOn = hasCurrent && row.Song == shown;
        row.Root->SetClass("trx-row--on", isOn);
        row.Root->SetClass("trx-row--playing", isOn && isPlaying);
        row.Root->SetClass("trx-row--opener", row.Song.List == TraxList::Album && row.Id == opening);
    }
    Step();
}

void TraxSheet::Step()
{
    if (!_audio)
        return;
    const double length = _audio->CurrentSong() ? _audio->SongLength() : 0;
    const double heard = std::min(_audio->SongSeconds(), length);
    if (auto* const fill = Find("trax-bar-fill"))
        Kit::SetRatio(*fill, length > 0 ? static_cast<float>(heard / length) : 0);
    SetText("trax-time", SongText::Clock(heard));
    SetText("trax-length", SongText::Clock(length));
    const double swing = Clock::Frame().Real / BarsPeriod;
    for (const Row& row : _rows)
        for (std::size_t i = 0; i < row.Bars.size() && row.Root->HasClass("trx-row--playing"); ++i)
        {
            const double phase = 2 * std::numbers::pi * (swing - static_cast<double>(i) / 3);
            row.Bars[i]->Set(&Ui::Style::Height,
                             Ui::Percent(MotionSettings::Reduced()
                                             ? BarsStill
                                             : 25 + 75 * static_cast<float>(0.5 - 0.5 * std::cos(phase))));
        }
}

void TraxSheet::TogglePlay()
{
    if (_audio->CurrentSong())
        _audio->SetAlbumStopped(!_audio->AlbumStopped());
    else
    {
        _audio->SetAlbumStopped(false);
        _audio->PlayAlbum();
    }
    if (!_audio->AlbumStopped() && SoundSettings::Music() <= 0)
        Context.Toast(L::T("Müzik kısık, sesini Ayarlar'dan aç"));
}

// ---- The song with which the game greets

std::string TraxSheet::Opening() const
{
    const auto* const album = _audio ? _audio->Album() : nullptr;
    return OpeningSong::Resolve(SaveService::State().OpeningSong, album ? album->Ids() : std::vector<std::string>());
}

void TraxSheet::SetOpening(std::string_view id)
{
    if (SaveService::State().OpeningSong == id)
        return;
    SaveService::State().OpeningSong = id;
    SaveService::Save();
}

void TraxSheet::ToggleShuffle()
{
    if (Opening() != OpeningSong::Shuffle)
    {
        SetOpening(OpeningSong::Shuffle);
        return;
    }
    const Place shown = Shown();
    const Song* const song = SongAt(shown);
    SetOpening(song && shown.List == TraxList::Album ? std::string_view(song->Id) : OpeningSong::Default);
}

// ---- The list

void TraxSheet::ScrollToCurrent() const
{
    auto* const view = Find<Ui::ScrollView>("trax-rows");
    for (const Row& row : _rows)
        if (view && row.Root->HasClass("trx-row--on") && !row.Root->HasClass("hidden"))
            view->ScrollTo(row.Root);
}

void TraxSheet::ShowThumb() const
{
    const auto* const view = Find<Ui::ScrollView>("trax-rows");
    auto* const rail = Find("trax-rail");
    auto* const thumb = Find("trax-thumb");
    if (!view || !rail || !thumb)
        return;
    const float shown = view->Viewport()->LayoutRect().Height;
    const float all = view->Content()->LayoutRect().Height;
    if (!(shown > 0 && all > 0))
        return;
    const float ratio = shown / all;
    rail->Set(&Ui::Style::Visibility, ratio >= NoRail ? Ui::Visibility::Hidden : Ui::Visibility::Visible);
    const float size = std::clamp(ratio, LeastThumb, 1.0f);
    const float way = all > shown ? std::clamp(view->Offset().Y / (all - shown), 0.0f, 1.0f) : 0;
    thumb->Set(&Ui::Style::Height, Ui::Percent(size * 100));
    thumb->Set(&Ui::Style::Top, Ui::Percent((1 - size) * way * 100));
}
}
