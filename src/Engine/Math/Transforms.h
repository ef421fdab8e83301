#pragma once

#include "Engine/Math/Vectors.h"

// Rotations and matrices of the left-handed world: x along the course, y up, z away from the viewer.
namespace Tornik
{
struct Quaternion
{
    float X = 0;
    float Y = 0;
    float Z = 0;
    float W = 1;

    static Quaternion AngleAxis(float degrees, Vec3 axis);
    // Degrees; turned about z first, then x, then y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(Vec3 degrees) { return Euler(degrees.X, degrees.Y, degrees.Z); }
    // The shortest turn that brings `from` to the direction of `to`.
    static Quaternion FromTo(Vec3 from, Vec3 to);
    static Quaternion LookRotation(Vec3 forward, Vec3 up = Vec3::Up());

    // a * b turns by b first, then by a.
    Quaternion operator*(Quaternion b) const;
    Vec3 operator*(Vec3 v) const;
    [[nodiscard]] Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    [[nodiscard]] Quaternion Normalized() const;
    [[nodiscard]] Vec3 EulerAngles() const; // each in 0..360
    constexpr bool operator==(const Quaternion&) const = default;
};
[[nodiscard]] Quaternion Slerp(Quaternion a, Quaternion b, float t);
[[nodiscard]] float Angle(Quaternion a, Quaternion b); // degrees; nearly equal ones count as 0

// Column-major, as the graphics interface takes it: M[column * 4 + row].
struct Matrix
{
    float M[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix FromParts(Vec3 position, Quaternion rotation, Vec3 scale);
    // World to camera, looking along +z.
    static Matrix View(Vec3 position, Quaternion rotation);
    // Depth -1 (near) to 1 (far), x right, y up.
    static Matrix Perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix Orthographic(float width, float height, float near, float far);

    Matrix operator*(const Matrix& b) const;
    Vec4 operator*(Vec4 v) const;
    [[nodiscard]] Vec3 Point(Vec3 p) const;               // affine
    [[nodiscard]] Vec3 Direction(Vec3 d) const;           // without the translation
    [[nodiscard]] Bounds Around(const Bounds& box) const; // as it stands after a turn
    [[nodiscard]] Matrix Inverse() const;
    [[nodiscard]] float Determinant3() const; // below 0 when the matrix mirrors
};
}
