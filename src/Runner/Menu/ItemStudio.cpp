#include "Runner/Menu/ItemStudio.h"

#include <algorithm>
#include <utility>

#include "Core/Meta/Cups/CupColors.h"
#include "Engine/Render/Renderer.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/Rig/Costumes.h"
#include "Runner/RunnerView.h"

namespace Tornik::Runner
{
using Core::Meta::CosmeticSlot;

namespace
{
constexpr int Size = 224;     // pixels
constexpr float Fill = 0.84f; // of the icon
constexpr float FlatShare = 0.35f;
constexpr float FlatLift = 1.1f; // flat things are seen from further above
constexpr float Lift = 0.35f;
constexpr float RideTurn = 20; // degrees: what one rides or flies with shows some of its front
constexpr Vec3 Origin = {0, -700, 0};

// Only one thing of the studio is seen for as long as this lives.
class Alone
{
public:
    Alone(Object& root, const std::vector<Renderer*>& item)
    {
        for (Renderer* renderer : root.GetAllBelow<Renderer>())
            if (std::ranges::find(item, renderer) == item.end() && renderer->IsEnabled())
            {
                renderer->SetEnabled(false);
                _hidden.emplace_back(renderer);
            }
    }
    ~Alone()
    {
        for (const auto& hidden : _hidden)
            if (Renderer* renderer = hidden.Get())
                renderer->SetEnabled(true);
    }
    Alone(const Alone&) = delete;
    Alone& operator=(const Alone&) = delete;

private:
    std::vector<Ref<Renderer>> _hidden;
};

// For as long as this lives the studio is there.
class Open
{
public:
    explicit Open(Object& root) : _root(root) { _root.SetActive(true); }
    ~Open() { _root.SetActive(false); }
    Open(const Open&) = delete;
    Open& operator=(const Open&) = delete;

private:
    Object& _root;
};
}

std::unique_ptr<ItemStudio> ItemStudio::Create(const MenuMascot* like)
{
    return like ? std::unique_ptr<ItemStudio>(new ItemStudio(*like)) : nullptr;
}

ItemStudio::ItemStudio(const MenuMascot& like) : _studio("ItemStudio", "ItemMascot", Origin, like, [this] { Clear(); })
{
    Camera& eye = _studio.Eye();
    eye.IsOrthographic = true;
    eye.Near = 0.01f;
    eye.Far = 20;
}

ItemStudio::~ItemStudio()
{
    Clear();
}

RenderTexturePtr ItemStudio::Render(const std::string& id, CosmeticSlot slot, Core::Element element,
                                    const Services::ElementTheme& theme, Color background)
{
    Object* root = _studio.Root();
    if (!root || id.empty())
        return nullptr;
    if (auto kept = Cached(id))
        return kept;
    const Open open(*root);
    if (slot > CosmeticSlot::Back)
    {
        const TemplatePtr made = slot == CosmeticSlot::Vehicle ? Costumes::Vehicle(id) : Costumes::Flyer(id);
        if (!made)
            return nullptr;
        Object& item = made->Place(*root);
        item.SetLocalRotation(Quaternion::AngleAxis(RideTurn, Vec3::Up()) * item.LocalRotation());
        _studio.ClaimLayer();
        const auto picture = TakePicture(id, item.GetAllBelow<Renderer>(), background);
        item.Destroy();
        return picture;
    }
    Dress(id, slot, element, theme);
    const CastRig* rig = _studio.Mascot().View->Rig();
    if (!rig)
        return nullptr;
    const std::string name = "Cos_" + std::string(Core::Meta::CupColors::BaseOf(id));
    const auto worn = rig->Owner().GetAllBelow<Renderer>();
    const auto item = std::ranges::find(worn, name, [](const Renderer* one) { return one->Owner().Name; });
    return item == worn.end() ? nullptr : TakePicture(id, {*item}, background);
}

void ItemStudio::Dress(const std::string& id, CosmeticSlot slot, Core::Element element,
                       const Services::ElementTheme& theme)
{
    MenuMascot& mascot = _studio.Mascot();
    if (std::exchange(_element, element) != element)
        mascot.SetElement(element, theme);
    std::vector<std::string> ids(4);
    ids[static_cast<std::size_t>(slot)] = id;
    mascot.SetCosmetics(ids, {});
    if (CastRig* rig = mascot.View->Rig())
        rig->PreviewPose(RigClip::Idle, 0, CastRig::Face::Run);
    _studio.ClaimLayer();
}

// From the front and a little from above; it fills the icon.
void ItemStudio::Aim(const Bounds& item)
{
    const Vec3 size = item.Size();
    const bool isFlat = size.Y < FlatShare * std::min(size.X, size.Z);
    Object& eye = _studio.Eye().Owner();
    eye.SetPosition(item.Center() + Normalized({0, isFlat ? FlatLift : Lift, -1}) * 6);
    eye.LookAt(item.Center());
    const Bounds seen = eye.WorldToLocal().Around(item);
    eye.SetPosition(eye.Position() + eye.Right() * seen.Center().X + eye.Up() * seen.Center().Y);
    _studio.Eye().OrthographicSize = std::max(0.05f, std::max(seen.Size().X, seen.Size().Y) / 2 / Fill);
}

RenderTexturePtr ItemStudio::TakePicture(const std::string& id, const std::vector<Renderer*>& item, Color background)
{
    if (item.empty())
        return nullptr;
    const Alone alone(*_studio.Root(), item);
    Bounds place = TightBounds(*item.front());
    for (const Renderer* part : item)
        for (const Vec3 corner : {TightBounds(*part).Min, TightBounds(*part).Max})
            place.Include(corner);
    Aim(place);
    if (!_work)
        _work = std::make_shared<RenderTexture>("ItemStudioWork", Size, Size, 2);
    Camera& eye = _studio.Eye();
    eye.Background = background;
    eye.Target = _work;
    eye.Render();
    eye.Target = nullptr;
    RenderTexturePtr& icon = _icons[id]; // where the device has lost it, somebody may still show it
    if (!icon)
        icon = std::make_shared<RenderTexture>("ItemStudio_" + id, Size, Size);
    _work->CopyTo(*icon);
    _order.Touch(id);
    Drop(_order.Trim());
    return icon;
}

// ---- What is kept

RenderTexturePtr ItemStudio::Cached(const std::string& id)
{
    const auto known = _icons.find(id);
    if (known == _icons.end() || !known->second->IsCreated())
        return nullptr;
    _order.Touch(id);
    return known->second;
}

void ItemStudio::Unpin(const void* owner)
{
    _order.Unpin(owner);
    Drop(_order.Trim());
}

void ItemStudio::Drop(const std::vector<std::string>& ids)
{
    for (const std::string& id : ids)
        if (const auto known = _icons.find(id); known != _icons.end())
        {
            known->second->Release();
            _icons.erase(known);
        }
}

void ItemStudio::Clear()
{
    for (const auto& [id, icon] : _icons)
        icon->Release();
    _icons.clear();
    _order.Clear();
    if (_work)
        _work->Release();
    _work = nullptr;
}
}
