#include "UI/Friends/InviteSheet.h"

#include <algorithm>

#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Social/InviteProgress.h"
#include "Core/Social/InviteRules.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Services/Analytics.h"
#include "Services/Backend/IAccountService.h"
#include "Services/Backend/IFriendsService.h"
#include "Services/Backend/IReferralService.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/NativeShare.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/InviteGuide.h"
#include "UI/Friends/InviteHowSheet.h"
#include "UI/Friends/People.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Services::ServiceLocator;
using Services::Backend::IReferralService;
namespace Progress = Core::Social::InviteProgress;
namespace Rules = Core::Social::InviteRules;
namespace Rewards = Core::Meta::InviteRewards;

namespace
{
// As the player's own list of friends knows it.
std::int32_t FaceOf(const std::string& id)
{
    if (const auto* const friends = ServiceLocator::TryGet<Services::Backend::IFriendsService>())
        for (const auto& entry : friends->Friends())
            if (entry.Card.Id == id)
                return entry.Card.Element;
    return 0;
}
}

InviteSheet::InviteSheet(MenuContext& context) : MenuSheet(context, "inv-sheet")
{
    if (!SheetElement())
        return;
    BindBack("inv-back");
    OnClick("inv-share", [this] { Share(); });
    OnClick("inv-copy", [this] { People::Copy(Context, Code()); });
    OnClick("inv-note-btn", [this] { Retry(); });
    OnClick("inv-how", [this] { Context.Nav.Get<InviteHowSheet>()->Open(); });
    SetHidden("inv-how", !Context.Nav.Get<InviteHowSheet>());
    SheetElement()->On(Ui::EventKind::GeometryChanged,
                       [this](Ui::UiEvent&) {
                           KeepClear({{"inv-back", 48}, {"inv-tools", -1, 48}, {"inv-body", 48, 48, 30}});
                       });
}

void InviteSheet::Open()
{
    if (!SheetElement())
        return;
    Services::Analytics::Log("invite_open");
    ListenTo<IReferralService>([this] { Changed(); });
    ListenTo<Services::Backend::IAccountService>([this] { Changed(); });
    auto* const referral = ServiceLocator::TryGet<IReferralService>();
    _isWaiting = referral != nullptr;
    if (referral)
        referral->Refresh();
    Draw();
    Show();
    if (auto* const rows = Find<Ui::ScrollView>("inv-rows"))
        rows->SetOffset({});
}

void InviteSheet::Changed()
{
    _isWaiting = false;
    if (IsOpen())
        _whenReleased.Do(*SheetElement(), [this] { Draw(); });
}

const InviteSheet::State* InviteSheet::Referral()
{
    const auto* const referral = ServiceLocator::TryGet<IReferralService>();
    return referral && referral->State() ? &*referral->State() : nullptr;
}

std::string InviteSheet::Code()
{
    const State* const state = Referral();
    return state && Rules::IsCode(state->Code) ? state->Code : People::MyCode();
}

void InviteSheet::Draw() const
{
    const State* const state = Referral();
    const std::string code = Code();
    SetText("inv-code", code.empty() ? L::T("Hesap hazırlanıyor…") : code);
    if (auto* const label = Find("inv-code"))
        label->SetClass("inv__code-text--wait", code.empty());
    ShowWho(state);
    ShowSteps(state);
    ShowFriends(state);
}

void InviteSheet::ShowWho(const State* state) const
{
    const std::int32_t gift = Services::LiveConfigService::Config().InviteGiftCoins;
    SetText("inv-sub",
            gift < 1
                ? L::T("Arkadaşın hediyeyle başlar. O yarıştıkça sana da coin ve satın alınamayan kozmetikler gelir.")
                : L::F("Arkadaşın {0} coin hediyeyle başlar. O yarıştıkça sana da coin ve satın alınamayan "
                       "kozmetikler gelir.",
                       gift));
    const bool isGuest = state && state->By;
    SetHidden("inv-sub", isGuest);
    SetHidden("inv-tag", isGuest);
    SetHidden("inv-by", !isGuest);
    if (auto* const tag = Find("inv-tag"))
        tag->Parent()->SetClass("inv__left--guest", isGuest);
    if (!isGuest)
        return;
    Portrait::SetFace(Find("inv-by-face"), FaceOf(state->By->Id));
    SetText("inv-by-title", L::F("Seni {0} davet etti", state->By->Nick));
    SetText("inv-by-sub", state->ByCounts ? L::F("{0} / 10 yarış", std::min(state->ByRaces, Rewards::BroughtRaces)) +
                                                " · " + InviteGuide::NextOfGuest(*state)
                                          : L::T("Arkadaş oldunuz."));
}

