#include "UI/Clan/ClanInfo.h"

#include <array>

#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Services/Analytics.h"
#include "UI/Clan/ClanInfoPages.h"
#include "UI/Clan/ClanSheet.h"

namespace Tornik::UI
{
namespace
{
constexpr std::array<std::string_view, 5> ToneClass = {"cl__fact-k--gold", "cl__fact-k--teal", "cl__fact-k--sky",
                                                       "cl__fact-k--coral", "cl__fact-k--mist"};

void AddFact(Ui::Element& in, const ClanInfo::Fact& fact, bool isWide)
{
    auto* const row = Kit::Box(in, "cl__fact", true);
    row->AddClass(Kit::FocusTarget); // so that a gamepad scrolls
    row->SetClass("cl__fact--wide", isWide);
    auto* const key = Kit::Box(*row, "cl__fact-k");
    key->AddClass(ToneClass[static_cast<std::size_t>(fact.Color)]);
    Kit::Box(*key, "cl__fact-pic icon--" + std::string(fact.Picture));
    Kit::Text(*key, fact.Key, "cl__fact-kt", true);
    auto* const words = Kit::Box(*row, "cl__fact-text");
    Kit::Text(*words, fact.Line, "cl__fact-t", true);
    if (!fact.More.empty())
        Kit::Text(*words, fact.More, "cl__fact-s");
}
}

ClanInfo::ClanInfo(ClanSheet& sheet, Ui::Element& root) : _sheet(sheet), _layer(*root.Find("cl-info-ov"))
{
    Kit::OnClick(*root.Find("cl-info"), [this] { Open(); });
    for (const std::string_view way : {"cl-info-scrim", "cl-info-close"})
        Kit::OnClick(*_layer.Find(way), [this] { Close(); });
}

ClanInfo::Page ClanInfo::PageOf() const
{
    const auto* const view = _sheet.View();
    const auto* const week = view && view->Week ? &*view->Week : nullptr;
    switch (_sheet.Current())
    {
    case ClanSheet::Tab::Members:
        return ClanInfoPages::Members();
    case ClanSheet::Tab::Rank:
        return ClanInfoPages::Ranking(_sheet.WeekEndMs());
    case ClanSheet::Tab::Find:
        return ClanInfoPages::Finding();
    case ClanSheet::Tab::Mine:
        break;
    }
    return ClanInfoPages::Own(week);
}

void ClanInfo::Open()
{
    const Page page = PageOf();
    Kit::SetText(_layer, "cl-info-title", page.Title);
    Kit::SetText(_layer, "cl-info-sub", page.About);
    auto* const body = _layer.Find<Ui::ScrollView>("cl-info-body");
    body->Clear();
    body->SetOffset({});
    for (const Section& section : page.Sections)
    {
        auto* const box = Kit::Box(*body, "cl__info-sec");
        Kit::Text(*box, section.Title, "cl__info-h", true);
        auto* const grid = Kit::Box(*box, "cl__info-grid");
        for (std::size_t i = 0; i < section.Facts.size(); ++i)
            AddFact(*grid, section.Facts[i], i % 2 == 0 && i + 1 == section.Facts.size());
    }
    SheetFx::Open(&_layer);
    Services::Analytics::Log("clan_info", {{"tab", static_cast<std::int32_t>(_sheet.Current())}});
}

bool ClanInfo::Close()
{
    if (_layer.HasClass("hidden") || _layer.HasClass(SheetFx::Leaving))
        return false;
    SheetFx::Close(&_layer);
    return true;
}
}
