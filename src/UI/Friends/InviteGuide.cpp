#include "UI/Friends/InviteGuide.h"

#include <array>
#include <functional>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Wallet/InviteRewards.h"
#include "Engine/Ui/Image.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"

namespace Tornik::UI::InviteGuide
{
using Core::Social::InviteNext;
namespace Progress = Core::Social::InviteProgress;
namespace Rewards = Core::Meta::InviteRewards;

namespace
{
struct Words
{
    std::string_view Name;
    std::string_view Line;
};
constexpr std::array<Words, Rewards::Ladder.size()> Steps = {{
    {"Davetçi Dansı", "Yarışı bitirince yaptığın kutlama hareketi."},
    {"Yol Deseni", "Bütün araçlarında kullanabileceğin özel desen."},
    {"Yol Tabelası", "Karakterinin sırtında taşıdığı tabela kostümü."},
    {"Yol Açan", "Yol Açan unvanı ve profilinde altın çerçeve."},
}};

const Core::Meta::LiveConfig& Config()
{
    return Services::LiveConfigService::Config();
}

using Fill = std::function<void(Ui::Element&)>;

Fill Coins(std::int32_t coins)
{
    if (coins < 1)
        return {};
    return [coins](Ui::Element& cell)
    {
        auto* const amount = Kit::Box(cell, "inv__tcoin");
        Kit::Box(*amount, "inv__coin inv__coin--sm");
        Kit::Number(*amount, std::to_string(coins), "inv__tcoin-text");
    };
}

void AddCell(Ui::Element& row, const Fill& fill)
{
    auto* const cell = Kit::Box(row, "inv__tcell");
    if (fill)
        fill(*cell);
    else
        Kit::Text(*cell, "–", "inv__tdash", true);
}
}

std::string Name(std::size_t step)
{
    return L::T(Steps[step].Name);
}
std::string Line(std::size_t step)
{
    return L::T(Steps[step].Line);
}
std::string Story(std::size_t step)
{
    return Name(step) + ": " + Line(step) + " " + L::F("{0}. arkadaşta açılır.", Rewards::Ladder[step].Brought);
}

Ui::Element* AddArt(Ui::Element& in, std::size_t step, bool isDone)
{
    constexpr std::array<std::string_view, Steps.size()> Pictures = {"cheer", "pattern", "costume", "medal"};
    auto* const art = Kit::Box(in, "inv__art inv__art--" + std::string(Pictures[step]));
    if (Rewards::Ladder[step].Item == Rewards::Costume)
    {
        const auto* const costume = Services::CosmeticCatalog::OfTheGame().Get(Rewards::Costume);
        if (costume && !costume->Icon.empty())
            art->Set(&Ui::Style::BackgroundImage, Ui::Image::Find(costume->Icon));
    }
    else if (Rewards::Ladder[step].Item == Rewards::Title)
        isDone ? Medallion::Build(*art, Rewards::TitleBadge, "sm") : Medallion::Locked(*art, Rewards::TitleBadge, "sm");
    return art;
}

void AddNumber(Ui::Element& in, std::size_t step)
{
    Kit::Number(*Kit::Box(in, "inv__step-num"), std::to_string(Rewards::Ladder[step].Brought), "inv__step-num-text");
}

void FillTable(Ui::Element& table, Heads heads, bool hasNotes)
{
    table.Clear();
    auto* const head = Kit::Box(table, "inv__trow inv__trow--head");
    Kit::Text(*head, L::T("Adım"), "inv__th inv__tstep", true);
    Kit::Text(*head, L::T(heads.Inviter), "inv__th inv__tcell", true);
    Kit::Text(*head, L::T(heads.Guest), "inv__th inv__tcell", true);

    const Fill mate = [size = hasNotes ? "sm" : "xs"](Ui::Element& cell)
    { Medallion::Build(cell, Rewards::PalBadge, size); };
    const struct
    {
        std::string_view Step;
        std::string_view Note;
        Fill Inviter;
        Fill Guest;
    } rows[] = {
        {"Kod girilince", {}, {}, Coins(Config().InviteGiftCoins)},
        {"İlk yarışta", {}, Coins(Config().InviteFirstCoins), {}},
        {"10. yarışta", "merdivende bir basamak", Coins(Config().InviteTenCoins), Coins(Config().InviteTenGuestCoins)},
        {"Birlikte 3 yarışta", "Yol Arkadaşı rozeti", mate, mate},
    };
    for (const auto& [step, note, inviter, guest] : rows)
    {
        auto* const row = Kit::Box(table, "inv__trow");
        auto* const words = Kit::Box(*row, "inv__tstep");
        Kit::Text(*words, L::T(step), "inv__tstep-title", true);
        if (hasNotes && !note.empty())
            Kit::Text(*words, L::T(note), "inv__tstep-sub");
        AddCell(*row, inviter);
        AddCell(*row, guest);
    }
    table.Child(table.Count() - 1)->AddClass("inv__trow--end");
}

std::string NextOf(const Core::Social::InviteRow& friendBrought)
{
    switch (Progress::NextFor(friendBrought))
    {
    case InviteNext::FirstRace:
        return L::F("Sıradaki: ilk yarışında {0} coin", Config().InviteFirstCoins);
    case InviteNext::TenthRace:
        return L::F("Sıradaki: 10. yarışında {0} coin", Config().InviteTenCoins);
    case InviteNext::Ladder:
        return L::T("Sıradaki: 10. yarışında merdivende bir basamak");
    case InviteNext::Pal:
        return L::T("Sıradaki: birlikte 3 yarışta Yol Arkadaşı");
    case InviteNext::None:
        break;
    }
    return {};
}

std::string NextOfGuest(const Core::Social::InviteState& state)
{
    switch (Progress::GuestNext(state))
    {
    case InviteNext::Pal:
        return L::T("Sıradaki ödülün: birlikte 3 yarışta Yol Arkadaşı");
    case InviteNext::TenthRace:
        return L::F("Sıradaki ödülün: 10. yarışında {0} coin", Config().InviteTenGuestCoins);
    default:
        return L::T("Davet ödüllerinin hepsini aldın.");
    }
}
}
