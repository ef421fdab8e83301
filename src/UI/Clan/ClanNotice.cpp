#include "UI/Clan/ClanNotice.h"

#include "Core/Clan/ClanMessages.h"
#include "Kit/Kit.h"
#include "Kit/Painted/ClanKindIcon.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "UI/Clan/ClanFeed.h"
#include "UI/Clan/ClanParts.h"
#include "UI/Clan/ClanSay.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
using Core::Clan::ClanReply;

ClanNotice::ClanNotice(ClanSheet& sheet, Ui::Element& root) : _sheet(sheet), _root(root)
{
    for (const std::string_view name : {"cl-pin", "cl-pin-add"})
    {
        Ui::Element& row = *root.Find(name);
        ClanParts::AddKind(row, Core::Clan::ClanFeedKind::Pin, "cl__pin-ic");
        row.Children().back()->SendToBack();
        ClanParts::Press(row, [this] { Choose(); });
    }
    for (std::int32_t notice = 1; notice <= Core::Clan::ClanMessages::PinCount; ++notice)
    {
        auto* const choice = ClanParts::Row(*root.Find("cl-notices"), "cl__pin-opt");
        Kit::Text(*choice, ClanText::PinText(notice), "cl__pin-opt-t", true);
        Kit::Text(*choice, L::T("SABİT"), "cl__pin-opt-k", true);
        ClanParts::Press(*choice, [this, notice] { Pin(notice); });
        sheet.ShowWaiting(*choice, "notice");
        _choices.push_back(choice);
    }
    Kit::OnClick(*root.Find("cl-notice-off"), [this] { Pin(0); });
    sheet.ShowWaiting(*root.Find("cl-notice-off"), "notice");
    Kit::OnClick(*root.Find("cl-notice-cancel"), [this] { _sheet.Feed().Back(); });
}

std::int32_t ClanNotice::Pinned() const
{
    return _sheet.Own() ? _sheet.Own()->Pin : 0;
}

void ClanNotice::Update() const
{
    const std::int32_t pinned = Pinned();
    const std::string text = ClanText::PinText(pinned);
    const bool mayLead = _sheet.MayLead();
    Kit::SetText(_root, "cl-pin-text", text);
    Kit::SetHidden(_root, "cl-pin", text.empty());
    Kit::SetHidden(_root, "cl-pin-add", !text.empty() || !mayLead);
    Ui::Element& row = *_root.Find("cl-pin");
    row.SetPickable(mayLead);
    row.SetClass(Kit::FocusTarget, mayLead);

    for (std::int32_t notice = 1; notice <= std::ssize(_choices); ++notice)
    {
        Ui::Element& choice = *_choices[static_cast<std::size_t>(notice) - 1];
        choice.SetClass("cl__pin-opt--on", notice == pinned);
        choice.Child(1)->SetClass("hidden", notice != pinned);
    }
    Kit::SetHidden(_root, "cl-notice-off", text.empty());
}

void ClanNotice::Choose() const
{
    _sheet.Feed().Note({});
    _sheet.Feed().Show(ClanFeed::Panel::Notice);
}

void ClanNotice::Pin(std::int32_t notice) const
{
    if (!_sheet.Clans() || notice == Pinned())
        return;
    auto done = _sheet.Feed().Then("notice",
                                   [this](const ClanReply&)
                                   {
                                       _sheet.Feed().Leave(ClanFeed::Panel::Notice);
                                       Update();
                                       _sheet.Feed().FollowStart();
                                   });
    if (done)
        _sheet.Clans()->Pin(notice, std::move(done));
}
}
