/*
 * Shows the reward wheel, home's chips, the daily gifts, an ad, the crown shop and the songs, each
 * as a command whose words choose the variant. Most handlers start from SamplePlayer, which
 * replaces the saved state, so what a variant needs is written after it. Made-up services go into
 * ServiceLocator before the sheet opens. The wheel and the crown shop share SampleWallet, which
 * answers by the command's words; a turned wheel changes the same SaveService::State() that the
 * handler has prepared.
 */
#include "Trials/Previews/RewardsTrial.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "Core/Meta/Season/DailyLogin.h"
#include "Core/Meta/Shop/Cosmetics.h"
#include "Core/Meta/Shop/RewardWheel.h"
#include "Core/Meta/Wallet/Vault.h"
#include "Engine/Waits.h"
#include "Kit/Texts/WheelText.h"
#include "Services/Ads/ITestAdOverlay.h"
#include "Services/Backend/LocalWalletService.h"
#include "Services/Cosmetics/CosmeticCatalog.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SampleAds.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/TraxSheet.h"
#include "UI/Rewards/DailySheet.h"
#include "UI/Rewards/WheelSheet.h"
#include "UI/Shop/CrownShopSheet.h"

namespace Tornik::UI
{
using namespace Core::Meta;
using namespace Services::Backend;
using Services::SaveService;
using Services::ServiceLocator;

namespace
{
constexpr double AnswerSeconds = 0.9;

// Always the same one.
std::string RareItem()
{
    // The smallest id wins, so the catalog's order doesn't matter. Without a rare item that has an
    // icon, the result is empty.
    std::string first;
    for (const auto& item : Services::CosmeticCatalog::OfTheGame().Items())
        if (item.Rarity == CosmeticRarity::Rare && !item.Icon.empty() && (first.empty() || item.Id < first))
            first = item.Id;
    return first;
}

// Opens wheels and fills the crown shop's shelf, as the words want them.
class SampleWallet final : public LocalWalletService
{
public:
    explicit SampleWallet(Words words) : _words(std::move(words)) {}

    void OpenWheel(PendingWheel wheel,
                   std::function<void(WheelOpenStatus, std::optional<WheelOpenReply>)> done) override
    {
        // The wheel and the callback move into the closure, since it may run after this call has
        // returned. It also holds this, so the wallet has to be there until then.
        const auto answer = [this, wheel = std::move(wheel), done = std::move(done)]
        {
            // Offline never reaches Open, so the wheel stays in the save and nothing is paid.
            if (_words.Has("offline"))
                done(WheelOpenStatus::Offline, {});
            else
                done(WheelOpenStatus::Ok, Open(wheel));
        };
        // With "quick" the callback runs before OpenWheel returns.
        if (_words.Has("quick"))
            answer();
        else
            RealSeconds(AnswerSeconds, _waits).Then(answer);
    }

    void CrownShop(std::function<void(std::optional<CrownShopView>)> done) override
    {
        CrownShopView shelf;
        shelf.Week = 2968;
        shelf.Featured = "Cap_Red~kor";
        const auto add = [&shelf](std::string_view id, std::int32_t price, std::int32_t week, std::string_view kind) {
            shelf.Items.push_back({std::string(id), std::string(kind), price, week});
        };
        add(shelf.Featured, 120, 2968, CrownShopItem::Color);
        add("Cap_Red~mercan", 120, 2967, CrownShopItem::Color);
        add(Vault::CupItems.front(), 400, 2967, CrownShopItem::Cup);
        // Only the first entry names std::pair: the list's type is deduced from it, and the others
        // are converted to that.
        for (const auto& [id, price] : {std::pair{"Lei_Flower~mercan", 120},
                                        {"Beanie_Red~cini", 180},
                                        {"Propeller_Cap~buz", 180},
                                        {"Sunglasses_Ink~yildiz", 250},
                                        {"Bandana_Red~cam", 120},
                                        {"Viking_Steel~kor", 250},
                                        {"Cowboy_Brown~cam", 180},
                                        {"Scarf_Red~cini", 180},
                                        {"Tie_Blue~kor", 180},
                                        {"Wings_Angel~yildiz", 320},
                                        {"Guitar_Wood~kor", 250},
                                        {"Jetpack_Red~buz", 320}})
            add(id, price, 2960, CrownShopItem::Color);
        done(std::move(shelf));
    }

private:
    WheelOpenReply Open(const PendingWheel& wheel) const
    {
        // This is the live save: the wheel leaves it here, and the winnings are added below.
        // `wheel` is the closure's own copy, which the erasing doesn't touch.
        auto& state = SaveService::State();
        std::erase_if(state.Wheels, [&](const PendingWheel& each) { return each.Id == wheel.Id; });
        WheelOpenReply reply;
        reply.Tier = wheel.Tier;
        reply.Slices = RewardWheel::SlicesOf(state.WheelSlices, wheel.Tier);
        // A duplicate lands on an item's slice as well, and turns into crowns only further down.
        const bool isItem = _words.Has("item") || _words.Has("dup");
        // The first slice that fits. Coins have to be 1000 or more: 999 is passed over.
        auto won = std::ranges::find_if(reply.Slices,
                                        [isItem](const WheelSlice& slice) {
                                            return isItem ? slice.Kind == RewardWheel::Cosmetic
                                                          : slice.Kind == RewardWheel::Coins && slice.Amount > 999;
                                        });
        if (won == reply.Slices.end()) // lesser wheels have none
            won = reply.Slices.begin();
        reply.Reward = {.Slice = static_cast<std::int32_t>(won - reply.Slices.begin()),
                        .Amount = won->Amount,
                        .Kind = won->Kind,
                        .Item = isItem ? RareItem() : std::string()};
        // The same slice, but 30 crowns and no item. As "dup" also sets isItem, they are added to
        // Crowns: the sample player's 75 become 105.
        if (_words.Has("dup"))
            reply.Reward = {reply.Reward.Slice, 30, std::string(RewardWheel::Crowns), {}, true};
        (isItem ? state.Crowns : state.Coins) += reply.Reward.Amount;
        return reply;
    }

