#include "Kit/Medallion.h"

#include <algorithm>
#include <array>

#include "Base/Format.h"
#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/Texts/LeagueText.h"

namespace Tornik::UI::Medallion
{
using Core::Meta::BadgeKind;
namespace ProfileBadges = Core::Meta::ProfileBadges;

namespace
{
Look LockLook(std::string icon)
{
    return {MedalTier::Silver, "lock", std::move(icon)};
}
}

MedalTier LeagueTier(std::int32_t league)
{
    constexpr std::array<MedalTier, 6> Tiers = {MedalTier::Bronze, MedalTier::Bronze, MedalTier::Silver,
                                                MedalTier::Gold,   MedalTier::Violet, MedalTier::Violet};
    static_assert(Tiers.size() == Core::Net::Rating::LeagueCount);
    return Tiers[static_cast<std::size_t>(LeagueText::Clamp(league))];
}

MedalTier StepTier(std::span<const std::int32_t> steps, std::int32_t value)
{
    const auto place = std::ranges::find(steps, value) - steps.begin();
    return place == 0 || place == std::ssize(steps) ? MedalTier::Bronze
           : place == 1                             ? MedalTier::Silver
                                                    : MedalTier::Gold;
}

Look LookOf(std::string_view badgeId)
{
    const auto [kind, n, m] = ProfileBadges::Parse(badgeId);
    const auto world = [n = n] { return "w" + std::to_string(std::max(n, 0)); };
    switch (kind)
    {
    case BadgeKind::SeasonLeague:
        return {LeagueTier(m), "league", LeagueText::Emblem(m)};
    case BadgeKind::WorldStars:
        return {MedalTier::Gold, world(), "medal__icon--star"};
    case BadgeKind::WorldTrophy:
        return {MedalTier::Gold, world(), "medal__icon--trophy"};
    case BadgeKind::FriendlyCups:
        return {StepTier(ProfileBadges::FriendlyCupSteps, n), "friendly", "medal__icon--friendly"};
    case BadgeKind::Wins:
        return {StepTier(ProfileBadges::WinSteps, n), "ink", "medal__icon--flag"};
    case BadgeKind::Elite:
        return {MedalTier::Violet, "elite", "medal__icon--laurel", m >= 1 ? std::to_string(m) : ""};
    case BadgeKind::CupPodium:
        return {m < 2 ? MedalTier::Gold : m == 2 ? MedalTier::Silver : MedalTier::Bronze, "cup", "medal__icon--medal"};
    case BadgeKind::SeasonPass:
        return {MedalTier::Bronze, "pass", "medal__icon--pass"};
    case BadgeKind::Camp:
        return {MedalTier::Bronze, "ink", "medal__icon--flag"};
    case BadgeKind::SeasonPremium:
        return {MedalTier::Gold, "pass", "medal__icon--pass"};
    case BadgeKind::Founder:
        return {MedalTier::Gold, "founder", "medal__icon--founder"};
    case BadgeKind::Invite:
        return {n == 10 ? MedalTier::Gold : MedalTier::Silver, "invite", "medal__icon--signpost"};
    case BadgeKind::Unknown:
        break;
    }
    return LockLook("medal__icon--lock");
}

Ui::Element* Build(Ui::Element& in, const Look& look, std::string_view size, bool locked)
{
    constexpr std::array<std::string_view, 4> Tiers = {"bronze", "silver", "gold", "violet"};
    const auto add = [](Ui::Element& to, std::string_view name, std::string_view variant)
    {
        auto* const box = Kit::Box(to, name);
        box->AddClass(Format("{0}--{1}", name, variant));
        return box;
    };
    auto* const medal = add(in, "medal", size);
    medal->SetClass("medal--locked", locked);
    auto* const disc = add(*medal, "medal__disc", look.Disc);
    if (!look.Number.empty())
        Kit::Number(*disc, look.Number, "medal__num fit-ignore");
    auto* const icon = Kit::Box(*medal, "medal__icon");
    icon->AddClass(look.Icon);
    icon->SetClass("medal__icon--emblem", look.Icon.starts_with("icon--league-"));
    add(*medal, "medal__rim", Tiers[static_cast<std::size_t>(look.Tier)]);
    return medal;
}

Ui::Element* Build(Ui::Element& in, std::string_view badgeId, std::string_view size)
{
    return Build(in, LookOf(badgeId), size);
}

Ui::Element* Locked(Ui::Element& in, std::string_view size)
{
    return Build(in, LockLook("medal__icon--lock"), size, true);
}

Ui::Element* Locked(Ui::Element& in, std::string_view badgeId, std::string_view size)
{
    auto* const medal = Build(in, LockLook(LookOf(badgeId).Icon), size, true);
    Kit::Box(*medal, "medal__lock");
    return medal;
}
}
