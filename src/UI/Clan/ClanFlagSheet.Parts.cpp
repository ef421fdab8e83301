#include <array>

#include "Core/Clan/ClanFlagTable.h"
#include "Kit/ClanFlag/ClanFlagView.h"
#include "Kit/Kit.h"
#include "Services/L.h"
#include "UI/Clan/ClanFlagSheet.h"

// The parts of which a flag is made, as tiles.
namespace Tornik::UI
{
using namespace Core::Clan;

namespace
{
enum Tab : std::int32_t
{
    Shapes,
    Patterns,
    Colors,
    Emblems,
    Trims
};
constexpr std::int32_t FirstDecor = 8; // among the fields of a flag
constexpr std::int32_t DecorCount = 3;

// The field that a part stands for; that of a colour depends on the slot.
std::int32_t FieldOf(ClanFlagSheet::Part part, std::int32_t value, std::int32_t colorSlot)
{
    switch (part)
    {
    case ClanFlagSheet::Part::Shape:
        return 0;
    case ClanFlagSheet::Part::Pattern:
        return 1;
    case ClanFlagSheet::Part::Emblem:
        return 2;
    case ClanFlagSheet::Part::Color:
        return 3 + colorSlot;
    case ClanFlagSheet::Part::Frame:
        return 6;
    case ClanFlagSheet::Part::Top:
        return 7;
    case ClanFlagSheet::Part::Decor:
        return FirstDecor + value;
    }
    return -1;
}
}

ClanFlag ClanFlagSheet::With(ClanFlag flag, Part part, std::int32_t value, std::int32_t colorSlot)
{
    const std::int32_t field = FieldOf(part, value, colorSlot);
    flag.SetField(field, part != Part::Decor ? value : flag.Field(field) > 0 ? 0 : 1);
    return flag;
}

void ClanFlagSheet::PickTab(std::int32_t tab)
{
    _tab = tab;
    _tabs->Select(tab);
    SetHidden("cf-slots", tab != Colors);
    BuildTiles();
    Refresh();
    Find<Ui::ScrollView>("cf-grid")->SetOffset({});
}

void ClanFlagSheet::BuildTiles()
{
    Find("cf-grid")->Clear();
    _tiles.clear();
    switch (_tab)
    {
    case Shapes:
        return AddTiles(Part::Shape, ClanFlagTable::Shapes.size());
    case Patterns:
        return AddTiles(Part::Pattern, ClanFlagTable::Patterns.size());
    case Colors:
        return AddTiles(Part::Color, ClanFlagTable::Colors.size());
    case Emblems:
        return AddTiles(Part::Emblem, ClanFlagTable::Emblems.size());
    default:
        AddCaption(L::T("ÇERÇEVE"));
        AddTiles(Part::Frame, ClanFlagTable::Frames.size());
        AddCaption(L::T("DİREK"));
        AddTiles(Part::Top, ClanFlagTable::Tops.size());
        AddCaption(L::T("SANDIK SÜSÜ"));
        AddTiles(Part::Decor, DecorCount);
    }
}

void ClanFlagSheet::AddCaption(std::string_view text)
{
    Kit::Text(*Find("cf-grid"), text, "cf__cap", true);
}

void ClanFlagSheet::AddTiles(Part part, std::size_t count)
{
    for (std::size_t value = 0; value < count; ++value)
        AddTile(part, static_cast<std::int32_t>(value));
}

void ClanFlagSheet::AddTile(Part part, std::int32_t value)
{
    auto* const button = Find("cf-grid")->Add<Ui::Button>("", part == Part::Color ? "cf__sw" : "cf__tile");
    Tile tile{button, nullptr, nullptr, part, value, IsLocked(part, value)};
    if (part == Part::Color)
        button->AddClass("cf__sw--" + std::string(ClanFlagTable::Colors[static_cast<std::size_t>(value)].Name));
    else
    {
        tile.Art = button->Add<ClanFlagView>();
        tile.Art->AddClass("cf__tile-art");
    }
    if (part == Part::Emblem)
    {
        button->AddClass("cf__tile--glyph");
        tile.Art->SetGlyph(value);
    }
    if (tile.IsLocked)
    {
        button->AddClass("cf__tile--lock");
        Kit::Box(*button, "cf__lock");
    }
    tile.Check = Kit::Box(*button, "cf__check");
    Kit::OnClick(*button, [this, tile] { Tap(tile); });
    _tiles.push_back(tile);
}

void ClanFlagSheet::Tap(const Tile& tile)
{
    if (tile.IsLocked)
        Say(tile.Is == Part::Emblem ? Note::EmblemLocked : Note::DecorLocked);
    else
        Change(With(_flag, tile.Is, tile.Value, _slot));
}

// ---- What the clan has won

bool ClanFlagSheet::IsLocked(Part part, std::int32_t value) const
{
    return (part == Part::Emblem && !ClanFlag::EmblemOpen(value, _emblems)) ||
           (part == Part::Decor && !HasDecor(value));
}

// One that the flag already wears stays.
bool ClanFlagSheet::HasDecor(std::int32_t decor) const
{
    const auto saved = ClanFlag::TryDecode(_saved);
    return decor < _decor || (saved && saved->Field(FirstDecor + decor) > 0);
}

bool ClanFlagSheet::IsOwned(const ClanFlag& flag) const
{
    for (std::int32_t decor = 0; decor < DecorCount; ++decor)
        if (flag.Field(FirstDecor + decor) > 0 && !HasDecor(decor))
            return false;
    return ClanFlag::EmblemOpen(flag.Emblem, _emblems);
}

// ---- How they show

bool ClanFlagSheet::IsChosen(const Tile& tile) const
{
    const std::int32_t value = _flag.Field(FieldOf(tile.Is, tile.Value, _slot));
    return tile.Is == Part::Decor ? value > 0 : value == tile.Value;
}

void ClanFlagSheet::ShowTiles() const
{
    for (const Tile& tile : _tiles)
    {
        const bool isChosen = IsChosen(tile);
        tile.Button->SetClass(tile.Is == Part::Color ? "cf__sw--on" : "cf__tile--on", isChosen);
        tile.Check->SetClass("hidden", !isChosen);
        if (!tile.Art || tile.Is == Part::Emblem)
            continue;
        const bool isWorn = tile.Is == Part::Decor && isChosen; // with it, as the others
        tile.Art->SetFlag(isWorn ? _flag : With(_flag, tile.Is, tile.Value, _slot));
    }
}
}
