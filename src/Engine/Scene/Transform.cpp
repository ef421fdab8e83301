#include "Engine/Scene/Transform.h"

#include <utility>

#include "Engine/Scene/Standing.h"

namespace Tornik
{
namespace
{
void Move(const Transform& one, bool& hasChanged)
{
    if (!std::exchange(hasChanged, true)) // whoever saw it stand has looked at it
        Standing::Moved(one);
}
}

void Transform::SetLocalPosition(Vec3 position)
{
    _position = position;
    Move(*this, _changed);
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    _rotation = rotation;
    Move(*this, _changed);
}

void Transform::SetLocalScale(Vec3 scale)
{
    _scale = scale;
    Move(*this, _changed);
}

void Transform::SetLocal(Vec3 position, Quaternion rotation, Vec3 scale)
{
    _position = position;
    _rotation = rotation;
    _scale = scale;
    Move(*this, _changed);
}

void Transform::SetTransformParent(const Transform* parent)
{
    _parent = parent;
    Move(*this, _changed);
}

// Pulled when somebody looks, instead of pushed down with every change: most things move many times for each look.
void Transform::Update() const
{
    if (_parent)
    {
        _parent->Update();
        _changed |= _parent->_stamp != _parentStamp;
    }
    if (!_changed)
        return;
    _changed = false;
    ++_stamp;
    _world = Matrix::FromParts(_position, _rotation, _scale);
    _worldRotation = _rotation;
    if (_parent)
    {
        _parentStamp = _parent->_stamp;
        _world = _parent->_world * _world;
        _worldRotation = _parent->_worldRotation * _rotation;
    }
}

const Matrix& Transform::LocalToWorld() const
{
    Update();
    return _world;
}

std::uint32_t Transform::Stamp() const
{
    Update();
    return _stamp;
}

Vec3 Transform::Position() const
{
    const Matrix& world = LocalToWorld();
    return {world.M[12], world.M[13], world.M[14]};
}

Quaternion Transform::Rotation() const
{
    Update();
    return _worldRotation;
}

Vec3 Transform::WorldScale() const
{
    const Matrix& world = LocalToWorld();
    const auto along = [&](int column, Vec3 axis) {
        return Dot(Vec3{world.M[column * 4], world.M[column * 4 + 1], world.M[column * 4 + 2]}, _worldRotation * axis);
    };
    return {along(0, Vec3::Right()), along(1, Vec3::Up()), along(2, Vec3::Forward())};
}

void Transform::SetPosition(Vec3 position)
{
    SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    SetLocalRotation(_parent ? (_parent->Rotation().Inverse() * rotation).Normalized() : rotation);
}

void Transform::LookAt(Vec3 target, Vec3 up)
{
    if (Length(target - Position()) > 1e-5f)
        SetRotation(Quaternion::LookRotation(target - Position(), up));
}
}
