#include "Base/Dates.h"
#include "Core/Meta/Wallet/WalletSync.h"
#include "Engine/Scene/Scene.h"
#include "Services/Backend/NakamaFriendsService.h"
#include "Services/Backend/NakamaInviteService.h"
#include "Services/Backend/NakamaNickRegistry.h"
#include "Services/Backend/NakamaReferralService.h"
#include "Services/Backend/ScriptedBackend.h"
#include "Services/PlayerSettings.h"
#include "Services/SceneFlow.h"
#include "Services/ServicesTest.h"

namespace Tornik::Services::Backend
{
namespace
{
using Core::Social::InviteWhy;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class SocialTest : public Tests::ServicesTest
{
protected:
    const std::shared_ptr<Tests::ScriptedBackend> Backend = std::make_shared<Tests::ScriptedBackend>();
    const std::shared_ptr<NakamaFriendsService> Friends = std::make_shared<NakamaFriendsService>(Backend);
};

class InviteServiceTest : public SocialTest
{
protected:
    static constexpr std::int64_t ServerNow = 5000;

    void Arrive(std::string id, std::int64_t expires, std::int32_t code = 102, const std::string& from = "a")
    {
        Invites->Handle({std::move(id), code, "a",
                         R"({"from":")" + from +
                             R"(","room":"01234567-89ab-cdef-0123-456789abcdef.n1",)"
                             R"("inv":"01234567-89ab-cdef-0123-456789abcdef","exp":)" +
                             std::to_string(expires) + "}"},
                        ServerNow * 1000);
    }

    const std::shared_ptr<NakamaInviteService> Invites = std::make_shared<NakamaInviteService>(Backend, Friends);
};

TEST_F(InviteServiceTest, KeepsTheLifeThatAnInvitationHasLeft)
{
    std::vector<RaceInviteRef> received;
    const Subscription heard =
        Invites->Received().Subscribe([&](const RaceInviteRef& invite) { received.push_back(invite); });
    const auto secondsLeft = [&](std::int64_t expiresIn)
    {
        received.clear();
        Arrive("n" + std::to_string(expiresIn), ServerNow + expiresIn);
        return received.empty() ? -1 : received.front()->SentUnix + 60 - Dates::NowMs() / 1000;
    };
    EXPECT_NEAR(static_cast<double>(secondsLeft(45)), 45, 1);
    EXPECT_NEAR(static_cast<double>(secondsLeft(90)), 60, 1);
    EXPECT_NEAR(static_cast<double>(secondsLeft(-20)), 0, 1);
    EXPECT_EQ(secondsLeft(-31), -1);
    EXPECT_EQ(secondsLeft(45), -1) << "it came again";

    received.clear();
    Arrive("old", ServerNow + 45, 100);
    Arrive("forged", ServerNow + 45, 102, "b");
    EXPECT_THAT(received, IsEmpty());
    Arrive("unknown sender", ServerNow + 45);
    EXPECT_EQ(received.at(0)->FromNick, "?");
}

TEST_F(InviteServiceTest, WaitsForAScreenThatListens)
{
    Backend->Answers["friends"] =
        Backend->Answer(R"({"friends":[{"card":{"id":"a","nick":"Ali","element":4},"state":1}]})");
    Friends->Refresh();
    Frames(3);
    Arrive("n", ServerNow + 45);
    const RaceInviteRef pending = Invites->TakePending();
    ASSERT_TRUE(pending);
    EXPECT_EQ(pending->FromNick + std::to_string(pending->FromElement), "Ali4");
    EXPECT_FALSE(Invites->TakePending());
    Arrive("m", ServerNow + 45);
    Backend->SignInAs("other");
    EXPECT_FALSE(Invites->TakePending()) << "it was another player's";
}

TEST_F(InviteServiceTest, SaysWhetherItWasSent)
{
    std::string results;
    for (const auto& answer : {Backend->Answer(R"({"ok":true})"), Backend->Answer(R"({"ok":false,"reason":"full"})"),
                               Backend->Answer("nonsense"), Backend->Refusal(404), Tests::ScriptedBackend::CallReply{}})
    {
        Backend->Answers["room_invite"] = answer;
        Invites->Send("a", "room", [&](bool isSent) { results += isSent ? "y" : "n"; });
        Frames(3);
    }
    EXPECT_EQ(results, "ynnnn");
    EXPECT_EQ(Backend->Count("friends"), 3) << "whoever refuses may be a friend no more";
}

