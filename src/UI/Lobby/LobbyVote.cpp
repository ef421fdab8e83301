#include "UI/Lobby/LobbyVote.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Core/Net/LobbyRules.h"
#include "Engine/Clock.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LevelText.h"
#include "Kit/Texts/TrackInfo.h"
#include "Kit/Texts/TrackLines.h"
#include "Kit/Texts/TrackText.h"
#include "Kit/UiSound.h"
#include "Kit/WorldArt.h"
#include "Services/GameLog.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Net/NetService.h"
#include "Services/PlayerSettings.h"
#include "Track/Story/LevelHours.h"
#include "Track/Story/StoryCatalog.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using namespace Services;
using Core::LevelRef;
using Core::Modes::LobbyMode;
using Track::StoryCatalog;

namespace
{
constexpr std::int64_t DealFirstMs = 40;
constexpr std::int64_t DealStepMs = 80;
constexpr std::int64_t SnapMs = 34;
constexpr std::int64_t TickMs = 140;
constexpr std::int64_t RetryMs = 16;
constexpr std::int64_t RevealMs = 2000;
constexpr int SwapTries = 30;
constexpr std::int32_t HotSeconds = 3;
constexpr double RevealWindow = 3; // seconds since the vote was seen
constexpr double CastHold = 2;     // seconds that the player's tap counts without the room's word

double Now()
{
    return Clock::RealNow();
}

LevelRef CandidateOf(const LobbyVote::VoteInfo& vote, std::int32_t candidate)
{
    const auto index = static_cast<std::size_t>(candidate);
    return {vote.Worlds[index], vote.Levels[index], true};
}

bool SameCandidates(const std::optional<LobbyVote::VoteInfo>& a, const LobbyVote::VoteInfo& b)
{
    if (!a || a->Count != b.Count)
        return false;
    const auto count = static_cast<std::ptrdiff_t>(b.Count);
    return std::equal(a->Worlds.begin(), a->Worlds.begin() + count, b.Worlds.begin()) &&
           std::equal(a->Levels.begin(), a->Levels.begin() + count, b.Levels.begin());
}

// The parts of a line with its key words, each as far as there is one.
void AddLine(Ui::Element& in, const TrackLines::Line& line, std::string_view classes, std::string_view keyClass)
{
    for (const auto* const part : {&line.Before, &line.Key, &line.After})
        if (!part->empty())
        {
            auto* const label = Kit::Text(in, *part, classes, true);
            if (part == &line.Key)
                label->AddClass(keyClass);
        }
}
}

LobbyVote::LobbyVote(MenuContext& context, Ui::Element& lobby, Calls calls)
    : _context(context), _calls(std::move(calls)), _lobby(lobby), _overlay(lobby.Find("lobby-vote"))
{
    if (auto* const back = lobby.Find<Ui::Button>("lobby-vote-back"))
        back->On(Ui::EventKind::Click,
                 [this](Ui::UiEvent&)
                 {
                     if (IsRevealing())
                         return;
                     UiSound::Click();
                     _calls.Leave();
                 });
    if (auto* const wait = lobby.Find("lobby-vote-wait"))
        AddLine(*wait, TrackLines::Split("", L::T("Oda dolunca [parkur oylaması]")), "vote-wait__text",
                "vote-wait__text--key");
}

void LobbyVote::Fit(const Ui::Edges& margins)
{
    if (auto* const safe = _lobby.Find("lobby-vote-safe"))
    {
        safe->Set(&Ui::Style::MarginLeft, margins.Left);
        safe->Set(&Ui::Style::MarginTop, margins.Top);
        safe->Set(&Ui::Style::MarginRight, margins.Right);
        safe->Set(&Ui::Style::MarginBottom, margins.Bottom);
    }
}

void LobbyVote::Refresh()
{
    if (!_overlay)
        return;
    const auto& net = *_context.Net;
    // Without a line no vote counts, and the lobby below offers what there is to do.
    const bool isWaiting = _context.InLobby() && net.Mode() == LobbyMode::Public &&
                           net.State() == Net::NetState::Lobby && net.IsReachable() && !net.RoomRaceRunning();
    const bool isLive = isWaiting && net.Vote() && net.Vote()->Active();
    if (isLive)
    {
        _last = net.Vote();
        _lastAt = Now();
    }
    if (IsRevealing())
        return;
    Kit::SetHidden(_lobby, "lobby-vote-wait", !isWaiting || isLive);
    if (!isLive)
    {
        SetShown(false);
        return;
    }
    ReadSeats();
    Render(*_last, Mine(RoomVote(*_last)));
}

