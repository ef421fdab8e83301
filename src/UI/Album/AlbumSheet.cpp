#include "UI/Album/AlbumSheet.h"

#include <algorithm>
#include <string>
#include <vector>

#include "Base/Text.h"
#include "Core/Items/ItemKinds.h"
#include "Core/Items/ItemPool.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Lessons/ItemDemo.h"
#include "Core/Meta/Story/ItemAlbum.h"
#include "Core/Meta/Story/ItemInfo.h"
#include "Items/ItemGlyph.h"
#include "Items/ItemLabels.h"
#include "Kit/Kit.h"
#include "Kit/Painted/RingGauge.h"
#include "Kit/WorldArt.h"
#include "Services/Analytics.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"
#include "Services/SaveService.h"
#include "UI/Home/HomeScreen.h"
#include "UI/Menu/MenuContext.h"

namespace Tornik::UI
{
using Core::ItemKind;
using Core::Lessons::DemoVariant;
using Core::Meta::ItemInfo;
using Core::Meta::ItemTarget;
using Services::Analytics;
using Services::SaveService;
namespace ItemAlbum = Core::Meta::ItemAlbum;
namespace ItemKinds = Core::ItemKinds;

namespace
{
std::string_view TargetWord(ItemKind item)
{
    constexpr std::array<std::string_view, 5> Words = {"KENDİNE", "ÖNDEKİNE", "LİDERE", "HERKESE",
                                                       "ARKANA"}; // by target
    return Words[static_cast<std::size_t>(ItemKinds::IsDefense(item) ? ItemTarget::Self : ItemInfo::Of(item).Target)];
}

// Where a race has it.
std::string_view SourceWord(ItemKind item)
{
    constexpr std::array<std::string_view, 5> Worlds = {"ALPLER'DE", "KUZEY'DE", "AKDENİZ'DE", "İZLANDA'DA",
                                                        "İSTANBUL'DA"};
    switch (ItemInfo::Source(item))
    {
    case Core::Meta::ItemSource::World:
        return Worlds[static_cast<std::size_t>(ItemInfo::World(item))];
    case Core::Meta::ItemSource::Starter:
        return "İLK YARIŞLAR";
    default:
        return "TÜM YARIŞLAR";
    }
}

// Without the marks around it.
std::string_view Bare(std::string_view word)
{
    constexpr std::string_view Marks = ",.;:!?";
    const std::size_t first = word.find_first_not_of(Marks);
    return first == std::string_view::npos ? std::string_view()
                                           : word.substr(first, word.find_last_not_of(Marks) + 1 - first);
}

std::vector<std::string> WordsOf(std::string_view text)
{
    auto words = Text::Split(text, ' ');
    std::erase(words, "");
    return words;
}

// Each word is a label of its own, so that some can have another colour: those that the key names.
void AddWords(Ui::Element& in, std::string_view text, std::string_view key = {})
{
    const auto words = WordsOf(text), marked = WordsOf(key);
    const auto from = marked.empty() ? words.end()
                                     : std::ranges::search(words, marked,
                                                           [](const std::string& a, const std::string& b)
                                                           { return Text::EqualsIgnoreCase(Bare(a), Bare(b)); })
                                           .begin();
    for (auto word = words.begin(); word != words.end(); ++word)
        Kit::Text(in, *word, "album__word album-text", true)
            ->SetClass("album__word--key", word >= from && word - from < std::ssize(marked));
}
}

AlbumSheet::AlbumSheet(MenuContext& context) : MenuSheet(context, "album-sheet")
{
    BindBack("album-close");
    OnClick("album-try", [this] { Play(DemoVariant::Try, "album_try"); });
    OnClick("album-watch", [this] { Play(DemoVariant::Use, "album_demo_tab"); });
    OnClick("album-counter", [this] { Play(DemoVariant::Counter, "album_demo_tab"); });
}

void AlbumSheet::Open(ItemKind item)
{
    auto* const powers = Find("album-grid-guc");
    auto* const attacks = Find("album-grid-sal");
    if (!powers || !attacks)
        return;
    const bool isPaid = Services::MetaProgress::TryAlbumReward();
    const auto& state = SaveService::State();
    const std::int32_t used = ItemAlbum::UsedPoolCount(state);
    SetText("album-count", L::F("Kullandın {0}/{1} eşya", used, Core::ItemPool::Order.size()));
    SetText("album-reward", state.AlbumRewarded ? L::T("Albüm tamam!")
                                                : L::F("Hepsini yarışta kullan: +{0} coin", ItemAlbum::RewardCoins));
    if (auto* const reward = Find("album-reward"))
        reward->SetClass("album__reward--done", state.AlbumRewarded);
    if (isPaid)
    {
        Context.Toast(L::F("Albüm tamam! +{0} coin", ItemAlbum::RewardCoins));
        if (Context.Home)
            Context.Home->RefreshWallet();
    }

    powers->Clear();
    attacks->Clear();
    const auto items = ItemAlbum::Items();
    for (const ItemKind one : items)
        AddTile(one);
    Select(std::ranges::find(items, item) == items.end() ? items.front() : item);
    Analytics::Log("album_open", {{"used", used}});
    Show();
}

void AlbumSheet::AddTile(ItemKind item)
{
    const auto& state = SaveService::State();
    const bool isPower = ItemKinds::IsDefense(item);
    const bool isMastered = ItemAlbum::Mastered(state, item);
    const std::int32_t uses = ItemAlbum::RaceUses(state, item);

    auto* const tile = Find(isPower ? "album-grid-guc" : "album-grid-sal")->Add<Ui::Button>("", "album__tile");
    tile->SetName("album-" + std::string(ItemKinds::NameOf(item)));
    tile->SetClass("album__tile--unused", uses < 1);
    auto* const sticker = Kit::Box(*tile, "album__ringbox fit-ok");
    auto* const ring = sticker->Add<ProgressRing>();
    ring->AddClass("album__ring");
    ring->SetValue(isMastered ? 1 : static_cast<float>(uses) / ItemAlbum::MasteryUses);
    auto* const badge = Kit::Box(*sticker, "album__tbadge");
    badge->AddClass(isPower ? "album__tbadge--guc" : "album__tbadge--sal");
    Items::ShowItemGlyph(*Kit::Box(*badge, "album__ticon"), item);
    if (isMastered)
        Kit::Box(*sticker, "album__stamp");
    if (ItemAlbum::Dodged(state, item))
        Kit::Box(*sticker, "album__dodge");
    if (const std::int32_t world = ItemInfo::World(item); world >= 0)
        Kit::Box(*sticker, "album__world")->AddClass(WorldArt::Postmark(world));
    Kit::OnClick(*tile,
                 [this, item]
                 {
                     Analytics::Log("album_entry", {{"kind", ItemKinds::NameOf(item)}});
                     Select(item);
                 });
}

void AlbumSheet::Select(ItemKind item)
{
    constexpr std::string_view On = "album__tile--on focus-default";
    if (_tile)
        _tile->RemoveClass(On);
    _item = item;
    _tile = Ref<Ui::Element>(Find("album-" + std::string(ItemKinds::NameOf(item))));
    _tile->AddClass(On);

    const ItemInfo& info = ItemInfo::Of(item);
    if (auto* const detail = Find("album-detail"))
        detail->SetClass("album__detail--sal", !ItemKinds::IsDefense(item));
    if (auto* const icon = Find("album-icon"))
        Items::ShowItemGlyph(*icon, item);
    SetText("album-name", L::T(Items::ItemLabels::Name(item)));
    if (auto* const hero = Find("album-hero"))
    {
        hero->Clear();
        AddWords(*hero, L::T(info.What), L::T(info.Key));
    }
    FillChips(SaveService::State(), item);
    FillRows(item);
    FillBoard(item);
    SetHidden("album-counter", !Core::Lessons::ItemDemo::HasCounter(item));
}

void AlbumSheet::FillChips(const Core::Meta::MetaState& state, ItemKind item) const
{
    auto* const chips = Find("album-chips");
    if (!chips)
        return;
    chips->Clear();
    const auto addChip = [chips] { return Kit::Box(*chips, "album__chip"); };
    Kit::Text(*addChip(), L::T(ItemKinds::IsDefense(item) ? "GÜÇ" : "SALDIRI") + " · " + L::T(TargetWord(item)),
              "album__chip-text", true);
    Kit::Text(*addChip(), L::T(SourceWord(item)), "album__chip-text", true);
    if (ItemAlbum::Mastered(state, item))
        Kit::Text(*chips, L::T("USTALAŞTIN"), "album__pstamp album__pstamp--gold", true);
    else
    {
        const std::int32_t uses = ItemAlbum::RaceUses(state, item);
        auto* const chip = addChip();
        auto* const pips = Kit::Box(*chip, "album__pips");
        for (std::int32_t i = 0; i < ItemAlbum::MasteryUses; ++i)
            Kit::Box(*pips, "album__pip")->SetClass("album__pip--on", i < uses);
        Kit::Text(*chip, uses < 1 ? L::T("HENÜZ KULLANMADIN") : L::F("{0}/{1} KULLANDIN", uses, ItemAlbum::MasteryUses),
                  "album__chip-text", true);
    }
    if (ItemAlbum::Dodged(state, item))
        Kit::Text(*chips, L::T("SAVUŞTURDUN"), "album__pstamp album__pstamp--teal", true);
}

void AlbumSheet::FillRows(ItemKind item) const
{
    auto* const rows = Find("album-rows");
    if (!rows)
        return;
    rows->Clear();
    const ItemInfo& info = ItemInfo::Of(item);
    for (const auto& [icon, text] : {std::pair{"album__ri--when", info.When},
                                     {"album__ri--goal", info.Purpose},
                                     {"album__ri--lead", info.Lead},
                                     {"album__ri--counter", info.Counter}})
    {
        if (text.empty())
            continue;
        auto* const row = Kit::Box(*rows, "album__row");
        Kit::Box(*row, "album__ri")->AddClass(icon);
        Kit::Text(*row, L::T(text), "album__rtext album-text", true);
    }
}

void AlbumSheet::FillBoard(ItemKind item) const
{
    auto* const board = Find("album-board");
    if (!board)
        return;
    board->Clear();
    const auto numbers = ItemInfo::Numbers(item, Core::ItemTuning());
    for (const auto& number : numbers)
    {
        auto* const cell = Kit::Box(*board, board->Count() > 0 ? "album__cell album__cell--sep" : "album__cell");
        auto* const value = Kit::Box(*cell, "album__cvalue");
        Kit::Number(*value, ItemInfo::Format(number.Value, !L::English()), "album__cv");
        if (!number.Unit.empty())
            Kit::Text(*value, L::T(number.Unit), "album__cu", true);
        Kit::Text(*cell, L::Upper(L::T(number.Label)), "album__cl", true);
    }
    board->SetClass("hidden", numbers.empty());
}

void AlbumSheet::Play(DemoVariant variant, std::string_view event) const
{
    Analytics::Log(event, {{"kind", ItemKinds::NameOf(_item)}, {"variant", Core::Lessons::NameOf(variant)}});
    if (Context.PlayDemo)
        Context.PlayDemo(_item, variant);
}
}
