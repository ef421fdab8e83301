#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Format.h"
#include "Base/Task.h"
#include "Engine/Picture.h"
#include "Engine/Ui/Controls.h"

// Looks at one frame of the user interface and names whatever a player would frown at: texts that don't fit, boxes
// under the notch or beyond the screen, things over each other, glued to an edge or off the middle, weak contrast, and
// what the look of the game rules out. Every screen is held to it by a test; see docs/presentation.md.
//
// A screen answers with classes: "fit-ignore" (not looked at, with all it holds), "fit-ok" (meant to lie where it
// does), "fit-pan" (moves, like a scroll view), "fit-modal" (a layer of its own), "fit-cover" (hides what is below),
// "fit-grid" (equal boxes are meant), "fit-bleed" (may touch its frame), "fit-safe-pad" (keeps away from the safe
// area's edges), "live-call" (calls the player: one at a time).
namespace Tornik::UI
{
class UiFitAudit
{
public:
    struct Finding
    {
        std::string Kind;
        std::string Path; // where
        std::string Text; // of the element, shortened
        std::string Detail;

        [[nodiscard]] std::string Line() const; // two findings with the same line are one
    };
    using Findings = std::vector<Finding>;

    // A captured screen and the part of the panel that it shows.
    struct Frame
    {
        Picture Pixels;
        Rect Panel;

        [[nodiscard]] Color At(Vec2 point) const; // alpha doesn't count
    };

    // What styles and layout tell. `safe` is free of notches and bars, in panel units; of no size when that is unknown.
    [[nodiscard]] static Findings Check(Ui::Element& root, const Rect& safe);
    // What has English and shows without it: it never passed through the look-up.
    static void CheckLanguage(Ui::Element& root, Findings& findings);
    // What only the pixels tell.
    static void CheckPixels(Ui::Element& root, const Frame& frame, Findings& findings);
    // All of it, at the end of this frame; the picture stays in a file if one is named.
    [[nodiscard]] static Task<Findings> CheckFrame(Ref<Ui::Element> root, Rect safe, std::string pngPath);

    [[nodiscard]] static std::string Format(std::string_view label, const Findings& findings);
    // A line for each different finding, but for those about small type.
    [[nodiscard]] static std::vector<std::string> Faults(const Findings& findings);
    [[nodiscard]] static int GateCount(const Findings& findings) { return static_cast<int>(Faults(findings).size()); }

    [[nodiscard]] static std::string Path(const Ui::Element& element);
    [[nodiscard]] static std::string Name(const Ui::Element& element);
    [[nodiscard]] static std::string Short(std::string_view text);

private:
    // An element and the layer in which it lies. Only what shares a layer can be in each other's way.
    struct Entry
    {
        Ui::Element* Element;
        const Ui::Element* Layer;
    };
    // What an element hands down to those in it.
    struct Scope
    {
        const Ui::Element* Layer = nullptr;
        const Ui::Element* Frame = nullptr; // the nearest box that frames it
        bool IsQuiet = false;               // no edges and middles here
        bool IsInPan = false;
    };

    UiFitAudit(const Rect& screen, const Rect& safe);

    void Walk(Ui::Element& element, Scope scope);
    void WalkText(Ui::TextElement& text, const Scope& scope, bool isOk);
    void WalkOther(Ui::Element& element, const Scope& scope, bool isOk);
    template <typename... Values>
    void Add(std::string_view kind, const Ui::Element& element, std::string_view detail, const Values&... values)
    {
        Put(_findings, kind, element, Tornik::Format(detail, values...));
    }
    static void Put(Findings& findings, std::string_view kind, const Ui::Element& element, std::string detail);

    // Does it fit?
    void CheckText(const Ui::TextElement& text);
    void CheckOneLine(const Ui::TextElement& text, Vec2 natural, float least);
    void CheckLines(const Ui::TextElement& text, float oneLine, float least);
    void CheckCardText(const Ui::TextElement& text);
    void CheckClip(const Ui::Element& element);

    // Can it be seen and reached on every phone?
    void FindDangerZones();
    void CheckBounds(const Ui::Element& element);
    void CheckCorner(const Ui::Element& element, const Rect& place);
    void CheckSafe(const Ui::Element& element);

    // Do things lie well beside each other?
    void Overlaps();
    void TextOverBoxes();
    void CheckEdge(Ui::Element& element, const Ui::Element& frame);
    [[nodiscard]] bool IsFrame(const Ui::Element& element) const;
    void CheckCenter(const Ui::Button& button);
    void CheckReach(const Ui::Button& button);

    // Is it worded and set as the rest of the game?
    void CheckWords(const Ui::TextElement& text);
    void CheckDevText(const Ui::TextElement& text);
    void CheckOutline(const Ui::TextElement& text);
    void CheckTeaching(const Ui::TextElement& text);
    void CheckCardFont(const Ui::TextElement& text);
    void CheckCardLine(Ui::Element& element);
    void CheckAlbumText(const Ui::TextElement& text);
    void CheckAlbumTotal(Ui::Element& element);

    // Does one thing lead, and is what looks pressable worth pressing?
    void CheckButton(Ui::Button& button, const Ui::Element* layer);
    void CheckDisabled(const Ui::Button& button);
    void CountPrimaries();
    void CheckLiveCalls();
    void CheckPassiveSlot(Ui::Element& element);
    void CheckContainer(const Ui::Element& element);
    void CheckCards(const Ui::Element& element);
    void CheckPillRow(Ui::Element& element);

    const Rect _screen;
    const Rect _safe;
    float _cornerRadius = 0;
    std::vector<Rect> _dangerZones;
    std::vector<Entry> _texts;
    std::vector<Entry> _boxes;
    std::vector<Entry> _primaries;
    std::vector<Entry> _liveCalls;
    Findings _findings;
};
}