// Members in the room's order, then its bots: as the votes come.
void LobbyVote::ReadSeats()
{
    const auto& net = *_context.Net;
    _seatCount = 0;
    _mySeat = -1;
    for (const auto& peer : net.Roster())
        if (_seatCount < Seats)
        {
            if (peer->Id == net.LocalId())
                _mySeat = static_cast<std::int32_t>(_seatCount);
            _elements[_seatCount++] = peer->Element;
        }
    for (const auto& bot : net.LobbyBots())
        if (_seatCount < Seats)
            _elements[_seatCount++] = bot.Element;
}

std::int32_t LobbyVote::RoomVote(const VoteInfo& vote) const
{
    return _mySeat < 0 ? -1 : vote.Votes[static_cast<std::size_t>(_mySeat)];
}

std::int32_t LobbyVote::Mine(std::int32_t roomSays)
{
    if (_cast >= 0 && _cast != roomSays && Now() - _castAt <= CastHold)
        return _cast;
    _cast = -1;
    return roomSays;
}

void LobbyVote::Cast(std::int32_t candidate)
{
    auto& net = *_context.Net;
    if (IsRevealing() || !net.Vote() || !net.Vote()->Active() || candidate == net.LocalVote())
        return;
    UiSound::Click();
    Haptics::Impact(HapticKind::Light);
    _cast = candidate;
    _castAt = Now();
    net.CastVote(candidate);
}

// ---- The cards

void LobbyVote::Render(const VoteInfo& vote, std::int32_t mine)
{
    const bool isFresh = !SameCandidates(_shown, vote);
    if (isFresh)
        Build(vote, true);
    _shown = vote;
    SetShown(true);
    if (isFresh)
        _calls.Opened();
    for (std::int32_t i = 0; i < std::ssize(_cards); ++i)
        ShowVotes(_cards[static_cast<std::size_t>(i)], vote, i, mine, -1);
    TickClock(vote.SecondsLeft, isFresh);
}

void LobbyVote::Build(const VoteInfo& vote, bool deals)
{
    auto* const row = _lobby.Find("lobby-vote-cards");
    _cards.clear();
    if (!row)
        return;
    row->Clear();
    _shown = vote;
    for (std::int32_t i = 0; i < vote.Count; ++i)
    {
        _cards.push_back(MakeCard(i));
        if (!deals || MotionSettings::Reduced())
            continue;
        Ui::Element* const root = _cards.back().Root;
        root->AddClass("vote-slot--enter");
        root->After(DealFirstMs + i * DealStepMs, [root] { root->RemoveClass("vote-slot--enter"); });
    }
}

LobbyVote::Card LobbyVote::MakeCard(std::int32_t candidate)
{
    const LevelRef level = CandidateOf(*_shown, candidate);
    Card card;
    card.Root = Kit::Box(*_lobby.Find("lobby-vote-cards"), "vote-slot");
    auto* const lift = Kit::Box(*card.Root, "vote-slot__lift");
    auto* const paper = lift->Add<Ui::Button>("", "vote-card card-text focus-under");
    paper->On(Ui::EventKind::Click, [this, candidate](Ui::UiEvent&) { Cast(candidate); });
    card.Ribbon = Kit::Text(*lift, L::T("SENİN OYUN"), "vote-slot__ribbon fit-ok", true);

    card.Poster = Kit::Box(*paper, "vote-card__poster fit-bleed");
    WorldArt::ShowLevel(card.Poster, level);
    AddPills(*card.Poster, level);
    auto* const body = Kit::Box(*paper, "vote-card__body");
    const std::string title = LevelText::Title(level);
    Kit::Text(*body, title.empty() ? L::T("Parkur") : title, "vote-card__title", true);
    AddSignature(*body, level);
    AddFacts(*body, level);
    auto* const tray = Kit::Box(*body, "vote-card__tray");
    card.Faces = Kit::Box(*tray, "vote-card__faces");
    card.Count = Kit::Text(*tray, "", "vote-card__count", true);
    return card;
}

