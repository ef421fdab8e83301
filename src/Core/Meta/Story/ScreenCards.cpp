#include "Core/Meta/Story/ScreenCards.h"

#include <array>

#include "Core/Meta/Save/MetaState.h"

namespace Tornik::Core::Meta::ScreenCards
{
bool Seen(const MetaState& state, ScreenCard card)
{
    return (state.ScreenCardsSeen & Bit(card)) != 0;
}
void Mark(MetaState& state, ScreenCard card)
{
    state.ScreenCardsSeen |= Bit(card);
}
void MarkAll(MetaState& state)
{
    state.ScreenCardsSeen |= All;
}
void ResetAll(MetaState& state)
{
    state.ScreenCardsSeen = 0;
}

std::span<const std::string_view> Lines(ScreenCard card, bool leagueOpen)
{
    struct Text
    {
        std::array<std::string_view, 2> Lines;
        std::size_t Count = 1;
    };
    static constexpr std::array<Text, 9> texts = {{
        {{"Lig'de yarış, ligini yükselt."}},
        {{"Her durak bir yarış: yıldız topla."}},
        {{"Karakterini seç; hepsi eşit güçte.", "Yeteneğini burada dene."}, 2},
        {{"Kutudan çıkan her eşya burada."}},
        {{"Coin'le görünüş al; hız değişmez."}},
        {{"Lig'de ve Kupa'da puan topla, ödül aç."}},
        {{"Kodunu paylaş, birlikte yarışın."}},
        {{"Rozetlerin ve kupaların burada birikir."}},
        {{"Canlı yarışta puan topla, grubunda yüksel."}},
    }};
    static_assert(texts.size() == static_cast<std::size_t>(ScreenCard::Count));
    static constexpr std::array<std::string_view, 1> beforeLeague = {"Macera'da yarış, yeni modlar açılır."};
    if (card == ScreenCard::Play && !leagueOpen)
        return beforeLeague;
    const auto index = static_cast<std::size_t>(card);
    return index < texts.size() ? std::span(texts[index].Lines).first(texts[index].Count)
                                : std::span<const std::string_view>();
}
}
