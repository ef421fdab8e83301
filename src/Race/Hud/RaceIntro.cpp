#include "Race/Hud/RaceIntro.h"

#include <algorithm>

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Profile/ProfileTitles.h"
#include "Core/Net/Rating.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Portrait.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/ProfileText.h"
#include "Race/Hud/MarkPoint.h"
#include "Race/RaceOpening.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/L.h"
#include "Services/PlayerSettings.h"
#include "Services/ServiceLocator.h"

namespace Tornik::Race
{
using UI::Kit::Box;
using UI::Kit::Text;

namespace
{
constexpr std::size_t RoomyRow = 4; // runners whose tags stand side by side

// What comes in does so a moment after it was built, from where the class puts it.
void Enter(Ui::Element* element, std::string_view from, std::int64_t milliseconds)
{
    element->AddClass(from);
    element->After(milliseconds, [element, from] { element->RemoveClass(from); });
}
}

RaceIntro::RaceIntro(const RaceStage& stage, Ui::Element& root)
    : _stage(stage), _root(root.Find("root")), _level(root.Find("intro-level")), _tagLayer(root.Find("intro-tags")),
      _cardLayer(root.Find("intro-cards"))
{
    if (!stage.Race() || !_root || !_level || !_tagLayer || !_cardLayer)
    {
        _isOver = true;
        return;
    }
    _root->AddClass("hud--waiting");
    ShowLevel(root);
    for (std::int32_t entrant = 0; entrant < static_cast<std::int32_t>(stage.Views().size()); ++entrant)
    {
        AddTag(*_tagLayer, entrant);
        AddCard(entrant);
    }
}

void RaceIntro::ShowLevel(Ui::Element& root) const
{
    constexpr std::int64_t EnterMs = 40;
    const auto show = [&root](const char* name, const std::string& text)
    {
        if (auto* const label = root.Find<Ui::Label>(name))
        {
            label->SetText(text);
            label->SetClass("hidden", text.empty());
        }
    };
    show("level-title", L::Upper(_stage.Title));
    show("level-sub", L::Upper(_stage.Subtitle));
    show("level-hint", _stage.Lesson.empty() ? std::string() : L::T(_stage.Lesson));
    Enter(_level, "hud-level--enter", EnterMs);
}

void RaceIntro::AddTag(Ui::Element& layer, std::int32_t entrant)
{
    constexpr std::int64_t FirstMs = 260;
    constexpr std::int64_t StaggerMs = 90;
    constexpr std::int64_t BubbleMs = 700;
    const bool isPlayer = entrant == _stage.Player;
    Tag& tag = _tags.emplace_back();
    tag.Root = Box(layer, "hud-tag");
    Ui::Element* const body = Box(*tag.Root, "hud-tag__body");
    if (_stage.Opening() && _stage.Opening()->Speaker() == entrant && !_stage.IntroLine().empty())
    {
        tag.Bubble = Box(*body, "hud-tag__bubble");
        Text(*tag.Bubble, L::T(_stage.NameFor(entrant)), "hud-tag__speaker", true);
        Text(*tag.Bubble, L::T(_stage.IntroLine()), "hud-tag__line");
        Enter(tag.Bubble, "hud-tag__bubble--enter", BubbleMs);
    }
    Ui::Element* const plate = tag.Plate = Box(*body, "hud-tag__plate");
    plate->SetClass("hud-tag__plate--me", isPlayer);
    // In a long row every other one stands higher.
    plate->SetClass("hud-tag__plate--high", _stage.Views().size() > RoomyRow && entrant % 2 != 0);
    Text(*plate, _stage.ShortNameFor(entrant), "hud-tag__nick", true);
    AddKind(*plate, entrant);
    AddCharacter(*plate, entrant, "hud-tag__who");
    Enter(body, "hud-tag__body--enter", FirstMs + StaggerMs * entrant);
}

void RaceIntro::AddKind(Ui::Element& in, std::int32_t entrant) const
{
    if (!_stage.IsBot(entrant) || entrant == _stage.Player)
        return;
    const bool isRival = entrant == _stage.Rival;
    Text(in, L::T(isRival ? "RAKİP" : "BOT"), isRival ? "hud-tag__kind hud-tag__kind--rival" : "hud-tag__kind", true);
}

// Whom a player races as, where the name doesn't say it.
void RaceIntro::AddCharacter(Ui::Element& in, std::int32_t entrant, std::string_view classes) const
{
    if (const std::string who = _stage.NameFor(entrant); !_stage.IsBot(entrant) && who != _stage.ShortNameFor(entrant))
        Text(in, L::Upper(L::T(who)), classes, true);
}

void RaceIntro::AddCard(std::int32_t entrant)
{
    const bool isPlayer = entrant == _stage.Player;
    Ui::Element* const card = _cards.emplace_back(Box(*_cardLayer, "hud-card hud-card--enter"));
    card->SetClass("hud-card--me", isPlayer);
    Ui::Element* const face = Box(*card, "face hud-card__face");
    UI::Portrait::SetFace(Box(*face, "face__art"),
                          static_cast<std::int32_t>(_stage.Elements[static_cast<std::size_t>(entrant)]));
    Ui::Element* const texts = Box(*card, "hud-card__texts");
    const bool hasNick = isPlayer && Services::PlayerProfile::HasNick();
    Text(*texts, hasNick ? Services::PlayerProfile::Nick() : _stage.ShortNameFor(entrant), "hud-card__name", true);
    Ui::Element* const row = Box(*texts, "hud-card__row");
    AddKind(*row, entrant);
    if (_stage.IsBot(entrant) && !isPlayer)
        return;
    const Services::GameSession::RunnerLook* const look = _stage.LookOf(entrant);
    const std::int32_t rating = isPlayer ? Services::PlayerProgress::S().Rating : look ? look->Rating : -1;
    if (rating >= 0)
        Box(*row, "hud-card__league")->AddClass(UI::LeagueText::Emblem(Core::Net::Rating::LeagueOf(rating)));
    AddCharacter(*row, entrant, "hud-card__title hud-card__who");
    if (isPlayer)
    {
        const Core::Meta::MetaState& state = Services::PlayerProgress::S();
        AddProfile(*row, *face, Core::Meta::ProfileTitles::Current(state), Core::Meta::ProfileBadges::Showcase(state));
        return;
    }
    auto* const friends = Services::ServiceLocator::TryGet<Services::Backend::IFriendsService>();
    if (friends && look && !look->AccountId.empty())
        friends->FetchProfile(look->AccountId,
                              [row = Ref<Ui::Element>(row), face = Ref<Ui::Element>(face)](const auto& profile)
                              {
                                  if (profile && row && face) // the race may be over by now
                                      AddProfile(*row, *face, profile->Title, profile->Showcase);
                              });
}

void RaceIntro::AddProfile(Ui::Element& row, Ui::Element& face, const std::string& title,
                           const std::vector<std::string>& showcase)
{
    if (Core::Meta::ProfileTitles::FromBadge(title))
    {
        for (Ui::Element* const who : row.All("hud-card__who"))
            who->AddClass("hidden"); // there's room for one
        Text(row, UI::ProfileCardView::TitleText(title), "hud-card__title");
    }
    if (!showcase.empty() && !showcase.front().empty())
        UI::Medallion::Build(face, showcase.front(), "sm")->AddClass("hud-card__medal");
}

void RaceIntro::Update()
{
    constexpr std::int64_t CardFirstMs = 220; // the level's name has gone from there
    constexpr std::int64_t CardStaggerMs = 80;
    if (_isOver)
        return;
    const bool hasStarted = _stage.Race()->Started(); // at once, for who comes back into a race
    const bool isLineup = !hasStarted && _stage.Opening() && _stage.Opening()->TagsVisible();
    if (isLineup)
        PlaceTags();
    if (!_stage.Race()->IsPreview() && !_level->HasClass("hud-level--gone"))
    {
        _level->AddClass("hud-level--gone");
        _tagLayer->AddClass("hud-tags--gone"); // the cards say the same, and more
        for (std::size_t i = 0; i < _cards.size(); ++i)
            _cards[i]->After(CardFirstMs + CardStaggerMs * static_cast<std::int64_t>(i),
                             [card = _cards[i]] { card->RemoveClass("hud-card--enter"); });
    }
    if (!isLineup)
    {
        _tagLayer->AddClass("hud-tags--gone");
        _cardLayer->AddClass("hud-cards--gone");
    }
    if (hasStarted)
    {
        _root->RemoveClass("hud--waiting");
        _isOver = true;
    }
}

void RaceIntro::PlaceTags() const
{
    constexpr float Edge = 40; // panel units that a bubble keeps from the screen's sides
    const Camera* const camera = Camera::Main();
    const Ui::Panel& panel = Ui::Panel::Current();
    for (std::size_t i = 0; i < _tags.size() && camera; ++i)
    {
        const auto point = panel.FromWorld(*camera, MarkPoint(*_stage.Views()[i]));
        _tags[i].Root->SetClass("hidden", !point);
        if (!point)
            continue;
        _tags[i].Root->Set(&Ui::Style::Translate, {point->X, point->Y});
        if (Ui::Element* const bubble = _tags[i].Bubble)
        {
            const float half = bubble->LayoutRect().Width / 2 + Edge;
            const float x = std::clamp(point->X, half, std::max(half, panel.Size().X - half));
            // Whoever has a taller head beside the speaker wears the name higher: the bubble floats above it.
            float lift = 0;
            for (std::size_t j = 0; j < _tags.size(); ++j)
                if (const auto other = panel.FromWorld(*camera, MarkPoint(*_stage.Views()[j])))
                    if (std::abs(other->X - x) < half + _tags[j].Plate->LayoutRect().Width / 2)
                        lift = std::max(lift, point->Y - other->Y);
            bubble->Set(&Ui::Style::Translate, {x - point->X, -lift});
        }
    }
}
}
