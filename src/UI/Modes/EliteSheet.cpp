#include "UI/Modes/EliteSheet.h"

#include <algorithm>

#include "Core/Meta/Cups/EliteCodec.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Save/MetaState.h"
#include "Core/Net/Rating.h"
#include "Kit/Kit.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Modes/ModesParts.h"

namespace Tornik::UI
{
using namespace Services;
using Backend::IEliteService;
namespace EliteCodec = Core::Meta::EliteCodec;

namespace
{
bool IsElite()
{
    return SaveService::State().Rating >= EliteCodec::Floor;
}
}

EliteSheet::EliteSheet(MenuContext& context) : MenuSheet(context, "elite-sheet")
{
    BindBack("elite-close");
    OnNewDay([this] { AskForList(); });
}

void EliteSheet::Open()
{
    if (!SheetElement())
        return;
    Analytics::Log("elite_open");
    Show();
    AskForList();
}

void EliteSheet::AskForList()
{
    const std::int32_t window = MetaProgress::EliteWindow();
    ShowHead(window);
    SetText("elite-me", IsElite() ? L::T("Listede yerin yükleniyor…")
                                  : L::F("Elit'e çık, listeye gir: {0} puan kaldı",
                                         std::max(EliteCodec::Floor - SaveService::State().Rating, 0)));
    Hint(L::T("Liste yükleniyor…"));
    if (auto* const elite = ServiceLocator::TryGet<IEliteService>())
        elite->Top(window, WhileOpen<IEliteService::List>([this](const auto& list) { ShowList(list); }));
    else
    {
        Hint(L::T("Liste için internet gerekiyor."));
        ShowPlacePending();
    }
}

void EliteSheet::ShowHead(std::int32_t window) const
{
    const auto& config = MetaProgress::Config();
    const std::int32_t end = config.SeasonEpochDay + std::max(config.RatingSeasonDays, 1) * (window + 1);
    SetText("elite-sub", L::F("Dönem {0} · {1} gün kaldı · dönem sonunda ilk 100'e sıra rozeti", window + 1,
                              std::max(end - MetaProgress::Today(), 1)));
}

void EliteSheet::Hint(std::string_view text) const
{
    if (auto* const list = Find<Ui::ScrollView>("elite-list"))
    {
        list->Clear();
        Kit::Text(*list, text, "elite__hint");
    }
}

void EliteSheet::ShowPlacePending() const
{
    if (IsElite())
        SetText("elite-me", L::T("Sıran liste okununca görünür."));
}

void EliteSheet::ShowList(const IEliteService::List& list) const
{
    if (!list || list->empty())
    {
        Hint(list ? L::T("Bu dönemde henüz Elit oyuncu yok: ilk sen ol.")
                  : L::T("Liste şu an okunamadı; biraz sonra yeniden dene."));
        ShowPlacePending();
        return;
    }
    const std::int32_t place = EliteCodec::RankOf(*list, ModesParts::AccountId());
    if (place > 0)
        SetText("elite-me", L::F("Sıran: {0}.", place));
    else if (IsElite())
        SetText("elite-me", L::T("İlk 100'ün dışındasın: puanını yükselt."));
    auto* const rows = Find<Ui::ScrollView>("elite-list");
    if (!rows)
        return;
    rows->Clear();
    const Ui::Element* own = nullptr;
    std::int32_t rank = 0;
    for (const auto& entry : *list)
    {
        const bool isMe = ++rank == place;
        const auto* const row = ModesParts::AddRow(Context, *rows,
                                                   {.Rank = rank,
                                                    .Element = entry.Element,
                                                    .Name = entry.Nick,
                                                    .Value = std::to_string(entry.Rating),
                                                    .IsMe = isMe,
                                                    .Id = entry.Id,
                                                    .Rating = entry.Rating});
        own = isMe ? row : own;
    }
    ModesParts::ShowOwn(*rows, own);
}
}
