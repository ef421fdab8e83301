#include "UI/Story/GuideChoiceSheet.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Items/ItemKind.h"
#include "Core/Meta/Shop/Cheers.h"
#include "Core/Meta/Story/Camp.h"
#include "Engine/Clock.h"
#include "Engine/Render/Camera.h"
#include "Engine/Ui/Panel.h"
#include "Items/ItemGlyph.h"
#include "Kit/Kit.h"
#include "Kit/Portrait.h"
#include "Kit/SafeAreaPadding.h"
#include "Kit/UiSound.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Rig/CheerClips.h"
#include "Services/Analytics.h"
#include "Services/Audio/AudioDirector.h"
#include "Services/ElementThemes.h"
#include "Services/Haptics/Haptics.h"
#include "Services/L.h"
#include "Services/Moments.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/ServiceLocator.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuCameraBreath.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Menu/RoomCamera.h"

namespace Tornik::UI
{
using Core::ItemKind;
using Runner::RigClip;
using Services::Haptics;
using Services::SaveService;
namespace Camp = Core::Meta::Camp;
namespace PlayerProgress = Services::PlayerProgress;

namespace
{
constexpr std::int64_t TalkMs = 260;
constexpr std::int64_t CardsMs = 420;
constexpr std::int64_t LearnLeaveMs = 360;
constexpr std::int64_t SkipLeaveMs = 300;
constexpr std::int64_t ClaimDelayMs = 400;
constexpr std::int64_t ThumpMs = 16;
constexpr float TalkSeconds = 2.2f;
constexpr float ReadySeconds = 0.9f;
constexpr float ThumpAmount = 0.03f;
constexpr float ThumpDecay = 7;

constexpr float BubbleWidth = 676; // panel units
constexpr float NarrowBubble = 636;
constexpr float CardGap = 40;
constexpr float TailAt = 0.45f; // of the bubble's width
constexpr float LeastRoom = 200;
constexpr float BottomGap = 12; // above the phone's own bar

struct PathStep
{
    const char* Label;
    const char* Icon; // a class; empty: the picture of the item, or of the character's own skill
    ItemKind Item = ItemKind::None;
};
constexpr std::array<PathStep, 8> Path = {{{"ZIPLA", "move--jump"},
                                           {"EĞİL", "move--down"},
                                           {"SLAM", "move--slam"},
                                           {"GÜÇ", "", ItemKind::Boost},
                                           {"SAVUŞTUR", "", ItemKind::Missile},
                                           {"SALDIRI", ""},
                                           {"KARIŞIK", "move--mixed"},
                                           {"YARIŞ", "move--race"}}};

std::int64_t InTime(std::int64_t ms) // nobody waits for motion that is off
{
    return Services::MotionSettings::Reduced() ? 0 : ms;
}
}

GuideChoiceSheet::GuideChoiceSheet(MenuContext& context) : MenuSheet(context, "guide-sheet")
{
    if (!SheetElement())
        return;
    BindCard("guide-learn", true);
    BindCard("guide-skip", false);
    if (auto* const cards = Find("guide-cards"))
        cards->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&) { Fit(); });
}

// The whole card is its button.
void GuideChoiceSheet::BindCard(std::string_view card, bool learns)
{
    auto* const button = Find(card);
    const auto* const sign = Find(std::string(card) + "-go"); // what looks like one
    if (button)
        button->On(Ui::EventKind::Click, [this, learns, sign](const Ui::UiEvent& event)
                   { Choose(learns, sign && sign->Contains(event.Target) ? "button" : "card"); });
}

bool GuideChoiceSheet::Open()
{
    if (!SheetElement())
        return false;
    _hasChosen = false;
    _shownAt = Clock::Frame().Real;
    for (const auto state : {"guide--in", "guide--talk", "guide--learn", "guide--skip"})
        SheetElement()->RemoveClass(state);
    Greet();
    Show();
    FrameCharacter();
    SheetElement()->After(InTime(TalkMs),
                          [this]
                          {
                              SheetElement()->AddClass("guide--talk");
                              if (Context.Mascot)
                                  Context.Mascot->PlayClip(RigClip::Talk, TalkSeconds);
                          });
    SheetElement()->After(InTime(CardsMs), [this] { SheetElement()->AddClass("guide--in"); });
    _thump.Cancel();
    _thump = SheetElement()->Every(ThumpMs, [this] { Thump(); });
    Services::Analytics::Log("guide_shown");
    Services::Moments::Tell(SheetElement(), 1900, "guide");
    return true;
}

void GuideChoiceSheet::Greet()
{
    const auto element = PlayerProgress::SelectedElement();
    const auto theme = Services::ElementThemes::Shared().Get(element);
    SetText("guide-tag", L::Upper(theme.CharacterName));
    SetText("guide-hi",
            Services::PlayerProfile::HasNick() ? L::F("Selam, {0}!", Services::PlayerProfile::Nick()) : L::T("Selam!"));
    SetText("guide-coins", "+" + std::to_string(Camp::Steps * Camp::CoinsPerStep));
    SetText("guide-lessons", L::F("{0} kısa ders, sonra ilk yarışın", Camp::Steps));
    Portrait::SetFace(Find("guide-face"), static_cast<std::int32_t>(element));
    BuildPath(theme.IconClass);
}

