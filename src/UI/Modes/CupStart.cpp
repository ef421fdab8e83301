#include "UI/Modes/CupStart.h"

#include "Core/Meta/Cups/LiveCupMirror.h"
#include "Core/Meta/Save/LiveConfig.h"
#include "Core/Meta/Story/ModeLocks.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Lobby/LobbyScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
void StartCup(const MenuContext& context)
{
    using Services::MetaProgress;
    namespace ModeLocks = Core::Meta::ModeLocks;
    if (!context.Lobby)
        return;
    const auto& state = Services::SaveService::State();
    const auto& config = MetaProgress::Config();
    const std::int32_t week = MetaProgress::Week();
    if (!ModeLocks::LeagueOpen(state))
    {
        context.GoToStory();
        return;
    }
    if (!ModeLocks::CupOpen(state, week, config))
    {
        context.Toast(L::F("Kupa için bu hafta Lig'de {0}★ gerekir", config.CupEntryStars));
        return;
    }
    const auto cup = Core::Meta::LiveCupMirror::Current(state, week, config);
    if (cup.Used >= cup.Max)
    {
        context.Toast(L::T("Bu haftanın Kupa hakları bitti"));
        return;
    }
    Services::Analytics::Log("cup_search", {{"used", cup.Used}, {"stars", ModeLocks::CupStars(state, week)}});
    context.Lobby->OpenCupMatch();
}
}
