/*
 * Holds the Turkish help texts of the items in a fixed table and joins them with numbers from the
 * tuning. Of picks a text by the item's number, while Numbers reads the values that RowsOf names
 * out of the ItemTuning it is given. EffectArgs formats those values for the placeholders of the
 * Effect text, so the order of rows in RowsOf and the {0}, {1}, {2} in the table have to be
 * changed together. Source and World derive where an item comes from out of the pool order and the
 * list of world items. Nothing here keeps state between calls.
 */
#include "Core/Meta/Story/ItemInfo.h"

#include <algorithm>
#include <cmath>

#include "Base/Format.h"
#include "Base/Numbers.h"
#include "Core/Items/ItemPool.h"
#include "Core/Items/ItemTuning.h"
#include "Core/Meta/Save/Lists.h"
#include "Core/Meta/Story/ItemAlbum.h"

namespace Tornik::Core::Meta
{
namespace
{
// The empty entry 0 for None plus 26 items. The position in the table is the item's number, so a
// new entry belongs at the place of its enumerator and raises this count. Too many entries don't
// compile, but missing ones at the end would silently become empty texts.
constexpr std::size_t ItemCount = 27;

// By number.
constexpr std::array<ItemInfo, ItemCount> Infos = {{
    {},
    // Saw
    {.What = "Öne fırlar, çarptığını devirir",
     .Key = "devirir",
     .How = "Öndeki rakibe yaklaşınca at.",
     .When = "Öndekine yaklaşınca at",
     .Purpose = "Hemen öndekini geç",
     .Counter = "Zıpla ya da kay. Kalkan geri yollar",
     .Effect = "Çarptığı rakip devrilir, {0} sn sendeler.",
     .Target = ItemTarget::Ahead},
    // Trap
    {.What = "Arkana bırak, basan durur",
     .Key = "durur",
     .How = "Rakip hemen arkandayken bırak.",
     .When = "Rakip hemen arkandayken bırak",
     .Purpose = "Arkandakini geride tut",
     .Counter = "Üstünden zıpla. Hayalet içinden geçer",
     .Effect = "Basan rakip {0} sn sendeler.",
     .Target = ItemTarget::Behind},
    // Shield
    {.What = "Her vuruşu durdurur, füzeyi geri yollar",
     .Key = "durdurur",
     .How = "Füze uyarısı ya da topaç gelince bas.",
     .When = "Füze uyarısında ya da topaç gelince",
     .Purpose = "Liderken arkadan geleni boşa çıkar",
     .Counter = "Süresi bitene kadar bekle",
     .Effect = "{0} sn her vuruşu durdurur; topacı, füzeyi geri yansıtır."},
    // Rock
    {.What = "Kaya ol, önüne geleni it",
     .Key = "it",
     .How = "Engel ve tuzak dizisinden önce bas.",
     .When = "Engel ve tuzak dizisinden önce",
     .Purpose = "Kalabalık bölümü ezip geç",
     .Counter = "Üstünden zıpla ya da yolundan çekil",
     .Effect = "{0} sn engeller durduramaz; ittiğin rakip {1} sn sendeler."},
    // Balloon
    {.What = "Boşlukların üstünden uç",
     .Key = "üstünden uç",
     .How = "Boşluğa düşmeden hemen önce bas.",
     .When = "Boşluğa düşmeden hemen önce",
     .Purpose = "Zor boşluğu tek seferde geç",
     .Counter = "Balondakini vur, patlar",
     .Effect = "{0} sn uçarsın; vurulursan patlar, düşersin."},
    // Ghost
    {.What = "Saldırılar içinden geçer",
     .Key = "içinden geçer",
     .How = "Tuzaklı ya da füze uyarılı anda bas.",
     .When = "Tuzak ya da füze uyarısı varken",
     .Purpose = "Saldırı yağmurunu zararsız atlat",
     .Counter = "Süresi bitince vur",
     .Effect = "{0} sn saldırılar ve tuzaklar sana işlemez."},
    // Lightning
    {.What = "Herkesi çarpar, öndekiler uzun durur",
     .Key = "öndekiler",
     .How = "Gerideyken bas, herkes sendeler.",
     .When = "Gerideyken",
     .Purpose = "Sondan herkesi birden yavaşlat",
     .Counter = "Son anda EĞİL. Kalkan emer",
     .Effect = "Öndekiler {0} sn, arkadakiler {1} sn sendeler.",
     .Target = ItemTarget::All},
    // Boost
    {.What = "Bir anda en hızlı sen olursun",
     .Key = "en hızlı",
     .How = "Düz ve açık yolda hemen bas.",
     .When = "Düz, açık yolda. Çarparsan biter",
     .Purpose = "Arayı kapat ya da aç",
     .Counter = "Hızlanan rakibi vur, hızı biter",
     .Effect = "{0} sn azami hız; çarpınca ya da vurulunca biter."},
    // Missile
    {.What = "Lideri bulur ve vurur",
     .Key = "vurur",
     .How = "Arayı kapatmak için gerideyken kullan.",
     .When = "3. ya da 4. sıradayken",
     .Purpose = "Kaçan lideri yakala",
     .Counter = "Son anda EĞİL. Kalkan geri yollar",
     .Lead = "Liderken arkandaki en yakına döner",
     .Effect = "Lider {0} sn sendeler, hız kaybeder; aran kapanır.",
     .Target = ItemTarget::Leader},
    // Nova
    {.What = "Öndekini sendeletir",
     .Key = "sendeletir",
     .How = "Öndeki rakip yakınken bas.",
     .When = "Öndeki rakip yakınken",
     .Purpose = "Hemen öndekini geç",
     .Counter = "Kalkan emer, Hayalet geçer",
     .Effect = "Öndeki rakip {0} sn sendeler.",
     .Target = ItemTarget::Ahead},
    // Supernova
    {.What = "Herkesi sendeletir",
     .Key = "Herkesi",
     .How = "Önünde birkaç rakip varken bas.",
     .When = "Önünde birkaç rakip varken",
     .Purpose = "Gerideyken bütün arayı kapat",
     .Counter = "Kalkan emer, Hayalet geçer",
     .Effect = "Herkes {0} sn sendeler.",
     .Target = ItemTarget::All},
    // Magnet
    {.What = "Öndekileri sana çeker",
     .Key = "sana çeker",
     .How = "Rakipler önünde yakınken bas.",
     .When = "Rakipler önünde, yakınken",
     .Purpose = "Öndeki grubu yanına çek",
     .Counter = "Kalkan emer, Hayalet geçer",
     .Lead = "Liderken gelen topacı ve füzeyi yutar",
     .Effect = "{0} m içindekiler {1} sn sana çekilir.",
     .Target = ItemTarget::Ahead},
    // Swap
    {.What = "Öndekiyle yer değiştir",
     .Key = "yer değiştir",
     .How = "Öndeki rakip yakınken bas.",
     .When = "Öndeki rakip yakınken",
     .Purpose = "Geçemediğin rakibi tek dokunuşla geç",
     .Counter = "Kalkan emer, Hayalet geçer",
     .Lead = "Liderken kısa bir hız alırsın",
     .Effect = "Yerler anında değişir; önünde kimse yoksa {2} sn hız.",
     .Target = ItemTarget::Ahead},
    // Oil
    {.What = "Arkana kaygan yağ dök",
     .Key = "kaygan yağ",
     .How = "Rakip arkandan gelirken bırak.",
     .When = "Rakip arkandan gelirken",
     .Purpose = "Arkandakini yavaşlat, arayı koru",
     .Counter = "Üstünden zıpla. Kaya siler",
     .Effect = "Basan {0} sn kayar, hızı biter.",
     .Target = ItemTarget::Behind},
    // Spring
    {.What = "İleri fırla, havada süzül",
     .Key = "fırla",
     .How = "Engel ya da boşluk önünde bas.",
     .When = "Engel ya da boşluk gelince",
     .Purpose = "Engel dizisini havadan geç",
     .Counter = "İnişini bekle, sonra vur",
     .Effect = "Fırlar, {0} sn süzülürsün."},
    // BirdFlock
    {.What = "Kuşlar rakipleri geri iter",
     .Key = "geri iter",
     .How = "Rakipler önündeyken bas.",
     .When = "Rakipler önündeyken",
     .Purpose = "Öndekileri birden geri çek",
     .Counter = "Yerde EĞİL, kay. Kalkan emer",
     .Effect = "Çarpılan rakip {0} sn geri sarılır.",
     .Target = ItemTarget::All},
    // GumRain
    {.What = "Rakiplerin önüne sakız yağar",
     .Key = "sakız yağar",
     .How = "Rakipler yerdeyken bas.",
     .When = "Rakipler yerdeyken",
     .Purpose = "Rakipleri zıplamaya zorla",
     .Counter = "Gölgeyi gör, zıpla",
     .Effect = "Basan {0} sn geri çekilir.",
     .Target = ItemTarget::All},
    // Hourglass
    {.What = "Rakipler zamanda geri sarılır",
     .Key = "geri sarılır",
     .How = "Herkes önündeyken bas.",
     .When = "Herkes önündeyken",
     .Purpose = "Açılan arayı bir anda kapat",
     .Counter = "Son anda EĞİL. Kalkan emer",
     .Effect = "Rakipler {0} sn geriye sarılır.",
     .Target = ItemTarget::All},
    // Sled
    {.What = "İnişte en hızlı sen olursun",
     .Key = "en hızlı",
     .How = "Uzun inişten hemen önce bas.",
     .When = "Uzun inişten hemen önce",
     .Purpose = "Uzun inişi kazan; düzde yavaşlarsın",
     .Counter = "Kızaktakini vur, kızak biter",
     .Effect = "{0} sn kızaktasın; inişte çok hızlı, düzde yavaş."},
    // Seagull
    {.What = "Öndekinin eşyasını kapar",
     .Key = "kapar",
     .How = "Önündeki rakibin eşyası varken bas.",
     .When = "Öndekinin eşyası varken",
     .Purpose = "Rakibin eşyasını elinden al",
     .Counter = "Eşyanı hemen kullan",
     .Lead = "Liderken arkandakinin eşyasını kapar",
     .Effect = "Eşya sana geçer; eli boşsa rakip {1} sn geri çekilir.",
     .Target = ItemTarget::Ahead},
    // Snowman
    {.What = "Arkana kardan adam dik",
     .Key = "kardan adam",
     .How = "Rakip arkandan gelirken bırak.",
     .When = "Rakip arkandan gelirken",
     .Purpose = "Dar yolda arkandakini durdur",
     .Counter = "Basılı zıpla. Kaya ezer",
     .Effect = "Çarpan {0} sn sendeler ve geri sarılır.",
     .Target = ItemTarget::Behind},
    // BeachBall
    {.What = "Top öne sekerek gider",
     .Key = "sekerek",
     .How = "Rakip önünde yakınken at.",
     .When = "Rakip önünde, yakınken at",
     .Purpose = "Öndeki grubu zıplat, şaşırt",
     .Counter = "Alçakken zıpla, yüksekken altından geç",
     .Effect = "Üstüne düşen {0} sn sendeler, topu ileri iter.",
     .Target = ItemTarget::Ahead},
    // AshCloud
    {.What = "Rakiplerin gözünü kül kapar",
     .Key = "kül",
     .How = "Zor bölüm gelmeden bas.",
     .When = "Zor bölüm gelmeden hemen önce",
     .Purpose = "Rakipleri engele çarptır",
     .Counter = "Kalkan emer, Hayalet geçer",
     .Effect = "Rakipler {0} sn kör koşar, engeli geç görür.",
     .Target = ItemTarget::All},
    // WindTunnel
    {.What = "Öndekine yapış, önüne fırla",
     .Key = "önüne fırla",
     .How = "Önünde rakip varken bas; lidere çıkmaz.",
     .When = "Önünde yakın bir rakip varken",
     .Purpose = "Öndekini tek hamlede geç",
     .Counter = "Arkandakini vur, tünel kopar",
     .Lead = "Liderken kutudan çıkmaz",
     .Effect = "{0} m içindeki öndekinin arkasına çekilip önüne inersin.",
     .Target = ItemTarget::Ahead},
    // Mirror
    {.What = "Rakibin eşyası sende de olur",
     .Key = "sende de",
     .How = "Yakındaki rakibin eşyası varken bas.",
     .When = "Yakındaki rakibin eşyası varken",
     .Purpose = "Rakibin silahını sen de kullan",
     .Counter = "Eşyanı hemen kullan",
     .Effect = "{0} m içindekinin eşyası kopyalanır; kimse yoksa {1} sn bekler."},
    // Door
    {.What = "Kapıdan gir, ileriden çık",
     .Key = "ileriden çık",
     .How = "Önünde engel, boşluk ya da rakip varken bas.",
     .When = "Önünde engel, boşluk ya da rakip varken",
     .Purpose = "Engeli atla, öne geç",
     .Counter = "Peşinden sen de gir",
     .Effect = "{0} m ileriden çıkarsın; kapı {1} sn açık kalır."},
}};

// Describes a number without holding it: the pointer to member is applied to a tuning later, in
// Numbers. So a changed tuning shows up in the texts without an edit here. Seconds are the default
// unit, hence rows in metres or with a factor must name theirs.
struct NumberRow
{
    std::string_view Label;
    float ItemTuning::*Value = nullptr; // none: a supernova's stun of three rivals
    std::string_view Unit = "sn";
};

// The rows of an item in the order of its Effect placeholders: row 0 fills {0}, row 1 fills {1}.
// Rows that the text doesn't mention may follow or stand between, but they still take up a place.
// An item may have at most ItemInfo::MaxNumbers rows, because EffectArgs writes them into an array
// of that size. The labels are string literals, so views of them stay valid after the vector is
// gone.
std::vector<NumberRow> RowsOf(ItemKind item)
{
    using T = ItemTuning;
    constexpr std::string_view metres = "m";
    switch (item)
    {
    case ItemKind::None:
        return {};
    case ItemKind::Saw:
        return {{"Sendeleme", &T::SawStunSeconds}};
    case ItemKind::Trap:
        return {{"Sendeleme", &T::TrapStunSeconds}};
    case ItemKind::Shield:
        return {{"Süre", &T::ShieldSeconds}};
    case ItemKind::Rock:
        return {{"Süre", &T::RockSeconds}, {"İtme", &T::RockShoveStunSeconds}};
    case ItemKind::Balloon:
        // The second value is a factor and not a time, so it overrides the default unit. The
        // Effect text uses only the duration.
        return {{"Süre", &T::BalloonSeconds}, {"Vuruş çarpanı", &T::BalloonHitMultiplier, "×"}};
    case ItemKind::Ghost:
        return {{"Süre", &T::TransformSeconds}};
    case ItemKind::Lightning:
        return {{"Öndekiler", &T::LightningStunSeconds}, {"Arkadakiler", &T::LightningBehindStunSeconds}};
    case ItemKind::Boost:
        return {{"Süre", &T::BoostSeconds}};
    case ItemKind::Missile:
        // The Effect text speaks of the leader being hit and takes row 0. The stun for a missile
        // that the leader fires himself is listed as a number only.
        return {{"Sendeleme", &T::MissileStunSeconds}, {"Lider atarsa", &T::MissileBackStunSeconds}};
    case ItemKind::Nova:
        return {{"Sendeleme", &T::NovaStunSeconds}, {"Gecikme", &T::NovaHitDelaySeconds}};
    case ItemKind::Supernova:
        // The first row has no pointer on purpose. This stun depends on the number of rivals, so
        // no single field holds it and Numbers calls SupernovaStunFor instead. It must stay first,
        // since the Effect text reads it as {0}.
        return {{"Sendeleme"}, {"Gecikme", &T::SupernovaHitDelaySeconds}};
    case ItemKind::Magnet:
        // The range comes before the duration because the text says "{0} m" and then "{1} sn". The
        // guard time is not in the Effect text.
        return {{"Menzil", &T::MagnetRange, metres}, {"Süre", &T::MagnetSeconds}, {"Koruma", &T::MagnetGuardSeconds}};
    case ItemKind::Swap:
        // The Effect text uses {2} alone, the leader's boost. The two gaps before it are not in
        // the text, but removing or moving one would leave {2} with a wrong or an empty value.
        // Three rows are also the most that EffectArgs has room for.
        return {{"En yakın", &T::SwapMinGap, metres},
                {"En uzak", &T::SwapMaxGap, metres},
                {"Lider hızı", &T::SwapLeaderBoostSeconds}};
    case ItemKind::Oil:
        return {{"Kayma", &T::OilSlipSeconds}, {"Uzunluk", &T::OilLength, metres}};
    case ItemKind::Spring:
        return {{"Süzülme", &T::SpringGlideSeconds}};
    case ItemKind::BirdFlock:
        return {{"Geri sarma", &T::BirdRewindSeconds}};
    case ItemKind::GumRain:
        return {{"Geri çekme", &T::GumRewindSeconds}, {"Düşüş", &T::GumFallSeconds}};
    case ItemKind::Hourglass:
        return {{"Geri sarma", &T::HourglassRewindSeconds}};
    case ItemKind::Sled:
        return {{"Süre", &T::SledSeconds}};
    case ItemKind::Seagull:
        // The text takes {1}, the rewind of a rival with empty hands, so the range has to keep the
        // first place.
        return {{"Menzil", &T::GullRange, metres}, {"Eli boşsa", &T::GullRewindSeconds}};
    case ItemKind::Snowman:
        return {{"Sendeleme", &T::SnowmanStunSeconds}, {"Geri sarma", &T::SnowmanRewindSeconds}};
    case ItemKind::BeachBall:
        return {{"Sendeleme", &T::BeachBallStunSeconds}};
    case ItemKind::AshCloud:
        return {{"Süre", &T::AshCloudSeconds}};
    case ItemKind::WindTunnel:
        return {{"Menzil", &T::WindRange, metres}};
    case ItemKind::Mirror:
        return {{"Menzil", &T::MirrorRange, metres}, {"Bekleme", &T::MirrorWaitSeconds}};
    case ItemKind::Door:
        return {{"Mesafe", &T::DoorDistance, metres}, {"Açık kalma", &T::DoorOpenSeconds}};
    }
    // Reached by a value that has no case above. Such an item has no numbers, like None, and its
    // texts get empty arguments.
    return {};
}
}

const ItemInfo& ItemInfo::Of(ItemKind item)
{
    const auto index = static_cast<std::size_t>(item);
    // A number past the table falls back to entry 0, whose texts are empty, so a caller gets a
    // valid reference for whatever kind it passes. For example 26 is the door and 27 gives the
    // empty entry. The table lives as long as the program, so the reference may be kept.
    return Infos[index < Infos.size() ? index : 0];
}

bool ItemInfo::IsSkill(ItemKind item)
{
    return item == ItemKind::Nova || item == ItemKind::Supernova;
}
std::int32_t ItemInfo::World(ItemKind item)
{
    // The place in WorldItems is the world's number, and WorldNames follows the same order: Sled
    // gives 0 for "Alpler", Seagull gives 4 for "İstanbul". Reordering one of the lists alone
    // would name the wrong world.
    return Lists::IndexOf(ItemAlbum::WorldItems, item);
}
ItemSource ItemInfo::Source(ItemKind item)
{
    // Skills and world items are sorted out first, because what is left over ends as Pool whether
    // the pool order contains it or not.
    if (IsSkill(item))
        return ItemSource::Skill;
    if (World(item) >= 0)
        return ItemSource::World;
    const std::int32_t place = Lists::IndexOf(ItemPool::Order, item);
    // The first StarterCount places of the pool order are the starters, so moving an item in that
    // order can change its source. An item that isn't found has place -1; without the check for 0
    // it would count as a starter. None takes this way too and comes out as Pool.
    return place >= 0 && place < ItemPool::StarterCount ? ItemSource::Starter : ItemSource::Pool;
}

std::vector<ItemNumber> ItemInfo::Numbers(ItemKind item, const ItemTuning& tuning)
{
    constexpr std::int32_t rivals = 3;
    std::vector<ItemNumber> numbers;
    // One number for each row, in the same order, so that indexes still match the placeholders. A
    // null pointer stands for the supernova, whose stun is computed for the three rivals above;
    // other rows read their field from the tuning passed in.
    for (const NumberRow& row : RowsOf(item))
        numbers.push_back({row.Label, row.Value ? tuning.*row.Value : tuning.SupernovaStunFor(rivals), row.Unit});
    return numbers;
}

std::string ItemInfo::Format(float value, bool comma)
{
    // Half of the last decimal shown. A value this close to a whole number is replaced by it, so
    // that float noise can't leave decimals behind: 2.997 is 0.003 away from 3 and becomes 3,
    // while 1.25 is 0.25 away from 1 and stays.
    constexpr float near = 0.005f;
    const float whole = static_cast<float>(RoundHalfEven(static_cast<double>(value)));
    // The namespace is needed, since inside this method a plain Format would find ItemInfo::Format
    // first.
    std::string text = Tornik::Format("{0:0.##}", std::abs(value - whole) <= near ? whole : value);
    if (comma)
        std::ranges::replace(text, '.', ',');
    return text;
}

// Turns the numbers into the arguments of the Effect text, without labels and units, because the
// text spells out its own units. Places without a row keep an empty string: the saw fills only the
// first of three, and None leaves them all empty. The transform doesn't check the size of the
// array, so it relies on RowsOf to stay within MaxNumbers.
std::array<std::string, ItemInfo::MaxNumbers> ItemInfo::EffectArgs(ItemKind item, const ItemTuning& tuning, bool comma)
{
    std::array<std::string, MaxNumbers> texts;
    std::ranges::transform(Numbers(item, tuning), texts.begin(),
                           [&](const ItemNumber& number) { return Format(number.Value, comma); });
    return texts;
}
}
