#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "Engine/Ui/Atlas.h"
#include "Engine/Ui/BoxShape.h"
#include "Engine/Ui/Drawing.h"
#include "Engine/Ui/Element.h"
#include "Engine/Ui/Image.h"
#include "Engine/Ui/Outline.h"

namespace Tornik::Ui
{
// Draws a tree of elements. Everything becomes triangles of one kind: boxes from colours, the rest from pictures that
// lie together in an atlas. So a whole screen takes few steps; they are kept, and a frame in which nothing changed only
// repeats them.
class Canvas
{
public:
    Canvas();

    // Into the bound target. Without `isNew` the steps of the last time are repeated.
    void Draw(Element& root, Vec2 pixels, float scale, bool isNew);

    [[nodiscard]] int Painted() const { return _painted; } // texts and drawings, by the last Draw
    [[nodiscard]] int Steps() const { return static_cast<int>(_steps.size()); }

private:
    // Triangles that need the same texture, and the same part of the window to draw in.
    struct Step
    {
        unsigned Texture = 0; // 0: colours alone
        Rect Clip;
        std::size_t Begin = 0; // of the indices
        std::size_t End = 0;
    };
    struct Clip
    {
        Rect Pixels;
        const Outline* Round = nullptr; // of the boxes with round corners around it
    };
    // How one element lies on the window.
    struct Pose
    {
        Affine Transform; // from its units to pixels
        float Opacity = 1;
        Clip Within;
        Vec2 Size;            // of the element, in its units
        bool IsStill = false; // neither turned nor scaled: its edges can lie on whole pixels
    };
    struct UploadedImage
    {
        std::weak_ptr<const Image> Source;
        Gpu::Name Texture{Gpu::Kind::Texture};
    };
    struct PaintedImage
    {
        std::weak_ptr<const Image> Source;
        Drawing Picture;
        std::int64_t UsedAt = 0;
    };

    struct PaintedShape
    {
        Drawing Picture;
        std::int64_t UsedAt = 0;
    };

    void Visit(Element& element, const Affine& above, float opacity, const Clip& clip);
    void VisitInside(Element& element, const Pose& pose);
    void AddFilling(const Style& style, const Pose& pose);
    void AddBorder(const Style& style, const Pose& pose);
    void AddRectangle(const Rect& place, Color32 color, const Pose& pose);
    void AddShape(BoxShape shape, Color32 color, const Pose& pose);
    void AddLargeShape(const BoxShape& shape, Color32 color, const Pose& pose);
    [[nodiscard]] const AtlasSlot& ShapeSlot(const BoxShape& shape);
    void AddImage(const Style& style, const Pose& pose);
    void AddSlices(const Style& style, const Rect& box, const Pose& pose);
    void AddPainting(Element& element, const Pose& pose);
    void AddMesh(Element& element, const Pose& pose);
    void AddTiles(const Drawing& drawing, const Rect& from, const Rect& to, const Pose& pose, const Outline* mask);
    void AddPicture(const Rect& place, const Rect& uv, unsigned texture, const Pose& pose, const Outline* mask,
                    bool isSoft);

    // In pixels; colours have their alpha multiplied in.
    void Fill(const Outline& outline, Color32 color, unsigned texture, const Clip& clip, bool isSoft);
    void Ring(const Outline& outer, const Outline& inner, Color32 color, const Clip& clip);
    [[nodiscard]] unsigned White(Vec2& uv);
    void Begin(unsigned texture, const Rect& bounds, const Clip& clip);
    void Corner(Vec2 place, Vec2 uv, Color32 color) { _vertices.push_back({place, color, uv}); }
    void Triangle(std::size_t a, std::size_t b, std::size_t c);

    [[nodiscard]] unsigned TextureOf(const std::shared_ptr<const Image>& image);
    [[nodiscard]] const Drawing& PaintedImageOf(const std::shared_ptr<const Image>& image, Vec2 size);
    [[nodiscard]] bool IsStillGood(const Element& element, Vec2 size);
    [[nodiscard]] Drawing Paint(const std::function<void(Painter&)>& paint, const Rect* area, bool changesOften) const;
    void Prepare();
    void Upload();
    void Repeat() const;

    // What changes often lies apart: a change costs as much as the page is large.
    std::shared_ptr<Atlas> _atlas;
    std::shared_ptr<Atlas> _restless;
    std::unordered_map<const Image*, UploadedImage> _images;
    std::map<std::tuple<const Image*, int, int>, PaintedImage> _paintedImages;
    std::map<std::array<std::uint32_t, 15>, PaintedShape> _shapes;
    std::vector<MeshVertex> _vertices;
    std::vector<std::uint32_t> _indices;
    std::vector<Step> _steps;
    Vec2 _pixels;
    float _scale = 1;
    std::int64_t _count = 0;
    int _painted = 0;
    int _broughtBack = 0;          // to the shared atlas, in this picture
    std::uint32_t _generation = 0; // of the graphics context in which all this was made
    unsigned _plainProgram = 0;
    unsigned _pictureProgram = 0;
    Gpu::Name _vertexArray{Gpu::Kind::VertexArray};
    Gpu::Name _vertexBuffer{Gpu::Kind::Buffer};
    Gpu::Name _indexBuffer{Gpu::Kind::Buffer};
};
}
