#include "UI/Settings/SettingsSheet.h"

#include <algorithm>
#include <array>

#include "Base/Numbers.h"
#include "Core/Meta/Story/ScreenCards.h"
#include "Engine/Device/Device.h"
#include "Kit/Kit.h"
#include "Kit/UiSound.h"
#include "Services/Audio/SoundSettings.h"
#include "Services/Backend/AccountDeletion.h"
#include "Services/Backend/IClanService.h"
#include "Services/BuildStamp.h"
#include "Services/Haptics/Haptics.h"
#include "Services/Input/GamepadReader.h"
#include "Services/L.h"
#include "Services/Perf/PerformanceDirector.h"
#include "Services/PlayerSettings.h"
#include "Services/SaveService.h"
#include "Services/Version.h"
#include "UI/Menu/MenuContext.h"
#include "UI/Music/TraxSheet.h"
#include "UI/Story/HowToSheet.h"

namespace Tornik::UI
{
using namespace Services;
using Audio::SoundSettings;

namespace
{
constexpr std::array<std::string_view, 3> Strengths = {"Hafif", "Orta", "Güçlü"};
constexpr std::array<std::string_view, 4> Graphics = {"Otomatik", "Pil dostu", "Dengeli", "Yüksek"};
constexpr std::array<std::string_view, 3> Shakes = {"Tam", "Az", "Kapalı"};
constexpr std::array<std::string_view, 4> Cards = {"lang-card", "map-card", "clan-card", "del-card"};

std::string Numbered(const char* name, std::int32_t number)
{
    return name + std::to_string(number);
}

// What the player most likely wonders about.
std::string GraphicsNote(const Perf::PerformanceDirector& director)
{
    constexpr std::array<std::string_view, 3> Notes = {
        "Daha az ısınır, pil daha uzun gider.", "Çoğu cihaz için önerilen.", "En keskin görüntü; güçlü cihazlar için."};
    const auto tier = static_cast<std::size_t>(director.Tier());
    const bool isAuto = director.Choice() == Perf::GraphicsChoice::Auto;
    if (isAuto && director.SavesPower() && director.RateOf(Perf::FrameContext::Race) == Perf::FramePolicy::Usual)
        return L::T("Pil tasarrufu açık: Pil dostu görüntü, yarış yine 60 fps.");
    if (director.ThermalStep() > 0)
        return L::T("Cihazın ısındı: görüntü geçici olarak hafifletildi.");
    if (director.IsRaceRateReduced())
        return L::F("Bu cihazda yarış sabit {0} fps: daha akıcı.", director.ReducedRate());
    return isAuto ? L::F("Cihazın için seçildi: {0}.", L::T(Graphics[tier + 1])) : L::T(Notes[tier]);
}
}

SettingsSheet::SettingsSheet(MenuContext& context)
    : MenuSheet(context, "settings-sheet"), _haptics(Find("tg-haptics"),
                                                     [this](bool on)
                                                     {
                                                         SoundSettings::SetHaptics(on);
                                                         if (on)
                                                             Haptics::Tap();
                                                         Refresh();
                                                     }),
      _strength(Find("seg-strength"), Strengths,
                [this](std::int32_t strength)
                {
                    SoundSettings::SetHapticStrength(static_cast<Audio::HapticStrength>(strength));
                    Haptics::PlaySample();
                    Refresh();
                }),
      _graphics(Find("seg-gfx"), Graphics,
                [this](std::int32_t choice)
                {
                    if (auto* const director = Perf::PerformanceDirector::Instance())
                        director->SetChoice(static_cast<Perf::GraphicsChoice>(choice));
                    SaveService::Flush();
                    Refresh();
                }),
      _shake(Find("seg-shake"), Shakes,
             [this](std::int32_t level)
             {
                 MotionSettings::SetShake(static_cast<ShakeLevel>(level));
                 Refresh();
             }),
      _motion(Find("tg-motion"),
              [this](bool on)
              {
                  MotionSettings::SetReduced(on);
                  Refresh();
              }),
      _pad(Find("pad-ctl"), [this](bool on) { SetInput(true, on); }),
      _keys(Find("key-ctl"), [this](bool on) { SetInput(false, on); }),
      _usage(Find("tg-usage"), [this](bool on) { SetUsage(on); }),
      _adConsent(Find("tg-adconsent"), [this](bool on) { SetAdConsent(on); }),
      _personalAds(Find("tg-adpersonal"), [this](bool on) { SetPersonalAds(on); })
{
    if (!SheetElement())
        return;
    for (std::int32_t tab = 0; tab < Tabs; ++tab)
        OnClick(Numbered("tab-", tab), [this, tab] { ShowTab(tab); });
    BindBack("settings-close");
    SheetElement()->On(Ui::EventKind::GeometryChanged, [this](Ui::UiEvent&)
                       { SheetElement()->SetClass("set--narrow", Kit::IsNarrow(*SheetElement())); });
    SheetElement()->Every(0, [this] { FollowTabKeys(); });
    SheetElement()->Every(1000, [this] { ShowGraphicsNote(); }); // the device may have grown warm meanwhile
    BindSound();
    BindControls();
    BindLanguage();
    BindAccount();

    OnClick("help-hints",
            [this]
            {
                Core::Meta::ScreenCards::ResetAll(SaveService::State());
                SaveService::Save();
                Context.Toast(L::T("Menü ipuçları yeniden açıldı"));
            });
    OnClick("help-guide", [this] { Context.Nav.Get<HowToSheet>()->Open(); });
    OnClick("help-intro",
            [this]
            {
                Hide();
                Context.ReplayIntro();
            });
    OnClick("help-credits", [this] { ShowCredits(true); });
    OnClick("credits-back", [this] { ShowCredits(false); });
    const std::string version = "Moxtide v" + std::string(Version::Text) + " · build " + BuildStamp{}.Stamp;
    SetText("about-text", version);
    OnClick("about-version",
            [this, version]
            {
                Device::SetClipboard(version);
                Context.Toast(L::T("Sürüm bilgisi kopyalandı"));
            });
    if (auto* const dim = Find("set-modal-dim"))
        dim->On(Ui::EventKind::Click, [this](Ui::UiEvent&) { CloseCard(); });
}

void SettingsSheet::Open(std::int32_t tab)
{
    CloseCard();
    ShowTab(tab);
    ListenTo<Backend::IClanService>([this] { RefreshClan(); });
    Show();
}

void SettingsSheet::Back()
{
    if (!CardOpen() && !AreCreditsShown())
    {
        MenuSheet::Back();
        return;
    }
    UiSound::Click();
    CardOpen() ? CloseCard() : ShowCredits(false);
}

bool SettingsSheet::AreCreditsShown() const
{
    const auto* const page = Find("body-credits");
    return page && !page->HasClass("hidden");
}

void SettingsSheet::ShowCredits(bool on) const
{
    SetHidden("body-credits", !on);
    SetHidden(Numbered("body-", Help), on);
}

void SettingsSheet::ShowTab(std::int32_t tab)
{
    _tab = s_lastTab = std::clamp<std::int32_t>(tab, 0, Tabs - 1);
    for (std::int32_t i = 0; i < Tabs; ++i)
    {
        if (auto* const button = Find(Numbered("tab-", i)))
            button->SetClass("set__tab--on", i == _tab);
        SetHidden(Numbered("body-", i), i != _tab);
    }
    SetHidden("body-credits", true);
    Refresh();
}

void SettingsSheet::FollowTabKeys()
{
    namespace Pad = Services::GamepadReader;
    if (Context.Nav.Top() != this || CardOpen())
        return;
    const auto latches = Pad::Latches();
    const bool isBack = latches.TabPrevPressed || Pad::KeyTabPrev();
    if (!isBack && !latches.TabNextPressed && !Pad::KeyTabNext())
        return;
    UiSound::Click();
    ShowTab((_tab + (isBack ? Tabs - 1 : 1)) % Tabs);
}

void SettingsSheet::Refresh()
{
    const bool hasHaptics = Haptics::Supported();
    const bool isOn = SoundSettings::Haptics();
    SetHidden("haptics-row", !hasHaptics);
    SetHidden("haptics-strength-row", !hasHaptics);
    _haptics.Set(isOn);
    _strength.Select(static_cast<std::int32_t>(SoundSettings::HapticStrength()));
    _strength.SetEnabled(isOn);
    if (auto* const row = Find("haptics-strength-row"))
        row->SetClass("set__row--off", !isOn);
    ShowVolume("sfx", SoundSettings::Sfx());
    ShowVolume("music", SoundSettings::Music());

    const auto* const director = Perf::PerformanceDirector::Instance();
    _graphics.Select(director ? static_cast<std::int32_t>(director->Choice()) : 0);
    ShowGraphicsNote();
    _shake.Select(static_cast<std::int32_t>(MotionSettings::Shake()));
    _motion.Set(MotionSettings::Reduced());
    RefreshAccount();
    RefreshLanguage();
    RefreshControls();
}

void SettingsSheet::ShowGraphicsNote() const
{
    const auto* const director = Perf::PerformanceDirector::Instance();
    SetText("gfx-note", director ? GraphicsNote(*director) : std::string());
}

// ---- Sound

void SettingsSheet::BindSound()
{
    FollowVolume("sfx", SoundSettings::SetSfx, true);
    FollowVolume("music", SoundSettings::SetMusic, false); // one hears it anyway
    OnClick("song-open", [this] { Context.Nav.Get<TraxSheet>()->Open(); });
}

void SettingsSheet::FollowVolume(std::string_view name, void (*set)(float), bool hasSample)
{
    auto* const slider = Find<Ui::Slider>(std::string(name) + "-slider");
    if (!slider)
        return;
    slider->On(Ui::EventKind::Changed,
               [this, slider, set, name = std::string(name)](Ui::UiEvent&)
               {
                   set(slider->Value());
                   ShowVolume(name, slider->Value());
               });
    slider->On(Ui::EventKind::PointerUp,
               [hasSample](Ui::UiEvent&)
               {
                   if (hasSample)
                       UiSound::Click();
                   SaveService::Flush();
               });
}

void SettingsSheet::ShowVolume(std::string_view name, float volume) const
{
    if (auto* const slider = Find<Ui::Slider>(std::string(name) + "-slider"))
        slider->SetValueSilently(volume);
    SetText(std::string(name) + "-value", std::to_string(TruncateToInt(RoundHalfEven(volume * 100))));
}

// ---- Cards over the topic

bool SettingsSheet::CardOpen() const
{
    const auto* const layer = Find("set-modal");
    return layer && !layer->HasClass("hidden");
}

void SettingsSheet::ShowCard(std::string_view card) const
{
    if (!Find(card))
        return;
    for (const auto other : Cards)
        SetHidden(other, other != card);
    SetHidden("set-modal", false);
}

void SettingsSheet::CloseCard() const
{
    if (!Backend::AccountDeletion::Running)
        SetHidden("set-modal", true);
}
}