    Words _words;
    WaitOwner _waits;
};

// ---- The wheel

// The week's stars say which wheel is the next one.
void SetStars(MetaState& state, std::int32_t stars, std::int32_t wheelsWon)
{
    state.LeagueStars = stars;
    state.LeagueStarClaimed = wheelsWon;
}

void ShowWheel(MenuContext& menu, const Words& words)
{
    auto& state = SamplePlayer(menu);
    state.WheelSlices = WheelText::PreviewTables();
    ServiceLocator::Register<IWalletService>(std::make_shared<SampleWallet>(words));
    // "next" has 12 stars and no wheel won, all else 34 and 3. Of the words below the first that
    // fits decides, so "locked" beats "legend"; "next" and "done" add no wheel.
    words.Has("next") ? SetStars(state, 12, 0) : SetStars(state, 34, 3);
    if (words.Has("locked"))
        state.RacesPlayed = 1;
    else if (words.Has("legend"))
        state.Wheels = {{"wheel-2", "elite", "2", 3, 2}};
    else if (!words.Has("next") && !words.Has("done"))
        state.Wheels = {{"wheel-1", "star30", "2965", words.Has("dup") ? 1 : 2, 1},
                        {"wheel-2", "elite", "2", 3, 2},
                        {"wheel-3", "cup", "1", 1, 3}};
    state.ReduceMotion = state.ReduceMotion || words.Has("quick"); // which stops at once
    menu.Nav.Get<WheelSheet>()->OpenOrOutlook();
}

// What home shows of it, and of the daily gifts.
void ShowChips(MenuContext& menu, const Words& words)
{
    auto& state = SamplePlayer(menu);
    state.WheelSlices = WheelText::PreviewTables();
    // Without a word two wheels and all the gifts wait. "stars" and "week" leave neither, and
    // differ in the stars: 12 with none claimed, or 34 with 3.
    const bool isWaiting = !words.Has("stars") && !words.Has("week");
    words.Has("stars") ? SetStars(state, 12, 0) : SetStars(state, 34, 3);
    if (isWaiting)
        state.Wheels = {{"wheel-1", "star30", "2965", 2, 1}, {"wheel-3", "cup", "1", 1, 3}};
    state.CalGot = isWaiting ? 0 : DailyLogin::All;
    // SamplePlayer refreshed home before the wheels, stars and gifts were changed, so both chips
    // have to be drawn anew.
    menu.Home->RefreshWheelChip();
    menu.Home->RefreshDailyChip();
}

// ---- Gifts and ads

void ShowGifts(MenuContext& menu, const Words& words)
{
    // The season's day, which the clock is set to. "last" beats "many".
    auto& state = SamplePlayer(menu, words.Has("last") ? DailyLogin::Gifts : words.Has("many") ? 21 : 12);
    // One bit for each gift, the lowest for the first: bit 5 is the only gap among bits 0 to 8. It
    // replaces what the login sync in SamplePlayer left.
    state.CalGot = 0b1'1101'1111; // the first nine but the sixth
    if (words.Has("taken"))
        state.CalGot |= DailyLogin::Bit(11) | DailyLogin::Bit(12);
    // With "watched" the ads stay available but none is left, so CanWatch says no.
    if (words.Has("road"))
        ServiceLocator::Register<Services::IAdsService>(std::make_shared<SampleAds>(words.Has("watched") ? 0 : 3));
    menu.Nav.Get<DailySheet>()->Open();
}

void ShowAd(MenuContext&, const Words&)
{
    ServiceLocator::Get<Services::ITestAdOverlay>().Play(AdKind::Road, [](bool) {});
}

// ---- What crowns buy, and the songs

void ShowCrowns(MenuContext& menu, const Words& words)
{
    auto& state = SamplePlayer(menu);
    // 420 pays for the dearest thing on the shelf, the cup at 400, and leaves 20. One of the
    // shelf's colours is granted in any case, so that something owned is among them.
    state.Crowns = words.Has("rich") ? 765'432 : 420;
    Cosmetics::Grant(state, "Lei_Flower~mercan");
    if (words.Has("owned"))
        Cosmetics::Grant(state, "Cap_Red~kor");
    ServiceLocator::Register<IWalletService>(std::make_shared<SampleWallet>(words));
    menu.Nav.Get<CrownShopSheet>()->Open();
}

void ShowMusic(MenuContext& menu, const Words& words)
{
    // No sample player here: the sheet opens on the save as it is. The tab is changed after
    // opening.
    auto& music = *menu.Nav.Get<TraxSheet>();
    music.Open();
    if (words.Has("race"))
        music.ShowTab(Services::Audio::TraxList::Race);
}
}

CommandList RewardsTrial::Commands()
{
    return {
        Shows("wheel [legend|next|done|locked item|dup|offline quick]",
              "the wheel: one that is to be turned, or what brings the next; what it gives, and whether at once",
              ShowWheel),
        Shows("chips [stars|week]", "home, with what waits there each day, or how long until something does",
              ShowChips),
        Shows("gifts [road watched|taken|many|last]", "the daily gifts", ShowGifts),
        Shows("ad", "an advertisement of the game's own", ShowAd),
        Shows("crowns [owned|rich]", "the crown shop", ShowCrowns),
        Shows("music [race]", "the songs", ShowMusic),
    };
}
}
