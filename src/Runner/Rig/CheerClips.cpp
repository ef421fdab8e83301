#include "Runner/Rig/CheerClips.h"

#include <array>

#include "Core/Meta/Shop/Cheers.h"

namespace Tornik::Runner::CheerClips
{
namespace
{
struct Row
{
    RigClip Clip;
    float Seconds;
    bool Loops;
};
constexpr std::array<Row, 6> Rows = {{{RigClip::Win, 2.4f, true},
                                      {RigClip::Dance, 2.9f, true},
                                      {RigClip::DanceSpin, 2.9f, true},
                                      {RigClip::Pose, 1.2f, false},
                                      {RigClip::Stretch, 1.7f, false},
                                      {RigClip::DanceInvite, 2.9f, true}}};
static_assert(Rows.size() == Core::Meta::Cheers::Count);

Row RowOf(Core::Meta::CheerKind kind)
{
    const auto index = static_cast<std::size_t>(kind);
    return index < Rows.size() ? Rows[index] : Row{RigClip::Win, 2.9f, false};
}
}

RigClip Clip(Core::Meta::CheerKind kind)
{
    return RowOf(kind).Clip;
}
float Seconds(Core::Meta::CheerKind kind)
{
    return RowOf(kind).Seconds;
}
bool Loops(Core::Meta::CheerKind kind)
{
    return RowOf(kind).Loops;
}
}