void GuideChoiceSheet::BuildPath(const std::string& skill) const
{
    auto* const path = Find("guide-path");
    if (!path)
        return;
    path->Clear();
    for (const PathStep& step : Path)
    {
        auto* const node = Kit::Box(*path, "guide__node");
        node->SetClass("guide__node--goal", &step == &Path.back());
        auto* const icon = Kit::Box(*Kit::Box(*node, "guide__dot"), "guide__dot-icon");
        if (step.Item != ItemKind::None)
            Items::ShowItemGlyph(*icon, step.Item);
        else
            icon->AddClass(*step.Icon ? std::string_view(step.Icon) : skill);
        Kit::Text(*node, L::T(step.Label), "guide__node-label", true);
    }
}

// The character has the room beside the cards, and its words hang over it.
void GuideChoiceSheet::Fit() const
{
    auto* const cards = Find("guide-cards");
    auto* const frame = Find("guide-frame");
    auto* const bubble = Find("guide-bubble");
    if (!cards || !frame || !bubble || !cards->Panel())
        return;
    const Ui::Edges insets = SafeAreaPadding::Insets(cards->Panel());
    const float side = SafeAreaPadding::SideMargin(insets);
    cards->Set(&Ui::Style::Right, side);
    if (insets.Bottom > 0)
        cards->Set(&Ui::Style::Bottom, insets.Bottom + BottomGap);
    const float room = std::max(LeastRoom, cards->LayoutRect().X - CardGap - side);
    frame->Set(&Ui::Style::Left, side);
    frame->Set(&Ui::Style::Width, room);
    const float width = std::min(BubbleWidth, room - 20);
    SheetElement()->SetClass("guide--narrow", width < NarrowBubble);
    bubble->Set(&Ui::Style::Width, width);
    bubble->Set(&Ui::Style::Left, side + (room - width) / 2);
    if (auto* const tail = Find("guide-tail"))
        tail->Set(&Ui::Style::Left, width * TailAt);
}

void GuideChoiceSheet::FrameCharacter()
{
    auto* const frame = Find("guide-frame");
    auto* const camera = Context.Camera ? Context.Camera->Get<Camera>() : nullptr;
    if (_hasCamera || !frame || !camera || !Context.Mascot || !Context.Room)
        return;
    if (Context.Breath)
        Context.Breath->HandOver();
    Context.Room->Enter(camera, Context.Mascot.Get(), Context.Mascot->Spot(), {});
    Context.Room->Frame(RoomCamera::Shot::Full, frame);
    _hasCamera = true;
}

// With the first beat of every bar.
void GuideChoiceSheet::Thump() const
{
    auto* const button = Find("guide-learn-go");
    if (!button || _hasChosen)
        return;
    const auto* const music = Services::ServiceLocator::TryGet<Services::Audio::AudioDirector>();
    if (!music || Services::MotionSettings::Reduced())
        return button->Unset(&Ui::Style::Scale);
    const auto phase = static_cast<float>(std::fmod(music->MenuBeat() / 4, 1.0));
    const float scale = 1 + ThumpAmount * std::exp(-ThumpDecay * phase);
    button->Set(&Ui::Style::Scale, Vec2{scale, scale});
}

void GuideChoiceSheet::Choose(bool learns, std::string_view via)
{
    if (!IsOpen() || std::exchange(_hasChosen, true))
        return;
    UiSound::Click();
    Haptics::Tap();
    if (auto* const button = Find("guide-learn-go"))
        button->Unset(&Ui::Style::Scale);
    Services::Analytics::Log("guide_choice",
                             {{"id", learns ? "learn" : "skip"},
                              {"via", via},
                              {"s", RoundHalfEvenToInt(static_cast<float>(Clock::Frame().Real - _shownAt))}});
    learns ? Learn() : Skip();
}

void GuideChoiceSheet::Learn()
{
    SheetElement()->AddClass("guide--learn");
    if (Context.Mascot)
        Context.Mascot->PlayClip(RigClip::Ready, ReadySeconds);
    SheetElement()->After(InTime(LearnLeaveMs), [this] { Context.StartCamp("name"); });
}

void GuideChoiceSheet::Skip()
{
    auto& state = SaveService::State();
    Camp::Skip(state);
    SaveService::Save();
    SheetElement()->AddClass("guide--skip");
    const auto character = static_cast<std::int32_t>(PlayerProgress::SelectedElement());
    const auto cheer = Core::Meta::Cheers::Selected(state, character);
    if (Context.Mascot)
        Context.Mascot->PlayCheer(Runner::CheerClips::Clip(cheer), Runner::CheerClips::Seconds(cheer));
    Haptics::Impact(Services::HapticKind::Success);
    SheetElement()->After(InTime(SkipLeaveMs), [this] { Close(); });
}

void GuideChoiceSheet::Close()
{
    if (std::exchange(_hasCamera, false))
        Context.Room->ExitEased({});
    Hide();
    if (!Context.Home)
        return;
    Context.Home->RefreshAll();
    Context.Home->RevealIfDue();
    Context.Root->After(ClaimDelayMs, [home = Context.Home] { home->ClaimFirstSteps(); });
}

void GuideChoiceSheet::Hide()
{
    _thump.Cancel();
    if (std::exchange(_hasCamera, false))
        Context.Room->Exit();
    MenuSheet::Hide();
}
}
