#include "UI/Lobby/LobbySeats.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Clan/ClanFlag.h"
#include "Core/Clan/ClanFlagTable.h"
#include "Core/Meta/Profile/ProfileCard.h"
#include "Core/Net/LobbyRules.h"
#include "Core/Net/Rating.h"
#include "Core/Race/NearestElement.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/LobbyStage.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/Cosmetics/CosmeticEquip.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Lobby/PlayerCardSheet.h"
#include "UI/Lobby/StartLine.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
using Core::Modes::LobbyMode;
using Core::Modes::SeatFill;
using Runner::RunnerOutfit;
namespace LobbyRules = Core::Net::LobbyRules;
namespace Rating = Core::Net::Rating;

namespace
{
// Panel units
constexpr float AboveHead = 10;
constexpr float BelowTopBar = 30;
constexpr float BesideNotch = 24;
constexpr float PlateGap = 30; // where badges stick out
constexpr float Moved = 0.5f;
constexpr float LeastGhostWidth = 96;
constexpr float LeastGhostHeight = 20;
constexpr float ShortGhost = 170;

Runner::RunnerOutfit Dressed(const auto& ids, const auto& tints)
{
    Runner::RunnerOutfit outfit;
    outfit.Ids.assign(ids.begin(), ids.end());
    outfit.Tints.assign(tints.begin(), tints.end());
    return outfit;
}

std::string WhoIs(std::int32_t element)
{
    const auto theme = ElementThemes::Shared().Get(Core::NearestElement(element));
    return L::Upper(theme.CharacterName) + " · " + L::Upper(L::T(theme.ElementName));
}

void Toggle(Ui::Element* element, bool isShown)
{
    element->SetClass("hidden", !isShown);
}
}

LobbySeats::LobbySeats(MenuContext& context, LobbyScreen& lobby, Ui::Element& root)
    : _context(context), _lobby(lobby), _net(*context.Net), _layer(root.Find("lobby-seats"))
{
    for (Ui::Element* const part : {root.FindClass("lobby__titles"), root.Find("lobby-track")})
        if (part)
            _topBar.emplace_back(part);
    for (std::size_t i = 0; _layer && i < Most; ++i)
        Build(*_layer, i);
}

void LobbySeats::Build(Ui::Element& layer, std::size_t index)
{
    Seat& seat = _seats[index];
    seat.Ghost = layer.Add<Ui::Button>("", "seat-ghost hidden fit-ok");
    seat.Face = Kit::Box(*seat.Ghost, "seat-ghost__face hidden");
    seat.Plus = Kit::Box(*seat.Ghost, "seat-ghost__plus");
    seat.Label = Kit::Text(*seat.Ghost, "", "seat-ghost__label on-world", true);
    seat.Ghost->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { TapGhost(); });

    seat.Plate = layer.Add<Ui::Button>("", "seat-plate hidden");
    auto* const line = Kit::Box(*seat.Plate, "seat-plate__line");
    seat.Flag = line->Add<ClanFlagView>(true);
    seat.Flag->AddClass("seat-plate__clan hidden");
    seat.Nick = Kit::Text(*line, "", "seat-plate__nick", true);
    seat.League = Kit::Box(*line, "seat-plate__league hidden");
    seat.Who = Kit::Text(*seat.Plate, "", "seat-plate__who");
    const auto badge = [&](std::string_view text, std::string_view classes)
    { return Kit::Text(*seat.Plate, text, std::string("seat-badge hidden fit-ok ") + std::string(classes), true); };
    seat.Host = badge(L::T("EV SAHİBİ"), "seat-badge--left");
    seat.State = badge("", "seat-badge--right");
    seat.Me = badge(L::T("SEN"), "seat-badge--me seat-badge--ink");
    seat.Plate->On(Ui::EventKind::Click, [this, index](Ui::UiEvent&) { TapPlate(static_cast<std::int32_t>(index)); });
}

void LobbySeats::Reset()
{
    for (Seat& seat : _seats)
    {
        seat.Look = NotDressed;
        seat.Place.fill(std::numeric_limits<float>::quiet_NaN());
    }
    _count = -1;
}

// Who is in a room when the player comes into it isn't news.
void LobbySeats::NoticeRoom()
{
    const std::string room = _net.State() == Net::NetState::Lobby ? _net.RoomCode() : std::string();
    if (!room.empty() && room == _room)
        return;
    _room = room;
    _seen.clear();
    _ready.clear();
}

