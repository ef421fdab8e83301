#include "Trials/Online/ClanVisit.h"

#include "Engine/Ui/Controls.h"
#include "Services/Backend/IClanService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Online/Finger.h"
#include "Trials/Tours/Typing.h"

namespace Tornik::UI
{
using namespace Finger;
using Core::Clan::ClanView;

namespace
{
std::string TextOf(std::string_view name)
{
    const auto* const text = Root().Find<Ui::TextElement>(name);
    return text ? text->Text() : std::string();
}
}

void ClanVisit::Go(bool hasRaced)
{
    const auto* const clans = Services::ServiceLocator::TryGet<Services::Backend::IClanService>();
    const ClanView* const view = clans ? clans->Current() : nullptr;
    if (Tap("cl-take"))
        _opened = true;
    else if (_opened && view && !view->InClan())
        _hasLeft = true;
    else if (Tap("cl-retry") || (Root().Find("cf-save")->HasClass("btn--off") && Tap("cf-roll")) || Tap("cf-save"))
        return;
    else if (Tap("clan") || !view)
        return;
    else if (!view->InClan())
        Found();
    else if (!hasRaced)
        Talk();
    else if (_opened)
        Leave();
}

// Or find one.
void ClanVisit::Found()
{
    if (!_isFounder)
    {
        if (!TapPart("cl-best", "cl__best-join"))
            Tap("cl-close"); // and look again later
        return;
    }
    if (Tap("cl-create"))
        return;
    if (TextOf("cl-form-name") != "Deneme")
        Type("cl-form-name", "Deneme");
    else if (!Root().Find("cl-field-tag")->HasClass("cl__field--on"))
        Tap("cl-field-tag");
    else if (TextOf("cl-form-tag") != "DNM")
        Type("cl-form-tag", "DNM");
    else
        Tap("cl-submit");
}

void ClanVisit::Type(std::string_view field, std::string_view text)
{
    Tap(KeyFor(*Root().Find("cl-keys"), text.substr(TextOf(field).size(), 1)));
}

void ClanVisit::Talk()
{
    if (_answered)
        Root().Find<Ui::ScrollView>("cl-feed-list")->SetOffset({}); // where an open date stands
    if (!_said)
    {
        _said = TapPart("cl-say-grid", "cl__say-cell");
        if (!_said)
            Tap("cl-say");
    }
    else if (!_answered)
    {
        _answered = TapPart("cl-tray", "cl__tray-chip");
        if (!_answered)
            for (const Ui::Element* const row : Root().Find("cl-feed-rows")->All("focus-target"))
                if (row->HasClass("cl__ev") && Tap(row))
                    return;
    }
    else if (!Tap("cl-meet-go") && _isFounder && !Tap("cl-meet-new"))
    {
        const auto* const now = Root().Find("cl-meet-days")->FindClass("seg__part"); // the first of the days
        if (now->HasClass("seg__part--on"))
            Tap("cl-meet-send");
        else
            Tap(now);
    }
}

void ClanVisit::Leave()
{
    if (!Tap("cl-leave"))
        if (const auto* const tabs = Root().Find("cl-tabs"); tabs->Count() > 1)
            Tap(tabs->Child(1));
}
}
