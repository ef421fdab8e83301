#pragma once

#include <array>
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

namespace Tornik::Ui
{
// Draws a tree of elements. Everything becomes triangles of one kind: boxes from colours, the rest from pictures that
// lie together in an atlas. So a whole screen takes few steps; they are kept, and a frame in which nothing changed only
// repeats them, after a while as one picture.
class Canvas
{
public:
    Canvas();

    // Into the bound target. Without `isNew` the steps of the last time are repeated.
    void Draw(Element& root, Vec2 pixels, float scale, bool isNew);

    [[nodiscard]] int Painted() const { return _painted; } // texts and drawings, by the last Draw
    [[nodiscard]] int Steps() const;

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

    // Elements that fade as one picture.
    struct Group
    {
        std::size_t FirstStep = 0;
        std::size_t FirstVertex = 0;
        std::vector<Rect> Parts; // in pixels
        bool LiesOverItself = false;

        void Add(const Rect& part);
    };
    // A group that is drawn on a page before it gets to the window.
    struct Layer
    {
        std::shared_ptr<RenderTexture> Page;
        Vec2 Corner; // on the page, the lower left
        Rect Area;   // of the window
        std::vector<Step> Steps;
    };
    struct Page
    {
        std::shared_ptr<RenderTexture> Texture;
        std::size_t Depth = 0; // how many groups there are around those on it
        std::int64_t UsedAt = 0;
        Vec2 Next; // the free place
        Vec2 Row;  // how high the one under way is
    };

    void Visit(Element& element, const Affine& above, const Clip& clip);
    void VisitVisible(Element& element, const Affine& above, const Clip& clip);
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
    void AddTriangles(const std::vector<MeshVertex>& corners, const std::vector<std::uint16_t>& indices,
                      const Outline* round);
    void AddCutTriangle(const std::array<MeshVertex, 3>& corners, const Outline& by);
    void AddTiles(const Drawing& drawing, const Rect& from, const Rect& to, const Pose& pose, const Outline* mask);
    void AddPicture(const Rect& place, const Rect& uv, unsigned texture, const Pose& pose, const Outline* mask,
                    bool isSoft);

    void BeginGroup();
    void NotePart(std::size_t firstVertex);
    void EndGroup(float opacity);
    void AddLayer(const Group& group, float opacity, std::size_t depth);
    [[nodiscard]] std::shared_ptr<RenderTexture> TakePage(const Rect& area, std::size_t depth, Vec2& corner);
    void DrawLayers() const;
    void ForgetPages();

    // In pixels; colours have their alpha multiplied in.
    [[nodiscard]] static Color32 Premultiplied(Color c) { return ToColor32({c.R * c.A, c.G * c.A, c.B * c.A, c.A}); }
    void Fill(const Outline& outline, Color32 color, unsigned texture, const Clip& clip, bool isSoft);
    void Ring(const Outline& outer, const Outline& inner, Color32 color, const Clip& clip);
    [[nodiscard]] unsigned White(Vec2& uv);
    void Begin(unsigned texture, const Rect& bounds, const Clip& clip);
    void Corner(Vec2 place, Vec2 uv, Color32 color) { _vertices.push_back({place, color, uv}); }
    void Triangle(std::size_t a, std::size_t b, std::size_t c);

    [[nodiscard]] unsigned TextureOf(const std::shared_ptr<const Image>& image);
    [[nodiscard]] const Drawing& PaintedImageOf(const std::shared_ptr<const Image>& image, Vec2 size);
    [[nodiscard]] bool IsStillGood(const Element& element, Vec2 size);
    void Repaint(Element& element, Vec2 size);
    void SetLetters(const std::vector<Letter>& letters, float outline, Drawing& drawing);
    void AddLetters(const std::vector<Drawing::PlacedLetter>& letters, Color color, const Rect& area, const Pose& pose);
    [[nodiscard]] Drawing Paint(const std::function<void(Painter&)>& paint, const Rect* area, bool changesOften) const;
    void Prepare();
    void PaintAnew(float scale);
    void Upload();
    void Repeat(bool isNew) const;
    // What lies in `area`, moved on the target by whole pixels.
    void DrawSteps(const std::vector<Step>& steps, const Rect& area, Vec2 moved) const;

    static constexpr int Overlap = 1; // pixels around each tile that belong to its neighbours, for when it is scaled
    static constexpr float LargePlain = 10000; // pixels; so many are worth a step without a texture

    // What changes often lies apart: a change costs as much as the page is large.
    std::shared_ptr<Atlas> _atlas;
    std::shared_ptr<Atlas> _restless;
    std::unique_ptr<Letters> _letters;
    std::unordered_map<const Image*, UploadedImage> _images;
    std::map<std::tuple<const Image*, int, int>, PaintedImage> _paintedImages;
    std::map<std::array<std::uint32_t, 19>, PaintedShape> _shapes;
    std::vector<MeshVertex> _vertices;
    std::vector<std::uint32_t> _indices;
    std::vector<Step> _steps;
    std::vector<Group> _groups; // that are open
    std::vector<Layer> _layers; // those inside others first
    std::vector<Page> _pages;
    bool _showsCameras = false;
    Vec2 _pixels;
    float _scale = 1;
    std::int64_t _count = 0;
    int _painted = 0;
    int _repeated = 0;             // frames on end
    int _broughtBack = 0;          // to the shared atlas, in this picture
    std::uint32_t _edition = 0;    // of all that is painted
    std::uint32_t _generation = 0; // of the graphics context in which all this was made
    unsigned _plainProgram = 0;
    unsigned _pictureProgram = 0;
    Gpu::Name _vertexArray{Gpu::Kind::VertexArray};
    Gpu::Name _vertexBuffer{Gpu::Kind::Buffer};
    Gpu::Name _indexBuffer{Gpu::Kind::Buffer};
};
}
