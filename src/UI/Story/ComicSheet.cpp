#include "UI/Story/ComicSheet.h"

#include <utility>

#include "Core/Meta/Story/StoryGates.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/UiSound.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/Story/StoryPlace.h"
#include "UI/Story/StoryText.h"

namespace Tornik::UI
{
ComicSheet::ComicSheet(MenuContext& context) : MenuSheet(context, "story-intro")
{
    OnClick("comic-next", [this] { Advance(); });
    BindBack("comic-skip");
}

void ComicSheet::Open(std::int32_t world, std::function<void()> then, std::function<void()> start)
{
    _world = world;
    _then = std::move(then);
    _start = std::move(start);
    _shown = 0;
    _panels.clear();
    const auto* const definition = StoryPlace::DefinitionOf(world);
    auto* const row = Find("comic-panels");
    if (!row || !definition || definition->Intro().empty())
        return Finish(false);
    SetText("comic-title", L::T(definition->DisplayName()) + " · " + L::T(definition->TrophyName()));
    row->Clear();
    for (const auto& panel : definition->Intro())
        AddPanel(*row, panel);
    Refresh();
    Show();
}

void ComicSheet::AddPanel(Ui::Element& row, const Track::WorldStoryPanel& panel)
{
    const Core::Element speaker = StoryText::SpeakerFor(panel.Speaker);
    auto* const box = _panels.emplace_back(Kit::Box(row, "comic__panel"));
    auto* const bubble = Kit::Box(*box, "comic__bubble");
    Kit::Text(*bubble, L::T(panel.Line), "comic__line");
    Kit::Box(*bubble, "comic__tail");
    Kit::Box(*Kit::Box(*box, "face comic__face"), "face__art")
        ->AddClass(Portrait::Face(static_cast<std::int32_t>(speaker)));
    Kit::Text(*box, StoryText::CharacterName(speaker), "comic__name fit-ok", true);
}

void ComicSheet::Refresh() const
{
    for (std::size_t i = 0; i < _panels.size(); ++i)
        _panels[i]->SetClass("comic__panel--on", i <= _shown);
    SetText("comic-next-text", L::T(_shown + 1 < _panels.size() ? "DEVAM" : _start ? "BAŞLA" : "TAMAM"));
}

void ComicSheet::Advance()
{
    if (_shown + 1 >= _panels.size())
        return Finish(true);
    ++_shown;
    Refresh();
}

void ComicSheet::Back()
{
    UiSound::Click();
    Finish(false);
}

void ComicSheet::Finish(bool start)
{
    Core::Meta::StoryGates::MarkIntroSeen(Services::SaveService::State(), _world);
    Services::SaveService::Save();
    if (IsOpen())
        Hide();
    const auto then = std::exchange(_then, {});
    const auto next = std::exchange(_start, {});
    if (then)
        then();
    if (start && next)
        next();
}
}
