/*
 * Small helpers for the other parts of the view: quads for the shared mesh, objects with a mesh
 * and material, and the RouteSite bundle that route builders work on.
 */
#include "Track/Course/TrackView.h"

#include <array>

#include "Engine/Render/Renderer.h"
#include "Track/Course/CourseLayout.h"

namespace Tornik::Track
{
void TrackView::GradientQuad(const Column& top, float bottom0, float bottom1, float z, Color32 above, Color32 below)
{
    TrackMesh::Facing(_main, {{top.X0, top.Y0, z}, {top.X0, bottom0, z}, {top.X1, top.Y1, z}, {top.X1, bottom1, z}},
                      above, below);
}

void TrackView::FrontQuad(const Column& top, float bottom0, float bottom1, float topZ, float bottomZ, Color32 color)
{
    TrackMesh::Facing(
        _main, {{top.X0, top.Y0, topZ}, {top.X0, bottom0, bottomZ}, {top.X1, top.Y1, topZ}, {top.X1, bottom1, bottomZ}},
        color, color);
}

// Triangles added since `start` are a grass lip.
void TrackView::MoveToLip(std::size_t start)
{
    if (_surface.Lip)
        TrackMesh::MoveTriangles(_main, start, _lipTriangles);
}

MaterialPtr TrackView::OwnMaterial() const
{
    const auto* renderer = Owner().Get<MeshRenderer>();
    return renderer ? renderer->GetMaterial() : nullptr;
}

// Needs _profile and _look to be set. Calling it may also create the stair face material.
RouteSite TrackView::Site()
{
    return {*_profile, *_look,  _colors, _surface,        HalfWidth(),
            _main,     Owner(), _routes, LedgeMaterial(), StairFaceMat()};
}

Object& TrackView::AddShown(const std::string& name, const MeshLists& lists, const MaterialPtr& material)
{
    Object& shown = Owner().AddChild(name);
    shown.Add<MeshRenderer>(lists.ToMesh(name), material ? material : OwnMaterial());
    return shown;
}

// Lights an object like a level surface that leans towards the camera, whatever its faces do.
void TrackView::UpNormals(Object& object)
{
    const auto* renderer = object.Get<MeshRenderer>();
    if (!renderer || !renderer->Mesh)
        return;
    MeshData& data = renderer->Mesh->Edit();
    data.Normals.assign(data.Positions.size(), Vec3{0, 0.94f, -0.34f});
}

// Clears the caller's reference too, so a second call does nothing.
void TrackView::Kill(Ref<Object>& object)
{
    if (object)
        object->Destroy();
    object = nullptr;
}
}
