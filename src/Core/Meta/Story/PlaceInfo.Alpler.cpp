/*
 * Supplies the Alpine place cards: ten constant records of Turkish text, pairing a title with a
 * real place, its region, country codes, one short fact, two longer paragraphs and three named
 * landmarks. A single accessor holds the table as a function-local static and hands out a view
 * over it, so a caller reads the cards where they lie, without copying or owning them. The
 * sequence runs from three Austrian cards through three Italian and three Swiss ones to
 * Matterhorn, which lies on a border and carries two codes. Nothing is computed or looked up here,
 * so changing the content means editing the table.
 */
#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta
{
// Takes no argument and reads no member state, so repeated calls give the same ten cards in the
// same order. The table is initialised no later than the first call, and if two threads make that
// first call together, the language makes one wait until the other has finished. The elements are
// const, so the span lets callers read but not edit them. A caller that picks a card by position
// must keep the index between 0 and 9, because an out-of-range span index is undefined behaviour:
// index 0 is Hallstatt Gölü and index 9 is Matterhorn Zirvesi.
std::span<const PlaceCard> PlaceInfo::Alpler()
{
    // The designators must follow the order in which PlaceCard declares its fields; C++ lets one
    // be skipped but not moved. Adjacent literals are joined with nothing between them, so a
    // wrapped sentence needs its trailing space: "Şelalesi 18. " and "yüzyılda" become "Şelalesi
    // 18. yüzyılda". Numbers follow Turkish style, where 3.798 metre means 3798 metres and 9,3
    // kilometre means nine and three tenths. Some figures occur twice in a card and must change
    // together, such as Staubbach's 297 metres in both Fact and Landmarks. Countries is a list
    // because Matterhorn needs "CH" and "IT"; CH is the ISO code for Switzerland.
    static const PlaceCard cards[] = {
        {.Title = "Hallstatt Gölü",
         .Place = "Hallstatt",
         .Region = "Salzkammergut, Avusturya",
         .Countries = {"AT"},
         .Fact = "Bir Demir Çağı kültürü bu köyün adını taşır: Hallstatt kültürü.",
         .History = "Hallstatt'ın tuzu binlerce yıldır çıkarılır; buradaki maden dünyanın bilinen en eski tuz "
                    "madenlerinden biridir. MÖ 800–450 arasındaki Demir Çağı kültürü adını bu köyden aldı. Bölge "
                    "1997'de UNESCO Dünya Mirası oldu.",
         .Geography = "Köy, Hallstatt Gölü'nün kıyısında dik bir dağ duvarının dibine sıkışmıştır. Göl 508 metre "
                      "yükseklikte, 125 metreye kadar derindir.",
         .Landmarks = {{"Hallstatt Gölü", "Traun Nehri bu gölden geçer; kıyısında kuğular yüzer."},
                       {"Hallstatt Protestan Kilisesi", "Göl kıyısındaki Protestan kilisesi, 1863'te tamamlandı."},
                       {"Göl kıyısı evleri", "Ahşap balkonlu evler kilisenin ardından yamaca tırmanır."}}},
        {.Title = "Grossglockner Yolu",
         .Place = "Großglockner-Hochalpenstraße",
         .Region = "Hohe Tauern, Avusturya",
         .Countries = {"AT"},
         .Fact = "48 kilometrelik dağ yolunda 36 viraj var; yol 1935'te açıldı.",
         .History = "Yolun yapımı 1930'da başladı ve 3 Ağustos 1935'te trafiğe açıldı. Yol, Salzburg ile Karintiya'yı "
                    "Avusturya'nın en yüksek dağının eteğinden geçerek bağlar.",
         .Geography = "Grossglockner 3.798 metreyle Avusturya'nın en yüksek dağıdır. Çevresi Hohe Tauern Milli Parkı "
                      "içinde korunur.",
         .Landmarks = {{"Grossglockner", "Avusturya'nın en yüksek dağı: 3.798 metre."},
                       {"Pasterze Buzulu", "Avusturya'nın en uzun buzulu, Grossglockner'in eteğinde uzanır."},
                       {"Viraj levhaları ve taş korkuluk",
                        "Yoldaki virajlar numaralıdır; yol taş korkuluklarla çevrilidir."}}},
        {.Title = "Innsbruck Eski Şehri",
         .Place = "Innsbruck",
         .Region = "Tirol, Avusturya",
         .Countries = {"AT"},
         .Fact = "Altın Çatı'yı 2.657 adet yaldızlı bakır kiremit kaplar.",
         .History = "Innsbruck \"Inn köprüsü\" demektir. Altın Çatı 1500'de, hükümdarın meydandaki şenlikleri izlediği "
                    "balkonun üstüne yapıldı. Şehir 1964 ve 1976 Kış Olimpiyat Oyunları'na ev sahipliği yaptı.",
         .Geography = "Şehir Inn Nehri kıyısında, 574 metre yükseklikte kurulmuştur. Hemen kuzeyinde Nordkette dağları "
                      "2.334 metreye yükselir.",
         .Landmarks = {{"Altın Çatı", "Meydana bakan balkonun yaldızlı çatısı; 1500'de tamamlandı."},
                       {"Inn kıyısı evleri", "Nehir boyunca dizilen renkli eski şehir evleri."},
                       {"Nordkette", "Şehrin üstünde yükselen karlı dağ duvarı, 2.334 metre."}}},
        {.Title = "Seceda Sırtı",
         .Place = "Seceda",
         .Region = "Val Gardena, Güney Tirol",
         .Countries = {"IT"},
         .Fact = "Seceda 2.519 metrede; önünde Odle'nin sivri kayaları yükselir.",
         .History = "Val Gardena, halkının çoğu Ladince konuşan beş vadiden biridir. Vadide 17. yüzyıldan beri ahşap "
                    "oymacılığı yapılır. Dolomitler 2009'da UNESCO Dünya Mirası listesine girdi.",
         .Geography = "Seceda, Puez-Odle Doğa Parkı içindedir. Bir yanı yumuşak çimen yamaç, öbür yanı uçurumdur; "
                      "arkasında Odle'nin iğne gibi kuleleri durur.",
         .Landmarks = {{"Seceda", "Bir yanı çimen, bir yanı uçurum olan eğik sırt."},
                       {"Odle kuleleri", "Seceda'nın ardında sıralanan sivri Dolomit kayaları."},
                       {"Ahşap samanlıklar", "Yaz otu, çayırdaki ahşap samanlıklarda kışa saklanır."}}},
        {.Title = "Lagazuoi Tünelleri",
         .Place = "Lagazuoi",
         .Region = "Ampezzo Dolomitleri, Veneto",
         .Countries = {"IT"},
         .Fact = "Birinci Dünya Savaşı'nda bu dağın içine tüneller kazıldı.",
         .History = "Birinci Dünya Savaşı'nda cephe hattı bu dağdan geçti. İtalyan ve Avusturya-Macaristan askerleri "
                    "kayanın içine tüneller kazdı. Yaklaşık bir kilometrelik tünel onarıldı; bugün savaşı hatırlatan "
                    "bir açık hava müzesidir.",
         .Geography = "Lagazuoi 2.835 metre yüksekliktedir ve Cortina d'Ampezzo'ya yakındır. Falzarego Geçidi'nden "
                      "teleferikle çıkılır.",
         .Landmarks = {{"Lagazuoi kaya duvarı", "Açık renkli dolomit kayası, 2.835 metreye yükselir."},
                       {"Savaş tünelleri", "Kayaya oyulmuş galeriler; bugün açık hava müzesi."},
                       {"Alp dağ keçileri", "Bu yükseklikte inek yok; kayalıkta dağ keçileri gezer."}}},
        {.Title = "Tre Cime",
         .Place = "Tre Cime di Lavaredo",
         .Region = "Sexten Dolomitleri, İtalya",
         .Countries = {"IT"},
         .Fact = "Üç kulenin en yükseği Cima Grande: 2.999 metre.",
         .History =
             "Cima Grande'ye ilk kez 1869'da çıkıldı; dimdik kuzey duvarı 1933'te aşıldı. Birinci Dünya Savaşı'nda "
             "cephe hattı bu kulelerin yanından geçti. Siperlerin ve tünellerin izleri bugün de görülür.",
         .Geography = "Üç kule ana dolomit kayasından oluşur ve Belluno ile Güney Tirol illerinin sınırında durur. "
                      "Çevresi 2009'dan beri UNESCO Dünya Mirası'dır.",
         .Landmarks = {{"Tre Cime", "Yan yana üç kaya kule; akşam güneşinde pembeye boyanır."},
                       {"Moloz yamaçları", "Kulelerin dibinde dökülen taşların oluşturduğu yelpazeler."},
                       {"Dağ kulübesi", "Yürüyüşçülerin dinlendiği taş ve ahşap barınak."}}},
        {.Title = "Lauterbrunnen Vadisi",
         .Place = "Lauterbrunnen",
         .Region = "Bern Oberland'ı, İsviçre",
         .Countries = {"CH"},
         .Fact = "Staubbach Şelalesi 297 metreden dökülür; düşerken toz gibi dağılır.",
         .History = "Vadinin üst köylerine Orta Çağ'da Valais'den gelen aileler yerleşti. Staubbach Şelalesi 18. "
                    "yüzyılda gezginlerin ve şairlerin uğrağı oldu. Demiryolu vadiye 1890'da ulaştı.",
         .Geography = "Lauterbrunnen, genişliği nadiren bir kilometreyi geçen U biçimli bir vadidir. Kalker duvarları "
                      "1.000 metreye kadar yükselir ve üstlerinden çok sayıda şelale akar.",
         .Landmarks = {{"Staubbach Şelalesi", "Köyün hemen yanında 297 metreden dökülen ince şelale."},
                       {"Vadi duvarları", "Bin metreye varan dik kalker kayalıklar."},
                       {"Bern dağ evleri", "Geniş saçaklı ahşap evler, önlerinde inekler otlar."}}},
        {.Title = "Aletsch Buzulu",
         .Place = "Aletschgletscher",
         .Region = "Valais, İsviçre",
         .Countries = {"CH"},
         .Fact = "Alplerin en büyük buzulu: yaklaşık 23 kilometre uzunluğunda.",
         .History = "Jungfrau-Aletsch bölgesi 2001'de UNESCO Dünya Mirası oldu. Buzul 1870'ten beri yaklaşık 3,2 "
                    "kilometre kısaldı ve hâlâ eriyor.",
         .Geography = "Buz, Konkordiaplatz'ta 900 metreyi aşan kalınlığa ulaşır. Buzulun yanlarında eski "
                      "ilerleyişlerinden kalan moren setleri görülür.",
         .Landmarks = {{"Aletsch Buzulu", "Uzakta geniş bir buz nehri gibi akan dev buzul."},
                       {"Moren", "Buzulun sürükleyip kenara yığdığı taş ve çakıl setleri."},
                       {"Buz blokları", "Buzulun kenarından kopmuş buz kütleleri."}}},
        {.Title = "Gornergrat Yamacı",
         .Place = "Gornergrat",
         .Region = "Zermatt, Valais",
         .Countries = {"CH"},
         .Fact = "1898'de açılan dişli tren 3.089 metreye tırmanır.",
         .History = "Gornergrat treni 20 Ağustos 1898'de açıldı. İsviçre'de yapılan ilk elektrikli dişli demiryoludur "
                    "ve Zermatt'tan 9,3 kilometre boyunca tırmanır.",
         .Geography = "Gornergrat'ı 4.000 metreyi aşan 29 zirve çevreler. Hemen yanında Gorner Buzulu uzanır; açık "
                      "havada Matterhorn görünür.",
         .Landmarks = {{"Gornergrat dişli treni", "Raylar arasındaki dişliye tutunarak dik yokuşu çıkar."},
                       {"Gorner Buzulu", "Alplerin en büyük ikinci buzulu, Monte Rosa'nın eteğinde."},
                       {"Dağ otlakları", "Yolun alt kısmındaki yaz otlakları ve inekler."}}},
        {.Title = "Matterhorn Zirvesi",
         .Place = "Matterhorn",
         .Region = "Valais ve Aosta Vadisi",
         .Countries = {"CH", "IT"},
         .Fact = "Matterhorn 4.478 metre; İsviçre ile İtalya sınırında yükselir.",
         .History = "Zirveye ilk kez 14 Temmuz 1865'te yedi kişilik bir ekip çıktı; inişte ip koptu ve dört dağcı "
                    "hayatını kaybetti. Üç gün sonra başka bir ekip İtalya tarafından da zirveye ulaştı. İlk tırmanış "
                    "Zermatt'ı dünyaya tanıttı.",
         .Geography = "Dağın dört yüzü aşağı yukarı dört ana yöne bakar. Zermatt'ta benzinli araç trafiği yasaktır; "
                      "araçların neredeyse hepsi elektriklidir.",
         .Landmarks = {{"Matterhorn", "Dört yüzlü piramit zirve, 4.478 metre."},
                       {"Ahşap ambarlar", "Fareler çıkamasın diye düz taş levhalar üstüne kurulur."},
                       {"Zermatt dağ evleri", "Eski köydeki ahşap evlerin ve ambarların bazıları 500 yaşında."}}},
    };
    // The array converts to a span made of a pointer to its first card and a length taken from its
    // type, here 10. No separate count has to be kept, so a card added to the table is included at
    // once. Inserting one does shift the cards behind it: a new entry ahead of Seceda Sırtı moves
    // that card from index 3 to 4, which matters to a caller that stores positions. The pointer
    // stays valid after the return only because the array is static; an automatic array would
    // leave the span dangling.
    return cards;
}
}