void LobbyVote::AddPills(Ui::Element& in, LevelRef level) const
{
    const auto hour = Track::LevelHours::Of(StoryCatalog::OfTheGame().Get(level), level.LevelIndex);
    std::string world = TrackText::World(level.WorldIndex);
    if (world.empty())
        world = L::T("Dünya") + " " + std::to_string(level.WorldIndex + 1);
    auto* const pills = Kit::Box(in, "vote-card__pills");
    Kit::Text(*Kit::Box(*pills, "vote-card__pill"), L::Upper(world) + " · " + std::to_string(level.LevelIndex),
              "vote-card__pill-text", true);
    auto* const time = Kit::Box(*pills, "vote-card__pill");
    Kit::Box(*time, "vote-card__hour-ic fit-ignore hour--" + std::string(Track::LevelHours::Icon(hour)));
    Kit::Text(*time, L::T(Track::LevelHours::Label(hour)), "vote-card__pill-text", true);
}

// What one has to do here that no other level asks for.
void LobbyVote::AddSignature(Ui::Element& in, LevelRef level) const
{
    const auto& worlds = StoryCatalog::OfTheGame().Worlds();
    if (level.WorldIndex < 0 || level.WorldIndex >= std::ssize(worlds))
        return;
    const auto kind = worlds[static_cast<std::size_t>(level.WorldIndex)]->Signature(level.LevelIndex);
    const auto line = kind ? TrackLines::Of(*kind) : std::nullopt;
    if (!line)
        return;
    auto* const row = Kit::Box(in, "vote-card__line card-line");
    Kit::Box(*row, "vote-card__ic trk--" + line->Icon);
    AddLine(*Kit::Box(*row, "vote-card__words"), *line, "vote-card__text", "vote-card__text--key card-key");
}

void LobbyVote::AddFacts(Ui::Element& in, LevelRef level) const
{
    const auto* const definition = StoryCatalog::OfTheGame().Get(level);
    if (const float meters = TrackInfo::SegmentMeters(definition); meters > 0)
        Kit::Text(in,
                  TrackInfo::Km(meters) + " · " + TrackInfo::Minutes(meters) + " · " +
                      TrackInfo::DifficultyName(definition->Difficulty()),
                  "vote-card__facts", true);
}

void LobbyVote::ShowVotes(Card& card, const VoteInfo& vote, std::int32_t candidate, std::int32_t mine,
                          std::int32_t winner)
{
    std::vector<std::int32_t> voters; // characters, the player's own first
    const bool isMine = candidate == mine && _mySeat >= 0;
    if (isMine)
        voters.push_back(_elements[static_cast<std::size_t>(_mySeat)]);
    for (std::size_t seat = 0; seat < _seatCount; ++seat)
        if (static_cast<std::int32_t>(seat) != _mySeat && vote.Votes[seat] == candidate)
            voters.push_back(_elements[seat]);
    while (card.Pool.size() < voters.size())
        card.Pool.push_back(Kit::Box(*card.Faces, "face vote-face"));
    for (std::size_t i = 0; i < card.Pool.size(); ++i)
    {
        Ui::Element* const face = card.Pool[i];
        face->SetClass("hidden", i >= voters.size());
        face->SetClass("vote-face--me", isMine && i == 0);
        if (i < voters.size())
            Portrait::SetFace(face, voters[i]);
    }
    const auto count = static_cast<std::int64_t>(voters.size());
    card.Count->SetText(count > 0 ? L::N("{0} oy", count) : L::T("oy yok"));
    card.Count->SetClass("vote-card__count--none", count == 0);
    card.Count->SetClass("vote-card__count--hi", count > 0 && candidate == (winner >= 0 ? winner : mine));
    if (winner < 0)
        card.Root->SetClass("vote-slot--mine", candidate == mine);
}

// Its end moves by the style sheet, a second ahead of the number.
void LobbyVote::TickClock(std::int32_t seconds, bool isFresh)
{
    auto* const fill = _lobby.Find("lobby-vote-fill");
    auto* const label = _lobby.Find<Ui::Label>("lobby-vote-secs");
    if (!fill || !label)
        return;
    const auto share = [](std::int32_t left) { return static_cast<float>(left) / Core::Net::LobbyRules::VoteSeconds; };
    const float next = share(seconds - 1);
    if (isFresh)
    {
        fill->AddClass("vote__fuse-fill--snap");
        Kit::SetRatio(*fill, share(seconds));
        fill->After(SnapMs,
                    [fill, next]
                    {
                        fill->RemoveClass("vote__fuse-fill--snap");
                        Kit::SetRatio(*fill, next);
                    });
    }
    else
        Kit::SetRatio(*fill, next);
    label->SetText(std::to_string(seconds));
    if (auto* const clock = _lobby.Find("lobby-vote-clock"))
        clock->SetClass("vote__fuse--hot", seconds <= HotSeconds);
    if (seconds >= 1 && seconds <= HotSeconds && seconds != _lastSeconds && !isFresh)
    {
        UiSound::Click();
        label->AddClass("vote__secs--tick");
        label->After(TickMs, [label] { label->RemoveClass("vote__secs--tick"); });
    }
    _lastSeconds = seconds;
}

