#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "Engine/FrameParts.h"
#include "Engine/Ui/Controls.h"
#include "Engine/Ui/Restyler.h"

namespace Tornik
{
class Camera;
}

namespace Tornik::Ui
{
class Canvas;

// The surface on which the user interface lives: one tree over the whole window. Documents lie in it as layers, so
// those above get the pointer first. At least 1920 by 1080 units are always visible; a wider or higher window shows
// more.
//
//     auto* hud = panel.Open("ui/hud.xml");              // layer 0, over what is there
//     auto* curtain = panel.Open("ui/overlay.xml", 100);
//     hud->Find<Label>("rank")->SetText("3.");
//     hud->Remove();                                      // with its scene
//
// Every frame: what people did, in UiEvents; then, in Schedules, jobs, transitions, styles, layout and geometry events;
// then Draw.
class Panel final : public IFramePart
{
public:
    static constexpr float LeastWidth = 1920; // panel units
    static constexpr float LeastHeight = 1080;
    static constexpr float ThumbRoll = 26; // panel units; a thumb rolls as it leaves the glass, and less is a tap

    explicit Panel(int width = 1920, int height = 1080); // pixels
    ~Panel() override;
    Panel(const Panel&) = delete;
    Panel& operator=(const Panel&) = delete;

    // The panel that was made first and is still there; raises InvalidOperationError when there is none.
    [[nodiscard]] static Panel& Current();

    [[nodiscard]] Element& Root() { return *_root; }
    // A new tree of the document that fills the panel, over all others of its layer.
    DocumentRoot* Open(const std::string& path, int layer = 0);
    DocumentRoot* Open(std::shared_ptr<DocumentRoot> document, int layer = 0);

    [[nodiscard]] double Now() const { return _now; }                  // seconds of real time, the same for a frame
    [[nodiscard]] float FrameSeconds() const { return _frameSeconds; } // since the last frame
    void Resize(int width, int height);                                // pixels; drawing does it by itself
    [[nodiscard]] Vec2 Size() const { return _size; }
    [[nodiscard]] float Scale() const { return _scale; }                               // pixels per panel unit
    [[nodiscard]] Vec2 FromPixels(Vec2 pixels) const { return pixels * (1 / _scale); } // y down in both
    [[nodiscard]] Vec2 ToPixels(Vec2 point) const { return point * _scale; }
    // Where a camera that fills the window shows a point of the world; none behind it.
    [[nodiscard]] std::optional<Vec2> FromWorld(const Camera& camera, Vec3 point) const;

    // The topmost pickable element at a point, which is the one that the pointer meets; none in the open.
    [[nodiscard]] Element* Pick(Vec2 point) const;
    [[nodiscard]] Element* Focused() const { return _focused.Get(); }
    void SetFocus(Element* element);

    // What a pointer does, in panel units, as if a finger had done it.
    void PointerDown(int pointer, Vec2 point);
    void PointerMove(int pointer, Vec2 point);
    void PointerUp(int pointer, Vec2 point);
    // The element to which all events of a pointer go; none: whatever lies under it.
    void Capture(int pointer, Element* element);
    [[nodiscard]] Element* Captor(int pointer) const;

    void Input(std::span<const InputEvent> events, const FrameTime& time) override;
    void UiEvents(const FrameTime& time) override;
    void Schedules(const FrameTime& time) override;
    void Draw(int width, int height) override;
    // Styles, layout and geometry events now, without waiting for the frame.
    void Update();

    // What the last frame had to do again.
    struct Work
    {
        int Styled = 0;
        bool LaidOut = false;
        int Painted = 0; // texts and drawings
        int Steps = 0;   // that the graphics card takes to draw it all
        bool Redrawn = false;
    };
    [[nodiscard]] const Work& LastWork() const { return _work; }

private:
    friend class Element;
    friend class Restyler;

    struct Pointer
    {
        int Id = 0;
        Vec2 Place;
        Vec2 PressedAt;
        Ref<Element> Over;
        Ref<Element> Pressed; // what was met on the way down
        Ref<Element> Active;  // which of it and those above it is shown as pressed
        Ref<Element> Captor;
        bool WasCaptured = false; // by somebody other than Active, since it went down
        bool IsTouch = true;
    };

    void KeepTime(Element& element);
    void Forget(Element& element);
    void Redraw() { _mustRedraw = true; }

    void RunJobs(double ms);
    void FindMoved(Element& element, bool isDisplayed, std::vector<Ref<Element>>& moved);

    [[nodiscard]] static Element* PickIn(Element& element, Vec2 point);
    [[nodiscard]] static Element* CatcherOf(Element* element); // none is normal
    void Take(const InputEvent& event);
    Pointer& PointerOf(int id);
    void Down(Pointer& pointer, Vec2 point, int button);
    void Move(Pointer& pointer, Vec2 point);
    void Up(Pointer& pointer, Vec2 point, int button);
    void Cancel(Pointer& pointer);
    [[nodiscard]] bool RollsOff(const Pointer& pointer, Vec2 point) const;
    void GoOver(Pointer& pointer, Element* element);
    void SetActive(Pointer& pointer, Element* element);
    void Send(EventKind kind, Pointer& pointer, Vec2 point, int button, Element* target);
    static void Dispatch(UiEvent& event, Element* target);

    std::shared_ptr<Element> _root;
    Vec2 _pixels;
    Vec2 _size;
    float _scale = 1;

    Restyler _restyler;
    std::vector<Ref<Element>> _timed;
    std::vector<InputEvent> _input;
    std::vector<std::unique_ptr<Pointer>> _pointers;
    Ref<Element> _focused;
    double _now = 0;
    float _frameSeconds = 0;
    bool _mustLayOut = true;
    bool _mustRedraw = true;
    bool _isCameraLeft = true;
    std::unique_ptr<Canvas> _canvas;
    Work _work;
};
}
