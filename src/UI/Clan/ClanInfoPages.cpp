#include "UI/Clan/ClanInfoPages.h"

#include "Base/Text.h"
#include "Kit/Texts/ClanText.h"
#include "Services/L.h"
#include "Services/LiveConfigService.h"
#include "UI/Clan/ClanWords.h"

namespace Tornik::UI::ClanInfoPages
{
using Core::Clan::ClanWeekView;
using Tone = ClanInfo::Tone;
using L::F;
using L::T;

namespace
{
const auto& Rules()
{
    return Services::LiveConfigService::Config();
}

std::vector<std::int32_t> Levels(const ClanWeekView* week)
{
    const auto& rules = Rules();
    if (week && !week->Levels.empty())
        return week->Levels;
    return {rules.ClanLevel1Points, rules.ClanLevel2Points, rules.ClanLevel3Points, rules.ClanLevel4Points,
            rules.ClanLevel5Points};
}

ClanInfo::Section Points(const ClanWeekView* week)
{
    const auto& rules = Rules();
    const std::int32_t limit = week && week->Limit > 0 ? week->Limit : rules.ClanWeekRaces;
    return {T("PUAN"),
            {{"flag", "+" + std::to_string(rules.ClanFinishPoints), T("Bitirdiğin her çevrim içi yarış"),
              F("Kaybetsen de yazar. 1. +{0}, 2. +{1}, 3. +{2} ekler.", rules.ClanRank1Points, rules.ClanRank2Points,
                rules.ClanRank3Points),
              Tone::Gold},
             {"pass", std::to_string(limit), T("Haftada sana sayılan yarış"),
              F("{0}. yarıştan sonrası sandığa yazmaz.", limit + 1), Tone::Teal},
             {"map", "0", T("Macera ve Antrenman"), T("Çevrim dışı yarışlar puan getirmez."), Tone::Mist}}};
}

ClanInfo::Section Chest(const ClanWeekView* week)
{
    const auto levels = Levels(week);
    std::vector<std::string> points;
    for (const std::int32_t level : levels)
        points.push_back(ClanText::Number(level));
    return {T("SANDIK"),
            {{"clan-trunk", F("{0} seviye", levels.size()), F("{0} puan", Text::Join(points, " · ")),
              T("Her seviye sandığa daha çok coin koyar."), Tone::Gold},
             {"quests", "+1", T("Haftanın hedefi tamamlanınca"), T("Sandık bir seviye daha atlar."), Tone::Teal},
             {"friends", T("Herkes"), T("Aynı sandığı alır"),
              F("O hafta en az 1 yarışı olan ve {0} saattir klanda olan herkes.", Rules().ClanChestHours), Tone::Sky},
             {"clock", ClanWords::WeekEnd(week ? week->EndMs : 0), T("Hafta kapanır, sandık açılır"),
              T("Alınmayan sandık 4 hafta bekler."), Tone::Coral}}};
}
}

ClanInfo::Page Own(const ClanWeekView* week)
{
    return {T("Klanım nasıl işler?"),
            T("Puan, sandık, Klan Odası ve mesajlar"),
            {Points(week),
             Chest(week),
             {T("KLAN ODASI"),
              {{"flag", T("4 kişi"), T("Kendi aranızda yarışırsınız"),
                T("Dördünüzün puanı aynı sandığa gider. Kimse puan kaybetmez."), Tone::Coral},
               {"characters", T("Bot"), T("Boş koltuğa bot oturur"), T("Yarış yine sayılır, bot sandığa puan yazmaz."),
                Tone::Mist}}},
             {T("MESAJLAR"),
              {{"guide", T("MESAJ"), T("Hazır mesaj ve emoji"),
                T("Serbest yazı yok. 3 saniyede bir mesaj gönderebilirsin."), Tone::Sky},
               {"pin", "@", T("Bir üyeyi etiketle"),
                F("Bir karta dokun, sonra @adına bas. Saatte {0} etiket.", Rules().ClanTagsHour), Tone::Sky},
               {"clan-meet", T("Randevu"), T("Lider ve yardımcılar açar"),
                T("Üyeler Geliyorum, Belki ya da Gelemem der. Saatinde oda kurulur."), Tone::Teal},
               {"news", T("Duyuru"), T("Akışın tepesinde durur"),
                T("Klan bul'da da görünür. Lider ve yardımcılar sabitler."), Tone::Teal}}}}};
}

ClanInfo::Page Members()
{
    const auto& rules = Rules();
    return {
        T("Üyeler ve roller"),
        T("Kim ne yapabilir, kurallar ne"),
        {{T("ROLLER"),
          {{"crown", T("Lider"), T("Klanı yönetir"), T("Bayrak, ad, giriş türü, yardımcı atamak, herkesi çıkarmak."),
            Tone::Gold},
           {"shield", T("Yardımcı"), F("En çok {0} kişi", rules.ClanDeputies),
            F("İstekleri onaylar, üye çıkarır (günde {0}), randevu ve duyuru açar.", rules.ClanDeputyKicks), Tone::Sky},
           {"characters", T("Üye"), T("Yarışır, yazar"), T("Klan Odası kurar, mesaj yazar, randevuya cevap verir."),
            Tone::Mist}}},
         {T("KURALLAR"),
          {{"friends", std::to_string(rules.ClanMembers), T("Klan en çok bu kadar kişi"),
            T("Dolu klana istek gönderilemez."), Tone::Teal},
           {"moon", T("pasif"), F("{0} gün yarışmayan üye", rules.ClanIdleDays),
            T("Yanında pasif yazar, lider onu çıkarabilir."), Tone::Coral},
           {"crown", F("{0} gün", rules.ClanAwayDays), T("Lider oyuna girmezse"),
            T("Liderlik en kıdemli yardımcıya geçer. Klan sahipsiz kalmaz."), Tone::Gold},
           {"leave", F("{0} sa", rules.ClanWaitHours), T("Klandan ayrılınca"),
            T("Bu sürede başka klana giremezsin. O haftanın sandığı gider."), Tone::Coral},
           {"bell-off", T("Sessiz"), T("Bir üyeyi sessize al"), T("Mesajları yalnız senden gizlenir, ona söylenmez."),
            Tone::Mist}}}}};
}

ClanInfo::Page Ranking(std::int64_t endMs)
{
    return {T("Klan Sıralaması"),
            T("Neye göre sıralanır, ne kazandırır"),
            {{T("NEYE GÖRE"),
              {{"trophy", T("Puan"), T("Klanın bu haftaki sandık puanı"),
                T("Üyelerin yarışlarından gelen puanın toplamı. Ayrı bir puan yok."), Tone::Gold},
               {"stopwatch", T("Eşit"), T("Eşit puanda önce ulaşan üstte"), T("Sonradan aynı puana gelen öne geçemez."),
                Tone::Sky},
               {"odds", T("İlk 100"), T("Listede ilk 100 klan"),
                T("Klanın listede değilse sırası en altta görünür. Puanı 0 olan klan görünmez."), Tone::Teal},
               {"clock", ClanWords::WeekEnd(endMs), T("Sıralama sıfırlanır"),
                T("Sandıkla aynı anda, her hafta yeniden başlar."), Tone::Coral}}},
             {T("ÖDÜL"),
              {{"medal-1", T("İlk 3"), T("Bayrağa bir haftalık rozet"),
                T("Altın, gümüş, bronz. Sonraki hafta boyunca klanın yanında durur."), Tone::Gold},
               {"clan-trunk", T("Sandık"), T("Coin ödülü sandıktan gelir"),
                T("Sıralama coin ya da güç vermez. Her klan kendi sandığını açar."), Tone::Teal}}}}};
}

ClanInfo::Page Finding()
{
    const auto& rules = Rules();
    return {
        T("Klan bulmak"),
        T("Öneriler, giriş türleri, klan kurmak"),
        {{T("ÖNERİLER"),
          {{"clan", T("3 klan"), T("Sana uygun klanlar"), T("Dilin, ligin ve klanın son 7 günü bakılarak seçilir."),
            Tone::Gold},
           {"clan-report", T("Bildir"), T("Uygunsuz klan adı"),
            T("Kartın köşesindeki küçük bayrak şikâyeti bize iletir."), Tone::Mist}}},
         {T("GİRİŞ"),
          {{"ready", T("Açık klan"), T("Herkese açık"), T("Dokunursun, hemen girersin."), Tone::Teal},
           {"hand", T("İstek"), T("İstekle"), T("Lider ya da yardımcı onaylayınca girersin."), Tone::Sky},
           {"add-friend", T("Davet"), T("Yalnız davetle"), T("Lider ya da yardımcı seni davet etmeden girilmez."),
            Tone::Coral},
           {"league-2", T("Şart"), T("Lig şartı"), T("Lider bir lig şartı koyabilir. Tutmayan giremez."), Tone::Mist}}},
         {T("KLAN KURMAK"),
          {{"coin", std::to_string(rules.ClanCreateCoins), T("Klan kurmak coin ister"), T("Klan silinirse iade yok."),
            Tone::Gold},
           {"clan", "1", T("Bir anda tek klan"),
            F("Çıktıktan sonra {0} saat başka klana giremezsin.", rules.ClanWaitHours), Tone::Coral}}}}};
}
}
