#include <array>

#include "Track/Look/CourseShades.h"
#include "Track/Scenery/Scenery.h"

namespace Tornik::Track
{
namespace
{
template <std::size_t Count>
bool Contains(std::string_view name, const std::array<std::string_view, Count>& tokens)
{
    return std::ranges::any_of(tokens, [name](std::string_view t) { return name.find(t) != std::string_view::npos; });
}

constexpr std::array<std::string_view, 13> Grown = {"Kaya",      "Bant",      "Selale", "Staubbach", "Lagazuoi",
                                                    "DisliTren", "Feneri",    "Moloz",  "CuceCam",   "Buz",
                                                    "KarDuvari", "SoleHatti", "Odunluk"};

constexpr std::array<std::string_view, 59> IzlandaNatureTokens = {"Yosun",        "Kabug",
                                                                  "Pomza",        "KulTepe",
                                                                  "BazaltSutun",  "Cakil",
                                                                  "Cayir",        "YunOtu",
                                                                  "CimenKenar",   "TutenCatlak",
                                                                  "KumTepe",      "Varda",
                                                                  "SelKanali",    "CamurKazani",
                                                                  "BuharDeligi",  "IpKorkuluk",
                                                                  "TasPano",      "OlcumDirek",
                                                                  "UyariLevhasi", "SelUyari",
                                                                  "PatikaDirek",  "Ucurum",
                                                                  "ZikzakPatika", "GulKorkuluk",
                                                                  "IslakTas",     "GulBazaltBasamak",
                                                                  "SinterKabuk",  "Blesi",
                                                                  "Strokkur",     "Geysir",
                                                                  "Halsanef",     "Silfra",
                                                                  "DC3",          "Stong",
                                                                  "Tumulus",      "Pahoehoe",
                                                                  "KukurtLeke",   "ThvHus",
                                                                  "Budir",        "CimenKulube_B",
                                                                  "KryKilise",    "GeyHavuz",
                                                                  "GeyKanal",     "GeySinterHoyuk",
                                                                  "CimenTumsek",  "GulLupin",
                                                                  "GulDere",      "HekKorAgzi",
                                                                  "HekHus",       "HekAhir",
                                                                  "RiyolitSirt",  "Torfajokull",
                                                                  "IzlDoga_",     "GulYarikKenar",
                                                                  "HekAgil",      "HekAaLob",
                                                                  "HekLavBomba",  "LmlCadir",
                                                                  "GulCayirSirti"};

constexpr std::array<std::string_view, 10> KuzeyPrefixes = {"Rov", "Pal", "Kil", "Lyn", "Fjh",
                                                            "Trb", "Kvl", "Alt", "Fin", "Nkp"};
constexpr std::array<std::string_view, 28> KuzeyNatureTokens = {
    "TykkyLadin", "TykkyOrman", "Kazig",       "Kazik",      "Direg",    "Tabela",    "KarYigini",
    "GeyikCiti",  "KarCiti",    "Lambasi",     "Yigini",     "Kicksled", "UittoSali", "KutupCizgisi",
    "Deligi",     "Savrulmasi", "Motosikleti", "Baba",       "Durbunu",  "Korkuluk",  "KarHorgucu",
    "KarKoprusu", "Plaka",      "Kanyon",      "KarBasamak", "Hus_",     "Hjell",     "Ladin"};
}

bool NameHasAny(std::string_view name, const std::vector<std::string>& tokens)
{
    return std::ranges::any_of(tokens, [name](const std::string& t)
                               { return !t.empty() && name.find(t) != std::string_view::npos; });
}

bool IzlandaNature(std::string_view name)
{
    return Contains(name, IzlandaNatureTokens);
}

bool KuzeyNature(std::string_view name)
{
    return std::ranges::any_of(KuzeyPrefixes, [name](std::string_view p) { return name.starts_with(p); }) &&
           Contains(name, KuzeyNatureTokens);
}

bool IsBuildingName(std::string_view name)
{
    return !IzlandaNature(name) && !KuzeyNature(name) && !Contains(name, Grown);
}

bool IzlKitMass(std::string_view name)
{
    static constexpr std::array<std::string_view, 11> Tokens = {"TufKaya",    "YosunBlok",   "YosunKaya", "AaMoloz",
                                                                "Tumulus",    "Pahoehoe",    "LavKabugu", "TutenCatlak",
                                                                "KukurtLeke", "CamurKazani", "Budir"};
    return Contains(name, Tokens);
}

void IzlKitVary(Object& rock, float x)
{
    const auto chance = [x](float by, float from, float wide) { return Fraction(std::sin(by * x + from) * wide); };
    const float a = chance(17.31f, 1.3f, 43758.547f), b = chance(41.07f, 2.9f, 24634.635f),
                c = chance(7.77f, 5.1f, 13579.24f);
    const float size = 0.75f + 0.5f * b;
    const Vec3 own = rock.LocalScale();
    rock.SetLocalRotation(Quaternion::Euler((c - 0.5f) * 12, 360 * a, (b - 0.5f) * 10));
    rock.SetLocalScale({own.X * (c < 0.5f ? -size : size), own.Y * (0.85f + 0.3f * a) * size, own.Z * size});
}

bool DogaKit(std::string_view name)
{
    return name.starts_with("AkdDoga_") || name.starts_with("IzlDoga_");
}
}
