#include <gtest/gtest.h>
#include <random>

#include "Core/Meta/Save/CloudSaveRules.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Meta/Wallet/Wallet.h"
#include "Core/Meta/Wallet/WalletCodec.h"
#include "Core/Meta/Wallet/WalletSync.h"

namespace Tornik::Core::Meta
{
namespace
{
constexpr std::int64_t Hour = 3'600'000;
constexpr std::int64_t Midnight = 20'000 * WalletSync::DayMs;

TEST(Wallet, StaysWithinItsBounds)
{
    Wallet wallet(-5, Wallet::MaxBalance - 4);
    EXPECT_EQ(wallet.Coins(), 0);
    wallet.AddGems(10);
    EXPECT_EQ(wallet.Gems(), Wallet::MaxBalance);
    wallet.AddCoins(-3);
    EXPECT_TRUE(wallet.TrySpendCoins(0));
    EXPECT_FALSE(wallet.TrySpendCoins(1));
    EXPECT_FALSE(wallet.TrySpendGems(-1));
    EXPECT_EQ(wallet.Coins(), 0);
}

TEST(WalletSync, CutsLargeEarningsIntoClaims)
{
    using Amounts = std::vector<std::pair<std::int64_t, std::int64_t>>;
    struct
    {
        std::int64_t Coins, Gems;
        const char* Item;
        Amounts Claims;
    } const cases[] = {{120'000, 0, "Cap_Red", {{50'000, 0}, {50'000, 0}, {20'000, 0}}},
                       {10, 700, "", {{10, 300}, {0, 300}, {0, 100}}},
                       {-5, 0, "Cap_Red", {{0, 0}}},
                       {0, -1, "", {}}};
    for (const auto& c : cases)
    {
        MetaState state;
        EXPECT_EQ(WalletSync::Earn(state, "login", c.Coins, c.Gems, c.Item, "3.20.1"), !c.Claims.empty());
        Amounts amounts;
        for (const PendingClaim& claim : state.PendingClaims)
        {
            EXPECT_EQ(claim.Item, amounts.empty() ? c.Item : "");
            EXPECT_EQ(claim.Ref, "3.20.1");
            amounts.emplace_back(claim.Coins, claim.Gems);
        }
        EXPECT_EQ(amounts, c.Claims);
    }
    MetaState state;
    WalletSync::Earn(state, "album", 2'000'000, 0, "", "");
    ASSERT_EQ(state.PendingClaims.size(), 20u);
    EXPECT_EQ(state.PendingClaims.back().Coins, 1'050'000);
}

TEST(WalletSync, NeverUsesAClaimIdAgain)
{
    MetaState state;
    state.WalletSeq = 7;
    const std::string first = WalletSync::NextId(state);
    EXPECT_EQ(first, state.WalletStream + ":1");
    EXPECT_EQ(state.WalletStream.size(), 16u);
    EXPECT_EQ(WalletSync::NextId(state), state.WalletStream + ":2");
    for (const char* stream : {"", "abc12", "ABCDEF", "abc-def", "çabcdef"})
    {
        state.WalletStream = stream;
        EXPECT_NE(WalletSync::NextId(state), std::string(stream) + ":1") << stream;
    }
    state.WalletStream = "abc123";
    state.WalletSeq = -5;
    EXPECT_EQ(WalletSync::NextId(state), "abc123:1");
}

TEST(WalletSync, HoldsWhatTheBackendPutsOff)
{
    MetaState state;
    for (int i = 0; i < 120; ++i)
        WalletSync::Earn(state, "practice", 10, 0, "", "");
    const std::string capped = state.PendingClaims[0].Id;
    const std::string busy = state.PendingClaims[1].Id;
    const std::int64_t now = Midnight - 1;
    WalletSync::Hold(state, {{capped, "cap"}, {busy, ""}}, now);
    EXPECT_EQ(state.PendingClaims[0].HoldUntil, Midnight);
    EXPECT_EQ(state.PendingClaims[1].HoldUntil, now + 6 * Hour);
    ASSERT_EQ(WalletSync::NextBatch(state, now).size(), 50u);
    EXPECT_EQ(WalletSync::NextBatch(state, now)[0].Id, state.PendingClaims[2].Id);
    EXPECT_EQ(WalletSync::NextBatch(state, Midnight)[0].Id, capped);
    // The clock was moved back: nobody waits for days.
    EXPECT_EQ(WalletSync::NextBatch(state, now - 31 * Hour)[0].Id, capped);
}

TEST(WalletSync, ShowsTheBackendsBalancesAndAllThatIsPending)
{
    MetaState state;
    state.Coins = state.Gems = 500;
    WalletSync::Earn(state, "login", 20, 5, "Cap_Red", "");
    WalletSync::Predict(state, "race", 10, 3, Midnight, false);
    WalletSync::Reconcile(state, {.Coins = 0, .Gems = 0, .Items = {"Kite"}}, {});
    EXPECT_TRUE(WalletSync::Synced(state)) << "who has nothing was asked, too";
    EXPECT_EQ(state.Coins, 30);
    EXPECT_EQ(state.Gems, 8);
    EXPECT_EQ(state.Owned, (std::vector<std::string>{"Kite", "Cap_Red"}));
}

