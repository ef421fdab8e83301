#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "Engine/FrameParts.h"
#include "Engine/Math/Transforms.h"
#include "Engine/Ui/Controls.h"

namespace Tornik::Ui
{
// The surface on which the user interface lives: one tree over the whole window. Documents lie in it as layers, so
// those above get the pointer first. At least 1920 by 1080 units are always visible; a wider or higher window shows
// more.
//
//     auto* hud = panel.Open("ui/hud.xml");          // layer 0, over what is there
//     auto* curtain = panel.Open("ui/overlay.xml", 100);
//     hud->Find<Label>("rank")->SetText("3.");
//     hud->Remove();                                  // with its scene
//
// Every frame: events as they come, then in Schedules jobs, styles, transitions, layout and geometry events, then Draw.
class Panel : public IFramePart
{
public:
    Panel();
    ~Panel() override;

    [[nodiscard]] Element& Root();
    // A new tree of the document, over all others of its layer.
    DocumentRoot* Open(const std::string& path, int layer = 0);
    DocumentRoot* Open(std::shared_ptr<DocumentRoot> document, int layer = 0);

    void Resize(int width, int height);               // pixels
    [[nodiscard]] Vec2 Size() const;                  // panel units
    [[nodiscard]] float Scale() const;                // pixels per panel unit
    [[nodiscard]] Vec2 FromPixels(Vec2 pixels) const; // y down in both
    [[nodiscard]] Vec2 ToPixels(Vec2 point) const;
    // Where a camera shows a point of the world; none behind it.
    [[nodiscard]] std::optional<Vec2> FromWorld(const Matrix& viewProjection, Vec3 point) const;

    // The topmost pickable element at a point, which is the one that the pointer meets; none in the open.
    [[nodiscard]] Element* Pick(Vec2 point) const;
    [[nodiscard]] Element* Focused() const;

    // What a pointer does, in panel units, as if a finger had done it.
    void PointerDown(int pointer, Vec2 point);
    void PointerMove(int pointer, Vec2 point);
    void PointerUp(int pointer, Vec2 point);

    void Input(std::span<const InputEvent> events, const FrameTime& time) override;
    void Schedules(const FrameTime& time) override;
    void Draw(int width, int height) override;

    // What the last frame had to do again.
    struct Work
    {
        int Styled = 0;
        int LaidOut = 0;
        int Painted = 0; // texts and drawings
    };
    [[nodiscard]] const Work& LastWork() const;
};
}
