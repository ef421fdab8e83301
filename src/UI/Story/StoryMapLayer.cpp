/*
 * Builds what stands along one world's road into a single layer and keeps plain pointers to the
 * items that change later. Build has to run before Mark and HideStar, which use the nodes, ring
 * and stars unchecked, and it replaces those pointers whenever it empties the layer. Afterwards
 * Tick moves the halo and the pin, while Cover and FadeAt answer to what lies over the map. Cover
 * puts a class on the signs it hides, and FadeAt reads that class, so Cover's result should be
 * settled first.
 */
#include "UI/Story/StoryMapLayer.h"

#include <algorithm>
#include <cmath>

#include "Core/Meta/Story/StoryGates.h"
#include "Core/Meta/Story/StoryMapLayout.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/TrackText.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Track/Story/LevelHours.h"
#include "UI/Story/StoryText.h"

namespace Tornik::UI
{
namespace LevelHours = Track::LevelHours;
namespace Map = Core::Meta::StoryMapLayout;
namespace PlayerProgress = Services::PlayerProgress;
using Track::HourKind;

namespace
{
// Taken off the node's middle to get the halo's corner, so the halo is centred only while it is
// twice this wide.
constexpr float HaloRadius = 110;
constexpr float StarGap = 10;    // below a node
constexpr float FinaleRise = 96; // of what stands over the last node
constexpr float GateSink = 6;    // of the gate into the road
constexpr double PulseSeconds = 1.7;
constexpr double BobSeconds = 1.8;
constexpr float BobHeight = 12;

void PlaceAt(Ui::Element& element, float left, float top)
{
    element.Set(&Ui::Style::Left, left);
    element.Set(&Ui::Style::Top, top);
}

std::string HourClass(HourKind hour)
{
    return "hour--" + std::string(LevelHours::Icon(hour));
}
}

void StoryMapLayer::Build(const StoryPlace& place)
{
    _place = place;
    _layer->Clear();
    // Clearing the layer ended the elements behind these. Those that are not built again stay
    // null, which Tick, PlacePin and Cover take as "not there".
    _halo = _pin = _finale = _pinFace = nullptr;
    _gate = nullptr;
    const std::int32_t current = place.CurrentLevelShown();
    // A current level of 0 means that nothing is next, and then neither halo nor pin is made.
    const bool hasNext = place.IsOpen() && current > 0;
    AddHours();
    AddFinale();
    AddGate();
    if (hasNext)
    {
        _halo = Kit::Box(*_layer, "smap__halo");
        PlaceAt(*_halo, Map::NodeX(current) - HaloRadius, Map::NodeY(place.World, current) - HaloRadius);
    }
    _ring = Kit::Box(*_layer, "smap__selring");
    for (std::int32_t level = 1; level <= Levels; ++level)
        AddNode(level);
    if (hasNext)
        AddPin();
}

// One sign for all neighbours with the same hour.
void StoryMapLayer::AddHours()
{
    const auto hourOf = [this](std::int32_t level) { return LevelHours::Of(_place.Level(level), level); };
    // Each round handles one run of equal hours. If levels 1 to 3 share one and level 4 differs,
    // the sign stands midway between nodes 1 and 3, and the next run starts at 4. A run that would
    // start at the last level gets no sign, since the pedestal of the finale names that hour.
    for (std::int32_t first = 1; first < Levels;)
    {
        const HourKind hour = hourOf(first);
        std::int32_t last = first;
        while (last < Levels && hourOf(last + 1) == hour)
            ++last;
        auto* const sign = Kit::Box(*_layer, "smap__hour");
        Kit::Box(*sign, "smap__hour-icon")->AddClass(HourClass(hour));
        Kit::Text(*sign, L::T(LevelHours::Label(hour)), "smap__hour-text");
        sign->Set(&Ui::Style::Left, (Map::NodeX(first) + Map::NodeX(last)) / 2);
        first = last + 1;
    }
}

void StoryMapLayer::AddFinale()
{
    const auto* const world = _place.Definition();
    if (!world)
        return;
    auto* const finale = _finale = Kit::Box(*_layer, "smap__finale");
    auto* const row = Kit::Box(*finale, "smap__finale-row");
    auto* const rival = Kit::Box(*row, "smap__rival");
    Kit::Box(*Kit::Box(*rival, "face smap__rival-face"), "face__art")
        ->AddClass(Portrait::Face(static_cast<std::int32_t>(world->Rival())));
    Kit::Text(*rival, L::F("RAKİP · {0}", L::Upper(StoryText::CharacterName(world->Rival()))), "smap__rival-tag", true);

    auto* const cup = Kit::Box(*row, "smap__cup");
    // A trophy already won shows the cup's won mark, and a story without it shows what is needed.
    // Outside the story the cup stays bare.
    if (_place.IsStory() && Core::Meta::StoryGates::HasTrophy(Services::SaveService::State(), _place.World))
        Kit::Box(*cup, "smap__won");
    else if (_place.IsStory())
        Kit::Text(*cup, L::T("1. OL"), "smap__ftag", true);

    auto* const pedestal = Kit::Box(*finale, "smap__ped");
    Kit::Text(*pedestal, L::Upper(L::T(world->TrophyName())), "smap__ped-name", true);
    auto* const when = Kit::Box(*pedestal, "smap__ped-hourrow");
    const HourKind hour = LevelHours::Of(_place.Level(Levels), Levels);
    Kit::Box(*when, "smap__ped-icon")->AddClass(HourClass(hour));
    Kit::Text(*when, L::T(LevelHours::Label(hour)), "smap__ped-hour");
    // This is the middle of the finale's foot, not its corner; Cover works out the visible area
    // from that.
    PlaceAt(*finale, Map::NodeX(Levels), Map::NodeY(_place.World, Levels) - FinaleRise);
}

void StoryMapLayer::AddGate()
{
    if (!_place.Next())
        return;
    const bool isOpen = PlayerProgress::WorldUnlocked(_place.World + 1);
    auto* const gate = _gate = _layer->Add<Ui::Button>("", "smap__gate focus-faded");
    gate->SetName("map-gate");
    auto* const sign = Kit::Box(*gate, isOpen ? "smap__sign" : "smap__sign smap__sign--shut");
    if (!isOpen)
        Kit::Box(*sign, "smap__sign-lock");
    const std::string name = L::Upper(TrackText::World(_place.World + 1));
    Kit::Text(*sign, isOpen ? name + " ›" : name, "smap__sign-text", true);
    if (!isOpen)
    {
        Kit::Text(*sign, std::to_string(PlayerProgress::WorldStarsMissing(_place.World + 1)), "smap__sign-need", true);
        Kit::Box(*sign, "smap__sign-star");
    }
    Kit::Box(*gate, "smap__post");
    // The gate follows the ridge of this world's road at a fixed X. Y grows downwards, so adding
    // the sink lowers its foot into the road.
    PlaceAt(*gate, Map::GateX, Map::RidgeAt(Map::Points(_place.World), Map::GateX) + GateSink);
    gate->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { _taps.OnGate(); });
}

