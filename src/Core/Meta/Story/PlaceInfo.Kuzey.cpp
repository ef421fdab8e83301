#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta
{
std::span<const PlaceCard> PlaceInfo::Kuzey()
{
    static const PlaceCard cards[] = {
        {.Title = "Rovaniemi",
         .Place = "Rovaniemi",
         .Region = "Fin Laponyası",
         .Countries = {"FI"},
         .Fact = "Kutup Dairesi işareti şehir merkezinin yaklaşık 8 km kuzeyindedir.",
         .History =
             "Şehir 1944'te neredeyse tamamen yıkıldı ve savaştan sonra yeniden kuruldu. Yeni planda ana yollar bir "
             "ren geyiği başını andıracak biçimde çizildi. Rovaniemi bugün Fin Laponyası'nın en büyük şehridir.",
         .Geography = "Rovaniemi, Kemijoki ile Ounasjoki nehirlerinin birleştiği alçak bir vadidedir. Kutup "
                      "Dairesi'nin hemen güneyinde olduğu için gerçek kutup gecesi yaşanmaz; en kısa günde güneş "
                      "yalnızca iki saat kadar görünür. Doğudaki ormanlık Ounasvaara tepesi 204 m'ye yükselir.",
         .Landmarks = {{"Kemijoki ve Ounasjoki", "İki nehir şehrin ortasında Y biçiminde birleşir; kışın buz tutar."},
                       {"Ounasvaara", "204 m'lik ormanlı tepe; beton kayakla atlama kulesi 1962'de açıldı."},
                       {"Kutup Dairesi çizgisi", "Bu çizginin kuzeyinde yılda en az bir gün güneş hiç batmaz."}}},
        {.Title = "Pallas",
         .Place = "Pallastunturi",
         .Region = "Fin Laponyası",
         .Countries = {"FI"},
         .Fact = "Hetta–Pallas yolu 1934'te işaretlendi: Finlandiya'nın en eski işaretli yürüyüş yolu.",
         .History = "Pallas-Ounastunturi, 1938'de Finlandiya'nın ilk milli parklarından biri olarak korumaya alındı. "
                    "2005'te Ylläs çevresiyle birleşerek bugünkü Pallas-Yllästunturi Millî Parkı oldu. Parktaki "
                    "yollarda yürüyüşçülere açık yaban kulübeleri ve sığınaklar bulunur.",
         .Geography = "Park yaklaşık 100 km uzanan bir tepe zincirini kaplar; en yüksek noktası 809 m'lik "
                      "Taivaskero'dur. Kışın ladinlerde biriken kar ve kırağı, Fincede tykky, ağaçları beyaz "
                      "heykellere çevirir. Ağaç sınırının üstünde tepeler çıplak ve rüzgârlıdır.",
         .Landmarks = {{"Tykky ladinleri", "Kar ve kırağıyla kaplı ladinler; en güzel ocak ve şubatta görünür."},
                       {"Taivaskero", "Parkın en yüksek tepesi, 809 m; ağaç sınırının üstünde çıplak bir kubbe."},
                       {"Yaban kulübesi", "Parkta yolculara açık kütük kulübeler ve ateş yerli sığınaklar var."}}},
        {.Title = "Kilpis Gölü",
         .Place = "Kilpisjärvi",
         .Region = "Enontekiö, Fin Laponyası",
         .Countries = {"FI", "SE", "NO"},
         .Fact = "Üç Ülke Taşı dünyanın en kuzeydeki üç ülke sınır noktasıdır.",
         .History = "Köyün Kuzey Sámice adı Gilbbesjávri'dir; Enontekiö, Finlandiya'daki Sámi yurdunun bir parçasıdır. "
                    "Finlandiya, İsveç ve Norveç sınırlarının buluştuğu noktaya 1926'da beton bir sınır taşı dikildi. "
                    "Taş, Goldajärvi gölünde kıyıdan yaklaşık 10 m içeride durur.",
         .Geography = "Kilpisjärvi, Finlandiya'nın kuzeybatı ucunda, ağaç sınırına yakın tepeler arasındadır. Saana "
                      "tepesi 1.029 m'ye, gölün 556 m üstüne yükselir. Kışın göl kalın buz tutar ve kar motosikleti "
                      "izi buzun üstünden Üç Ülke Taşı'na gider.",
         .Landmarks = {{"Üç Ülke Taşı", "1926'da dikilen beton koni; üç ülkenin sınırı burada buluşur."},
                       {"Donmuş Kilpisjärvi", "Kışın buz tutan göl; kar motosikleti izi buzun üstünden geçer."},
                       {"Saana", "Tek başına yükselen 1.029 m'lik tepe; bölümde uzaktan görünür."},
                       {"Malla", "Saana'nın batısındaki tepeler; 1916'dan beri doğa koruma alanı."}}},
        {.Title = "Lyngen",
         .Place = "Lyngen",
         .Region = "Troms, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Lyngen Alpleri'nde 140 kadar buzul var; en yüksek tepe Jiehkkevárri, 1.834 m.",
         .History = "Lyngenfjord çevresi \"üç halkın buluşması\" diye anılır: Norveçliler, Sámi ve Kvenler burada "
                    "yüzyıllardır yan yana yaşar. Komşu Kåfjord'un adı üç dilde yazılır: Gáivuotna, Kåfjord, Kaivuono. "
                    "Fiyordu geçen Lyngseidet–Olderdalen feribotu 1965'ten beri E6 yolunun parçasıdır.",
         .Geography = "Sıradağ yaklaşık 90 km boyunca kuzeyden güneye uzanır ve doğrudan denizden yükselir. Zirveler "
                      "çoğunlukla koyu gabro kayasındandır. Yakındaki Gorsa kanyonu 153 m derindir; üstünden 53 m'lik "
                      "bir yaya köprüsü geçer.",
         .Landmarks = {{"Gorsa Köprüsü", "153 m derin kanyonun üstünde 53 m'lik dar yaya köprüsü."},
                       {"Gabro zirveleri", "Koyu kaya duvarlar fiyorttan dosdoğru yükselir; aralarında kar kuşakları."},
                       {"Jiehkkevárri", "Troms'un en yüksek dağı, 1.834 m; tepesi buzulla örtülü."}}},
        {.Title = "Tromsø Tepesi",
         .Place = "Fjellheisen · Tromsø",
         .Region = "Tromsø, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Teleferik 1961'den beri şehirden 421 m'deki Storsteinen'e çıkar.",
         .History = "Tromsø'ye 1794'te kent hakkı verildi; şehrin Kuzey Sámice adı Romsa'dır. 19. yüzyılda şehir "
                    "\"Kuzeyin Parisi\" diye anılmaya başladı. Fjellheisen teleferiği 22 Şubat 1961'de açıldı.",
         .Geography =
             "Şehir Kutup Dairesi'nin 300 km'den fazla kuzeyindedir. Kasım sonundan ocak ortasına kadar süren kutup "
             "gecesinde güneş doğmaz. Storsteinen'den şehir, köprü ve karşıda Kvaløya'nın dağları görünür.",
         .Landmarks = {{"Fjellheisen", "1961'de açılan teleferik; her kabin 28 kişi taşır."},
                       {"Sherpatrappa", "Nepalli Şerpaların yaptığı, 1.200'den fazla taş basamaklı merdiven."},
                       {"Storsteinen", "Adı \"büyük kaya\" demek; 421 m'deki seyir terası."}}},
        {.Title = "Tromsø Köprüsü",
         .Place = "Tromsøbrua · Tromsø",
         .Region = "Tromsø, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Tromsøbrua 1.036 m uzunluğunda; 1960'ta açıldı ve adayı anakaraya bağladı.",
         .History = "Tromsø Katedrali 1861'de tamamlandı; Norveç'in ahşaptan yapılmış tek Protestan katedralidir. "
                    "Şehir merkezinde 19. yüzyıldan kalma ahşap evler durur. Kutup Müzesi, 1833'te kazıklar üstüne "
                    "yapılmış eski bir gümrük deposundadır.",
         .Geography = "Şehir merkezi Tromsøya adasındadır; köprü Tromsøysundet boğazını geçerek anakaradaki "
                      "Tromsdalen'e uzanır ve denizden 38 m yükselir. Adanın ortasındaki Prestvannet gölü kışın donar "
                      "ve kuzey ışıklarını izlemek için sevilen bir yerdir.",
         .Landmarks = {{"Tromsøbrua", "58 açıklıklı beton köprü; en yüksek yeri denizden 38 m yukarıda."},
                       {"Tromsø Katedrali", "1861 yapımı ahşap katedral; sivri kulesiyle şehrin ortasında durur."},
                       {"Ahşap şehir evleri", "19. yüzyıldan kalma, iki katlı renkli ahşap evler."},
                       {"Prestvannet", "1867'de içme suyu için setlenen göl; kışın buz tutar."}}},
        {.Title = "Ersfjord",
         .Place = "Ersfjordbotn · Kvaløya",
         .Region = "Tromsø, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Kvaløya, yaklaşık 737 km² ile Norveç kıyısının beşinci büyük adasıdır.",
         .History = "Adanın Kuzey Sámice adı Sállir'dir. Kvaløya, 1973'te trafiğe açılan 1.220 m'lik Sandnessund "
                    "Köprüsü ile Tromsøya'ya bağlandı. Ersfjordbotn eskiden bir kırsal köydü; bugün yavaş yavaş "
                    "Tromsø'nün bir banliyösüne dönüşüyor.",
         .Geography = "Ersfjordbotn, Ersfjorden ile Kaldfjorden arasındaki dar bir kara parçasında, Tromsø'nün "
                      "yaklaşık 15 km batısındadır. Fiyortlar adayı neredeyse ikiye böler; en yüksek tepe 1.044 m'lik "
                      "Store Blåmannen'dir. Köyün yanındaki şelale kışın donarak buz sütunlarına dönüşür.",
         .Landmarks = {{"Donmuş şelale", "Ersfjordbotn'da yol kenarındaki şelale kışın buza döner."},
                       {"Ersfjorden", "Sarp dağlarla çevrili fiyort; kuzey ışıklarını izlemek için sevilir."},
                       {"Store Blåmannen", "Kvaløya'nın en yüksek tepesi, 1.044 m."}}},
        {.Title = "Alta",
         .Place = "Alta",
         .Region = "Finnmark, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Alta'daki kaya resimleri 1985'ten beri UNESCO Dünya Mirası listesinde.",
         .History = "Fiyort kıyısındaki kaya resimleri yaklaşık MÖ 4200 ile MÖ 500 arasında yapıldı; ilkleri 1973 "
                    "sonbaharında bulundu. 6.000'den fazla resmin 3.000'i aşkını Jiepmaluokta'dadır; ad Kuzey Sámicede "
                    "\"fok koyu\" demektir. 1970'lerde Alta nehrine yapılan baraja karşı eylemler, Sámi haklarını "
                    "Norveç'in gündemine taşıdı.",
         .Geography = "Altaelva nehri yaklaşık 450 m'deki Finnmarksvidda platosundan inerken Sautso kanyonunu oyar. "
                      "Kanyon yaklaşık 12 km uzunluğunda ve 300–420 m derinliğindedir; Kuzey Avrupa'nın en büyük "
                      "kanyonu sayılır. Kışın kanyona karla kaplı plato kenarından bakılır.",
         .Landmarks = {{"Alta kaya resimleri", "Ren geyiği, ayı, tekne ve av sahneleri kayaya kazınmıştır."},
                       {"Sautso Kanyonu", "Kuzey Avrupa'nın en büyük kanyonu; 420 m'ye varan derinlik."},
                       {"Altaelva", "Kanyonu oyan nehir; platodan fiyorda iner."}}},
        {.Title = "Finnmark",
         .Place = "Sennalandet",
         .Region = "Finnmark, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Tipili kış günlerinde E6 bu yaylayı kar küreme aracının ardında konvoyla geçer.",
         .History = "Sámi ren geyiği çobanları her bahar sürülerini iç kesimlerden kıyıdaki yaz otlaklarına götürür. "
                    "Karasjok çevresinden Magerøya adasına giden bu göç 1600'lerden beri sürer ve 10–12 gün alır. "
                    "Yolun bir bölümü bugün tırlarla geçilir.",
         .Geography = "Sennalandet, Finnmarksvidda platosunun kuzey ucunda ağaçsız bir yayladır; E6 burada yaklaşık 50 "
                      "km boyunca 360 m'ye kadar çıkar. Finnmarksvidda, 22.000 km²'yi aşan alanıyla Norveç'in en büyük "
                      "platosudur. Norveç'in en düşük sıcaklığı, −51,4 °C, 1886'da platodaki Karasjok'ta ölçüldü.",
         .Landmarks = {{"Kar küreme aracı", "Konvoyun başında yol açar; arkasındaki araçlar sırayla izler."},
                       {"Finnmarksvidda", "Norveç'in en büyük platosu; alçak huşlar ve uçsuz bucaksız kar."},
                       {"Göç izi", "Ren geyiği sürüleri baharda bu yayladan kıyıya doğru göçer."}}},
        {.Title = "Nordkapp",
         .Place = "Nordkapp",
         .Region = "Finnmark, Kuzey Norveç",
         .Countries = {"NO"},
         .Fact = "Nordkapp uçurumu denizden 307 m yükselir; Kuzey Kutbu'na yaklaşık 2.100 km.",
         .History = "Burnun adını 1553'te Kuzeydoğu Geçidi'ni arayan İngiliz denizciler koydu. 19. yüzyılda gezginler "
                    "gemiyle gelir, platoya kıyıdan yürüyerek tırmanırdı. Karayolu 1956'da açıldı.",
         .Geography = "Nordkapp, Magerøya adasının kuzey kıyısında, 71°10′ kuzey enlemindedir. Komşu Knivskjellodden "
                      "burnu yaklaşık 1.450 m daha kuzeye uzanır. Honningsvåg'da kutup gecesi yaklaşık 21 Kasım'dan 21 "
                      "Ocak'a kadar sürer.",
         .Landmarks = {{"Nordkapp platosu", "307 m'lik uçurumun tepesi; kışın yol konvoyla açılır."},
                       {"Nordkapp Tüneli", "Denizin 212 m altına inen 6.875 m'lik tünel; 1999'da açıldı."},
                       {"Honningsvåg", "Magerøya adasının limanlı kasabası; tünelden sonra ilk kasaba."},
                       {"Kuzey ışıkları", "Yeşil renk 100–150 km yükseklikteki oksijen atomlarından gelir."}}},
    };
    return cards;
}
}
