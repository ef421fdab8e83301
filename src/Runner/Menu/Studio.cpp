#include "Runner/Menu/Studio.h"

#include <bit>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "Runner/Menu/MenuMascot.h"

namespace Tornik::Runner
{
namespace
{
// One bit each; the lower ones are the game's. With all of them taken the last one is shared.
std::uint32_t& FreeLayers()
{
    static std::uint32_t free = 0xFFFF0000u;
    return free;
}
constexpr int LastLayer = 31;

int TakeLayer()
{
    const int layer = std::countr_zero(FreeLayers() | 1u << LastLayer);
    if (layer != LastLayer)
        FreeLayers() &= ~(1u << layer);
    return layer;
}
}

class Studio::Keeper final : public Component
{
public:
    explicit Keeper(std::function<void()> onGone) : OnGone(std::move(onGone)) {}
    std::function<void()> OnGone;

    void Destroyed() override
    {
        if (OnGone)
            OnGone();
    }
};

Studio::Studio(const std::string& name, const std::string& mascot, Vec3 origin, const MenuMascot& like,
               std::function<void()> onGone)
    : _layer(TakeLayer())
{
    Object& root = like.Owner().Scene().Add(name);
    _keeper = &root.Add<Keeper>(std::move(onGone));
    root.SetLocalPosition(origin);
    _root = &root;
    _mascot = &like.MakeAnother(root, mascot);
    _mascot->Fidgets = false;
    _mascot->MoveTo(origin);
    _eye = &root.AddChild(name + "Camera").Add<Tornik::Camera>();
    _eye->ClearsTo = Tornik::Camera::Clear::Color;
    _eye->Layers = 1u << _layer;
    _eye->SetEnabled(false);
    root.SetActive(false);
}

Studio::~Studio()
{
    Dispose();
}

void Studio::Dispose()
{
    if (Object* root = _root.Get())
    {
        _keeper->OnGone = nullptr;
        root->Destroy();
    }
    _root = nullptr;
    FreeLayers() |= 1u << std::exchange(_layer, LastLayer);
}

void Studio::ClaimLayer()
{
    if (Object* root = _root.Get())
        root->Walk(Object::Which::All,
                   [this](Object& object)
                   {
                       object.Layer = _layer;
                       return true;
                   });
}
}