void StoryMapLayer::AddNode(std::int32_t level)
{
    const bool isOpen = _place.IsOpen() && _place.NodeOpen(level);
    // A locked level is never the current one. This has to be known before the size, which in turn
    // decides where the node and its stars go.
    const bool isCurrent = isOpen && level == _place.CurrentLevelShown();
    const float size = Map::SizeOf(level, isCurrent);
    auto* const node = _layer->Add<Ui::Button>("", "smap__node");
    node->SetName("map-node-" + std::to_string(level));
    node->AddClass("focus-faded");
    node->SetClass("smap__node--fin", level == Levels);
    node->SetClass("smap__node--cur", isCurrent);
    node->SetClass("smap__node--lock", !isOpen);
    // Half the size is taken off because the node is placed by its corner, while the road gives
    // its middle.
    PlaceAt(*node, Map::NodeX(level) - size / 2, Map::NodeY(_place.World, level) - size / 2);
    Kit::Text(*node, std::to_string(level), "smap__node-num", true);
    if (!isOpen)
        Kit::Box(*node, "smap__node-lock");
    // Locked nodes are bound as well, so OnLevel can be called with a level that is not open.
    node->On(Ui::EventKind::Click, [this, level](Ui::UiEvent&) { _taps.OnLevel(level); });
    _nodes[static_cast<std::size_t>(level - 1)] = node;
    AddStars(level, size);
}

