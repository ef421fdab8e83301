#include "UI/Friends/InviteCodeCard.h"

#include <algorithm>
#include <utility>

#include "Core/Social/InviteRules.h"
#include "Kit/Kit.h"
#include "Kit/SheetFx.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/Backend/IReferralService.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "Services/Moments.h"
#include "Services/ServiceLocator.h"
#include "UI/Friends/People.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::Social::InviteWhy;
using Services::Analytics;
using Services::Backend::IReferralService;
namespace Rules = Core::Social::InviteRules;

namespace
{
IReferralService* Referral()
{
    return Services::ServiceLocator::TryGet<IReferralService>();
}
}

InviteCodeCard::InviteCodeCard(MenuContext& context)
    : MenuSheet(context, "ref-sheet"), _code(Find("ref-slots"), Find("ref-keys"))
{
    _code.Changed.Subscribe([this] { Typed(); }).Keep();
    BindBack("ref-close");
    if (SheetElement())
        SheetElement()->On(Ui::EventKind::GeometryChanged,
                           [this](Ui::UiEvent&) {
                               KeepClear({{"ref-panel", 120, 120}, {"ref-keys", 80, 80, 26}});
                           });
    OnClick("ref-go", [this] { Confirm(); });
    OnClick("ref-paste",
            [this]
            {
                if (!_code.IsLocked && !_code.PasteClipboard())
                    Context.Toast(L::T("Panoda arkadaş kodu yok"));
            });
    OnClick("ref-skip",
            [this]
            {
                Analytics::Log("invite_card_skip", {{"typed", static_cast<std::int32_t>(_code.Code().size())}});
                Finish();
            });
}

bool InviteCodeCard::OpenFirstRun(std::function<void()> then)
{
    if (!Present(true, std::move(then)))
        return false;
    Analytics::Log("invite_card", {{"why", "first"}});
    Services::Moments::Tell(SheetElement(), 1200, "invite-card");
    return true;
}

void InviteCodeCard::Open(const std::string& code, std::function<void()> then)
{
    if (!Present(false, std::move(then)))
        return;
    Analytics::Log("invite_card", {{"why", code.empty() ? "friends" : "bycode"}});
    _code.Paste(code);
}

bool InviteCodeCard::Present(bool isFirst, std::function<void()> then)
{
    if (!SheetElement() || !Referral())
        return false;
    _isFirst = isFirst;
    _then = std::move(then);
    _code.IsLocked = false;
    _code.Set({});
    SetHidden("ref-skip", !isFirst);
    SetHidden("ref-close", isFirst);
    Typed();
    Show();
    return true;
}

void InviteCodeCard::Back()
{
    if (_isFirst)
        return;
    UiSound::Click();
    Finish();
}

void InviteCodeCard::Hide()
{
    _asking.End();
    MenuSheet::Hide();
}

void InviteCodeCard::Finish()
{
    _code.IsLocked = false;
    Hide();
    if (const auto then = std::exchange(_then, {}))
        then();
}

// ---- Whose code it is

void InviteCodeCard::Typed()
{
    _asking.Begin();
    ForgetPlayers();
    const std::int32_t gift = Services::LiveConfigService::Config().InviteGiftCoins;
    SetText("ref-hint", !_isFirst  ? L::T("Seni davet eden arkadaşının kodunu yaz.")
                        : gift < 1 ? L::T("Kodu yazarsan arkadaş olursunuz.")
                                   : L::F("Kodu yazarsan arkadaş olursunuz ve sana {0} coin hediye gelir.", gift));
    Say(_code.IsComplete() ? "bakılıyor…" : "6 karakter");
    if (_code.IsComplete())
        LookUp();
}

void InviteCodeCard::LookUp()
{
    if (_code.Code() == People::MyCode())
        return Refuse(InviteWhy::Self);
    Referral()->Enter(_code.Code(), {},
                      _asking.Only<Reply>(
                          [this](const Reply& reply)
                          {
                              if (reply.Ok() && !reply.Cands.empty())
                                  ShowPlayers(reply.Cands);
                              else
                                  Refuse(reply.Ok() ? InviteWhy::NoCode : reply.Why);
                          }));
}

