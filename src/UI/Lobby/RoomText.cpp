#include "UI/Lobby/RoomText.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Core/Meta/Save/LiveConfig.h"
#include "Services/L.h"
#include "Services/Progress/MetaProgress.h"

namespace Tornik::UI::RoomText
{
std::string For(std::string_view code)
{
    using Row = std::pair<std::string_view, std::string_view>;
    constexpr std::array<Row, 18> Table = {{
        {"busy", "Sunucu dolu"},
        {"room busy", "Sunucu dolu"},
        {"full", "Oda dolu"},
        {"left", "Oda kapandı"},
        {"closed", "Oda kapandı"},
        {"denied", "Davet geçersiz ya da süresi doldu"},
        {"racing", "Yarış sürüyor, bitince dene"},
        {"series", "Turnuva başladı"},
        {"network", "Bağlantı yok"},
        {"version", "Güncelleme gerekli"},
        {"replaced", "Hesabın başka bir cihazda açıldı"},
        {"race_lost", "Yarış kayboldu"},
        {"no_server", "Yarış sunucusu bulunamadı, yeniden dene"},
        {"slow down", "Biraz bekle"},
        {"no_entries", "Bu haftanın Kupa hakları bitti"},
        {"maintenance", "Bakım çalışması var, birazdan dene"},
        {"no_nickname", "Kupa için önce takma ad seç"},
        {"no party in the cup", "Kupa'yı herkes tek başına arar"},
    }};
    if (code.empty() || code == "moved")
        return {};
    if (code == "cup_locked")
        return L::F("Kupa için bu hafta Lig'de {0}★ gerekir", Services::MetaProgress::Config().CupEntryStars);
    const auto* const row = std::ranges::find(Table, code, &Row::first);
    return L::T(row == Table.end() ? "Sunucuya ulaşılamadı" : row->second);
}

std::string RaceExit(std::string_view notice, std::int32_t penalty)
{
    if (penalty == 0)
        return notice.empty() ? std::string() : L::T(notice);
    return notice.empty() ? L::F("Yarıştan ayrıldın · {0} puan", penalty)
                          : L::T(notice) + " · " + L::F("{0} puan", penalty);
}
}
