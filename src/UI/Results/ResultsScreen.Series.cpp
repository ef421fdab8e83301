#include <algorithm>

#include "Core/Results/CeremonyTimeline.h"
#include "Engine/Clock.h"
#include "Engine/Math/Random.h"
#include "Engine/Scene/Scene.h"
#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Net/NetService.h"
#include "UI/Results/ResultsScreen.h"

namespace Tornik::UI
{
using Services::Audio::SfxKind;
using Mode = ResultsRace::Mode;
namespace Times = Core::Results::CeremonyTimeline;

void ResultsScreen::OpenTable()
{
    if (_table->IsOpen())
        return;
    Skip();
    _table->OnMoment = [this](SeriesTable::Moment moment)
    {
        if (_isInstant)
            return;
        switch (moment)
        {
        case SeriesTable::Moment::NewLeader:
            Services::Haptics::Impact(Services::HapticKind::Heavy);
            UiSound::Play(SfxKind::Badge, 0.7f);
            break;
        case SeriesTable::Moment::Ready:
            UiSound::Play(SfxKind::Ready, 0.8f);
            break;
        default:
            UiSound::Play(moment == SeriesTable::Moment::RankUp ? SfxKind::RankUp : SfxKind::RankDown, 0.7f);
        }
    };
    _table->Open(_show);
    if (_race->Net() && _race->Net()->IsHost())
        _race->Net()->HostBeginIntermission();
}

// The room goes on by itself: whoever still looks at the race is led to the table in time. At home they are told when
// there is no room any more.
void ResultsScreen::FollowSeries()
{
    if (_table->IsOpen() && _race->Net() && _race->Net()->RoomCode().empty() && !_race->Net()->IsEntering())
        return FollowParty();
    _table->Frame();
    if (!_table->IsOpen() && _race->Kind() == Mode::TournamentRace && _race->Net() &&
        _race->Net()->IntermissionActive() && _show.Time(Clock::Frame().Real) >= Times::Buttons)
        OpenTable();
}

void ResultsScreen::OpenCeremony()
{
    constexpr std::int64_t DipMs = 280;
    if (!_race->Series() || std::exchange(_isCeremonyOpen, true))
        return;
    Skip();
    Ui::Element* const dip = _root->Find("res-dip");
    if (!dip)
    {
        BuildCeremony();
        return;
    }
    dip->AddClass("res-dip--on");
    dip->After(DipMs,
               [this, dip]
               {
                   BuildCeremony();
                   dip->RemoveClass("res-dip--on");
               });
}

void ResultsScreen::BuildCeremony()
{
    _race->BeginCeremony();
    _leavesRoom = true;
    for (const auto& [name, how] :
         {std::pair{"res-stamp", "rc-stamp--in"}, {"res-panel", "rc-card--in"}, {"res-ticket", "rc-ticket--in"}})
        if (Ui::Element* const element = _root->Find(name))
            element->RemoveClass(how);
    for (Ui::Element* const button : _root->All("res-btn"))
        button->RemoveClass("res-btn--in");
    BuildStamp();
    if (_tags)
        _tags->Fill();
    _list->BuildCeremony();
    SetButtons();
    _ticket->Build();
    BeginShow();
}

void ResultsScreen::ShowTrophy()
{
    Ui::Element* const element = _root->Find("res-trophy");
    if (!element || _trophy)
        return;
    _trophy = Ref<ChampionTrophyView>(&Owner().Scene().Add("ChampionTrophy").Add<ChampionTrophyView>());
    _trophy->IsReduced = _isReduced;
    element->Set(&Ui::Style::BackgroundImage, _trophy->Picture());
    element->On(Ui::EventKind::PointerDown,
                [this, element](const Ui::UiEvent& event)
                {
                    element->Capture(event.Pointer);
                    _trophy->BeginDrag();
                });
    element->On(Ui::EventKind::PointerMove,
                [this, element](const Ui::UiEvent& event)
                {
                    if (element->HasCapture(event.Pointer))
                        _trophy->DragBy(event.Delta.X);
                });
    element->On(Ui::EventKind::CaptureLost, [this](Ui::UiEvent&) { _trophy->EndDrag(); });
    PlaceTrophy();
    element->RemoveClass("hidden");
    element->After(16, [element] { element->AddClass("rc-trophy--in"); });
    if (!_isChampion)
        return;
    if (Ui::Element* const glow = _root->Find("res-trophy-glow"); glow && !IsTrophyOverName())
    {
        glow->RemoveClass("hidden");
        glow->After(16, [glow] { glow->AddClass("rc-glow--in"); });
    }
    constexpr std::int64_t SettledMs = 100; // the cup follows a name that is just coming down
    if (!_isInstant && !_isReduced)
        element->After(SettledMs,
                       [this]
                       {
                           const Rect cup = PlaceTrophy();
                           ThrowConfetti(cup.Center(), 2.1f * cup.Width);
                       });
}

float ResultsScreen::TrophyRoom() const
{
    return _wordRight > 0 ? ColumnLeft() - _wordRight : 0;
}

// The champion's stands beside the big word, where there is room; else it's over the name of whom it belongs to.
bool ResultsScreen::IsTrophyOverName() const
{
    constexpr float LeastRoom = 170;
    return _race->Kind() == Mode::Ceremony && (!_isChampion || TrophyRoom() < LeastRoom);
}

Rect ResultsScreen::PlaceTrophy()
{
    constexpr float Large = 241.8f;
    constexpr float Small = 161.2f;
    constexpr float Air = 6;              // below the plate
    constexpr float Foot = 12;            // that it stands behind the name
    constexpr float GlowShare = 5 / 3.0f; // of the trophy
    if (!_trophy)
        return {};
    const Ui::Element* const tag = _tags ? _tags->Tag(0) : nullptr;
    float side = Small;
    Vec2 middle;
    if (IsTrophyOverName() && tag)
    {
        // Long names stand above each other: the cup gets smaller rather than lie on the plate above.
        const float foot = tag->WorldRect().Y + Foot;
        side = std::clamp(foot - _root->Find("res-plate")->WorldRect().Bottom() - Air, 0.0f, Small);
        middle = {tag->WorldRect().Center().X, foot - side / 2};
    }
    else
    {
        side = std::clamp(TrophyRoom() - 24, 0.0f, Large);
        middle = {_wordRight + TrophyRoom() / 2, _root->Find("res-word-box")->WorldRect().Center().Y};
    }
    const auto put = [middle](Ui::Element& at, float size)
    {
        at.Set(&Ui::Style::Width, size);
        at.Set(&Ui::Style::Height, size);
        at.Set(&Ui::Style::Translate, {middle.X - size / 2, middle.Y - size / 2});
    };
    put(*_root->Find("res-trophy"), side);
    if (Ui::Element* const glow = _root->Find("res-trophy-glow"))
        put(*glow, side * GlowShare);
    return {middle.X - side / 2, middle.Y - side / 2, side, side};
}

void ResultsScreen::ThrowConfetti(Vec2 from, float reach)
{
    constexpr int Pieces = 46;
    constexpr std::array colors = {0xF0B034, 0xD6523E, 0x0F606E, 0xFAF4E8, 0xFFE282};
    Ui::Element* const layer = _root->Find("res-confetti");
    if (!layer)
        return;
    for (int i = 0; i < Pieces; ++i)
    {
        Ui::Element* const piece = Kit::Box(*layer, "rc-cf");
        piece->Set(&Ui::Style::Width, Random::Between(12.0f, 28.0f));
        piece->Set(&Ui::Style::Height, Random::Between(6.0f, 14.0f));
        piece->Set(&Ui::Style::BackgroundColor,
                   Color::FromHex(static_cast<std::uint32_t>(colors[static_cast<std::size_t>(i) % colors.size()])));
        piece->Set(&Ui::Style::Left, from.X);
        piece->Set(&Ui::Style::Top, from.Y);
        piece->Set(&Ui::Style::Rotate, Random::Between(0.0f, 180.0f));
        const Vec2 to = from + Vec2{Random::InCircle().X * reach, Random::Between(-0.55f, 0.25f) * reach};
        piece->After(Random::Between(20, 140),
                     [piece, to, turn = Random::Between(180.0f, 540.0f)]
                     {
                         piece->Set(&Ui::Style::Left, to.X);
                         piece->Set(&Ui::Style::Top, to.Y);
                         piece->Set(&Ui::Style::Rotate, turn);
                     });
        piece->After(Random::Between(1700, 2200), [piece] { piece->Set(&Ui::Style::Opacity, 0.0f); });
        piece->After(2900, [piece] { piece->Remove(); });
    }
}
}