class NickRegistryTest : public SocialTest
{
protected:
    void Answer(std::string_view id, std::string_view result)
    {
        Backend->Answers[std::string(id)] = Backend->Answer(R"({"result":")" + std::string(result) + "\"}");
    }
    void Choose(std::string nick, NickCheck result) { Registry->Commit(std::move(nick), result); }
    static Core::Meta::MetaState& State() { return SaveService::State(); }

    const std::shared_ptr<NakamaNickRegistry> Registry = std::make_shared<NakamaNickRegistry>(Backend);
};

TEST_F(NickRegistryTest, AsksOnlyForNamesThatCanBeReserved)
{
    const auto check = [&](const std::string& nick)
    {
        const Task<NickCheck> task = Registry->Check(nick);
        Frames(3);
        return task.Result();
    };
    EXPECT_EQ(check("Ali"), NickCheck::Unknown);
    for (const auto& [result, expected] : {std::pair("available", NickCheck::Available),
                                           {"mine", NickCheck::Available},
                                           {"taken", NickCheck::Taken},
                                           {"later", NickCheck::Unknown}})
    {
        Answer("nick_check", result);
        EXPECT_EQ(check("Ali"), expected) << result;
    }
    EXPECT_EQ(Backend->Calls.back(), R"(nick_check {"nick":"Ali"})");
    Backend->Calls.clear();
    EXPECT_EQ(check("café"), NickCheck::Unknown);
    EXPECT_THAT(Backend->Calls, IsEmpty());
}

TEST_F(NickRegistryTest, ReservesLaterWhatWasChosenOffline)
{
    const auto sync = [&]
    {
        Registry->SyncPending().Forget();
        Frames(3);
        return Backend->Count("nick_claim");
    };
    Choose("Işık Ali", NickCheck::Unknown);
    EXPECT_TRUE(State().NickUnverified && State().NickKey.empty());
    EXPECT_EQ(sync(), 1);
    EXPECT_EQ(sync(), 1) << "not again for ten minutes";
    Registry->RetrySoon();
    Answer("nick_claim", "ok");
    EXPECT_EQ(sync(), 2);
    EXPECT_FALSE(State().NickUnverified);
    EXPECT_EQ(State().NickKey, "işik_ali");
    EXPECT_EQ(sync(), 2);

    std::string lost;
    const Subscription taken = Registry->Taken().Subscribe([&](const std::string& nick) { lost = nick; });
    Choose("Veli", NickCheck::Unknown);
    Answer("nick_claim", "taken");
    EXPECT_EQ(sync(), 3);
    EXPECT_TRUE(State().NickConflict);
    EXPECT_EQ(lost, "Veli");
    Choose("Deli", NickCheck::Available);
    EXPECT_FALSE(State().NickConflict || State().NickUnverified);
}

TEST_F(NickRegistryTest, AnAnswerCountsOnlyForTheNameItWasAskedFor)
{
    Choose("Veli", NickCheck::Unknown);
    Answer("nick_claim", "taken");
    Backend->IsHolding = true;
    Registry->SyncPending().Forget();
    Choose("Deli", NickCheck::Available);
    Backend->Release();
    Frames(3);
    EXPECT_FALSE(State().NickConflict);

    // Nor for another player.
    Answer("nick_check", "taken");
    Backend->IsHolding = true;
    Registry->EnsureClaimed().Forget();
    Backend->SignInAs("other");
    Backend->Release();
    Frames(3);
    EXPECT_FALSE(State().NickConflict);
    Registry->EnsureClaimed().Forget();
    Frames(3);
    EXPECT_TRUE(State().NickConflict);
}

struct Wallet final : IWalletService
{
    void Sync() override { ++Syncs; }
    void BuyItem(Core::Meta::CosmeticItem, bool, Bought) override {}
    void BuySet(std::int32_t, Bought) override {}
    void BuyColor(Core::Meta::CosmeticItem, std::int32_t, Bought) override {}
    void BuyCharacter(std::int32_t, Bought) override {}
    void BuyCrown(std::string, Bought) override {}
    void BuyPassTier(std::int32_t, std::int32_t, std::function<void(BuyResult, std::int32_t)>) override {}
    void PassTiersBought(std::int32_t, std::function<void(std::int32_t)>) override {}
    void ShopToday(std::function<void(std::optional<Core::Meta::ShopView>)>) override {}
    void CrownShop(std::function<void(std::optional<Core::Meta::CrownShopView>)>) override {}
    void OpenWheel(Core::Meta::PendingWheel,
                   std::function<void(WheelOpenStatus, std::optional<Core::Meta::WheelOpenReply>)>) override
    {
    }
    Event<>& Changed() override { return WasChanged; }

    int Syncs = 0;
    Event<> WasChanged;
};

class ReferralServiceTest : public SocialTest
{
protected:
    void Answer(std::string_view news)
    {
        Backend->Answers["ref_get"] = Backend->Answer(R"({"window":{},"news":[)" + std::string(news) + "]}");
    }

