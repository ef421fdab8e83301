#pragma once

#include <cstdint>

#include "Engine/Math/Transforms.h"

namespace Tornik
{
// Where something is: position, rotation and scale within its parent. The world's values follow at once, so that a
// thing can be placed, measured and moved again in one go.
class Transform
{
public:
    Transform() = default;
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    [[nodiscard]] Vec3 LocalPosition() const { return _position; }
    [[nodiscard]] Quaternion LocalRotation() const { return _rotation; }
    [[nodiscard]] Vec3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vec3 scale); // below 0 mirrors
    void SetLocalScale(float scale) { SetLocalScale(Vec3{scale, scale, scale}); }
    void SetLocal(Vec3 position, Quaternion rotation = {}, Vec3 scale = Vec3::One());

    [[nodiscard]] Vec3 Position() const;
    [[nodiscard]] Quaternion Rotation() const;
    [[nodiscard]] Vec3 WorldScale() const; // along the own axes; exact as long as no parent is skewed
    void SetPosition(Vec3 position);
    void SetRotation(Quaternion rotation);
    // Turns by `rotation`, given in the world's axes, on top of what is there: a late bone edit.
    void Turn(Quaternion rotation) { SetRotation(rotation * Rotation()); }
    void LookAt(Vec3 target, Vec3 up = Vec3::Up()); // forward shows at the target

    [[nodiscard]] Vec3 Right() const { return Rotation() * Vec3::Right(); }
    [[nodiscard]] Vec3 Up() const { return Rotation() * Vec3::Up(); }
    [[nodiscard]] Vec3 Forward() const { return Rotation() * Vec3::Forward(); }

    [[nodiscard]] const Matrix& LocalToWorld() const;
    [[nodiscard]] Matrix WorldToLocal() const { return LocalToWorld().Inverse(); }
    [[nodiscard]] Vec3 ToWorld(Vec3 point) const { return LocalToWorld().Point(point); }
    [[nodiscard]] Vec3 ToLocal(Vec3 point) const { return WorldToLocal().Point(point); }
    // Another number whenever LocalToWorld has another value: for what is worked out from it and kept.
    [[nodiscard]] std::uint32_t Stamp() const;

protected:
    ~Transform() = default;
    void SetTransformParent(const Transform* parent);

private:
    void Update() const;

    const Transform* _parent = nullptr;
    Vec3 _position;
    Quaternion _rotation;
    Vec3 _scale = Vec3::One();
    mutable bool _changed = true;
    mutable std::uint32_t _stamp = 0;
    mutable std::uint32_t _parentStamp = 0;
    mutable Matrix _world;
    mutable Quaternion _worldRotation;
};
}
