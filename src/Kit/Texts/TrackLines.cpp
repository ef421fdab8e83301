#include "Kit/Texts/TrackLines.h"

#include <algorithm>
#include <iterator>

#include "Base/Text.h"
#include "Services/L.h"

namespace Tornik::UI::TrackLines
{
using Kind = Core::TrackSegmentKind;

namespace
{
struct Row
{
    Kind Stretch;
    std::string_view Icon;
    std::string_view Hint;
};

constexpr Row Table[] = {
    {Kind::LowObstacle, "down", "[Bara] gelince eğil"},
    {Kind::Bridge, "bridge", "[Köprü] arkanda çöker"},
    {Kind::SwingSaw, "saw", "[Testere] ritmini yakala"},
    {Kind::Ice, "ice", "[Buza] hızlı gir, hızın kalır"},
    {Kind::Wave, "wave", "[Dalga] gelince zıpla"},
    {Kind::Icicle, "ice", "[Sarkıtın] altından geç"},
    {Kind::Crab, "crab", "[Yengecin] üstünden zıpla"},
    {Kind::Ledge, "step", "[Rafa] çık, üstü hızlı"},
    {Kind::Boulder, "rock", "[Düşen kayayı] aş"},
    {Kind::Avalanche, "rock", "[Kar topunu] basılı zıpla"},
    {Kind::Coconut, "palm", "[Cevizler] düşer, dikkat"},
    {Kind::Geyser, "steam", "[Gayzerle] boşluğu aş"},
    {Kind::LavaBridge, "lava", "[Lav köprüsü] çöker"},
    {Kind::Ash, "ash", "[Külde] kısa zıpla"},
    {Kind::LavaBomb, "rock", "[Kor kayalardan] kaç"},
    {Kind::Ridge, "rock", "[Sırtın üstü] hızlı yol"},
    {Kind::CaveIn, "arch", "[Göçük]: Kaya ya da Hız"},
    {Kind::SkiJump, "jump", "[Tahtada] zıpla ve uç"},
    {Kind::Tram, "tram", "[Tramvaya] zamanla atla"},
    {Kind::Ferry, "boat", "[Vapura] yürü ya da zıpla"},
    {Kind::Roofs, "step", "[Damlardan] git, hızlıdır"},
    {Kind::Kamondo, "step", "[Merdivende] basılı zıpla"},
    {Kind::GalataBridge, "bridge", "[Köprünün üstü] hızlı"},
    {Kind::TramLine, "tram", "[Tramvayın] tavanına zıpla"},
    {Kind::Pasaj, "arch", "[Caddeye] zıpla, hızlıdır"},
    {Kind::TramRide, "tram", "[Tramvaya] atla, çatıya çık"},
    {Kind::FerryLine, "boat", "[Vapura] zamanında bin"},
    {Kind::Viaduct, "bridge", "[Köprüde] rüzgâr esiyor"},
    {Kind::Wind, "down", "[Esintide] kay ya da zıpla"},
    {Kind::CableRoute, "lift", "[Halatın üstü] hızlı yol"},
    {Kind::SnowTunnel, "arch", "[Kar tüneline] koşarak gir"},
    {Kind::CrackLake, "ice", "[Göl buzu] çatlar, yavaşlatır"},
    {Kind::ChairLift, "lift", "[Teleferiğe] zamanla atla"},
    {Kind::AvalancheBridge, "bridge", "[Çığ köprüsü] basılı zıpla"},
    {Kind::PierCard, "bridge", "[İskelede] boşluk var"},
    {Kind::RockPoolCard, "rock", "[Kayalık raf] hızlı yol"},
    {Kind::BoatCard, "boat", "[Tekneden] tekneye atla"},
    {Kind::SurfCard, "wave", "[Dalgaya] zamanında zıpla"},
    {Kind::GeyserFieldCard, "steam", "[Gayzerler] seni fırlatır"},
    {Kind::LavaRiverCard, "raft", "[Sala] zıpla, lavı geç"},
    {Kind::LavaFallCard, "lava", "[Şelalenin] ritmini yakala"},
    {Kind::ThermalCard, "steam", "[Sıcak sütunla] rafa süzül"},
    {Kind::StreamCrossing, "rock", "[Dereye] in, taşlardan geç"},
    {Kind::RackRailway, "tram", "[Dişli trene] durakta atla"},
    {Kind::DrawbridgeCard, "bridge", "[Asma köprü] inikken geç"},
    {Kind::DonkeyPathCard, "step", "[Eşek kervanına] yol ver"},
    {Kind::BoardwalkCard, "steam", "[Tahta yolda] buhara dikkat"},
    {Kind::RiftCard, "jump", "[Yarığın] çatlaklarını atla"},
    {Kind::ScreeCard, "down", "[Molozda] kay, hızlanırsın"},
    {Kind::CurtainCard, "wave", "[Göle] in, suları atla"},
    {Kind::SignalBeachCard, "wave", "[Tabelayı] oku, dalgadan kaç"},
    {Kind::MistCard, "steam", "[Sis sütunuyla] rafa süzül"},
    {Kind::IceFallCard, "ice", "[Buz sütunlarında] zıpla"},
    {Kind::ConvoyCard, "wave", "[Küreyicinin] izinden koş"},
};
}

std::optional<Line> Of(Kind kind)
{
    const auto row = std::ranges::find(Table, kind, &Row::Stretch);
    return row == std::end(Table) ? std::nullopt : std::optional(Split(row->Icon, L::T(row->Hint)));
}

Line Split(std::string_view icon, std::string_view text)
{
    const std::size_t open = text.find('[');
    const std::size_t close = open == std::string_view::npos ? open : text.find(']', open);
    if (close == std::string_view::npos)
        return {std::string(icon), std::string(text), {}, {}};
    std::string key(text.substr(open + 1, close - open - 1));
    std::string_view rest = text.substr(close + 1);
    for (; rest.starts_with(':') || rest.starts_with(','); rest.remove_prefix(1))
        key += rest.front();
    return {std::string(icon), Text::Trim(text.substr(0, open)), key, Text::Trim(rest)};
}
}
