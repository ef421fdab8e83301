#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "Engine/Ui/Atlas.h"
#include "Engine/Ui/Drawing.h"
#include "Engine/Ui/Element.h"
#include "Engine/Ui/Image.h"

namespace Tornik::Ui
{
// Draws a tree of elements. Boxes, pictures, texts and drawings are all rectangles of one kind, so a whole screen takes
// few steps; those are kept, and a frame in which nothing changed only repeats them.
class Canvas
{
public:
    Canvas();
    ~Canvas();

    // Into the bound target. Without `isNew` the steps of the last time are repeated. Returns how many elements were
    // painted.
    int Draw(Element& root, Vec2 pixels, float scale, bool isNew);

private:
    // One rectangle, as the graphics card takes it. Place, box, radii and border are in the element's units.
    struct Quad
    {
        float Matrix[4]; // to pixels
        float Move[2];
        float Kind; // 0: a colour, 1: a texture
        float ClipRadius;
        float Place[4]; // x, y, width, height
        float Uv[4];    // of its left, top, right and bottom edge
        float Box[4];   // what the corners are rounded on: x, y, width, height
        float Radii[4];
        float Border[4]; // left, top, right, bottom
        float Clip[4];   // left, top, right, bottom, in pixels
        float Round[4];  // the same of the nearest box with round corners
        Color32 Fill;    // alpha multiplied in, as in all that follow
        Color32 BorderColors[4];
    };
    struct Step
    {
        unsigned Texture = 0;
        std::size_t Begin = 0; // of quads, or of indices when it is a mesh
        std::size_t End = 0;
        std::size_t FirstVertex = 0;
        bool IsMesh = false;
        Rect Clip;
    };
    struct Clip
    {
        Rect Pixels;
        Rect Round;
        float Radius = 0;
    };
    struct UploadedImage
    {
        std::weak_ptr<const Image> Source;
        unsigned Texture = 0;
    };
    struct DrawnImage
    {
        std::weak_ptr<const Image> Source;
        Drawing Picture;
        std::int64_t UsedAt = 0;
    };

    void MakePrograms();
    void Visit(Element& element, const Affine& above, float opacity, const Clip& clip);
    void AddBox(const Element& element, const Quad& base);
    void AddImage(const Element& element, const Quad& base);
    void AddSlices(const Style& style, const Quad& base, const Image& image, unsigned texture, bool isUpsideDown);
    void AddPainting(Element& element, const Affine& transform, const Quad& base);
    void AddTiles(const Drawing& drawing, const Quad& base);
    void AddMesh(const Mesh& mesh, const Affine& transform, float opacity, const Clip& clip);
    void Add(const Quad& quad, unsigned texture);
    [[nodiscard]] unsigned TextureOf(const std::shared_ptr<const Image>& image);
    [[nodiscard]] const Drawing& DrawingOf(const std::shared_ptr<const Image>& image, Vec2 size);
    [[nodiscard]] Drawing Paint(const std::function<void(Painter&)>& paint, const Rect* area) const;
    void Upload();
    void Repeat() const;
    void DrawQuads(const Step& step) const;
    void DrawMesh(const Step& step) const;

    std::shared_ptr<Atlas> _atlas = std::make_shared<Atlas>();
    std::unordered_map<const Image*, UploadedImage> _images;
    std::map<std::tuple<const Image*, int, int>, DrawnImage> _drawnImages;
    std::vector<Quad> _quads;
    std::vector<MeshVertex> _meshVertices;
    std::vector<std::uint16_t> _meshIndices;
    std::vector<Step> _steps;
    Vec2 _pixels;
    float _scale = 1;
    std::int64_t _count = 0;
    int _painted = 0;
    unsigned _quadProgram = 0;
    unsigned _meshProgram = 0;
    unsigned _vertexArray = 0;
    unsigned _quadBuffer = 0;
    unsigned _meshBuffer = 0;
    unsigned _indexBuffer = 0;
};
}