// ---- Who sits where

std::int32_t LobbySeats::SeatCount() const
{
    const auto humans = static_cast<std::int32_t>(_people.size());
    const std::int32_t seats = std::min(std::max(_net.Match.Seats, humans), LobbyRules::MaxPlayers);
    return std::max(seats, LobbyRules::MinPlayersPrivate);
}

// Once a private room counts down, the bots that will fill it show themselves.
std::vector<std::int32_t> LobbySeats::ComingBots(std::int32_t seats) const
{
    if (_net.Mode() != LobbyMode::Private || _net.Match.Fill != SeatFill::Bot || !_net.IsReachable() ||
        (_net.CountdownSeconds() <= 0 && !_net.StartPending()))
        return {};
    std::vector<std::int32_t> humans;
    for (const auto& peer : _people)
        humans.push_back(peer->Element);
    std::vector<std::int32_t> all(static_cast<std::size_t>(std::max<std::int32_t>(seats, std::ssize(humans))));
    Core::SeatLayout::FillElements(humans, static_cast<std::int32_t>(Core::ElementNames.size()), all);
    return {all.begin() + std::ssize(humans), all.end()};
}

LobbySeats::View LobbySeats::Look(std::size_t seat, const std::vector<std::int32_t>& bots) const
{
    if (seat < _people.size())
        return OfPeer(*_people[seat], seat == 0);
    if (_people.empty() && seat == 0)
        return OfPlayer();
    const std::size_t free = seat - std::max<std::size_t>(_people.size(), 1);
    if (const auto hidden = _net.LobbyBots(); free < hidden.size())
        return OfHiddenBot(hidden[free]);
    return free < bots.size() ? OfBot(bots[free]) : OfNobody(free);
}

LobbySeats::View LobbySeats::OfPeer(const NetPeer& peer, bool isFirst) const
{
    const bool isPrivate = _net.Mode() == LobbyMode::Private;
    View view{.Nick = peer.Name,
              .Who = peer.Element < 0 ? L::T("seçiyor…") : WhoIs(peer.Element),
              .Element = peer.Element,
              .Clan = peer.Clan ? &*peer.Clan : nullptr,
              .IsMe = peer.Id == _net.LocalId(),
              .IsHost = isPrivate && isFirst};
    if (isPrivate)
        view.IsReady = peer.Ready;
    else
        view.League = Rating::LeagueOf(peer.Rating);
    view.Look = view.IsMe ? -2 : peer.LookVersion;
    view.Outfit = [&peer, isMe = view.IsMe]
    {
        if (isMe)
            return Runner::RunnerOutfit::OfPlayer(static_cast<Core::Element>(peer.Element));
        return peer.Look && peer.LookElement == peer.Element
                   ? Dressed(peer.Look->Ids, CosmeticEquip::Tints(peer.Look->Tints))
                   : Runner::RunnerOutfit{};
    };
    return view;
}

// Who isn't in any room yet.
LobbySeats::View LobbySeats::OfPlayer()
{
    const auto element = PlayerProgress::SelectedElement();
    return {.Nick = PlayerProfile::Nick(),
            .Who = WhoIs(static_cast<std::int32_t>(element)),
            .League = Rating::LeagueOf(SaveService::State().Rating),
            .Element = static_cast<std::int32_t>(element),
            .Look = -2,
            .Outfit = [element] { return Runner::RunnerOutfit::OfPlayer(element); },
            .IsMe = true};
}

LobbySeats::View LobbySeats::OfHiddenBot(const RoomBot& bot)
{
    const std::int32_t league = Rating::LeagueOf(bot.Rating);
    return {.Nick = bot.Name,
            .Who = WhoIs(bot.Element),
            .League = league,
            .Element = bot.Element,
            .Look = -10 - static_cast<std::int64_t>(bot.Seed),
            .Outfit = [seed = bot.Seed, league]
            {
                const auto look = CosmeticEquip::HiddenBot(CosmeticCatalog::OfTheGame(), seed, league);
                return Dressed(look.Ids, look.Tints);
            }};
}

LobbySeats::View LobbySeats::OfBot(std::int32_t element) const
{
    constexpr std::array<std::string_view, 3> Skills = {"kolay", "orta", "zor"};
    return {.Nick = L::F("Bot · {0}", L::T(Skills[static_cast<std::size_t>(_net.Match.Skill)])),
            .Who = WhoIs(element),
            .Element = element,
            .Outfit = [] { return Runner::RunnerOutfit{}; },
            .IsPale = true};
}