TEST(WalletSync, TakesBackPayoutsThatNeverCame)
{
    const std::int64_t now = Midnight;
    MetaState state;
    state.Coins = 100;
    WalletSync::Predict(state, "old", 40, 0, now - 900'000, false);
    WalletSync::Predict(state, "young", 30, 0, now - 899'999, false);
    WalletSync::Predict(state, "young", 5, 0, now, false);
    WalletSync::Predict(state, "void", 20, 0, now, false);
    WalletSync::Predict(state, "paid", 10, 0, now, false);
    WalletSync::Predict(state, "nothing", 0, 0, now, false);
    WalletSync::Predict(state, "cup", 0, 0, now, true);
    EXPECT_EQ(state.PendingLeagues.size(), 5u);
    EXPECT_TRUE(WalletSync::ResolveLeague(state, {{"void", false}, {"paid", true}, {"cup", true}}, now));
    EXPECT_EQ(state.Coins, 40);
    ASSERT_EQ(state.PendingLeagues.size(), 1u);
    EXPECT_EQ(state.PendingLeagues[0].Coins, 35);
    EXPECT_FALSE(WalletSync::ResolveLeague(state, {}, now));
}

TEST(WalletCodec, WritesAndReadsTheBackendsMessages)
{
    const PendingClaim claims[] = {{"abcdef:1", "pass", "", 0, 300, 0, "3.5"},
                                   {"abcdef:2", "login", "Medal_Snow", 0, 0, 0, ""}};
    EXPECT_EQ(
        WalletCodec::ClaimsJson(claims),
        R"({"claims":[{"id":"abcdef:1","kind":"pass","gems":300,"ref":"3.5"},{"id":"abcdef:2","kind":"login","item":"Medal_Snow"}]})");
    EXPECT_EQ(WalletCodec::ClaimsJson({}), R"({"claims":[]})");

    MetaState state;
    state.Coins = 70;
    state.Owned = {"Cap_Red", "Medal_Snow"};
    state.UnlockedCharacters = 1 << 8;
    WalletSync::Earn(state, "login", 20, 0, "Medal_Snow", "");
    EXPECT_EQ(WalletCodec::AdoptJson(state), R"({"coins":50,"gems":0,"chars":256,"items":["Cap_Red"]})");

    const ClaimReply reply = WalletCodec::ParseClaimReply(
        R"({"results":[{"id":"a","ok":true},{"id":"b","why":"dup"},{"id":"c","why":"rank"},{"id":"d","ok":1},{"ok":true},7],)"
        R"("state":{"coins":"many","items":[3,"","A","B"],"chars":4294967312,"adopted":true}})");
    EXPECT_EQ(reply.Resolved, (std::set<std::string>{"a", "b", "c"}));
    EXPECT_EQ(reply.Refused, std::vector<std::string>{"c rank"});
    EXPECT_EQ(reply.Held, (std::map<std::string, std::string>{{"d", ""}}));
    EXPECT_EQ(reply.State, (WalletState{.Items = {"A", "B"}, .Chars = 16, .Adopted = true}));

    EXPECT_FALSE(WalletCodec::ParseState(R"({"gems":3})"));
    EXPECT_TRUE(WalletCodec::ParseClaimReply(R"({"results":3,"state":{"coins":1}})").State);
    EXPECT_EQ(WalletCodec::ParseBuyReply(R"({"ok":false,"why":"funds"})").Why, "funds");
    EXPECT_FALSE(WalletCodec::ParseBuyReply("[").Ok);
}

// A backend that pays each claim once and owns the money. Whatever it decides about a claim, it decides for good.
class Backend
{
public:
    WalletState Wallet;
    std::int64_t Owed = 0;                      // what it should hold, counted by the events themselves
    std::map<std::string, std::string> Decided; // claim to reason; empty for a paid one
    std::map<std::string, bool> Races;

    void Adopt(const std::string& body)
    {
        if (Wallet.Adopted)
            return;
        Wallet.Adopted = true;
        Wallet.Coins = MiniJson::Num(MiniJson::Parse(body), "coins", 0);
    }

    std::string Claim(const std::string& body, std::mt19937& random)
    {
        std::string results;
        const MiniJson::Value request = MiniJson::Parse(body);
        for (const MiniJson::Value& claim : request["claims"].Items())
        {
            const std::string id = MiniJson::Str(claim, "id");
            std::string why = "dup";
            if (!Decided.contains(id))
            {
                why = std::array{"", "", "", "", "cap", "busy", "amount"}[random() % 7];
                if (why != "cap" && why != "busy")
                    Decided[id] = why;
                if (why.empty())
                    Wallet.Coins += MiniJson::Num(claim, "coins", 0);
            }
            results += (results.empty() ? "{\"id\":" : ",{\"id\":") + MiniJson::Quote(id) +
                       ",\"ok\":" + (why.empty() ? "true" : "false") + ",\"why\":" + MiniJson::Quote(why) + "}";
        }
        return "{\"results\":[" + results + "],\"state\":{\"coins\":" + std::to_string(Wallet.Coins) +
               ",\"adopted\":true}}";
    }
};

// The device's side, as the wallet service drives it. Requests and answers get lost as often as `lossPercent` says.
class Device
{
public:
    Device(Backend& backend, std::mt19937& random) : _backend(backend), _random(random)
    {
        State.Coins = 5'000; // from before there was a backend
    }

    MetaState State;
    std::int64_t Now = Midnight;
    std::map<std::string, std::int64_t> Earned; // by claim
    unsigned LossPercent = 40;

    void Earn()
    {
        const std::int64_t coins = _random() % 3 == 0 ? 70'000 : 25;
        State.Coins += coins;
        const std::size_t before = State.PendingClaims.size();
        WalletSync::Earn(State, "practice", coins, 0, "", "");
        for (std::size_t i = before; i < State.PendingClaims.size(); ++i)
            EXPECT_TRUE(Earned.emplace(State.PendingClaims[i].Id, State.PendingClaims[i].Coins).second)
                << "an id came again";
    }

    void Race()
    {
        if (!_backend.Wallet.Adopted)
            return;
        const std::string race = "race" + std::to_string(_backend.Races.size());
        const bool paid = _random() % 4 != 0;
        _backend.Races[race] = paid;
        _backend.Wallet.Coins += paid ? 18 : 0;
        _backend.Owed += paid ? 18 : 0;
        State.Coins += 18;
        WalletSync::Predict(State, race, 18, 0, Now, false);
    }

    void Buy()
    {
        if (!WalletSync::Synced(State) || Lost())
            return;
        if (_backend.Wallet.Coins >= 300)
        {
            _backend.Wallet.Coins -= 300;
            _backend.Owed -= 300;
        }
        if (!Lost())
            WalletSync::Reconcile(State, _backend.Wallet, {});
    }

    void Replace(MetaState incoming)
    {
        CloudSaveRules::CopyDeviceLocal(State, incoming);
        WalletSync::MergeReplaced(State, incoming);
        State = std::move(incoming);
    }

    void Sync()
    {
        if (Lost() || Lost())
            return;
        WalletSync::ResolveLeague(State, _backend.Races, Now);
        if (!_backend.Wallet.Adopted)
        {
            if (Lost())
                return;
            _backend.Adopt(WalletCodec::AdoptJson(State));
            if (Lost())
                return;
        }
        WalletSync::Reconcile(State, _backend.Wallet, {});
        for (int round = 0; round < 10 && WalletSync::HasSendable(State, Now); ++round)
        {
            if (Lost())
                return;
            const ClaimReply reply = WalletCodec::ParseClaimReply(
                _backend.Claim(WalletCodec::ClaimsJson(WalletSync::NextBatch(State, Now)), _random));
            if (Lost())
                return;
            for (unsigned times = 1 + _random() % 2; times > 0; --times)
            {
                WalletSync::Hold(State, reply.Held, Now);
                WalletSync::Reconcile(State, *reply.State, reply.Resolved);
            }
        }
    }

private:
    bool Lost() { return _random() % 100 < LossPercent; }

    Backend& _backend;
    std::mt19937& _random;
};

TEST(WalletSync, SettlesOnWhatTheBackendHolds)
{
    for (unsigned seed = 0; seed < 200; ++seed)
    {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        Backend backend;
        Device device(backend, random);
        MetaState cloud = device.State;
        for (int step = 0; step < 150; ++step)
        {
            device.Now += static_cast<std::int64_t>(random() % (2 * Hour));
            switch (random() % 8)
            {
            case 0:
                device.Race();
                break;
            case 1:
                device.Buy();
                break;
            case 2:
                cloud = device.State;
                break;
            case 3:
                device.Replace(cloud);
                break;
            case 4:
            case 5:
                device.Earn();
                break;
            default:
                device.Sync();
                break;
            }
        }
        device.LossPercent = 0;
        for (int day = 0; day < 60 && (day == 0 || !device.State.PendingClaims.empty());
             ++day, device.Now += WalletSync::DayMs)
            device.Sync();

        EXPECT_TRUE(device.State.PendingClaims.empty());
        EXPECT_TRUE(device.State.PendingLeagues.empty());
        std::int64_t owed = backend.Owed + 5'000;
        for (const auto& [id, coins] : device.Earned)
        {
            ASSERT_TRUE(backend.Decided.contains(id)) << "a claim was lost";
            owed += backend.Decided[id].empty() ? coins : 0;
        }
        EXPECT_EQ(backend.Wallet.Coins, owed);
        EXPECT_EQ(device.State.Coins, backend.Wallet.Coins);
    }
}
}
}
