#include "Core/Clan/ClanFlag.h"

#include <algorithm>

namespace Tornik::Core::Clan
{
namespace
{
using namespace ClanFlagTable;

struct FieldInfo
{
    std::int32_t ClanFlag::*Member;
    std::size_t Limit;
};
constexpr std::array<FieldInfo, ClanFlag::FieldCount> Fields = {{
    {&ClanFlag::Shape, Shapes.size()},
    {&ClanFlag::Pattern, Patterns.size()},
    {&ClanFlag::Emblem, Emblems.size()},
    {&ClanFlag::Ground, Colors.size()},
    {&ClanFlag::PatternColor, Colors.size()},
    {&ClanFlag::EmblemColor, Colors.size()},
    {&ClanFlag::Frame, Frames.size()},
    {&ClanFlag::Top, Tops.size()},
    {&ClanFlag::Edge, Edges.size()},
    {&ClanFlag::Corner, Corners.size()},
    {&ClanFlag::Season, Seasons.size()},
}};

const FieldInfo* InfoOf(std::int32_t index)
{
    return index >= 0 && index < ClanFlag::FieldCount ? &Fields[static_cast<std::size_t>(index)] : nullptr;
}
bool IsDigit(char c)
{
    return c >= '0' && c <= '9';
}
// Up to the first field that isn't one; how many those are.
std::size_t ReadFields(std::string_view code, ClanFlag& into)
{
    if (code.size() != ClanFlag::CodeLength)
        return 0;
    for (std::size_t i = 0; i < Fields.size(); ++i)
    {
        const char tens = code[2 * i];
        const char ones = code[2 * i + 1];
        const std::int32_t value = 10 * (tens - '0') + ones - '0';
        if (!IsDigit(tens) || !IsDigit(ones) || static_cast<std::size_t>(value) >= Fields[i].Limit)
            return i;
        into.*Fields[i].Member = value;
    }
    return Fields.size();
}
}

std::int32_t ClanFlag::Field(std::int32_t index) const
{
    const FieldInfo* info = InfoOf(index);
    return info ? this->*info->Member : -1;
}
void ClanFlag::SetField(std::int32_t index, std::int32_t value)
{
    if (const FieldInfo* info = InfoOf(index))
        this->*info->Member = value;
}
std::int32_t ClanFlag::FieldLimit(std::int32_t index)
{
    const FieldInfo* info = InfoOf(index);
    return info ? static_cast<std::int32_t>(info->Limit) : 0;
}

bool ClanFlag::InRange() const
{
    return std::ranges::all_of(Fields,
                               [this](const FieldInfo& info)
                               {
                                   const std::int32_t value = this->*info.Member;
                                   return value >= 0 && static_cast<std::size_t>(value) < info.Limit;
                               });
}

std::string ClanFlag::Encode() const
{
    std::string code;
    for (const FieldInfo& info : Fields)
    {
        const std::int32_t value = std::clamp(this->*info.Member, 0, 99);
        code += static_cast<char>('0' + value / 10);
        code += static_cast<char>('0' + value % 10);
    }
    return code;
}
std::optional<ClanFlag> ClanFlag::TryDecode(std::string_view code)
{
    ClanFlag flag;
    if (ReadFields(code, flag) < Fields.size())
        return {};
    return flag;
}
ClanFlag ClanFlag::DecodeStart(std::string_view code)
{
    ClanFlag flag;
    (void)ReadFields(code, flag);
    return flag;
}

std::int32_t ClanFlag::Part(std::int32_t index) const
{
    if (index < 0 || index >= static_cast<std::int32_t>(SignatureParts))
        return -1;
    return index < 3 ? Field(index) : FamilyOf(Field(index));
}
std::string ClanFlag::Key(std::int32_t skip) const
{
    std::string key;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(SignatureParts); ++i)
        key += (i > 0 ? "." : "") + (i == skip ? "*" : std::to_string(Part(i)));
    return key;
}
std::vector<std::string> ClanFlag::Keys() const
{
    std::vector<std::string> keys;
    for (std::int32_t skip = -1; skip < static_cast<std::int32_t>(SignatureParts); ++skip)
        keys.push_back(Key(skip));
    return keys;
}

std::int32_t ClanFlag::DiffMask(const ClanFlag& a, const ClanFlag& b)
{
    std::int32_t mask = 0;
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(SignatureParts); ++i)
        if (a.Part(i) != b.Part(i))
            mask |= 1 << i;
    return mask;
}
std::int32_t ClanFlag::SameParts(const ClanFlag& a, const ClanFlag& b)
{
    return static_cast<std::int32_t>(SignatureParts) - __builtin_popcount(static_cast<std::uint32_t>(DiffMask(a, b)));
}
bool ClanFlag::TooSimilar(const ClanFlag& a, const ClanFlag& b)
{
    return SameParts(a, b) >= SimilarSameMin;
}

bool ClanFlag::ContrastOk(std::int32_t colorA, std::int32_t colorB)
{
    if (FamilyOf(colorA) < 0 || FamilyOf(colorB) < 0)
        return false;
    const auto [dark, light] = std::minmax(
        {Colors[static_cast<std::size_t>(colorA)].Luminance, Colors[static_cast<std::size_t>(colorB)].Luminance});
    constexpr std::int32_t ambient = 50;
    return (light + ambient) * 100 >= (dark + ambient) * ContrastMin100;
}

std::int32_t ClanFlag::BlacklistMatch() const
{
    const auto matches = [this](const SignatureRow& row)
    {
        for (std::size_t i = 0; i < row.size(); ++i)
            if (row[i] != Any && row[i] != Part(static_cast<std::int32_t>(i)))
                return false;
        return true;
    };
    const auto row = std::ranges::find_if(Blacklist, matches);
    return row == Blacklist.end() ? -1 : static_cast<std::int32_t>(row - Blacklist.begin());
}

ClanFlagVerdict ClanFlag::Judge() const
{
    if (!InRange())
        return ClanFlagVerdict::Invalid;
    if (!ContrastOk(Ground, EmblemColor))
        return ClanFlagVerdict::LowContrast;
    return BlacklistMatch() < 0 ? ClanFlagVerdict::Ok : ClanFlagVerdict::Blacklisted;
}

bool ClanFlag::EmblemOpen(std::int32_t emblem, std::int32_t chestOwned)
{
    return emblem >= 0 && emblem < static_cast<std::int32_t>(Emblems.size()) &&
           emblem - EmblemOpenCount < std::max(0, chestOwned);
}
}
