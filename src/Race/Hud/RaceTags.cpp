#include "Race/Hud/RaceTags.h"

#include <algorithm>

#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/SafeAreaPadding.h"
#include "Race/Hud/MarkPoint.h"

namespace Tornik::Race
{
namespace
{
constexpr float TagEdge = 60; // panel units
constexpr double TagSeconds = 1.6;
constexpr double OvertakeSeconds = 2;
constexpr double TagFadeSeconds = 0.22; // as in the style sheet

// In the middle of the screen, where a mark can be read; beside a notch, not under it.
bool IsWellInside(Vec2 point, const Ui::Panel& panel)
{
    const Ui::Edges insets = UI::SafeAreaPadding::Insets(&panel);
    const Vec2 screen = panel.Size();
    return point.X > insets.Left + TagEdge && point.X < screen.X - insets.Right - TagEdge && point.Y > TagEdge &&
           point.Y < screen.Y - TagEdge;
}
}

void RaceTags::Tag::ShowFor(double seconds)
{
    Until = std::max(Until, Clock::Frame().Game + seconds);
}

RaceTags::RaceTags(const RaceStage& stage, Ui::Element& root, const RivalMarks& marks)
    : _stage(stage), _marks(marks), _taken{root.FindClass("hud-rankblock"), root.Find("gap"), root.Find("landing"),
                                           root.Find("strip"), root.Find("pause")},
      _lists{root.Find("feed"), root.Find("chips")}
{
    Ui::Element* const layer = root.Find("race-tags");
    if (!layer || !_stage.Race())
        return;
    _tags.resize(_stage.Race()->Entrants().size());
    for (std::size_t i = 0; i < _tags.size(); ++i)
    {
        const auto entrant = static_cast<std::int32_t>(i);
        if (entrant == _stage.Player)
            continue;
        _tags[i].Label = layer->Add<Ui::Label>(_stage.TagNameFor(entrant), "hud-rtag hud-rtag--hidden");
        _tags[i].Label->SetPickable(false);
        _tags[i].Label->SetClass("hud-rtag--bot", _stage.IsBot(entrant));
    }
}

void RaceTags::ShowFor(std::int32_t entrant, double seconds)
{
    if (const auto index = static_cast<std::size_t>(entrant); index < _tags.size())
        _tags[index].ShowFor(seconds);
}

void RaceTags::Update()
{
    const Camera* const camera = Camera::Main();
    const Ui::Panel& panel = Ui::Panel::Current();
    if (!camera)
        return;
    constexpr float Edge = 24; // panel units, with the outline
    const Ui::Edges insets = UI::SafeAreaPadding::Insets(&panel);
    _room = {insets.Left + Edge, 0, panel.Size().X - insets.Left - insets.Right - 2 * Edge, panel.Size().Y};
    FindPlayer(*camera);
    for (std::size_t i = 0; i < _tags.size(); ++i)
    {
        Tag& tag = _tags[i];
        if (!tag.Label)
            continue;
        const Core::RunnerState& state = _stage.Race()->StateOf(i);
        const Vec2 point = panel.FromWorld(*camera, MarkPoint(*_stage.Views()[i])).value_or(Vec2{});
        const bool isOnScreen = IsWellInside(point, panel);
        WatchRunner(tag, state, isOnScreen);
        PlaceTag(i, point, isOnScreen && !state.Finished && Clock::Frame().Game < tag.Until);
    }
    DropOverlappingFades();
}

void RaceTags::FindPlayer(const Camera& camera)
{
    constexpr float Width = 0.8f; // of the height
    const Runner::RunnerView& view = *_stage.PlayerView();
    const Ui::Panel& panel = Ui::Panel::Current();
    const auto head = panel.FromWorld(camera, view.HeadWorld());
    const auto feet = panel.FromWorld(camera, view.Owner().Position());
    const float height = head && feet ? std::max(0.0f, feet->Y - head->Y) : 0;
    _player = head ? Rect{head->X - height * Width / 2, head->Y, height * Width, height} : Rect();
}

void RaceTags::WatchRunner(Tag& tag, const Core::RunnerState& state, bool isOnScreen) const
{
    const bool hasAppeared = !std::exchange(tag.WasOnScreen, isOnScreen) && isOnScreen;
    const bool isAhead = state.X > _stage.PlayerSim()->State().X;
    const bool hasOvertaken = std::exchange(tag.WasAhead, isAhead) != isAhead;
    const bool hasUsedItem = std::exchange(tag.ItemsUsed, state.ItemsUsed) != state.ItemsUsed;
    if (!_stage.Race()->Started())
        return;
    if (hasAppeared || (hasUsedItem && isOnScreen))
        tag.ShowFor(TagSeconds);
    if (hasOvertaken)
        tag.ShowFor(OvertakeSeconds);
}

void RaceTags::PlaceTag(std::size_t index, Vec2 point, bool isWanted)
{
    constexpr float TagLiftSpeed = 400; // panel units per second
    Tag& tag = _tags[index];
    const Rect size = tag.Label->LayoutRect();
    Rect place = {point.X - size.Width / 2, point.Y - _marks.MarkLift(index) - size.Height, size.Width, size.Height};
    if (_player.Overlaps(place)) // never over the one face that matters
        place.Y = _player.Y - size.Height;
    place.X = std::clamp(place.X, _room.X, std::max(_room.X, _room.Right() - size.Width)); // whole
    place.Y -= _marks.RiseOver(place);
    // It rises and sinks smoothly, so what counts is where it gets to in this frame.
    const float lift = point.Y - place.Y - size.Height;
    const float step = TagLiftSpeed * Clock::Frame().RealDelta;
    const float shown = tag.IsOn ? tag.Lift + std::clamp(lift - tag.Lift, -step, step) : lift;
    place.Y = point.Y - shown - size.Height;
    const bool isOn = isWanted && point.Y - lift > TagEdge && size.Width > 0 && !CoversShownTag(place, index) &&
                      !_marks.CoversAdvice(place) && !IsTaken(place);
    if (std::exchange(tag.IsOn, isOn) != isOn)
    {
        tag.Label->SetClass("hud-rtag--hidden", !isOn);
        tag.Label->Unset(&Ui::Style::Visibility);
        tag.FadeUntil = isOn ? 0 : Clock::Frame().Real + TagFadeSeconds;
    }
    if (!isOn)
        return;
    tag.Place = place;
    tag.Lift = shown;
    tag.Label->Set(&Ui::Style::Translate, {place.X, place.Y});
}

bool RaceTags::IsTaken(const Rect& place) const
{
    const auto isCovered = [&place](const Ui::Element* part) { return RivalMarks::Covers(place, part); };
    return std::ranges::any_of(_taken, isCovered) ||
           std::ranges::any_of(_lists,
                               [&](const Ui::Element* list) {
                                   return list && std::ranges::any_of(list->Children(), isCovered,
                                                                      [](const auto& row) { return row.get(); });
                               });
}

bool RaceTags::CoversShownTag(const Rect& place, std::size_t upTo) const
{
    return std::any_of(_tags.begin(), _tags.begin() + static_cast<std::ptrdiff_t>(upTo),
                       [&place](const Tag& tag) { return tag.IsOn && tag.Place.Overlaps(place); });
}

// Rather gone at once than fading beneath another name.
void RaceTags::DropOverlappingFades()
{
    const double now = Clock::Frame().Real;
    for (std::size_t i = 0; i < _tags.size(); ++i)
    {
        Tag& fading = _tags[i];
        if (fading.IsOn || now >= fading.FadeUntil)
            continue;
        for (std::size_t k = 0; k < _tags.size(); ++k)
        {
            const Tag& other = _tags[k];
            const bool isSeen = other.IsOn || (k < i && now < other.FadeUntil);
            if (k == i || !isSeen || !other.Place.Overlaps(fading.Place))
                continue;
            fading.FadeUntil = 0;
            fading.Label->Set(&Ui::Style::Visibility, Ui::Visibility::Hidden);
            break;
        }
    }
}
}