void StoryMapLayer::AddStars(std::int32_t level, float size)
{
    // Outside the story the row is hidden but still built, so that HideStar finds an element for
    // each star.
    auto* const row = Kit::Box(*_layer, _place.IsStory() ? "smap__stars" : "smap__stars hidden");
    PlaceAt(*row, Map::NodeX(level), Map::NodeY(_place.World, level) + size / 2 + StarGap);
    for (std::int32_t i = 0; i < StarsOfLevel; ++i)
    {
        auto* const star = Kit::Box(*row, "smap__star");
        star->SetClass("smap__star--mid", i == 1);
        star->SetClass("smap__star--on", i < _place.Stars(level));
        _stars[static_cast<std::size_t>(level - 1)][static_cast<std::size_t>(i)] = star;
    }
}

void StoryMapLayer::AddPin()
{
    _pin = Kit::Box(*_layer, "smap__pin");
    _pinBody = Kit::Box(*_pin, "smap__pin-body");
    Kit::Box(*_pinBody, "smap__pin-tail");
    _pinFace = Kit::Box(*Kit::Box(*_pinBody, "smap__pin-face"), "face__art");
    ShowRacer();
    PlacePin(PinAnchor(_place.World, _place.CurrentLevelShown()));
}

void StoryMapLayer::ShowRacer() const
{
    Portrait::SetFace(_pinFace, static_cast<std::int32_t>(PlayerProgress::SelectedElement()));
}

Vec2 StoryMapLayer::PinAnchor(std::int32_t world, std::int32_t level)
{
    const Vec2 node{Map::NodeX(level), Map::NodeY(world, level)};
    return node +
           (level < Levels ? Vec2{0, -86} : Vec2{-160, 10}); // below the last one's prize, where no card hides it
}

void StoryMapLayer::PlacePin(Vec2 at)
{
    if (_pin)
        PlaceAt(*_pin, at.X, at.Y);
}

// Expects a level from 1 to Levels, as it is used as an index. All nodes are visited, so that the
// one chosen before loses its class.
void StoryMapLayer::Mark(std::int32_t level)
{
    for (std::int32_t i = 1; i <= Levels; ++i)
        _nodes[static_cast<std::size_t>(i - 1)]->SetClass("smap__node--sel", i == level);
    // The current node has a size of its own, and the class set by AddNode tells which one that
    // is. A node of 80 gets a ring of 80 * 1.1 + 30 = 118.
    const bool isCurrent = _nodes[static_cast<std::size_t>(level - 1)]->HasClass("smap__node--cur");
    const float diameter = Map::SizeOf(level, isCurrent) * 1.1f + 30;
    _ring->Set(&Ui::Style::Width, diameter);
    _ring->Set(&Ui::Style::Height, diameter);
    _ring->SetRadius(diameter / 2);
    PlaceAt(*_ring, Map::NodeX(level) - diameter / 2, Map::NodeY(_place.World, level) - diameter / 2);
}

void StoryMapLayer::HideStar(std::int32_t level, std::int32_t star, bool isHidden)
{
    // Only the star is checked here; the level must be from 1 to Levels.
    if (star >= 0 && star < StarsOfLevel)
        _stars[static_cast<std::size_t>(level - 1)][static_cast<std::size_t>(star)]->SetClass("smap__star--hide",
                                                                                              isHidden);
}