LobbySeats::View LobbySeats::OfNobody(std::size_t free) const
{
    if (_lobby.IsCutOff() || _net.RematchWaiting() || _net.State() != Net::NetState::Lobby || !_net.IsReachable())
        return {.Empty = Ghost{}};
    const bool staysEmpty = _net.Match.Fill == SeatFill::Empty;
    if (LobbyRules::Matchmade(_net.Mode()))
        return {.Nick = L::T("Bekleniyor…"), .Who = L::T("OYUNCU ARANIYOR"), .Empty = Ghost{}, .IsPale = true};
    if (const auto invites = _lobby.Invites().Items(); free < invites.size())
        return {.Nick = invites[free].Nick,
                .Who = L::T(staysEmpty ? "çağrıldı · bekleniyor" : "çağrıldı · gelmezse bot"),
                .Empty = Ghost{L::T("BEKLENİYOR"), invites[free].Element},
                .IsPale = true};
    return {.Nick = L::T("Boş koltuk"),
            .Who = L::T(staysEmpty ? "boş kalır" : "gelmezse bot"),
            .Empty = Ghost{.Label = L::T("ÇAĞIR"), .HasPlus = true},
            .IsPale = true};
}

void LobbySeats::Refresh()
{
    if (!_layer)
        return;
    NoticeRoom();
    _people = _net.InLobby();
    const std::int32_t count = SeatCount();
    if (_context.Line && std::exchange(_count, count) != count)
        _context.Line->SetSeats(count);
    _count = count;
    const auto bots = ComingBots(count);
    for (std::int32_t i = 0; i < std::ssize(_seats); ++i)
    {
        Seat& seat = _seats[static_cast<std::size_t>(i)];
        if (i >= count)
        {
            Toggle(seat.Plate, false);
            Toggle(seat.Ghost, false);
            Dress(i, {});
            continue;
        }
        const View view = Look(static_cast<std::size_t>(i), bots);
        Draw(seat, view);
        Dress(i, view);
        if (_context.Line)
            _context.Line->SetMat(i, view.IsMe    ? StartLine::Mat::Own
                                     : view.Empty ? StartLine::Mat::Free
                                                  : StartLine::Mat::Taken);
        CheerReady(i);
    }
    Announce();
}

void LobbySeats::Draw(Seat& seat, const View& view) const
{
    Toggle(seat.Plate, !view.Nick.empty());
    seat.Plate->SetClass("seat-plate--me", view.IsMe);
    seat.Plate->SetClass("seat-plate--ghost", view.IsPale);
    seat.Plate->SetClass("seat-plate--two", view.IsHost && view.IsReady);
    seat.Nick->SetText(view.Nick);
    seat.Who->SetText(view.Who);
    Toggle(seat.League, view.League >= 0);
    for (std::int32_t league = 0; league < Rating::LeagueCount; ++league)
        seat.League->SetClass(LeagueText::Emblem(league), league == view.League);
    Toggle(seat.Host, view.IsHost);
    Toggle(seat.Me, view.IsMe && !view.IsHost);
    Toggle(seat.State, view.IsReady.has_value());
    const bool isReady = view.IsReady.value_or(false);
    seat.State->SetText(L::T(isReady ? "HAZIR ✓" : "SEÇİYOR"));
    seat.State->SetClass("seat-badge--ink", !isReady);
    DrawClan(seat, view.Clan);

    Toggle(seat.Ghost, view.Empty.has_value());
    if (!view.Empty)
        return;
    Toggle(seat.Face, view.Empty->Face >= 0);
    if (view.Empty->Face >= 0)
        Portrait::SetFace(seat.Face, view.Empty->Face);
    Toggle(seat.Plus, view.Empty->HasPlus);
    seat.Label->SetText(view.Empty->Label);
}

