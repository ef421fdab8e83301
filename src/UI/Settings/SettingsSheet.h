#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Base/Task.h"
#include "Services/L.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Settings/SettingsControls.h"

namespace Tornik::UI
{
// The player's settings in five topics. Each does at once what it says. Choosers and questions lie over the topic as
// cards.
class SettingsSheet final : public MenuSheet
{
public:
    enum Tab : std::int32_t
    {
        General,
        Controls,
        Display,
        Account,
        Help,
        Tabs
    };

    explicit SettingsSheet(MenuContext& context);
    void Open() { Open(s_lastTab); }
    void Open(std::int32_t tab);
    void Back() override;
    [[nodiscard]] std::int32_t CurrentTab() const { return _tab; }
    [[nodiscard]] bool CardOpen() const;

private:
    // ---- SettingsSheet.cpp
    void ShowTab(std::int32_t tab);
    void Refresh();
    void ShowGraphicsNote() const;
    void BindSound();
    void FollowVolume(std::string_view name, void (*set)(float), bool hasSample);
    void ShowVolume(std::string_view name, float volume) const;
    void ShowCard(std::string_view card) const;
    void CloseCard() const; // but not while an account is deleted
    void ShowCredits(bool on) const;
    [[nodiscard]] bool AreCreditsShown() const;
    void FollowTabKeys();

    // ---- SettingsSheet.Controls.cpp
    void BindControls();
    void SetInput(bool isPad, bool on);
    void RefreshControls();
    void ShowMap(bool isKeyboard) const;

    // ---- SettingsSheet.Account.cpp
    void BindAccount();
    void SetUsage(bool on);
    void SetAdConsent(bool on);
    void SetPersonalAds(bool on);
    void RefreshAccount();
    void BindClan();
    void RefreshClan() const;
    void SetClanNotify(std::int32_t level);
    void SendClanWish();
    void AskToDelete() const;
    void ShowDeletion(bool isRunning, std::string_view status) const;
    Task<> DeleteAccount() const;

    // ---- SettingsSheet.Language.cpp
    void BindLanguage();
    void RefreshLanguage() const;
    void SetLanguage(L::Language language);

    inline static std::int32_t s_lastTab = General; // the menu is made anew after every race
    std::int32_t _tab = General;

    SettingsToggle _haptics;
    SettingsSegments _strength;
    SettingsSegments _graphics;
    SettingsSegments _shake;
    SettingsToggle _motion;
    SettingsToggle _pad;
    SettingsToggle _keys;
    SettingsToggle _usage;
    SettingsToggle _adConsent;
    SettingsToggle _personalAds;
    std::vector<Ui::Button*> _clanLevels;
    std::optional<std::int32_t> _clanWish; // the level that was pressed, until the backend has answered
    std::vector<Ui::Button*> _languages;
    std::vector<Subscription> _subscriptions;
};
}