void StoryMapLayer::Tick(double now)
{
    // Build makes halo and pin under the same condition, so this check also covers the use of the
    // pin's body below.
    if (!_halo)
        return;
    if (Services::MotionSettings::Reduced())
    {
        _halo->Set(&Ui::Style::Opacity, 0.6f);
        return;
    }
    // Runs from 0 to 1 in each pulse. Halfway, the halo has a scale of 0.9 and an opacity of
    // 0.475. It is fully transparent at the end, which hides its leap back to the small size.
    const auto part = static_cast<float>(std::fmod(now, PulseSeconds) / PulseSeconds);
    const float scale = 0.72f + 0.36f * part;
    _halo->Set(&Ui::Style::Scale, Vec2{scale, scale});
    _halo->Set(&Ui::Style::Opacity, 0.95f * (1 - part));
    // Whoever moves the pin sets its place, and bobbing on top of that would add a second motion.
    if (IsPinBusy)
        return;
    const auto turn = static_cast<float>(std::fmod(now, BobSeconds) / BobSeconds) * 2 * Pi;
    // The sine is brought into 0..1, so the body moves between its resting place and 12 above it,
    // never below.
    _pinBody->Set(&Ui::Style::Translate, Ui::Offset{0, -BobHeight * (0.5f + 0.5f * std::sin(turn))});
}

bool StoryMapLayer::Cover(const std::vector<Rect>& panels)
{
    // A width of 0 means that the layout has not run yet. Nothing is decided then, and false tells
    // the caller to ask again.
    for (const Ui::Element* const sign : {_finale, static_cast<Ui::Element*>(_gate)})
        if (sign && !(sign->LayoutRect().Width > 0))
            return false;
    // Both stand on their places' middles, the gate's post may vanish.
    const auto isCovered = [&panels](const Ui::Element& sign, float height)
    {
        const Rect place = sign.LayoutRect();
        // X and Y of the layout are the middle of the foot. A sign at 500, 300 that is 200 wide
        // and 120 high is seen from 400 to 600 and from 180 down to 300.
        const Rect seen{place.X - place.Width / 2, place.Y - place.Height, place.Width, height};
        return std::ranges::any_of(panels, [&seen](const Rect& panel) { return panel.Overlaps(seen); });
    };
    if (_finale)
        _finale->SetClass("smap__sign--away", isCovered(*_finale, _finale->LayoutRect().Height));
    if (_gate)
    {
        // The first child is the board, which AddGate adds before the post. Only its height
        // counts, measured from the gate's top.
        const bool isAway = isCovered(*_gate, _gate->Child(0)->LayoutRect().Height);
        _gate->SetClass("smap__sign--away", isAway);
        // A gate that is out of sight must not take clicks either.
        _gate->SetPickable(!isAway);
    }
    return true;
}

bool StoryMapLayer::FadeAt(float edge, bool isLeft, float reach)
{
    bool isWhole = true;
    for (const auto& item : _layer->Children())
    {
        // The halo's opacity belongs to Tick, and a second writer would disturb the pulse.
        if (item.get() == _halo || !item->IsShown())
            continue;
        const Rect place = _layer->ToLocal(item->WorldRect());
        if (!(place.Width > 0))
        {
            // The other items are still faded; the result only tells that another call is needed.
            isWhole = false;
            continue;
        }
        // The distance from the edge as a part of the reach. With a left edge at 100 and a reach
        // of 50, an item starting at 125 gets 0.5, and one at 90 gets -0.2, which is raised to 0
        // below. The reach must not be 0.
        const float clear = (isLeft ? place.X - edge : edge - place.Right()) / reach;
        if (clear >= 1 || item->HasClass("smap__sign--away")) // which is gone already
            item->Unset(&Ui::Style::Opacity);
        else
            item->Set(&Ui::Style::Opacity, std::max(clear, 0.0f));
    }
    return isWhole;
}
}