// The clan's flag, and for those who have earned it a frame in the flag's own colour.
void LobbySeats::DrawClan(Seat& seat, const Core::Clan::ClanBadge* clan) const
{
    const bool hasFlag = clan && !clan->Flag.empty();
    Toggle(seat.Flag, hasFlag);
    std::string frame;
    if (hasFlag)
    {
        seat.Flag->SetCode(clan->Flag);
        const auto flag = clan->Frame ? Core::Clan::ClanFlag::TryDecode(clan->Flag) : std::nullopt;
        const auto& colors = Core::Clan::ClanFlagTable::Colors;
        if (flag && flag->Ground >= 0 && flag->Ground < std::ssize(colors))
            frame = "seat-plate--frame-" + std::string(colors[static_cast<std::size_t>(flag->Ground)].Name);
    }
    if (seat.Frame == frame)
        return;
    seat.Plate->RemoveClass(seat.Frame);
    seat.Plate->AddClass(frame);
    seat.Plate->SetClass("seat-plate--frame", !frame.empty());
    seat.Frame = std::move(frame);
}

// ---- The characters

// Dressing somebody and measuring them takes its time, so it happens only when they look different.
void LobbySeats::Dress(std::int32_t index, const View& view)
{
    Seat& seat = _seats[static_cast<std::size_t>(index)];
    auto* const stage = _context.Line ? _context.Line->Stage() : nullptr;
    if (!stage || (seat.Element == view.Element && seat.Look == view.Look))
        return;
    seat.Element = view.Element;
    seat.Look = view.Look;
    const bool isThere = view.Element >= 0;
    const auto element = Core::NearestElement(view.Element);
    const Runner::RunnerOutfit outfit = isThere ? view.Outfit() : Runner::RunnerOutfit{};
    stage->SetSlot(index, isThere, element, ElementThemes::Shared().Get(element), outfit.Ids, outfit.Tints);
}

void LobbySeats::CheerReady(std::int32_t index)
{
    if (index >= std::ssize(_people))
        return;
    const NetPeer& peer = *_people[static_cast<std::size_t>(index)];
    if (!peer.Ready)
    {
        _ready.erase(peer.Id);
        return;
    }
    auto* const stage = _context.Line ? _context.Line->Stage() : nullptr;
    if (!_ready.insert(peer.Id).second || _seen.empty() || !stage)
        return;
    auto cheer = Core::Meta::CheerKind::Classic;
    if (peer.Id == _net.LocalId())
        cheer = Runner::RunnerOutfit::OfPlayer(Core::NearestElement(peer.Element)).Cheer;
    else if (peer.Look && peer.LookElement == peer.Element)
        cheer = peer.Look->Cheer;
    stage->PlayCheer(index, cheer);
}

void LobbySeats::Announce()
{
    std::map<std::string, std::string> now;
    for (std::int32_t i = 0; i < std::ssize(_people); ++i)
    {
        const NetPeer& peer = *_people[static_cast<std::size_t>(i)];
        now[peer.Id] = peer.Name;
        if (_seen.empty() || _seen.contains(peer.Id) || peer.Id == _net.LocalId())
            continue;
        _context.Toast(L::F("{0} odaya katıldı", peer.Name));
        if (auto* const stage = _context.Line ? _context.Line->Stage() : nullptr)
            stage->Hop(i);
    }
    for (const auto& [id, name] : _seen)
        if (!now.contains(id))
            _context.Toast(L::F("{0} ayrıldı", name));
    _seen = std::move(now);
}

void LobbySeats::TapPlate(std::int32_t index)
{
    const auto people = _people; // a tap may change who is there
    const auto seat = static_cast<std::size_t>(index);
    if (seat < people.size() && people[seat]->Id == _net.LocalId())
    {
        UiSound::Click();
        _lobby.Drawer().Toggle();
        return;
    }
    if (auto* const stage = _context.Line ? _context.Line->Stage() : nullptr)
        stage->Hop(index);
    auto* const card = _context.Nav.Get<PlayerCardSheet>();
    const auto bots = _net.LobbyBots();
    if (!card || seat >= people.size() + bots.size())
        return;
    UiSound::Click();
    if (seat < people.size())
    {
        card->Open(*people[seat]);
        return;
    }
    const RoomBot& bot = bots[seat - people.size()];
    Core::Meta::ProfileCard profile;
    profile.Nick = bot.Name;
    profile.Character = bot.Element;
    profile.Rating = bot.Rating;
    profile.Races = -1;
    profile.Plain = true;
    const auto outfit = OfHiddenBot(bot).Outfit();
    card->Open(std::move(profile), outfit.Ids, outfit.Tints);
}