void InviteCodeCard::ForgetPlayers()
{
    _players.clear();
    _pick.clear();
    if (auto* const list = Find("ref-cands"))
        list->Clear();
    SetHidden("ref-cands", true);
    SetHidden("ref-hint", false);
    ShowPick();
}

void InviteCodeCard::ShowPlayers(const std::vector<Candidate>& players)
{
    ForgetPlayers();
    _players = players;
    _pick = Rules::DefaultPick(players);
    if (auto* const list = Find("ref-cands"))
        for (const Candidate& player : players)
        {
            auto* const button = list->Add<Ui::Button>("", "btn btn--cream ref__cand");
            button->SetClass("ref__cand--end", &player == &players.back());
            Kit::Text(*button, player.Nick.empty() ? "?" : player.Nick, "ref__cand-name", true);
            Kit::Text(*button, L::T("seni davet etti"), "ref__cand-meta");
            Kit::OnClick(*button, [this, id = player.Id] { Pick(id); });
        }
    SetHidden("ref-cands", false);
    SetHidden("ref-hint", true);
    Say(Rules::NeedsChoice(players) ? "iki oyuncu: seç" : "bulundu", "ok");
    ShowPick();
}

void InviteCodeCard::Pick(const std::string& id)
{
    if (_code.IsLocked)
        return;
    _pick = id;
    ShowPick();
}

void InviteCodeCard::ShowPick() const
{
    OfferGo(Rules::IsCandidate(_players, _pick) ? "ONAYLA" : "");
    if (const auto* const list = Find("ref-cands"))
        for (std::size_t i = 0; i < _players.size() && i < list->Children().size(); ++i)
            list->Children()[i]->SetClass("ref__cand--on", _players[i].Id == _pick);
}

void InviteCodeCard::OfferGo(std::string_view text) const
{
    SetHidden("ref-go", text.empty());
    SetHidden("ref-paste", !text.empty());
    if (auto* const go = Find("ref-go"); go && !text.empty())
        go->Find<Ui::Label>()->SetText(L::T(text));
}

// ---- It is them

void InviteCodeCard::Confirm()
{
    if (_code.IsLocked)
        return;
    Say("bakılıyor…");
    _asking.Begin();
    if (!Rules::IsCandidate(_players, _pick)) // nobody has answered; the button stays below a second tap
        return LookUp();
    _code.IsLocked = true;
    Referral()->Enter(_code.Code(), _pick, _asking.Only<Reply>([this](const Reply& reply) { Answered(reply); }));
}

void InviteCodeCard::Answered(const Reply& reply)
{
    _code.IsLocked = false;
    if (!reply.Bonded())
        return Refuse(reply.Why);
    Analytics::Log("invite_bond",
                   {{"via", _isFirst ? "first" : "friends"}, {"c", reply.Counts}, {"again", reply.Again}});
    Services::Haptics::Impact(Services::HapticKind::Success);
    const std::string picked = std::ranges::find(_players, _pick, &Candidate::Id)->Nick;
    Finish();
    Context.Toast(L::F(Rules::BondText(reply), reply.By->Nick.empty() ? picked : reply.By->Nick, reply.Gift));
}

void InviteCodeCard::Refuse(InviteWhy why)
{
    ForgetPlayers();
    SetText("ref-hint", L::T(Rules::WhyText(why, _isFirst)));
    Say(why == InviteWhy::Offline ? "bağlantı yok" : "olmadı", "bad");
    if (why == InviteWhy::Offline)
        OfferGo("TEKRAR DENE");
    SheetFx::Nudge(Find("ref-status"));
    Services::Haptics::Tap();
}

void InviteCodeCard::Say(std::string_view status, std::string_view tone) const
{
    SetText("ref-status-text", L::T(status));
    if (auto* const box = Find("ref-status"))
        for (const std::string_view each : {"ok", "bad"})
            box->SetClass("nick__status--" + std::string(each), each == tone);
}
}
