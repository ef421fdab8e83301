/*
 * Supplies the Istanbul place cards, ten constant Turkish texts that read as a route: from
 * Sultanahmet through the covered bazaar, over the Golden Horn to Galata and Beyoğlu, along the
 * Bosphorus shore and out to Kız Kulesi. The table lives inside one accessor as static data, and
 * callers receive a read-only view of it instead of a copy. The order is part of the content,
 * since some landmark notes speak of what lies behind or at the start of the road, and the last
 * card says that the final ends there. The ten cards share the single country code "TR".
 */
#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta
{
// The result depends on no input and no object state; the body only exposes its static table, so a
// call after the first costs little more than building a pointer and a length. Callers own nothing
// and have nothing to release. Views from separate calls refer to the same cards, so a pointer or
// reference to a card taken from one call still matches the card seen through another. The
// returned range is never empty, because its length is fixed at ten when the code is compiled.
std::span<const PlaceCard> PlaceInfo::Istanbul()
{
    // Landmark names are not unique across the table, so a name alone cannot identify an entry.
    // Ayasofya appears in the first two cards with different notes, the second written for someone
    // who has already passed it. Other entries are repeated word for word: the Dolmabahçe Sarayı
    // note stands in both the Dolmabahçe and the Boğaz Köprüsü cards, so its 285 rooms must be
    // edited in both, and in the Fact of the former. Landmark lists run from two entries, as for
    // Eminönü, to four, as for İstiklal, so a reader should go by the list and not assume a fixed
    // number.
    static const PlaceCard cards[] = {
        {.Title = "Sabah Meydanı",
         .Place = "Sultanahmet Meydanı",
         .Region = "Tarihi Yarımada, İstanbul",
         .Countries = {"TR"},
         .Fact = "Meydan, 1.800 yıllık bir Roma hipodromunun yerinde; eski adı Atmeydanı.",
         .History = "Hipodrom 3. yüzyılın başında yapıldı ve 4. yüzyılda büyütüldü; araba yarışlarını on binlerce kişi "
                    "izlerdi. Osmanlı döneminde meydanda şenlikler düzenlendi. Bugün eski yarış alanının ortasında üç "
                    "anıt durur.",
         .Geography = "Sultanahmet, Marmara Denizi ile Haliç arasındaki Tarihi Yarımada'dadır. Meydan, 1985'ten beri "
                      "UNESCO Dünya Mirası olan İstanbul'un Tarihi Alanları içindedir.",
         .Landmarks = {{"Ayasofya", "537'de tamamlandı; 2020'den beri yeniden cami."},
                       {"Alman Çeşmesi", "1901'de açıldı; parçaları Almanya'dan getirildi."},
                       {"Sultanahmet Camii", "1609–1617; altı minareli, içi mavi İznik çinileriyle süslü."},
                       {"Theodosius Dikilitaşı", "MÖ 1490 dolayında Mısır'da dikildi, 390'da buraya getirildi."}}},
        {.Title = "Çarşı Kapısı",
         .Place = "Kapalıçarşı",
         .Region = "Tarihi Yarımada, İstanbul",
         .Countries = {"TR"},
         .Fact = "61 sokak ve 4.000'den fazla dükkânla dünyanın en eski kapalı çarşılarından.",
         .History = "Çarşının çekirdeği, fetihten kısa süre sonra, 1455 dolayında yapımına başlanan taş bir "
                    "bedestendir; burada kumaş ve mücevher satılırdı. Çevresindeki dükkânlar zamanla bugünkü çarşıya "
                    "dönüştü. 1894 depreminde zarar gören yapı onarıldı.",
         .Geography = "Kapalıçarşı, Tarihi Yarımada'nın ortasında, Beyazıt ile Nuruosmaniye arasındadır. Sokaklarının "
                      "üstü tonozlarla örtülüdür; yağmurda da dolaşılır.",
         .Landmarks = {{"Ayasofya", "Yolun başında, arkada kalan büyük kubbe."},
                       {"Sultanahmet Camii", "Altı minaresi Divanyolu'na çıkarken geride kalır."},
                       {"Nuruosmaniye Kapısı", "Çarşının doğu ucundaki kapı; Nuruosmaniye Camii'ne açılır."}}},
        {.Title = "Eminönü",
         .Place = "Eminönü",
         .Region = "Haliç kıyısı, İstanbul",
         .Countries = {"TR"},
         .Fact = "Yeni Cami'nin yapımı 1597'de başladı, cami ancak 1665'te açıldı.",
         .History = "Gemiler Bizans ve Osmanlı dönemlerinde yüklerini bu kıyıya indirirdi. Yeni Cami'nin yanındaki "
                    "Mısır Çarşısı 1660'larda yapıldı. Yakındaki Sirkeci Garı 1890'da açıldı; Avrupa'dan gelen trenler "
                    "burada dururdu.",
         .Geography = "Eminönü, Haliç'in Boğaz'a açıldığı ağızda, Galata Köprüsü'nün güney ucundadır. Haliç yaklaşık "
                      "7,5 km uzunluğunda, korunaklı bir doğal limandır.",
         .Landmarks = {{"Yeni Cami", "Rıhtımın üstünde, Haliç'e bakan kubbeleriyle."},
                       {"Galata Kulesi", "Haliç'in karşı yakasında, yamacın tepesinde."}}},
        {.Title = "Galata Köprüsü",
         .Place = "Galata Köprüsü",
         .Region = "Haliç, İstanbul",
         .Countries = {"TR"},
         .Fact = "Bugünkü köprü 1994'te bitti; aynı yerde yapılan beşinci köprü.",
         .History = "Bu noktada Haliç'i geçen ilk köprü 1845'te açılan ahşap bir köprüydü. Bugünkü köprü, aynı yerdeki "
                    "beşinci köprü olarak 1994'te tamamlandı. Alt katına 2003'te lokantalar eklendi.",
         .Geography = "Köprü, Haliç'in ağzında Eminönü ile Karaköy'ü bağlar ve 490 m uzunluğundadır. Üstünde olta atan "
                      "balıkçılar İstanbul'un tanıdık görüntülerindendir.",
         .Landmarks = {{"Galata Köprüsü", "Üstü yol, altı lokantalar: parkurun kendisi."},
                       {"Yeni Cami", "Köprünün Eminönü ucunda, arkada kalır."}}},
        {.Title = "Galata Kulesi",
         .Place = "Galata Kulesi",
         .Region = "Beyoğlu, İstanbul",
         .Countries = {"TR"},
         .Fact = "1348'de Cenevizliler yaptı; boyu yaklaşık 63 metre.",
         .History =
             "Galata 13. yüzyılda bir Ceneviz kolonisiydi. Kule 1348'de surların parçası olarak yapıldı; ilk adı "
             "Kutsal Haç Kulesi'ydi. 18. yüzyıldan sonra yangın gözetleme kulesi oldu, 2020'den beri müzedir.",
         .Geography = "Galata, Haliç'in kuzey kıyısında, Karaköy'den yukarı tırmanan dik bir yamaçtadır. Bankalar "
                      "Caddesi bu yamacın eteğinden geçer.",
         .Landmarks = {{"Kamondo Merdivenleri",
                        "1870–1880 dolayında yapılan kıvrımlı merdiven; Bankalar Caddesi'ne iner."},
                       {"Galata Kulesi", "Ceneviz surlarının kulesi; 2020'den beri müze."}}},
        {.Title = "İstiklal",
         .Place = "İstiklal Caddesi",
         .Region = "Beyoğlu, İstanbul",
         .Countries = {"TR"},
         .Fact = "1,4 km'lik cadde Tünel'den Taksim'e uzanır; tramvay 1990'da geri döndü.",
         .History =
             "Caddenin eski adı Cadde-i Kebir'di; Fransızca Grande Rue de Péra diye bilinirdi. 1923'te Cumhuriyet'in "
             "ilanından sonra İstiklal adını aldı. Nostaljik tramvay 1990'da yeniden çalışmaya başladı.",
         .Geography = "İstiklal, Haliç'in kuzeyindeki Beyoğlu'nda, Tünel Meydanı ile Taksim Meydanı arasında bir yaya "
                      "caddesidir. Caddede tarihî kiliseler, okullar ve pasajlar sıralanır.",
         .Landmarks = {{"Sent Antuan Kilisesi", "1912'de bitti; İstanbul'un en büyük Katolik kilisesi."},
                       {"Galatasaray Lisesi", "1481'de kuruldu; Türkiye'nin en eski lisesi."},
                       {"Aya Triada Kilisesi", "1880'de tamamlanan Rum Ortodoks kilisesi, Taksim yakınında."},
                       {"Cumhuriyet Anıtı", "1928'de açıldı; Cumhuriyet'in kuruluşunu anar."}}},
        {.Title = "Dolmabahçe",
         .Place = "Dolmabahçe Sarayı",
         .Region = "Beşiktaş, Boğaziçi",
         .Countries = {"TR"},
         .Fact = "Türkiye'nin en büyük sarayı; 285 odası var.",
         .History = "Sarayın yapımı 1843'te başladı ve 1856'da bitti; padişah, Topkapı Sarayı'ndan buraya taşındı. "
                    "Mustafa Kemal Atatürk 10 Kasım 1938'de burada hayata gözlerini yumdu. Saray bugün müzedir.",
         .Geography = "Saray, Boğaz'ın Avrupa kıyısında, Kabataş ile Beşiktaş arasındadır. Adı \"doldurulmuş bahçe\" "
                      "anlamına gelir.",
         .Landmarks = {{"Dolmabahçe Sarayı", "Boğaz'a bakan uzun cephe; 285 odası var."},
                       {"Dolmabahçe Saat Kulesi", "1890'larda yapılan dört katlı, 27 metrelik kule."}}},
        {.Title = "Vapur İskelesi",
         .Place = "Beşiktaş İskelesi",
         .Region = "Boğaziçi, İstanbul",
         .Countries = {"TR"},
         .Fact = "İlk buharlı vapurlar Boğaz'ı 1837'de geçmeye başladı.",
         .History = "Boğaz'da ilk özel buharlı vapurlar 1837'de çalıştı. 1851'de kurulan bir şirketle düzenli Boğaz "
                    "seferleri başladı. Bugün Beşiktaş'tan Üsküdar ve Kadıköy'e sık vapur kalkar.",
         .Geography =
             "Boğaz, Karadeniz'i Marmara Denizi'ne bağlar ve Avrupa ile Asya'yı ayırır. Uzunluğu yaklaşık 31 km'dir.",
         .Landmarks = {{"Beşiktaş İskelesi", "Vapurların yanaştığı iskele; buradan karşı yakaya geçilir."},
                       {"Kız Kulesi", "Üsküdar açığında, küçük bir adacığın üstünde."},
                       {"Haydarpaşa Garı", "Kadıköy kıyısında, Anadolu trenlerinin tarihî garı."}}},
        {.Title = "Boğaz Köprüsü",
         .Place = "15 Temmuz Şehitler Köprüsü",
         .Region = "Boğaziçi, İstanbul",
         .Countries = {"TR"},
         .Fact = "1973'te açıldı; iki kulesi arası 1.074 metre.",
         .History = "Köprü 30 Ekim 1973'te açıldı. Boğaz'daki üç asma köprünün en eskisi ve en güneydekisidir. 2016'da "
                    "adı 15 Temmuz Şehitler Köprüsü oldu.",
         .Geography = "Köprü Avrupa yakasında Ortaköy'ü, Asya yakasında Beylerbeyi'ni bağlar; toplam uzunluğu 1.560 "
                      "m'dir. Boğaz'ın en dar yeri yaklaşık 700 m'dir.",
         .Landmarks = {{"15 Temmuz Şehitler Köprüsü", "Ortaköy ile Beylerbeyi arasındaki asma köprü."},
                       {"Dolmabahçe Sarayı", "Boğaz'a bakan uzun cephe; 285 odası var."}}},
        {.Title = "Kız Kulesi",
         .Place = "Kız Kulesi",
         .Region = "Üsküdar, Boğaziçi",
         .Countries = {"TR"},
         .Fact = "Üsküdar kıyısından yaklaşık 200 m açıkta, küçük bir adacığın üstünde.",
         .History = "Adacıktaki ilk kule 12. yüzyılda, Boğaz'a çekilen zincirin ucunu korumak için yapıldı. Yapı "
                    "sonraki yüzyıllarda fener, gözetleme kulesi ve karantina yeri oldu. Onarımın ardından 2023'te "
                    "yeniden ziyarete açıldı.",
         .Geography =
             "Kule, Boğaz'ın Marmara Denizi'ne açılan güney girişindedir. Üsküdar, İstanbul'un Asya yakasındadır.",
         .Landmarks = {{"Kız Kulesi", "Final burada biter; Boğaz'ın girişindeki kule."},
                       {"Haydarpaşa Garı", "Kadıköy kıyısında, Anadolu trenlerinin tarihî garı."}}},
    };
    // Returning the array by name creates only the view; the cards and their nested lists stay
    // where they are. The length comes from the initialiser, so the ten entries give valid
    // positions 0 to 9, with Sabah Meydanı first and Kız Kulesi last. Appending a card after Kız
    // Kulesi would need more than a new entry, because that card's landmark text calls it the
    // place where the final ends. Reordering needs the same care: Yeni Cami is described as left
    // behind in the Galata Köprüsü card, which holds only while Eminönü comes before it.
    return cards;
}
}
