#include "UI/Menu/MenuSheet.h"

#include <algorithm>
#include <utility>

#include "Kit/Kit.h"
#include "Kit/QuickTaps.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/ScreenCorner.h"
#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Services/Progress/MetaProgress.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
MenuSheet::MenuSheet(MenuContext& context, std::string_view name)
    : Context(context), _sheet(context.Root ? context.Root->Find(name) : nullptr)
{
    if (!_sheet)
        return;
    if (auto* const document = dynamic_cast<Ui::DocumentRoot*>(_sheet->Parent());
        document && document != context.Root.Get())
    {
        _host = Ref<Ui::Element>(document);
        document->SetPickable(false);
        document->AddClass("sheet-host");
    }
    _sheet->AddClass("fit-modal");
    ScreenCorner::KeepAll(_sheet.Get());
}

bool MenuSheet::IsOpen() const
{
    return _sheet && !_sheet->HasClass("hidden");
}

std::string_view MenuSheet::Name() const
{
    return _sheet ? std::string_view(_sheet->Name()) : "";
}

void MenuSheet::Cover(bool covered)
{
    if (!_sheet)
        return;
    if (covered)
        _sheet->Set(&Ui::Style::Visibility, Ui::Visibility::Hidden);
    else
        _sheet->Unset(&Ui::Style::Visibility);
}

void MenuSheet::Show()
{
    if (!_sheet)
        return;
    _visit.Begin();
    _day = Services::MetaProgress::Today();
    SheetFx::Open(_sheet.Get());
    Context.Nav.Opened(*this);
}

void MenuSheet::OnNewDay(std::function<void()> act)
{
    constexpr std::int64_t lookMs = 1000;
    if (!_sheet)
        return;
    _sheet->Every(lookMs,
                  [this, act = std::move(act)]
                  {
                      const std::int32_t today = Services::MetaProgress::Today();
                      if (!IsOpen() || std::exchange(_day, today) == today)
                          return;
                      Services::MetaProgress::SyncLiveOps();
                      act();
                  });
}

void MenuSheet::Hide()
{
    _visit.End();
    _heard.clear();
    if (!_sheet)
        return;
    SheetFx::Close(_sheet.Get());
    Context.Nav.Closed(*this);
}

void MenuSheet::Back()
{
    UiSound::Click();
    Hide();
}

void MenuSheet::SetText(std::string_view label, std::string_view text) const
{
    if (_sheet)
        Kit::SetText(*_sheet, label, text);
}

void MenuSheet::ShowText(std::string_view label, std::string_view text) const
{
    SetText(label, text);
    SetHidden(label, text.empty());
}

void MenuSheet::SetHidden(std::string_view element, bool isHidden) const
{
    if (_sheet)
        Kit::SetHidden(*_sheet, element, isHidden);
}

void MenuSheet::OnClick(std::string_view button, std::function<void()> act) const
{
    if (auto* const found = Find<Ui::Button>(button))
        Kit::OnClick(*found, std::move(act));
}

void MenuSheet::BindBack(std::string_view button)
{
    if (auto* const found = Find<Ui::Button>(button))
        found->On(Ui::EventKind::Click,
                  [this, taps = QuickTaps()](Ui::UiEvent&) mutable
                  {
                      if (taps.IsSecond()) // it was meant for the page that has just closed, not for the whole sheet
                          return;
                      taps.Begin();
                      Back(); // which makes the sound
                  });
}

void MenuSheet::KeepClear(std::initializer_list<AtEdge> parts) const
{
    if (!_sheet || !_sheet->Panel())
        return;
    const Ui::Edges insets = SafeAreaPadding::Insets(_sheet->Panel());
    for (const AtEdge& part : parts)
        if (auto* const element = Find(part.Name))
        {
            if (part.Left >= 0)
                element->Set(&Ui::Style::Left, SafeAreaPadding::SideMargin(insets, part.Left));
            if (part.Right >= 0)
                element->Set(&Ui::Style::Right, SafeAreaPadding::SideMargin(insets, part.Right));
            if (part.Bottom >= 0)
                element->Set(&Ui::Style::Bottom, std::max(part.Bottom, insets.Bottom));
            if (part.Top >= 0)
                element->Set(&Ui::Style::Top, std::max(part.Top, insets.Top));
        }
}
}
