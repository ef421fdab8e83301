#include "UI/Results/ResultsParts.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/L.h"

namespace Tornik::UI::ResultsParts
{
namespace
{
constexpr std::string_view AwardClass = "rc-chip--award";

std::string MedalClass(std::int32_t rank)
{
    return Format("rc-medal--{0}", std::clamp(rank, 1, 8));
}

// One at a time: without it the rest is laid out anew.
void FitChips(Ui::Element& who, Ui::Element& chips, const Ui::Label& name)
{
    const float room = who.ContentRect().Width;
    if (!(room > 0) || chips.Count() == 0)
        return;
    const bool isCut = name.MeasureFree(name.Text()).X > name.LayoutRect().Width + 2 ||
                       chips.LayoutRect().Height > who.Parent()->ContentRect().Height + 1;
    for (int i = chips.Count() - 1; i >= 0; --i)
    {
        Ui::Element& chip = *chips.Child(i);
        if (chip.HasClass(AwardClass) && (isCut || chips.LayoutRect().X + chip.LayoutRect().Right() > room + 1))
        {
            chip.Remove();
            return;
        }
    }
}
}

std::vector<Chip> Chips(bool isMe, bool isBot)
{
    std::vector<Chip> chips;
    if (isMe)
        chips.push_back({L::T("SEN"), "chip--me"});
    if (isBot)
        chips.push_back({L::T("BOT")});
    return chips;
}
Chip Award(std::string text)
{
    return {std::move(text), "rc-chip--award chip--prize"};
}

Ui::Element* Row(Ui::Element& in, std::int32_t rank, Core::Element element, std::string_view name, bool isMe,
                 const std::vector<Chip>& chips, std::string_view clanFlag)
{
    Ui::Element* const row = Kit::Box(in, "rc-row");
    row->SetClass("rc-row--me", isMe);
    Medal(*row, rank);
    Face(*row, element, "rc-face");
    if (!clanFlag.empty())
        AddClanFlag(*row, clanFlag, "rc-row__clan fit-ok", false);
    Ui::Element* const who = Kit::Box(*row, "rc-who");
    Ui::Label* const label = Kit::Text(*who, name, "rc-name");
    if (chips.empty())
        return row;
    Ui::Element* const box = Kit::Box(*who, "rc-chips");
    for (const Chip& chip : chips)
        Kit::Text(*box, chip.Text, "chip rc-chip fit-bleed")->AddClass(chip.Kind);
    box->On(Ui::EventKind::GeometryChanged, [who, box, label](Ui::UiEvent&) { FitChips(*who, *box, *label); });
    return row;
}

void DrawLines(const std::vector<Ui::Element*>& rows)
{
    for (std::size_t i = 0; i < rows.size(); ++i)
        rows[i]->SetClass("rc-row--line",
                          i > 0 && !rows[i]->HasClass("rc-row--me") && !rows[i - 1]->HasClass("rc-row--me"));
}

Ui::Element* Face(Ui::Element& in, Core::Element element, std::string_view classes)
{
    Ui::Element* const face = Kit::Box(in, "face fit-ok");
    face->AddClass(classes);
    Portrait::SetFace(Kit::Box(*face, "face__art"), static_cast<std::int32_t>(element));
    return face;
}

Ui::Label* Medal(Ui::Element& in, std::int32_t rank, std::string_view classes)
{
    Ui::Label* const medal = Kit::Number(in, {}, "rc-medal fit-ok");
    medal->AddClass(classes);
    SetMedal(*medal, rank);
    return medal;
}
void SetMedal(Ui::Label& medal, std::int32_t rank)
{
    for (std::int32_t other = 1; other <= 8; ++other)
        medal.RemoveClass(MedalClass(other));
    medal.AddClass(MedalClass(rank));
    medal.SetText(Format("{0}", rank));
}

Ui::Label* PointsPill(Ui::Element& in, std::int32_t points, std::string_view classes)
{
    Ui::Label* const pill = Kit::Number(in, Signed(points), "rc-pts fit-ok");
    pill->AddClass(classes);
    pill->SetClass("rc-pts--down", points < 0);
    pill->SetClass("rc-pts--none", points == 0);
    return pill;
}

std::string Signed(std::int32_t value)
{
    const std::int64_t size = std::abs(static_cast<std::int64_t>(value));
    return value == 0 ? "0" : Format("{0}{1}", value > 0 ? "+" : "−", size);
}

std::string Join(std::string_view a, std::string_view b)
{
    return std::string(a) + (a.empty() || b.empty() ? "" : " · ") + std::string(b);
}
}