void InviteSheet::ShowSteps(const State* state) const
{
    SetText("inv-count",
            (state ? std::to_string(Rules::Brought(*state)) : "–") + " / " + std::to_string(Rules::LadderEnd()));
    auto* const steps = Find("inv-steps");
    if (!steps)
        return;
    steps->Clear();
    bool hasNext = !state; // the first one that isn't done
    for (std::size_t i = 0; i < Rewards::Ladder.size(); ++i)
    {
        const bool isDone = state && Rules::StepDone(*state, static_cast<std::int32_t>(i));
        auto* const step = Kit::Box(*steps, "inv__step");
        step->SetClass("inv__step--end", i + 1 == Rewards::Ladder.size());
        step->SetClass("inv__step--done", isDone);
        step->SetClass("inv__step--next", !isDone && !std::exchange(hasNext, hasNext || !isDone));
        InviteGuide::AddNumber(*step, i);
        InviteGuide::AddArt(*step, i, isDone);
        Kit::Text(*step, InviteGuide::Name(i), "inv__step-name", true);
        Kit::MakePressable(*step, [this, i] { Context.Toast(InviteGuide::Story(i)); });
    }
}

void InviteSheet::ShowFriends(const State* state) const
{
    const auto& config = Services::LiveConfigService::Config();
    const std::int32_t earned = state ? Progress::Earned(*state, config.InviteFirstCoins, config.InviteTenCoins) : 0;
    SetHidden("inv-earned", earned < 1);
    SetText("inv-earned-text", L::F("Davetten kazandığın: {0}", L::Number(earned)));

    const bool hasFriends = state && !state->Rows.empty();
    SetHidden("inv-rows", !hasFriends);
    SetHidden("inv-table", !state || hasFriends);
    SetHidden("inv-note", state != nullptr);
    const auto* const referral = ServiceLocator::TryGet<IReferralService>();
    if (!state)
        ShowNote(!_isWaiting && (!referral || referral->Failed()));
    else if (auto* const table = Find("inv-table"); table && !hasFriends)
        InviteGuide::FillTable(*table, {.Inviter = "Sen", .Guest = "Arkadaşın"}, false);
    auto* const rows = Find<Ui::ScrollView>("inv-rows");
    if (!rows || !hasFriends)
        return;
    while (rows->Count() > 1) // the first one is what the list is called
        rows->Child(1)->Remove();
    for (const auto& row : state->Rows)
        AddFriend(*rows, row);
    rows->Child(rows->Count() - 1)->AddClass("inv__row--end");
}

void InviteSheet::AddFriend(Ui::Element& in, const Core::Social::InviteRow& row) const
{
    const auto& config = Services::LiveConfigService::Config();
    auto* const line = Kit::Box(in, "inv__row");
    auto* const face = Kit::Box(*Kit::Box(*line, "friends__face"), "face");
    Portrait::SetFace(Kit::Box(*face, "face__art"), FaceOf(row.Id));
    auto* const words = Kit::Box(*line, "inv__row-text");
    Kit::Text(*words, row.Nick, "inv__row-name", true);
    std::string step = L::F(Rules::RaceLine(row), row.Races);
    if (const auto joint = Rules::JointLine(row); !joint.empty())
        step += " · " + L::F(joint, std::min(row.Joint, Rewards::JointRaces));
    Kit::Text(*words, step, "inv__row-step");
    if (const std::string next = InviteGuide::NextOf(row); !next.empty())
        Kit::Text(*words, next, "inv__row-next");
    if (const std::int32_t coins = Progress::Earned(row, config.InviteFirstCoins, config.InviteTenCoins); coins > 0)
    {
        auto* const got = Kit::Box(*line, "inv__got");
        Kit::Box(*got, "inv__coin");
        Kit::Number(*got, "+" + std::to_string(coins), "inv__got-text");
    }
    Kit::MakePressable(*line, [this, row] { Context.ShowPlayer(Core::Social::PlayerCard::OfName(row.Id, row.Nick)); });
}

void InviteSheet::ShowNote(bool hasFailed) const
{
    if (auto* const icon = Find("inv-note-icon"))
    {
        icon->SetClass("inv__note-icon--wait", !hasFailed);
        icon->SetClass("inv__note-icon--retry", hasFailed);
    }
    SetText("inv-note-title", L::T(hasFailed ? "Liste şu an gelmedi" : "Arkadaşların geliyor…"));
    ShowText("inv-note-sub",
             hasFailed ? L::T("Bağlantı gelince arkadaşların burada olur. Kodun yine çalışır.") : std::string());
    SetHidden("inv-note-btn", !hasFailed);
}

void InviteSheet::Retry()
{
    auto* const referral = ServiceLocator::TryGet<IReferralService>();
    if (!referral)
        return;
    _isWaiting = true;
    referral->Refresh();
    Draw();
}

void InviteSheet::Share() const
{
    const std::string code = Code();
    if (code.empty())
    {
        Context.Toast(L::T("Hesap hazırlanıyor…"));
        return;
    }
    People::MarkShared();
    const bool isSheet = Services::NativeShare::ShareOrCopy(L::F(Rules::ShareFormat, code, Rules::ShareLink(code)),
                                                            L::T("Arkadaşını davet et"));
    Services::Analytics::Log("invite_share", {{"how", isSheet ? "sheet" : "copy"}});
    if (!isSheet)
        Context.Toast(L::T("Davet mesajı kopyalandı. Bir sohbete yapıştırabilirsin."));
}
}
