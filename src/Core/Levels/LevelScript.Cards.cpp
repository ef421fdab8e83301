#include "Core/Levels/LevelScript.h"
#include "Core/Levels/PieceLibrary.h"

namespace Tornik::Core
{
namespace
{
bool IsOf(std::string_view piece, bool (*world)(TrackSegmentKind))
{
    const Piece* const known = PieceLibrary::TryGet(piece);
    return known && world(known->Kind);
}
}

bool LevelScript::IsAlpsCard(std::string_view piece)
{
    return IsOf(piece, Core::IsAlpsCard);
}
bool LevelScript::IsKisCard(std::string_view piece)
{
    return IsOf(piece, Core::IsKisCard);
}
bool LevelScript::IsSahilCard(std::string_view piece)
{
    return IsOf(piece, Core::IsSahilCard);
}
bool LevelScript::IsVolkanCard(std::string_view piece)
{
    return IsOf(piece, Core::IsVolkanCard);
}
bool LevelScript::IsIzlandaCard(std::string_view piece)
{
    return IsOf(piece, Core::IsIzlandaCard);
}
bool LevelScript::IsKuzeyCard(std::string_view piece)
{
    return IsOf(piece, Core::IsKuzeyCard);
}
}
