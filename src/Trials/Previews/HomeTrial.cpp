#include "Trials/Previews/HomeTrial.h"

#include "Base/Dates.h"
#include "Core/Meta/News/OpsRules.h"
#include "Core/Meta/Story/FirstSteps.h"
#include "Services/SaveService.h"
#include "Trials/Previews/Preview.h"
#include "Trials/Previews/SampleCall.h"
#include "Trials/Previews/SamplePlayer.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/NowPlayingStrip.h"
#include "UI/System/OpsCard.h"

namespace Tornik::UI
{
using Core::Meta::MetaState;
using Services::SaveService;

namespace
{
// Somebody new, the day after they came.
MetaState& Newcomer(MenuContext& menu)
{
    SamplePlayer(menu);
    auto& state = NewPlayer();
    state.InstallUnix = Dates::NowMs() / 1000 - Dates::DaySeconds;
    return state;
}

Core::Social::PlayerCard Caller()
{
    return {"trial-caller", Sample("Gümüş Çınarlı", "Silver Oakley"), static_cast<std::int32_t>(Core::Element::Fire)};
}

void ShowHome(MenuContext& menu, const Words& words)
{
    if (words.Has("camp")) // before anything
        Newcomer(menu).Nick.clear();
    else if (words.Has("steps"))
        Newcomer(menu).CampDone = true;
    else if (words.Has("goals") || words.Has("first"))
    {
        auto& state = Newcomer(menu);
        state.FirstStepsClaimed = Core::Meta::FirstSteps::All;
        state.TutorialDone = true;
        state.RacesPlayed = words.Has("goals") ? 4 : 0;
    }
    else
        SamplePlayer(menu);
    if (words.Has("full")) // the longest name, much money, and a friend who calls
    {
        auto& state = SaveService::State();
        state.Nick = WidestNick;
        state.Coins = 987'654;
        state.Gems = 54'321;
        SampleCall(Caller(), CardIsGone);
    }
    if (words.Has("called"))
        SampleCall(Caller());
    menu.Home->RefreshAll();
    if (words.Has("song"))
        menu.NowPlaying->Show();
}

void ShowNotice(MenuContext& menu, const Words& words)
{
    SamplePlayer(menu);
    Core::Meta::OpsState state;
    if (words.Has("maintenance"))
    {
        state.Maintenance = true;
        state.MaintenanceUntil = Dates::NowMs() + 45 * Dates::MinuteMs;
        state.MaintenanceTr = "Sunucularda kısa bir bakım var. Tek başına yarışmaya devam edebilirsin.";
        state.MaintenanceEn = "Our servers are down for a short while. You can go on racing by yourself.";
    }
    else
    {
        state.NoticeId = "trial";
        state.NoticeTr = "Cuma akşamı yeni bir kupa başlıyor. Yerini şimdiden ayır!";
        state.NoticeEn = "A new cup begins on Friday evening. Save your place now!";
    }
    menu.Ops->Show(state, Dates::NowMs);
}
}

CommandList HomeTrial::Commands()
{
    return {
        Shows("tiles [full|song|called|first|steps|goals|camp]",
              "home with everything on it; with the song's name, with a friend who calls into a room, or as newcomers "
              "find it",
              ShowHome),
        Shows("notice [maintenance]", "home with a word of the backend", ShowNotice),
    };
}
}
