#include "Runner/Menu/CardStudio.h"

#include <algorithm>
#include <cmath>

#include "Engine/Render/Renderer.h"
#include "Runner/Menu/MenuMascot.h"
#include "Runner/RunnerView.h"

namespace Tornik::Runner
{
namespace
{
constexpr int Width = 512; // pixels
constexpr int Height = 640;
constexpr float FieldOfView = 22;
constexpr float Fill = 0.86f; // of the picture's height
constexpr int ReframeFrames = 40;
constexpr Vec3 Origin = {0, -600, 0};
}

// A character takes a moment to stand as it will: the camera follows it that long.
class CardStudio::Framing final : public Component
{
public:
    explicit Framing(CardStudio& studio) : _studio(studio) {}
    int FramesLeft = 0;

    void LateFrame() override
    {
        if (FramesLeft <= 0)
            return;
        --FramesLeft;
        _studio.Frame();
    }
    [[nodiscard]] int Order() const override { return 2; } // after figures and what they carry

private:
    CardStudio& _studio;
};

std::unique_ptr<CardStudio> CardStudio::Create(const MenuMascot* like)
{
    return like ? std::unique_ptr<CardStudio>(new CardStudio(*like)) : nullptr;
}

CardStudio::CardStudio(const MenuMascot& like)
    : Texture(std::make_shared<RenderTexture>("CardStudioRT", Width, Height, 2)),
      _studio("CardStudio", "CardMascot", Origin, like, [this] { Texture->Release(); })
{
    Camera& eye = _studio.Eye();
    eye.FieldOfView = FieldOfView;
    eye.Near = 0.1f;
    eye.Far = 40;
    eye.Target = Texture;
    _studio.Mascot().View->Body.ShadowSize = 1.2f; // there is no ground around it
    _framing = &_studio.Root()->Add<Framing>(*this);
}

CardStudio::~CardStudio()
{
    Dispose();
}

void CardStudio::Show(Core::Element element, const Services::ElementTheme& theme,
                      const std::vector<std::string>& cosmetics, const std::vector<Color>& tints, Color background)
{
    Object* root = _studio.Root();
    if (!root)
        return;
    root->SetActive(true);
    _studio.Mascot().SetElement(element, theme);
    _studio.Mascot().SetCosmetics(cosmetics, tints);
    _studio.ClaimLayer();
    _studio.Eye().Background = background;
    _studio.Eye().SetEnabled(true);
    Frame();
    _framing->FramesLeft = ReframeFrames;
}

void CardStudio::Hide()
{
    Object* root = _studio.Root();
    if (!root)
        return;
    _studio.Eye().SetEnabled(false);
    root->SetActive(false);
}

void CardStudio::Dispose()
{
    _studio.Dispose();
    Texture->Release();
}

void CardStudio::Frame()
{
    const CastRig* rig = _studio.Mascot().View->Rig();
    if (!rig)
        return;
    const Bounds bounds = WorldBoundsOf(rig->Owner());
    const Vec3 middle = bounds.Center();
    const float shown = std::max(bounds.Size().Y, 0.3f) / Fill;
    Object& eye = _studio.Eye().Owner();
    eye.SetPosition(middle + Vec3{0, 0.06f * shown, -shown / (2 * std::tan(FieldOfView * Radians / 2))});
    eye.LookAt(middle - Vec3{0, 0.02f * shown, 0});
}
}
