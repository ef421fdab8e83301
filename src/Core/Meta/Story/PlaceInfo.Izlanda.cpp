/*
 * Supplies the Iceland place cards: ten constant records with Turkish prose around Icelandic
 * names, running from the Reykjanes peninsula through the Golden Circle, Hekla and the highlands
 * to the south coast and Katla. One accessor keeps them in a static table and returns a read-only
 * view, so the text exists once and is read in place. The cards all carry the code "IS", while
 * Region separates the parts of the country. Landmark lists are longer here than in the Alpine
 * table, with three to five entries a card, so code that walks them has to follow each list's own
 * length.
 */
#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta
{
// Works without arguments or member state: it makes sure the static table exists and then
// describes it with a span. Because the table is const and outlives the call, a caller may keep
// the span, or a reference to one card, while the program runs, but not use it from code that runs
// after static objects have been destroyed at exit. Position is the only key offered, so finding a
// card by title means scanning the ten entries. For example, Gullfoss is reached at index 4, after
// Reykjanes, Krisuvik, Tingvellir and Geysir.
std::span<const PlaceCard> PlaceInfo::Izlanda()
{
    // Title and Place are separate because neither can be derived from the other. Title uses
    // simplified spellings such as Krisuvik and Tingvellir, while Place keeps Krýsuvík and
    // Þingvellir, and the Skogafoss card names two waterfalls in Place, joined by a middle dot.
    // Letters such as Þ, ð and ý take two bytes each in UTF-8, so Þingvellir is 10 letters but 11
    // bytes; cutting or measuring text by bytes can split a letter. Figures must agree within a
    // card: Gullfoss drops 11 and 21 metres in Geography and Landmarks, which gives the 32 metres
    // in Fact.
    static const PlaceCard cards[] = {
        {.Title = "Reykjanes",
         .Place = "Reykjanes",
         .Region = "Reykjanes Yarımadası",
         .Countries = {"IS"},
         .Fact = "2021'de burada yaklaşık 800 yıl sonra ilk kez lav aktı.",
         .History = "Reykjanes yarımadasında 2021'e kadar yaklaşık 800 yıl püskürme olmadı. 2021'de Geldingadalir "
                    "vadisinde altı ay süren bir püskürme başladı. 2022 ve 2023'te Fagradalsfjall çevresinde iki "
                    "püskürme daha oldu. 2023–2025 arasında lav Sundhnúkur krater sırasından aktı.",
         .Geography = "Yarımada, iki kıta levhasını ayıran Orta Atlantik Sırtı'nın karaya çıktığı yerdir. Eski lav "
                      "alanlarını kalın, gri-yeşil bir yosun örtüsü kaplar. Yosun soğukta çok yavaş büyür; bir lav "
                      "alanını örtmesi yüzyıllar sürer.",
         .Landmarks = {{"Sundhnúkur krater sırası", "Kilometrelerce uzun yarıklardan 2023–2025 arasında lav fışkırdı."},
                       {"Geldingadalir konisi",
                        "2021 püskürmesinin konisi; kenarı deniz seviyesinden 334 metreye ulaştı."},
                       {"Meradalir", "2022 lavının doldurduğu vadi; lav yer yer 15 metre kalın."},
                       {"Keilir", "Buz altında oluşmuş koni dağ; denizciler yüzyıllarca yön buldu."}}},
        {.Title = "Krisuvik",
         .Place = "Krýsuvík",
         .Region = "Reykjanes Yarımadası",
         .Countries = {"IS"},
         .Fact = "Seltún'un sarı, kırmızı ve yeşil toprağını sıcak kaynaklar boyar.",
         .History =
             "Krýsuvík'te Orta Çağ'dan 1945'e kadar çiftlikler vardı. Burada kükürt çıkarılıp yurt dışına satıldı. "
             "Küçük siyah kilise 1857'de yapıldı; 2010'da yandı ve aslına uygun kopyası 2020'de yerine kondu.",
         .Geography = "Seltún, tahta yolların geçtiği sıcak bir jeotermal alandır: çamur kazanları ve buhar delikleri "
                      "vardır. Sudaki mineraller toprağı sarıya, kırmızıya ve yeşile boyar. Yakındaki Kleifarvatn, "
                      "yarımadanın en büyük gölüdür.",
         .Landmarks = {{"Krýsuvíkurkirkja", "1857 tarihli küçük kilise; bugünkü bina birebir kopyası (2020)."},
                       {"Grænavatn", "Patlama kraterindeki göl; adını yeşil renginden alır."},
                       {"Seltún", "Tahta yol, çamur kazanları ve buhar delikleriyle renkli yamaç."},
                       {"Kleifarvatn", "Yarımadanın en büyük gölü; kıyısında tüf kayaları var."}}},
        {.Title = "Tingvellir",
         .Place = "Þingvellir",
         .Region = "Altın Çember",
         .Countries = {"IS"},
         .Fact = "İzlanda meclisi Alþingi 930 civarında bu vadide kuruldu.",
         .History = "Alþingi yaklaşık 930'da burada kuruldu ve 1798'e kadar her yaz burada toplandı. Kanun sözcüsü "
                    "kanunları Lögberg'de, Kanun Kayası'nda okurdu. Alan 1930'da milli park oldu, 2004'te UNESCO Dünya "
                    "Mirası listesine girdi.",
         .Geography =
             "Vadi, Kuzey Amerika ve Avrasya levhalarının arasındaki yarıkta yer alır. Levhalar yılda yaklaşık 2 cm "
             "birbirinden uzaklaşır. Silfra yarığındaki buzul suyu o kadar berraktır ki görüş 100 metreyi bulur.",
         .Landmarks = {{"Þingvallakirkja",
                        "Bugünkü kilise binası 1859'dan; burada 1017'den beri kilise olduğu anlatılır."},
                       {"Almannagjá", "Bölgenin en büyük yarığı; batı kenarı kanyon duvarı gibi yükselir."},
                       {"Lögberg", "Kanun Kayası: meclis toplantılarının merkezi."},
                       {"Silfra", "Levhalar arasındaki su dolu yarık; görüş yaklaşık 100 metre."},
                       {"Öxarárfoss", "Öxará nehri Almannagjá'nın içine şelale olarak düşer."}}},
        {.Title = "Geysir",
         .Place = "Geysir",
         .Region = "Altın Çember",
         .Countries = {"IS"},
         .Fact = "İngilizcedeki \"geyser\" kelimesi bu vadideki Geysir'den gelir.",
         .History = "Bölgeyle ilgili ilk yazılı kayıt 1294'teki depremlerdir. Geysir'in adı \"fışkırmak\" anlamındaki "
                    "eski bir fiilden gelir. Strokkur 1963'te kanalı temizlenince yeniden düzenli fışkırmaya başladı.",
         .Geography = "Kaynaklar Haukadalur vadisinde, Laugarfjall tepesinin eteğindedir. Strokkur birkaç dakikada bir "
                      "15–20 metre su fışkırtır. Büyük Geysir ise bugün nadiren uyanır.",
         .Landmarks = {{"Blesi", "Dar bir setle ayrılmış ikiz havuz: biri turkuaz, biri berrak."},
                       {"Strokkur", "Birkaç dakikada bir 15–20 metre fışkıran gayzer."},
                       {"Laugarfjall", "Kaynakların arkasındaki riyolit tepe."},
                       {"Litli Geysir", "Küçük kaynak; aktif dönemlerinde birkaç metre fışkırırdı."},
                       {"Büyük Geysir", "Adını bütün gayzerlere veren kaynak; bugün nadiren fışkırır."}}},
        {.Title = "Gullfoss",
         .Place = "Gullfoss",
         .Region = "Altın Çember",
         .Countries = {"IS"},
         .Fact = "Gullfoss \"Altın Şelale\" demek; iki basamakta toplam 32 metre düşer.",
         .History = "20. yüzyılın başında şelaleye bir hidroelektrik santrali kurulmak istendi. Yakındaki çiftlikte "
                    "büyüyen Sigríður Tómasdóttir buna yıllarca karşı çıktı. Santral yapılmadı; Gullfoss 1979'da doğa "
                    "koruma alanı oldu.",
         .Geography = "Hvítá nehri Langjökull buzulundan gelir; buzul suyu ona süt beyazı rengini verir. Nehir 11 ve "
                      "21 metrelik iki basamakla dar bir yarığa düşer. Yarık yaklaşık 2,5 km uzunluğundaki "
                      "Gullfossgljúfur kanyonuna açılır.",
         .Landmarks = {{"Langjökull", "İzlanda'nın büyük buzullarından; Hvítá'nın suyu buradan gelir."},
                       {"Üç basamaklı merdiven", "Şelaleden önce nehir üç geniş basamaktan iner."},
                       {"Gullfoss", "11 ve 21 metrelik iki basamak; güneşli günlerde gökkuşağı."},
                       {"Gullfossgljúfur", "Şelalenin açtığı yaklaşık 2,5 km uzunluğunda kanyon."}}},
        {.Title = "Hekla",
         .Place = "Hekla",
         .Region = "Güney İzlanda",
         .Countries = {"IS"},
         .Fact = "Hekla \"kısa kapüşonlu pelerin\" demek: tepesi çoğu gün bulutludur.",
         .History = "Hekla'nın 1104 püskürmesi İzlanda tarihinin en büyük kül püskürmelerinden biridir. Sonrasında "
                    "Þjórsárdalur vadisindeki çiftlikler terk edildi. Orta Çağ Avrupa'sında dağ \"cehennemin kapısı\" "
                    "diye anlatıldı. İlk tırmanış 1750'de yapıldı; son püskürme 2000'de oldu.",
         .Geography = "Hekla, ters dönmüş bir tekneye benzeyen yaklaşık 1.490 metrelik bir yanardağdır. Tepesindeki "
                      "Heklugjá yarığı büyük püskürmelerde boydan boya açılır. Batısındaki Þjórsárdalur vadisinde "
                      "yeşil çayırlar, şelaleler ve ormanlar vardır.",
         .Landmarks = {{"Stöng", "Külün altında kalan çiftlik; 1939'da kazıldı."},
                       {"Gjáin", "Rauðá deresinin kayalar arasında kıvrıldığı yeşil vadi."},
                       {"Hjálparfoss", "İki kol tek havuza düşer; çevresi bazalt sütunlarla dolu."},
                       {"Búrfell", "Vadinin yanındaki düz tepeli masa dağı."},
                       {"Hekla", "Tepesi çoğu gün bulutlu; adı bu kapüşondan gelir."}}},
        {.Title = "Landmanna",
         .Place = "Landmannalaugar",
         .Region = "İzlanda Yaylaları",
         .Countries = {"IS"},
         .Fact = "Buradaki dağlar İzlanda'nın en büyük riyolit alanında; renkleri sıcak sudan.",
         .History = "Laugahraun lav alanı yaklaşık 1477'deki bir püskürmeyle oluştu. Yaylada ilk yürüyüşçü kulübesi "
                    "1951'de açıldı. Buradan güneye 55 km'lik Laugavegur yürüyüş yolu başlar.",
         .Geography =
             "Landmannalaugar, Fjallabak Doğa Koruma Alanı'nda, Torfajökull yanardağ sistemindedir. Sıcak su riyolit "
             "kayayı kırmızı, sarı, yeşil ve maviye boyar. Yayla yazın yalnızca birkaç ay yolla ulaşılabilir.",
         .Landmarks = {{"Ljótipollur", "Duvarları demirden kırmızı, suyu mavi-yeşil krater gölü."},
                       {"Sıcak dere", "Sıcak kaynak suyu soğuk dereye karışır; yıkanma yeri olarak bilinir."},
                       {"Laugahraun", "Siyah obsidyenli lav alanı; yaklaşık 1477'de oluştu."},
                       {"Brennisteinsalda", "\"Kükürt Dalgası\": buharı tüten renkli yamaçlı 855 m'lik dağ."},
                       {"Bláhnúkur", "\"Mavi Tepe\": mavi-gri riyolit konisi."}}},
        {.Title = "Skogafoss",
         .Place = "Seljalandsfoss · Skógafoss",
         .Region = "Güney Kıyısı",
         .Countries = {"IS"},
         .Fact = "Seljalandsfoss'un ardından dolaşılır: yol şelalenin arkasındaki mağaradan geçer.",
         .History =
             "Efsaneye göre bölgenin ilk sakinlerinden Þrasi, altın dolu sandığını Skógafoss'un arkasına sakladı. "
             "Sandığı bulanların elinde yalnızca halkası kaldı; halka bugün Skógar'daki müzede gösterilir.",
         .Geography = "İki şelale de Eyjafjallajökull buzulunun eteğindedir. Seljalandsfoss da Skógafoss da yaklaşık "
                      "60 metreden düşer. Skógafoss'tan deniz bugün yaklaşık 5 km uzaktadır.",
         .Landmarks = {{"Seljalandsfoss", "60 metrelik şelale; arkasındaki mağara yolundan dolaşılır."},
                       {"Skógafoss", "60 m yüksek, 25 m geniş; güneşli günlerde bir iki gökkuşağı."},
                       {"Eyjafjallajökull", "Şelalelerin üstündeki buzul; 2010 püskürmesiyle tanındı."}}},
        {.Title = "Reynis Kumsalı",
         .Place = "Reynisfjara",
         .Region = "Güney Kıyısı",
         .Countries = {"IS"},
         .Fact = "Kumsaldaki ışıklı tabela, dalga tahminine göre sarı ya da kırmızı yanar.",
         .History = "Efsaneye göre Reynisdrangar, gemiyi karaya çekmeye çalışırken şafakta taşa dönen iki troldür. "
                    "Dyrhólaey'deki deniz feneri 1927'de yapıldı. 1973'te bir ABD Donanması uçağı Sólheimasandur'a "
                    "indi; içindeki herkes kurtuldu.",
         .Geography =
             "Reynisfjara, Vík yakınında siyah volkanik kumdan bir kumsaldır. Batısındaki Dyrhólaey burnu 120 metreye "
             "yükselir; önünde büyük bir lav kemeri vardır. Yazın uçurumlarda çok sayıda Atlantik puffin'i yuvalar.",
         .Landmarks = {{"Sólheimasandur uçağı", "1973'te kumsala inen ABD Donanması DC-3'ü; herkes kurtuldu."},
                       {"Dyrhólaey", "120 metrelik burun; lav kemeri ve 1927 tarihli feneri var."},
                       {"Hálsanefshellir", "Duvarları bazalt sütunlardan oluşan kıyı mağarası."},
                       {"Reynisdrangar", "Denizden yükselen bazalt iğneler; trol efsanesiyle anılır."}}},
        {.Title = "Katla",
         .Place = "Katla",
         .Region = "Güney Kıyısı",
         .Countries = {"IS"},
         .Fact = "Katla'nın kalderası 200–700 metre buzun altında saklıdır.",
         .History = "Katla genellikle 40–80 yılda bir püskürür. Son büyük püskürmesi 1918'de oldu ve 24 gün sürdü. O "
                    "püskürmenin taşıdığı malzeme güney kıyısını yaklaşık 4 km denize doğru ilerletti. Yanardağ bugün "
                    "aletlerle yakından izlenir.",
         .Geography = "Katla, Mýrdalsjökull buz örtüsünün altındadır; kalderası yaklaşık 10 km genişliğindedir. Eriyen "
                      "buzun selleri çoğunlukla Mýrdalssandur düzlüğünden denize akar. Vík, yanardağın güneyindeki "
                      "küçük kıyı kasabasıdır.",
         .Landmarks = {{"Víkurkirkja", "Vík'in tepesindeki kilise (1934); selden korunacağı düşünülür."},
                       {"Mýrdalssandur", "Buzul sellerinin taşıdığı kum ve çakılın oluşturduğu geniş düzlük."},
                       {"Hjörleifshöfði", "Kumların ortasında 221 m'lik tepe; bir zamanlar çevresi denizdi."},
                       {"Mýrdalsjökull", "Katla'yı örten buz örtüsü."},
                       {"Kötlujökull", "Mýrdalsjökull'un buz dili; buzul suyu içinde mağaralar oyar."}}},
    };
    // The span covers the ten cards from Reykjanes at index 0 to Katla at index 9, with its length
    // taken from the array type, so the table can grow without a count to adjust here. The view
    // reaches only the outer array; each card's landmarks are read through that card and differ in
    // number, three for Skogafoss but five for Katla. Their order does not put the card's namesake
    // first: Hekla comes last in its own list and Gullfoss third, so the first landmark cannot
    // stand in for the card's subject.
    return cards;
}
}
