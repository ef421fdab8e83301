#include "UI/Characters/SkillTry.h"

#include "Core/Meta/Save/MetaState.h"
#include "Kit/Kit.h"
#include "Kit/Painted/HandGlyph.h"
#include "Kit/Painted/ScopeGlyph.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/ElementThemes.h"
#include "Services/L.h"
#include "Services/SaveService.h"
#include "UI/Characters/CharactersSheet.h"
#include "UI/Characters/SkillShow.h"

namespace Tornik::UI
{
SkillTry::SkillTry(CharactersSheet& room, Ui::Element& sheet) : _room(room), _sheet(sheet)
{
    if (auto* const frame = sheet.Find("room-safe"))
    {
        _pad = Kit::Box(*frame, "room__trypad focus-scope hidden");
        Build();
    }
}

void SkillTry::Build()
{
    Kit::Text(*_pad, L::T("DOKUN!"), "room__try-word", true);
    _hand = _pad->Add<HandGlyph>();
    _hand->AddClass("room__try-hand");
    _button = _pad->Add<Ui::Button>("", "room__trybtn");
    _button->SetName("room-try");
    _icon = Kit::Box(*_button, "room__try-icon");
    _name = Kit::Text(*_button, "", "room__try-name", true);
    auto* const pips = Kit::Box(*_button, "room__try-pips");
    for (const int reach : {1, 3})
        Kit::Box(*pips, "room__try-pip")->Add<ScopeGlyph>(reach)->AddClass("room__try-scope");
    _caption = Kit::Text(*_pad, "", "room__try-caption teach-line", true);
    Kit::OnClick(*_button, [this] { Press(); });
}

void SkillTry::Start(bool isSuper, bool hasNext)
{
    if (!_pad || _room.Skill().IsRunning() || _room.IsLocked())
        return;
    _isRunning = true;
    _isSuper = isSuper;
    _hasNext = hasNext;
    _sheet.AddClass("room--try");
    _room.SetControls(false);
    Ask();
}

void SkillTry::Ask()
{
    const auto theme = Services::ElementThemes::Shared().Get(_room.Shown());
    _name->SetText(L::T(_isSuper ? theme.SupernovaName : theme.NovaName));
    _caption->SetText(L::T(_isSuper ? "SALDIRI: herkese" : "SALDIRI: öndekine"));
    _button->SetClass("room__trybtn--super", _isSuper);
    WorldArt::Swap(_icon, _iconClass, theme.IconClass);
    const auto pips = _button->All("room__try-pip");
    for (std::size_t i = 0; i < pips.size(); ++i)
        pips[i]->SetClass("room__try-pip--on", i == 0 || _isSuper);
    _pad->RemoveClass("hidden");
    _pointing.Cancel();
    _pointing = _hand->Press();
}

void SkillTry::Press()
{
    if (!_isRunning || _room.Skill().IsRunning())
        return;
    _pad->AddClass("hidden");
    if (!_room.Skill().Play(_isSuper, [this](bool isWhole) { isWhole ? GoOn() : Stop(); }))
        Stop();
}

void SkillTry::GoOn()
{
    if (!_isRunning)
        return;
    if (_hasNext && !_isSuper)
    {
        _isSuper = true;
        _room.SetControls(false);
        Ask();
        return;
    }
    Stop();
    Services::SaveService::State().SkillTried = true;
    Services::SaveService::Save();
    Services::Analytics::Log("skill_try", {{"character", _room.Who()}});
}

void SkillTry::Stop()
{
    if (!_isRunning)
        return;
    _isRunning = false;
    _pointing.Cancel();
    _pad->AddClass("hidden");
    _sheet.RemoveClass("room--try");
    _room.SetControls(true);
}
}
