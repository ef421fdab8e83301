#include "UI/TroubleCard.h"

#include <utility>

#include "Engine/Application.h"
#include "Engine/Device/Device.h"
#include "Engine/Scene/Object.h"
#include "Kit/Kit.h"
#include "Services/L.h"
#include "Services/SceneFlow.h"
#include "Services/SceneOverlay.h"
#include "Services/ServiceLocator.h"

namespace Tornik::UI
{
using namespace Services;

namespace
{
constexpr int Layer = 1100; // over the curtain
constexpr std::string_view Hidden = "hidden";

void GoToMenu()
{
    if (auto* const flow = ServiceLocator::TryGet<SceneFlow>())
        flow->LoadAsync(GameScene::MainMenu).Forget();
}
}

void TroubleCard::Created()
{
    Owner().KeepAcrossScenes();
    _document = Ref<Ui::DocumentRoot>(Ui::Panel::Current().Open("ui/trouble.xml", Layer));
    _focus.emplace(*_document);
    _sceneFailed = SceneFlow::Failed().Subscribe([this](GameScene scene, const std::string&) { TellOfScene(scene); });
}

void TroubleCard::Destroyed()
{
    _focus.reset();
    if (_document)
        _document->Remove();
}

void TroubleCard::Frame()
{
    if (_document)
        _focus->Tick(_isShown); // also when it has gone, or its ring would stay
    const Health health = SaveService::HealthNow();
    if (health == Health::Kept)
        _told = health;
    else if (health != _told && !_isShown && !SceneFlow::IsRacing() && !SceneOverlay::Covering())
        TellOfSave(health);
}

// The reason is for the log, which has it.
void TroubleCard::TellOfScene(GameScene scene)
{
    const std::string text = L::T("Oyunun dosyalarından biri eksik ya da bozuk.");
    const std::string advice = L::T("Oyunu yeniden kurarsan düzelir; ilerlemen durur.");
    if (scene == GameScene::MainMenu)
        Show(L::T("MENÜ AÇILAMADI"), text, advice,
             {{L::T("YENİDEN DENE"), GoToMenu}, {L::T("ÇIK"), [] { Application::Current().Quit(); }}});
    else
        Show(scene == GameScene::Race ? L::T("PARKUR AÇILAMADI") : L::T("BURASI AÇILAMADI"), text, advice,
             {{L::T("MENÜYE DÖN"), GoToMenu}});
}

void TroubleCard::TellOfSave(Health health)
{
    _told = health;
    if (health == Health::Damaged)
        return Show(
            L::T("KAYDIN BOZULMUŞ"),
            L::T("Kayıt dosyan kullanılamadı ve kenara alındı. Oyun son sağlam kayıttan, o da yoksa baştan başlar."),
            Device::PersistentDataFolder(), {{L::T("TAMAM"), {}}});
    Show(L::T("İLERLEMEN KAYDEDİLMİYOR"),
         health == Health::Unread
             ? L::T("Kaydın şu an okunamıyor. Ona dokunulmadı; oyun bir sonraki açılışta yeniden dener.")
             : L::T("Diskte yer yok ya da klasöre yazılamıyor. Oynamaya devam edebilirsin."),
         Device::PersistentDataFolder(), {{L::T("TAMAM"), {}}});
}

void TroubleCard::Show(std::string_view title, std::string_view text, std::string_view detail, std::vector<Way> ways)
{
    auto* const card = _document ? _document->Find("trouble") : nullptr;
    auto* const buttons = _document ? _document->Find("trouble-ways") : nullptr;
    if (!card || !buttons)
        return;
    for (const auto& [name, words] : {std::pair{"title", title}, {"text", text}, {"detail", detail}})
        Kit::SetText(*_document, std::string("trouble-") + name, words);
    buttons->Clear();
    for (const Way& way : ways)
    {
        const bool isFirst = buttons->Children().empty();
        auto* const button = Kit::Button(*buttons, way.Label, isFirst ? KitColor::Yellow : KitColor::Paper,
                                         "trouble__way", [this, way] { Take(way); });
        button->SetClass("focus-default", isFirst);
    }
    card->RemoveClass(Hidden);
    _isShown = true;
}

void TroubleCard::Take(const Way& way)
{
    _document->Find("trouble")->AddClass(Hidden);
    _isShown = false;
    if (way.Go)
        way.Go();
}
}
