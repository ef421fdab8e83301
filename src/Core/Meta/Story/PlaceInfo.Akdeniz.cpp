/*
 * Supplies the place cards of the Mediterranean world as a fixed, read-only table of Turkish
 * texts. Ten stops run from Málaga in the west to Bodrum in the east, and each has one country
 * code, a short fact, a history, a geography and four landmarks with a note. The single method
 * hands out a view of the table, so control passes through without a computation or a lookup.
 * Which card belongs to which stop is told only by its position and its title, as the cards carry
 * no number of their own.
 */
#include "Core/Meta/Story/PlaceInfo.h"

namespace Tornik::Core::Meta
{
// The result is a view and owns nothing; its length comes from the table, so adding a card needs
// no count to be changed here. Callers that pick a card by position depend on the order, which
// makes inserting or moving one riskier than editing its text. Some notes also speak about the
// level itself: the run goes down from the Alcazaba, the climb begins at Ammoudi, Èze appears at
// the end and the mausoleum of Bodrum is shown rebuilt. Such notes have to change along with the
// level.
std::span<const PlaceCard> PlaceInfo::Akdeniz()
{
    // Static, because the returned view points into this array: a plain local would be gone when
    // the method returns. It is built once, on the first call, and the language makes that safe
    // across threads. Long texts are split into neighbouring literals that join without a gap, so
    // the space at the end of a piece must stay. Title and Place differ where a stop is known by a
    // wider name, as with Costa Brava and Calella de Palafrugell. Some figures appear twice in a
    // card, such as the 377 steps of Corniglia or the 64 m of Peñíscola, and must be edited
    // together.
    static const PlaceCard cards[] = {
        {.Title = "Málaga",
         .Place = "Málaga",
         .Region = "Endülüs",
         .Countries = {"ES"},
         .Fact = "Málaga'yı yaklaşık MÖ 770'te Fenikeliler Malaka adıyla kurdu.",
         .History = "Fenikelilerden sonra şehri Romalılar yönetti; 8. yüzyılda Endülüs'ün bir parçası oldu. Uzun bir "
                    "kuşatmanın ardından 1487'de Kastilya'ya geçti. Ressam Pablo Picasso 1881'de burada doğdu.",
         .Geography = "Málaga, Alborán Denizi kıyısında, Güneş Kıyısı (Costa del Sol) üzerindedir. Kuzeydoğusundaki "
                      "Málaga Dağları kışın soğuk kuzey rüzgârını keser. Yılda yaklaşık 300 gün güneşlidir.",
         .Landmarks = {{"Alcazaba", "11. yüzyılda başlanan sur ve saray; bölüm buradan iner."},
                       {"Roma Tiyatrosu", "MS 1. yüzyıldan kalma; Alcazaba'nın eteğinde."},
                       {"Málaga Katedrali", "Bir kulesi hiç bitmedi; halk ona \"tek kollu hanım\" der."},
                       {"La Farola", "1817'de bitti; limanın girişindeki deniz feneri."}}},
        {.Title = "Peñíscola",
         .Place = "Peñíscola",
         .Region = "Valensiya Bölgesi",
         .Countries = {"ES"},
         .Fact = "Kayanın üstündeki kaleyi 1294–1307'de Tapınak Şövalyeleri yaptı.",
         .History = "Kasaba 1233'te Aragon Krallığı'na geçti. Tapınak Şövalyeleri kaleyi eski Endülüs hisarının yerine "
                    "yaptı. 15. yüzyılın başında Avignon'dan ayrılan karşı papa XIII. Benedictus buraya yerleşti ve "
                    "kaleyi sarayı yaptı.",
         .Geography =
             "Kasaba, ince bir kum diliyle karaya bağlanmış kayalık bir yarımadadadır. Kale denizden 64 m yüksekte "
             "durur. Kuzeyde 5 km'lik Playa Norte kumsalı, güneyde Irta Dağları'nın kayalık kıyısı uzanır.",
         .Landmarks = {{"Peñíscola Kalesi", "Denizden 64 m yüksekte; Tapınak Şövalyeleri'nin kalesi."},
                       {"Portal Fosc", "Rönesans surlarının kapısı; eski kasabaya giriş."},
                       {"El Bufador", "Fırtınalı günlerde denizin kayadaki yarıktan fışkırdığı yer."},
                       {"Playa Norte", "5 km uzunluğunda, 70 m genişliğinde altın kumlu kumsal."}}},
        {.Title = "Barcelona",
         .Place = "Barcelona",
         .Region = "Katalonya",
         .Countries = {"ES"},
         .Fact = "Barcelona'nın yaklaşık 5 km'lik kıyısı 10 ayrı kumsala bölünür.",
         .History = "Romalılar şehri MÖ 1. yüzyılın sonunda Barcino adıyla kurdu. Orta Çağ'da Akdeniz'in büyük "
                    "limanlarından biri oldu. Bugünkü kumsalların çoğu, eski sanayi kıyısı 1992 Olimpiyat Oyunları "
                    "için yenilenirken ortaya çıktı.",
         .Geography = "Kıyı güneybatıdan kuzeydoğuya düz bir çizgi halinde uzanır; kumsallar arasında dalgakıranlar "
                      "vardır. Güneybatı ucunda Montjuïc tepesi limanı ve denizi izler.",
         .Landmarks = {{"Kolomb Anıtı", "1888; 40 m'lik sütunun üstünde 7 m'lik bronz heykel."},
                       {"Torre Jaume I", "107 m; teleferik kabinleri tepesinden geçer."},
                       {"Saat Kulesi", "1772; limanın ilk feneriydi, sonradan saat eklendi."},
                       {"Sagrada Família", "Yapımına 1882'de başlanan bazilika; kuleleri uzaktan görünür."}}},
        {.Title = "Costa Brava",
         .Place = "Calella de Palafrugell",
         .Region = "Costa Brava, Katalonya",
         .Countries = {"ES"},
         .Fact = "Costa Brava, Katalanca ve İspanyolcada \"vahşi kıyı\" demek.",
         .History = "\"Costa Brava\" adı ilk kez 1908'de bir gazete yazısında kullanıldı. Calella uzun süre "
                    "balıkçılıkla, komşu Palafrugell ise şişe mantarı üretimiyle geçindi. Denizcilerin Küba'dan "
                    "getirdiği habanera şarkıları burada her yaz söylenir.",
         .Geography = "Calella de Palafrugell küçük kumlu koylar ile kayalık burunların sırayla dizildiği bir kıyıdır. "
                      "Koyları uçurumlardan ve tünellerden geçen Camí de Ronda patikası birbirine bağlar.",
         .Landmarks = {{"Cap Roig", "Burundaki şato ve bahçeler; 1929–1975 arasında kuruldu."},
                       {"Camí de Ronda", "Koyları uçurumlardan ve tünellerden bağlayan kıyı patikası."},
                       {"Port Bo Kemerleri", "Balıkçıların ağ onarıp balık sattığı kemerli yapılar."},
                       {"Vila Vella", "Tossa'nın 300 m'lik granit surlu eski kasabası; uzak burunda."}}},
        {.Title = "Cap Ferrat ve Èze",
         .Place = "Saint-Jean-Cap-Ferrat · Èze",
         .Region = "Fransız Rivierası",
         .Countries = {"FR"},
         .Fact = "Èze köyü denizden yaklaşık 429 m yükseklikte bir kayanın tepesinde.",
         .History = "Èze'nin tepesindeki kale 1706'da yıktırıldı; yerinde bugün bir kaktüs bahçesi var. Köy 1860'ta "
                    "halkının oyuyla Fransa'ya katıldı. Cap Ferrat'daki Saint-Jean ise 1904'te Villefranche'tan "
                    "ayrılıp kendi belediyesini kurdu.",
         .Geography = "Cap Ferrat, Nice ile Monako arasında denize uzanan ormanlık bir yarımadadır; çevresini kıyı "
                      "patikaları dolanır. Èze biraz doğudadır. Alplerin son yamaçları burada denize dik iner.",
         .Landmarks = {{"Cap Ferrat Feneri", "1944'te yıkıldı, 1949–1952 arasında yeniden yapıldı."},
                       {"Villa Ephrussi de Rothschild", "1912'de tamamlanan pembe villa; çevresinde dokuz bahçe var."},
                       {"Nietzsche Yolu", "Èze-sur-Mer'den köye yaklaşık 400 m tırmanan patika."},
                       {"Èze Köyü", "Kayanın tepesindeki taş köy; bölümün sonunda görünür."}}},
        {.Title = "Portofino",
         .Place = "Portofino",
         .Region = "Ligurya",
         .Countries = {"IT"},
         .Fact = "Romalılar buraya Portus Delphini, yani \"Yunus Limanı\" derdi.",
         .History = "Portofino'nun adı 986 tarihli bir belgede geçer. Köy 1229'da Ceneviz Cumhuriyeti'nin parçası "
                    "oldu; limanında balıkçı tekneleri barınırdı. 19. yüzyılın sonunda Avrupa'nın kuzeyinden gezginler "
                    "gelmeye başladı.",
         .Geography =
             "Portofino, Tigullio Körfezi'nin batısında küçük, at nalı biçimli bir limandır. Arkasındaki Portofino "
             "Dağı birkaç kilometrede 610 m'ye yükselir. Kasabanın tamamı doğa parkı ve deniz koruma alanı içindedir.",
         .Landmarks = {{"Piazzetta", "Renkli Ceneviz evleriyle çevrili liman meydanı."},
                       {"San Giorgio Kilisesi", "12. yüzyıldan kalma; savaştan sonra yeniden yapıldı."},
                       {"Castello Brown", "İlk kaydı 1425; 1542–1557 arasında güçlendirildi."},
                       {"Punta del Capo Feneri", "1917; burundaki 12 m'lik beyaz fener kulesi."}}},
        {.Title = "Cinque Terre",
         .Place = "Cinque Terre",
         .Region = "Ligurya",
         .Countries = {"IT"},
         .Fact = "Beş köyden yalnız Corniglia denize inmez; köye 377 basamak çıkar.",
         .History =
             "Monterosso ile Vernazza'dan 11. yüzyılda söz edilir; öbür köyler sonradan, Ceneviz yönetiminde büyüdü. "
             "1870'lerde gelen demiryolu köylerin yalnızlığına son verdi. Bölge 1997'de UNESCO Dünya Mirası oldu.",
         .Geography = "Cinque Terre, Ligurya'nın batıya bakan dik yamaçlarında yaklaşık 11 km'lik bir kıyıdır. Beş "
                      "köyü Mavi Patika ve çoğu tünelden geçen tren hattı bağlar. Yamaçlar, bazıları 2 km'ye varan bağ "
                      "teraslarıyla kaplıdır.",
         .Landmarks = {{"Doria Kalesi", "Vernazza'nın yuvarlak kulesi; korsanlara karşı gözetleme yeri."},
                       {"Santa Margherita Kilisesi", "Vernazza limanında, sekizgen çan kuleli kilise."},
                       {"Lardarina Merdiveni", "İstasyondan Corniglia'ya çıkan 377 basamak."},
                       {"Manarola", "Kayaya dökülen renkli evleriyle küçük liman köyü."}}},
        {.Title = "Dubrovnik",
         .Place = "Dubrovnik",
         .Region = "Dalmaçya",
         .Countries = {"HR"},
         .Fact = "Eski şehrin surları yaklaşık 1.940 m boyunca kesintisiz uzanır.",
         .History = "Şehir yüzyıllarca Ragusa adıyla bir deniz cumhuriyetinin merkezi oldu; cumhuriyet 1808'e kadar "
                    "yaşadı. 1667 depremi binaların çoğunu yıktı ve şehir yeniden kuruldu. Eski şehir 1979'da UNESCO "
                    "Dünya Mirası oldu.",
         .Geography = "Eski şehir, surlarla çevrili küçük bir yarımadadır. Ana cadde Stradun, 13. yüzyılda doldurulan "
                      "bataklık bir kanalın yerinde yaklaşık 300 m uzanır. Açıkta ormanlık Lokrum adası durur.",
         .Landmarks = {{"Lovrijenac", "Denizden 37 m yüksek kayada kale; kapısında özgürlük sözü yazar."},
                       {"Pile Kapısı", "Batı kapısı; ahşap asma köprüsü hendeğin üstünden kalkardı."},
                       {"Onofrio Çeşmesi", "1438; taş maskelerinden hâlâ su akar."},
                       {"Minčeta Kulesi", "1463–1464; surların en büyük kulesi, kuzey köşede."}}},
        {.Title = "Santorini",
         .Place = "Santorini",
         .Region = "Kiklad Adaları",
         .Countries = {"GR"},
         .Fact = "Adanın ortasındaki koy, çöken bir yanardağın kalderasıdır.",
         .History = "Venedikliler 13. yüzyılın başında Skaros kayasına bir kale kurdu ve burası adanın başkenti oldu. "
                    "Ada 16. yüzyılda Osmanlı yönetimine geçti. 1950'lerde adada yalnızca bir cip, küçük bir otobüs ve "
                    "geleneksel eşekler ile katırlar vardı.",
         .Geography = "Santorini, yaklaşık 18 km uzunluğundaki bir kalderanın doğu kenarıdır. İç kıyıdaki uçurum yer "
                      "yer 300 m'yi aşar ve kasabalar sırtın üstüne kuruludur. Fira'nın eski limanından kasabaya 580'i "
                      "aşkın basamaklı zikzak yol çıkar.",
         .Landmarks = {{"Ammoudi", "Oia'nın altındaki küçük balıkçı limanı; tırmanış buradan."},
                       {"Oia Yel Değirmenleri", "Köyün gün batımı tarafında, eski kaleden görünür."},
                       {"Skaros", "Imerovigli önündeki kaya; 1207'de üstüne kale kuruldu."},
                       {"Karavolades Merdiveni", "Eski limandan Fira'ya zikzaklarla çıkan basamaklı yol."}}},
        {.Title = "Bodrum",
         .Place = "Bodrum",
         .Region = "Ege Kıyısı, Muğla",
         .Countries = {"TR"},
         .Fact = "Halikarnas Mozolesi, Antik Dünyanın Yedi Harikası'ndan biriydi.",
         .History =
             "Bodrum'un antik adı Halikarnassos'tur; şehir MÖ 4. yüzyılda Karya'nın başkenti oldu. Tarihçi Herodot "
             "burada doğdu. 15. yüzyılda Rodos Şövalyeleri, mozolenin taşlarını da kullanarak kaleyi yaptı.",
         .Geography = "Bodrum, Ege kıyısında, Muğla'ya bağlı bir yarımadadadır. Kale iki koyu ayıran küçük bir burunda "
                      "durur. Kos adası deniz yoluyla yaklaşık 20 km uzaktadır.",
         .Landmarks = {{"Bodrum Kalesi", "15. yüzyıldan kalma şövalye kalesi; bugün Sualtı Arkeoloji Müzesi."},
                       {"Antik Tiyatro", "MÖ 4. yüzyıl; bugün konser ve festivallere ev sahipliği yapar."},
                       {"Halikarnas Mozolesi", "Bugün yalnız temeli kalan harika; bölümde canlandırılır."},
                       {"Yel Değirmenleri", "Bodrum ile Gümbet arasındaki sırtta dizilir."}}},
    };
    // The array turns into a span of ten cards here without copying them. Later calls return the
    // same memory, so a pointer or reference to a card stays valid until the program ends and is
    // equal across calls. The elements are const, so a caller that wants to change or translate a
    // text has to work on a copy of its own.
    return cards;
}
}
