#include "Core/Levels/LevelScript.h"

namespace Tornik::Core
{
bool LevelScript::IsAlpsCard(std::string_view piece)
{
    return StartsWithAny(piece, {"Lutschine_", "DisliTren_"});
}
bool LevelScript::IsKisCard(std::string_view piece)
{
    return StartsWithAny(piece, {"KarTuneli_", "CatlakGol_", "Teleferik_", "CigKoprusu_"});
}
bool LevelScript::IsSahilCard(std::string_view piece)
{
    return StartsWithAny(piece, {"AsmaKopru_", "EsekYolu_", "TasIskele_", "KayaHavuzu_", "Tekneler_", "SorfDalgasi_"});
}
bool LevelScript::IsVolkanCard(std::string_view piece)
{
    return StartsWithAny(piece, {"GayzerTarlasi_", "LavNehri_", "LavSelalesi_", "IsiBacasi_"});
}
bool LevelScript::IsIzlandaCard(std::string_view piece)
{
    return StartsWithAny(
        piece, {"TahtaYol_", "FayYarigi_", "RiyolitKaydiragi_", "PerdeArkasi_", "IsikliTabela_", "SisSutunu_"});
}
bool LevelScript::IsKuzeyCard(std::string_view piece)
{
    return StartsWithAny(piece, {"BuzSelalesi_", "Konvoy_"});
}
}