void LobbySeats::TapGhost() const
{
    if (_net.State() != Net::NetState::Lobby)
        return;
    UiSound::Click();
    if (LobbyRules::Matchmade(_net.Mode()))
        _context.Toast(L::T("Oyuncu aranıyor"));
    else
        _lobby.Invites().SetOpen(true);
}

// ---- Where the plates are

void LobbySeats::Follow()
{
    if (!_layer || !_layer->Panel() || !_context.Line || !_context.Line->Stage() || !_context.Line->Eye())
        return;
    FitPlates();
    for (std::int32_t i = 0; i < std::min<std::int32_t>(_count, Most); ++i)
        Place(i, _seats[static_cast<std::size_t>(i)]);
}

// No name covers the next one.
void LobbySeats::FitPlates()
{
    const auto headX = [this](std::int32_t seat)
    {
        const auto head = _layer->Panel()->FromWorld(*_context.Line->Eye(), _context.Line->Stage()->FeetWorld(seat));
        return head ? head->X : std::numeric_limits<float>::quiet_NaN();
    };
    const float most = std::abs(headX(1) - headX(0)) - PlateGap;
    if (!(most > 0) || std::abs(most - _widestPlate) < Moved)
        return;
    _widestPlate = most;
    for (const Seat& seat : _seats)
        seat.Plate->Set(&Ui::Style::MaxWidth, Ui::Length(most));
}

void LobbySeats::Place(std::int32_t index, Seat& seat) const
{
    const auto& stage = *_context.Line->Stage();
    const auto& eye = *_context.Line->Eye();
    const auto onPanel = [&](Vec3 point) { return _layer->Panel()->FromWorld(eye, point); };
    const auto head = onPanel(stage.HeadWorld(index));
    const auto feet = onPanel(stage.FeetWorld(index));
    if (!head || !feet)
        return;
    const std::array place = {head->X, head->Y, feet->Y, PlateBottom(seat, *head), PlateX(seat, head->X)};
    const bool isStill =
        std::ranges::equal(place, seat.Place, [](float now, float before) { return std::abs(now - before) < Moved; });
    if (isStill)
        return;
    seat.Place = place;
    seat.Plate->Set(&Ui::Style::Left, place[4]);
    seat.Plate->Set(&Ui::Style::Top, place[3]);

    const float height = std::max(LeastGhostHeight, feet->Y - head->Y);
    const float width = std::max(0.56f * height, LeastGhostWidth);
    seat.Ghost->Set(&Ui::Style::Left, head->X - width / 2);
    seat.Ghost->Set(&Ui::Style::Top, head->Y);
    seat.Ghost->Set(&Ui::Style::Width, width);
    seat.Ghost->Set(&Ui::Style::Height, height);
    seat.Ghost->SetClass("seat-ghost--short", height < ShortGhost);
}

// Above the head, but never behind what lies along the upper edge.
float LobbySeats::PlateBottom(const Seat& seat, Vec2 head) const
{
    const float bottom = head.Y - AboveHead;
    const Rect plate = seat.Plate->LayoutRect();
    if (!(plate.Height > 0))
        return bottom;
    float bar = 0;
    for (const auto& part : _topBar)
    {
        const Rect place = part ? part->WorldRect() : Rect{};
        if (place.Width > 0 && place.X < head.X + plate.Width / 2 && place.X + place.Width > head.X - plate.Width / 2)
            bar = std::max(bar, place.Y + place.Height);
    }
    return bar > 0 ? std::max(bottom, bar + BelowTopBar + plate.Height) : bottom;
}

float LobbySeats::PlateX(const Seat& seat, float headX) const
{
    const float half = seat.Plate->LayoutRect().Width / 2 + BesideNotch;
    const float left = _within[0] + half;
    const float right = _within[1] - half;
    return left < right ? std::clamp(headX, left, right) : headX;
}

float LobbySeats::TopBarBottom() const
{
    float bottom = 0;
    for (const auto& part : _topBar)
        if (const Rect place = part ? part->WorldRect() : Rect{}; place.Height > 0)
            bottom = std::max(bottom, place.Y + place.Height);
    return bottom + BelowTopBar;
}

Vec2 LobbySeats::LargestPlate() const
{
    Vec2 largest;
    for (const Seat& seat : _seats)
        if (const Rect place = seat.Plate->LayoutRect(); place.Height > 0)
            largest = {std::max(largest.X, place.Width), std::max(largest.Y, place.Height)};
    return largest;
}
}
