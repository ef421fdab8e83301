#include "UI/Friends/InviteHowSheet.h"

#include "Core/Meta/Wallet/InviteRewards.h"
#include "Kit/Kit.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "UI/Friends/InviteGuide.h"

namespace Tornik::UI
{
namespace Rewards = Core::Meta::InviteRewards;

InviteHowSheet::InviteHowSheet(MenuContext& context) : MenuSheet(context, "how-sheet")
{
    BindBack("how-back");
    if (SheetElement())
        SheetElement()->On(Ui::EventKind::GeometryChanged,
                           [this](Ui::UiEvent&) {
                               KeepClear({{"how-top", 48}, {"how-body", 48, 48, 30}});
                           });
}

void InviteHowSheet::Open()
{
    if (!SheetElement())
        return;
    Services::Analytics::Log("invite_how");
    if (auto* const table = Find("how-table"))
        InviteGuide::FillTable(*table, {.Inviter = "Davet eden", .Guest = "Davet edilen"}, true);
    if (auto* const ladder = Find("how-ladder"))
    {
        ladder->Clear();
        for (std::size_t i = 0; i < Rewards::Ladder.size(); ++i)
        {
            auto* const step =
                Kit::Box(*ladder, i + 1 == Rewards::Ladder.size() ? "how__step how__step--end" : "how__step");
            auto* const art = Kit::Box(*step, "how__step-art");
            InviteGuide::AddArt(*art, i, true);
            InviteGuide::AddNumber(*art, i);
            auto* const words = Kit::Box(*step, "how__step-text");
            Kit::Text(*words, InviteGuide::Name(i), "how__step-name", true);
            Kit::Text(*words, InviteGuide::Line(i), "how__step-line");
        }
    }
    SetText("how-foot",
            L::F("Kod yeni oyuncunun ilk 7 gününde girilir · Günde en çok {0} arkadaş sayılır · Coin ilk {1} "
                 "arkadaşa kadar gelir",
                 Rewards::DailyFriends, Rewards::CoinFriends));
    Show();
}
}