// ---- The result

bool LobbyVote::TryReveal(LevelRef level, std::function<void()> done)
{
    if (!_overlay || !_last || Now() - _lastAt > RevealWindow)
        return false;
    std::int32_t winner = 0;
    while (winner < _last->Count && !(CandidateOf(*_last, winner).WorldIndex == level.WorldIndex &&
                                      CandidateOf(*_last, winner).LevelIndex == level.LevelIndex))
        ++winner;
    if (winner == _last->Count)
        return false;
    _reveal = ++_reveals;
    try
    {
        _context.Nav.CloseAll();
        if (!SameCandidates(_shown, *_last))
            Build(*_last, false);
        _shown = _last;
        ShowResult(*_last, winner);
    }
    catch (const std::exception& error)
    {
        GameLog::Error(std::string("LobbyVote: sonuc karesi kurulamadi, yaris hemen yuklenir: ") + error.what());
        Reset();
        return false;
    }
    Haptics::Impact(HapticKind::Success);
    _overlay->After(RevealMs,
                    [this, reveal = _reveal, done = std::move(done)]
                    {
                        if (reveal != _reveal) // the player has left, and may see another one by now
                            return;
                        const auto run = done;
                        Reset();
                        run();
                    });
    return true;
}

void LobbyVote::ShowResult(const VoteInfo& vote, std::int32_t winner)
{
    SetShown(true);
    _overlay->AddClass("vote--done");
    const std::int32_t mine = Mine(RoomVote(vote));
    for (std::int32_t i = 0; i < std::ssize(_cards); ++i)
    {
        Card& card = _cards[static_cast<std::size_t>(i)];
        card.Root->RemoveClass("vote-slot--enter vote-slot--mine");
        card.Root->SetClass("vote-slot--won", i == winner);
        card.Root->SetClass("vote-slot--lost", i != winner);
        card.Ribbon->SetText(L::T("KOŞULACAK"));
        ShowVotes(card, vote, i, mine, winner);
    }
    SwapToMiddle(static_cast<std::int32_t>(_cards.size()), winner, SwapTries);
}

// As soon as the layout tells how far that is.
void LobbyVote::SwapToMiddle(std::int32_t count, std::int32_t winner, int tries)
{
    if (count < 2 || !IsRevealing())
        return;
    const float step = _cards[1].Root->LayoutRect().X - _cards[0].Root->LayoutRect().X;
    if (!(step > 0))
    {
        if (tries > 0)
            _overlay->After(RetryMs, [this, count, winner, tries] { SwapToMiddle(count, winner, tries - 1); });
        return;
    }
    const std::int32_t middle = count / 2;
    for (std::int32_t i = 0; i < count; ++i)
    {
        const std::int32_t target = i == winner ? middle : i == middle ? winner : i;
        Ui::Element& root = *_cards[static_cast<std::size_t>(i)].Root;
        root.Set(&Ui::Style::Translate, {step * static_cast<float>(target - i), 0.0f});
        root.SetClass("vote-slot--lost-left", i != winner && target < middle);
        root.SetClass("vote-slot--lost-right", i != winner && target > middle);
    }
}

void LobbyVote::SetShown(bool isShown)
{
    _lobby.SetClass("lobby--vote", isShown);
    _overlay->SetClass("vote--still", MotionSettings::Reduced());
    if (isShown)
    {
        _overlay->RemoveClass("hidden");
        return;
    }
    _shown.reset();
    _lastSeconds = -1;
    if (!IsShown())
        return;
    _overlay->AddClass("hidden");
    _overlay->RemoveClass("vote--done");
    _cards.clear();
    if (auto* const row = _lobby.Find("lobby-vote-cards"))
        row->Clear();
}

void LobbyVote::Reset()
{
    _last.reset();
    _lastAt = -1;
    _reveal = 0;
    _cast = -1;
    if (_overlay)
        SetShown(false);
}
}