    const std::shared_ptr<Wallet> Purse = std::make_shared<Wallet>();
    const std::shared_ptr<NakamaReferralService> Referral =
        std::make_shared<NakamaReferralService>(Backend, Friends, "trace", Purse);
};

TEST_F(ReferralServiceTest, KeepsWhatItKnowsAndGivesNewsOnce)
{
    int changes = 0;
    const Subscription changed = Referral->Changed().Subscribe([&] { ++changes; });
    Referral->OnAccount("me");
    Frames(3);
    EXPECT_TRUE(Referral->Failed());
    EXPECT_EQ(changes, 2);
    SaveService::State().ServerCoins = 0;
    Purse->WasChanged(); // for the first time
    Frames(3);
    EXPECT_TRUE(Referral->Failed());

    Answer(R"({"k":"ten","c":150,"u":"a","at":7},{"k":"secret","at":99},{"k":"first","at":5})");
    Purse->WasChanged(); // the connection is back
    Frames(3);
    EXPECT_TRUE(Referral->State() && !Referral->Failed() && Referral->HasNews());
    EXPECT_EQ(Purse->Syncs, 1) << "news bring coins";
    Backend->Calls.clear();
    EXPECT_THAT(Referral->TakeNews(), SizeIs(2));
    EXPECT_THAT(Referral->TakeNews(), IsEmpty());
    Frames(3);
    EXPECT_THAT(Backend->Calls, ElementsAre(R"(ref_get {"dev":"trace","ack":7})"));

    changes = 0;
    for (const auto& bad : {Backend->Refusal(500), Backend->Answer("{}"), Tests::ScriptedBackend::CallReply{}})
    {
        Backend->Answers["ref_get"] = bad;
        Referral->Refresh();
        Frames(3);
    }
    EXPECT_TRUE(Referral->State() && !Referral->Failed());
    EXPECT_EQ(changes, 0);
    Referral->OnAccount("me");
    EXPECT_TRUE(Referral->State());
    Referral->OnAccount("other");
    EXPECT_FALSE(Referral->State());
}

TEST_F(ReferralServiceTest, AsksOnceMoreForManyWishesAndNeverDuringARace)
{
    const auto flow = std::make_shared<SceneFlow>();
    ServiceLocator::Register(flow);
    Scenes::Define("Race", [](Scene&) {});
    Scenes::Define("Results", [](Scene&) {});
    flow->LoadAsync(GameScene::Race).Forget();
    ASSERT_TRUE(RunUntil([&] { return flow->Current() == GameScene::Race && !flow->IsLoading(); }));
    for (int i = 0; i < 3; ++i)
        Referral->Refresh();
    Frames(120);
    EXPECT_THAT(Backend->Calls, IsEmpty());
    flow->LoadAsync(GameScene::Results).Forget();
    EXPECT_TRUE(RunUntil([&] { return !Backend->Calls.empty(); }));
    Frames(120);
    EXPECT_THAT(Backend->Calls, SizeIs(1)) << "none was under way yet";
    Backend->IsHolding = true;
    for (int i = 0; i < 4; ++i)
        Referral->Refresh();
    Backend->Release();
    Frames(10);
    EXPECT_THAT(Backend->Calls, SizeIs(3));
}

TEST_F(ReferralServiceTest, AlwaysSaysWhatCameOfACode)
{
    const auto enter = [&](const Tests::ScriptedBackend::CallReply& answer)
    {
        Backend->Answers["ref_enter"] = answer;
        std::optional<InviteWhy> why;
        Referral->Enter("K7MX2P", "", [&](const InviteEnterReply& reply) { why = reply.Why; });
        Frames(5);
        return why;
    };
    EXPECT_EQ(enter({}), InviteWhy::Offline);
    EXPECT_EQ(enter(Backend->Refusal(403)), InviteWhy::Error);
    EXPECT_EQ(enter(Backend->Answer("<html>")), InviteWhy::Error);
    EXPECT_EQ(enter(Backend->Answer(R"({"why":"self"})")), InviteWhy::Self);
    EXPECT_EQ(Backend->Count("friends"), 0);
    EXPECT_EQ(enter(Backend->Answer(R"({"ok":true,"by":{"id":"a"}})")), InviteWhy::None);
    EXPECT_EQ(Backend->Count("friends"), 1);
    EXPECT_EQ(Purse->Syncs, 0);
    EXPECT_EQ(enter(Backend->Answer(R"({"ok":true,"by":{"id":"a"},"gift":50})")), InviteWhy::None);
    EXPECT_EQ(Purse->Syncs, 1);
}
}
}
