#include <array>
#include <utility>

#include "Engine/Device/Device.h"
#include "Kit/Kit.h"
#include "Services/L.h"
#include "Services/SceneFlow.h"
#include "Services/ServiceLocator.h"
#include "UI/Settings/SettingsSheet.h"

namespace Tornik::UI
{
using L::Language;

namespace
{
// As those who speak them call them.
constexpr std::array<std::pair<Language, std::string_view>, 2> Languages = {
    {{Language::Turkish, "Türkçe"}, {Language::English, "English"}}};

std::string_view NameOf(bool isEnglish)
{
    return Languages[isEnglish ? 1 : 0].second;
}
}

void SettingsSheet::BindLanguage()
{
    OnClick("lang-open", [this] { ShowCard("lang-card"); });
    OnClick("lang-close", [this] { CloseCard(); });
    OnClick("lang-auto", [this] { SetLanguage(Language::Auto); });
    auto* const grid = Find("lang-grid");
    if (!grid)
        return;
    for (const auto& [language, name] : Languages)
    {
        auto* const option = grid->Add<Ui::Button>("", "set__opt");
        Kit::Text(*option, name, "set__opt-title", true);
        Kit::Box(*option, "set__opt-check");
        Kit::OnClick(*option, [this, language = language] { SetLanguage(language); });
        _languages.push_back(option);
    }
}

void SettingsSheet::RefreshLanguage() const
{
    const Language setting = L::Setting();
    SetText("lang-value", setting == Language::Auto ? L::F("Otomatik · {0}", NameOf(L::English()))
                                                    : std::string(NameOf(setting == Language::English)));
    SetText("lang-auto-sub", L::F("Cihazının dili: {0}", NameOf(Device::Language() != "tr")));
    if (auto* const automatic = Find("lang-auto"))
        automatic->SetClass("set__opt--on", setting == Language::Auto);
    for (std::size_t i = 0; i < _languages.size(); ++i)
        _languages[i]->SetClass("set__opt--on", setting == Languages[i].first);
}

void SettingsSheet::SetLanguage(Language language)
{
    if (language == L::Setting())
    {
        CloseCard();
        return;
    }
    L::SetSetting(language);
    RefreshLanguage();
    // All texts are made anew.
    if (auto* const flow = Services::ServiceLocator::TryGet<Services::SceneFlow>())
        flow->LoadAsync(Core::GameScene::MainMenu).Forget();
}
}
