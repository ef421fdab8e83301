#include "UI/Modes/SeasonEndSheet.h"

#include "Core/Meta/Profile/ProfileBadges.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Kit/Medallion.h"
#include "Kit/Texts/ItemNames.h"
#include "Kit/Texts/LeagueText.h"
#include "Kit/Texts/ProfileText.h"
#include "Kit/UiSound.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Services;
namespace ProfileBadges = Core::Meta::ProfileBadges;

SeasonEndSheet::SeasonEndSheet(MenuContext& context) : MenuSheet(context, "season-end-sheet")
{
    OnClick("send-go", [this] { Close(false); });
    OnClick("send-profile", [this] { Close(true); });
}

bool SeasonEndSheet::OpenIfPending()
{
    const auto& state = SaveService::State();
    _hasLeague = MetaProgress::HasSeasonNotice();
    _hasPass = MetaProgress::HasPassRecap();
    if (!SheetElement() || !(_hasLeague || _hasPass))
        return false;
    // Who was away for long may hear of two seasons: the earlier comes first.
    if (_hasLeague && _hasPass && state.NoticeSeason != state.PassRecapSeason)
        (state.NoticeSeason < state.PassRecapSeason ? _hasPass : _hasLeague) = false;
    const std::int32_t season = _hasLeague ? state.NoticeSeason : state.PassRecapSeason;
    SetText("send-title", L::F("Sezon {0} bitti", season + 1));
    ShowLeague();
    ShowPass();
    Analytics::Log("season_end_seen", {{"season", season},
                                       {"best", _hasLeague ? state.NoticeBest : -1},
                                       {"pass_tier", _hasPass ? state.PassRecapTier : -1}});
    Show();
    _taps.Begin();
    return true;
}

void SeasonEndSheet::ShowLeague() const
{
    const auto& state = SaveService::State();
    for (const char* const part : {"send-icon", "send-best", "send-reward", "send-next"})
        SetHidden(part, !_hasLeague);
    SetHidden("send-profile", !_hasLeague || !Context.OpenProfile);
    if (!_hasLeague)
        return;
    const std::int32_t best = LeagueText::Clamp(state.NoticeBest);
    const std::string next = LeagueText::Name(state.NoticeLeague);
    if (auto* const icon = Find("send-icon"))
        for (std::int32_t league = 0; league < Core::Net::Rating::LeagueCount; ++league)
            icon->SetClass(LeagueText::Emblem(league), league == best);
    SetText("send-best", L::F("En iyi ligin: {0}", LeagueText::Name(best)));
    SetText("send-reward", L::F("{0} rozetin ve çerçeven profilinde.",
                                ProfileCardView::BadgeText(ProfileBadges::SeasonLeague(state.NoticeSeason, best))));
    SetText("send-next", best > 0 ? L::F("Yeni sezon ligin: {0} · {1} puan", next, state.Rating)
                                  : L::F("Yeni sezon ligin: {0} · {1} puan (bu ligde düşüş yok)", next, state.Rating));
}

void SeasonEndSheet::ShowPass() const
{
    const auto& state = SaveService::State();
    auto* const chips = Find("send-pass-chips");
    if (chips)
        chips->Clear();
    const bool hasRewards = _hasPass && state.PassRecapRewards > 0;
    SetHidden("send-pass-chips", !hasRewards);
    if (!_hasPass)
    {
        SetText("send-pass-tier", L::T("Geçit ve haftalık hedefler yenilendi."));
        ShowText("send-pass-gift", "");
        return;
    }
    const std::int32_t tier = state.PassRecapTier;
    SetText("send-pass-tier",
            tier < 1 ? L::T("Geçitte kademe açılmadı.") : L::F("Geçitte {0}. kademeye ulaştın.", tier));
    if (hasRewards)
        ShowText("send-pass-gift", L::F("Almadığın {0} hesabına eklendi.", L::N("{0} ödül", state.PassRecapRewards)));
    else
        ShowText("send-pass-gift",
                 L::T(tier > 0 ? "Tüm ödüllerini almıştın. Yeni geçit başladı." : "Yeni geçit başladı."));
    if (hasRewards && chips)
        AddRewards(*chips);
}

void SeasonEndSheet::AddRewards(Ui::Element& in) const
{
    const auto& state = SaveService::State();
    if (state.PassRecapCoins > 0)
        ModesParts::AddChip(in, "+" + L::Number(state.PassRecapCoins), "wallet__coin");
    if (state.PassRecapGems > 0)
        ModesParts::AddChip(in, "+" + L::Number(state.PassRecapGems), "wallet__gem");
    for (const std::string& id : state.PassRecapItems)
        if (ProfileBadges::Parse(id).Kind == Core::Meta::BadgeKind::Unknown)
            ModesParts::AddItemChip(Context, in, ItemNames::Name(id), id);
        else
        {
            auto* const chip = Kit::Box(in, "send__chip");
            Medallion::Build(*chip, id, "sm");
            Kit::Text(*chip, ProfileCardView::BadgeText(id), "send__chip-text", true);
        }
}

void SeasonEndSheet::Back()
{
    UiSound::Click();
    Close(false);
}

void SeasonEndSheet::Close(bool opensProfile)
{
    if (_taps.IsSecond())
        return;
    if (_hasLeague)
        MetaProgress::ClearSeasonNotice();
    if (_hasPass)
        MetaProgress::ClearPassRecap();
    Hide();
    if (opensProfile)
        Context.OpenProfile();
    else
        OpenIfPending();
}
}
