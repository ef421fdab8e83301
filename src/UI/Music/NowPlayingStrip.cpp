#include "UI/Music/NowPlayingStrip.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"
#include "UI/Music/SongText.h"

namespace Tornik::UI
{
using Services::Audio::AudioDirector;

namespace
{
constexpr double Speed = 60; // panel units a second
constexpr std::int64_t FirstMs = 600;
constexpr std::int64_t FollowMs = 250;
constexpr const char* Up = "np--up";

struct Part
{
    const char* Class;
    bool IsDisplay;
};
constexpr std::array<Part, 7> Line = {{{"np-strip__t", true},
                                       {"np-strip__a", false},
                                       {"np-strip__dot", false},
                                       {"np-strip__k", true},
                                       {"np-strip__t", true},
                                       {"np-strip__a", false},
                                       {"np-strip__dot", false}}};
constexpr std::size_t NextFrom = 3; // the part with which the next song begins
}

NowPlayingStrip::NowPlayingStrip(Ui::Element& root, std::function<bool()> isBusy)
    : _strip(root.Find("np-strip")), _run(root.Find("np-strip-run")), _isBusy(std::move(isBusy)),
      _audio(Services::ServiceLocator::TryGet<AudioDirector>())
{
    if (!_strip || !_run || !_audio)
        return;
    for (auto& line : _lines)
    {
        auto* const item = Kit::Box(*_run, "np-strip__item");
        for (std::size_t i = 0; i < Parts; ++i)
            line[i] = Kit::Text(*item, "•", Line[i].Class, Line[i].IsDisplay);
    }
    _songs = _audio->SongChanged.Subscribe([this] { Show(); });
    _strip->After(FirstMs, [this] { Show(); });
}

void NowPlayingStrip::Show()
{
    if (!_strip || !_audio)
        return;
    _follow.Cancel();
    _follow = _strip->Every(FollowMs, [this] { Follow(); });
    Follow();
}

void NowPlayingStrip::Follow()
{
    if (_isBusy())
        return;
    _follow.Cancel();
    if (_audio->CurrentSong() && !_audio->AlbumPaused())
        RollOut();
}

void NowPlayingStrip::RollOut()
{
    const auto* const song = _audio->CurrentSong();
    const auto list = _audio->CurrentList();
    const auto next = _audio->UpcomingSong();
    const auto* const nextSong = _audio->Album()->At(next.List, next.Index);
    for (auto& line : _lines)
    {
        line[0]->SetText(SongText::Title(song, list));
        line[1]->SetText(SongText::Artist(song, list));
        line[3]->SetText(L::T("Sıradaki"));
        line[4]->SetText(SongText::Title(nextSong, next.List));
        line[5]->SetText(SongText::Artist(nextSong, next.List));
        for (std::size_t i = NextFrom; i < Parts; ++i)
            line[i]->SetClass("hidden", !nextSong);
    }
    _strip->SetClass("np--still", Services::MotionSettings::Reduced());
    _strip->AddClass(Up);
    _shownAt = Clock::Frame().Real;
    _step.Cancel();
    _step = _strip->Every(1, [this] { Step(); });
}

void NowPlayingStrip::MakeRoom()
{
    if (!_strip || !_strip->HasClass(Up))
        return;
    _shownAt = std::min(_shownAt, Clock::Frame().Real - UpSeconds);
    Step();
    Show();
}

void NowPlayingStrip::Step()
{
    const double since = Clock::Frame().Real - _shownAt;
    _strip->SetClass(Up, since < UpSeconds);
    if (since >= UpSeconds + SlideSeconds)
        _step.Cancel();
    // One line's width further it looks as at the start.
    const double width = static_cast<double>(_run->Child(0)->LayoutRect().Width);
    const double way = width > 0 && !Services::MotionSettings::Reduced() ? std::fmod(since * Speed, width) : 0;
    _run->Set(&Ui::Style::Translate, Ui::Offset{static_cast<float>(-way), 0.0f});
}
}
