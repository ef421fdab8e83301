/*
 * Builds rotations as quaternions and turns them, with positions and scales, into column-major
 * matrices that act on column vectors. In both products the right operand acts first. Turning a
 * vector and inverting a quaternion rely on unit length, so long chains of products need
 * Normalized now and then. View is FromParts with the inverse rotation, and a projection
 * multiplied from the left completes the path from world to clip space.
 */
#include "Engine/Math/Transforms.h"

namespace Tornik
{
Quaternion Quaternion::AngleAxis(float degrees, Vec3 axis)
{
    axis = Tornik::Normalized(axis);
    // A quaternion holds the half angle: 90 degrees about up gives (0, 0.707, 0, 0.707).
    const float half = degrees * Radians / 2;
    const float s = std::sin(half);
    return {axis.X * s, axis.Y * s, axis.Z * s, std::cos(half)};
}

Quaternion Quaternion::Euler(float x, float y, float z)
{
    return AngleAxis(y, Vec3::Up()) * AngleAxis(x, Vec3::Right()) * AngleAxis(z, Vec3::Forward());
}

Quaternion Quaternion::FromTo(Vec3 from, Vec3 to)
{
    from = Tornik::Normalized(from);
    to = Tornik::Normalized(to);
    const float dot = Dot(from, to);
    // For opposite directions both the cross product and 1 + dot vanish, so an axis must be
    // chosen. Any perpendicular one gives a half turn; Up steps in when `from` runs along Right.
    if (dot < -0.99999f)
    {
        Vec3 axis = Cross(from, Vec3::Right());
        if (Length(axis) < 1e-3f)
            axis = Cross(from, Vec3::Up());
        return AngleAxis(180, axis);
    }
    const Vec3 axis = Cross(from, to);
    // The cross product has length sin(a) and W is 1 + cos(a). Their ratio is tan(a / 2), so
    // normalizing yields the half angle without trigonometry. A zero input vector ends up as no
    // rotation.
    return Quaternion{axis.X, axis.Y, axis.Z, 1 + dot}.Normalized();
}

Quaternion Quaternion::LookRotation(Vec3 forward, Vec3 up)
{
    const Vec3 z = Tornik::Normalized(forward);
    if (z == Vec3{})
        return {};
    Vec3 x = Tornik::Normalized(Cross(up, z));
    // With `up` zero or parallel to `forward` there is no sideways axis, so the roll is whatever
    // the shortest turn gives.
    if (x == Vec3{})
        return FromTo(Vec3::Forward(), z);
    const Vec3 y = Cross(z, x);
    const float trace = x.X + y.Y + z.Z;
    // The axes x, y, z are the columns of a rotation matrix. Each branch takes the root for a
    // component that is large there and divides by it, which avoids dividing by nearly zero.
    // Looking along -z has trace -1 and y.Y largest, so s is 4 and the result is (0, 1, 0, 0), a
    // half turn about up.
    if (trace > 0)
    {
        const float s = std::sqrt(trace + 1) * 2;
        return {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4};
    }
    if (x.X > y.Y && x.X > z.Z)
    {
        const float s = std::sqrt(1 + x.X - y.Y - z.Z) * 2;
        return {s / 4, (y.X + x.Y) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
    }
    if (y.Y > z.Z)
    {
        const float s = std::sqrt(1 + y.Y - x.X - z.Z) * 2;
        return {(y.X + x.Y) / s, s / 4, (z.Y + y.Z) / s, (z.X - x.Z) / s};
    }
    const float s = std::sqrt(1 + z.Z - x.X - y.Y) * 2;
    return {(z.X + x.Z) / s, (z.Y + y.Z) / s, s / 4, (x.Y - y.X) / s};
}

Quaternion Quaternion::operator*(Quaternion b) const
{
    return {W * b.X + X * b.W + Y * b.Z - Z * b.Y, W * b.Y + Y * b.W + Z * b.X - X * b.Z,
            W * b.Z + Z * b.W + X * b.Y - Y * b.X, W * b.W - X * b.X - Y * b.Y - Z * b.Z};
}

Vec3 Quaternion::operator*(Vec3 v) const
{
    // Equals q * v * inverse(q) for a unit quaternion, with two cross products instead of two full
    // products.
    const Vec3 axis{X, Y, Z};
    const Vec3 t = Cross(axis, v) * 2.0f;
    return v + t * W + Cross(axis, t);
}

Quaternion Quaternion::Normalized() const
{
    const float length = std::sqrt(X * X + Y * Y + Z * Z + W * W);
    // Too short to have a direction, so it counts as no rotation.
    if (length < 1e-8f)
        return {};
    return {X / length, Y / length, Z / length, W / length};
}

Vec3 Quaternion::EulerAngles() const
{
    const auto turn = [](float degrees) { return degrees < 0 ? degrees + 360 : degrees; };
    const float sinX = 2 * (W * X - Y * Z);
    // At 90 degrees up or down, the turns about y and z share one axis. Only their combination is
    // defined, so y takes it all and z is 0. This also keeps asin away from arguments that
    // rounding pushed past 1.
    if (std::abs(sinX) > 0.99999f)
        return {turn(std::copysign(90.0f, sinX)), turn(2 * std::atan2(Y, W) * Degrees), 0};
    return {turn(std::asin(sinX) * Degrees), turn(std::atan2(2 * (W * Y + X * Z), 1 - 2 * (X * X + Y * Y)) * Degrees),
            turn(std::atan2(2 * (W * Z + X * Y), 1 - 2 * (X * X + Z * Z)) * Degrees)};
}

Quaternion Slerp(Quaternion a, Quaternion b, float t)
{
    t = Clamp01(t);
    float dot = a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
    // q and -q are the same rotation; flipping one makes the blend take the shorter way round.
    if (dot < 0)
    {
        b = {-b.X, -b.Y, -b.Z, -b.W};
        dot = -dot;
    }
    float wa = 1 - t;
    float wb = t;
    // For nearly equal rotations s approaches 0, so the plain linear weights stay, and the final
    // normalizing restores the length.
    if (dot < 0.9995f)
    {
        const float angle = std::acos(dot);
        const float s = std::sin(angle);
        wa = std::sin((1 - t) * angle) / s;
        wb = std::sin(t * angle) / s;
    }
    return Quaternion{a.X * wa + b.X * wb, a.Y * wa + b.Y * wb, a.Z * wa + b.Z * wb, a.W * wa + b.W * wb}.Normalized();
}

float Angle(Quaternion a, Quaternion b)
{
    // The absolute value treats q and -q as equal. Rounding can lift the dot product above 1,
    // where acos would return NaN.
    const float dot = std::min(std::abs(a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W), 1.0f);
    return dot > 0.999999f ? 0 : 2 * std::acos(dot) * Degrees;
}

Matrix Matrix::FromParts(Vec3 position, Quaternion q, Vec3 scale)
{
    // The columns are the turned and scaled axes, so a point is scaled first, then turned, then
    // moved.
    const Vec3 x = q * Vec3{scale.X, 0, 0};
    const Vec3 y = q * Vec3{0, scale.Y, 0};
    const Vec3 z = q * Vec3{0, 0, scale.Z};
    return {{x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, position.X, position.Y, position.Z, 1}};
}

Matrix Matrix::View(Vec3 position, Quaternion rotation)
{
    const Quaternion back = rotation.Inverse();
    // Undoes the camera's move before its turn: back * (p - position). A camera at (0, 0, -5)
    // without rotation sees the origin at z = 5.
    return FromParts(back * -position, back, Vec3::One());
}

Matrix Matrix::Perspective(float verticalDegrees, float aspect, float near, float far)
{
    const float scale = 1 / std::tan(verticalDegrees * Radians / 2);
    // The lone 1 copies the view z into w for the later division. At z = near the third row gives
    // -near, which divided by w is -1.
    return {{scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0,
             -2 * far * near / (far - near), 0}};
}

Matrix Matrix::Orthographic(float width, float height, float near, float far)
{
    return {
        {2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / (far - near), 0, 0, 0, -(far + near) / (far - near), 1}};
}

Matrix Matrix::operator*(const Matrix& b) const
{
    Matrix result;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
        {
            float sum = 0;
            for (int k = 0; k < 4; ++k)
                sum += M[k * 4 + row] * b.M[column * 4 + k];
            result.M[column * 4 + row] = sum;
        }
    return result;
}

Vec4 Matrix::operator*(Vec4 v) const
{
    return {M[0] * v.X + M[4] * v.Y + M[8] * v.Z + M[12] * v.W, M[1] * v.X + M[5] * v.Y + M[9] * v.Z + M[13] * v.W,
            M[2] * v.X + M[6] * v.Y + M[10] * v.Z + M[14] * v.W, M[3] * v.X + M[7] * v.Y + M[11] * v.Z + M[15] * v.W};
}

Vec3 Matrix::Point(Vec3 p) const
{
    const Vec4 v = *this * Vec4{p.X, p.Y, p.Z, 1};
    return {v.X, v.Y, v.Z};
}

Vec3 Matrix::Direction(Vec3 d) const
{
    const Vec4 v = *this * Vec4{d.X, d.Y, d.Z, 0};
    return {v.X, v.Y, v.Z};
}

float Matrix::Determinant3() const
{
    return Dot(Vec3{M[0], M[1], M[2]}, Cross(Vec3{M[4], M[5], M[6]}, Vec3{M[8], M[9], M[10]}));
}

Bounds Matrix::Around(const Bounds& box) const
{
    // The centre moves as a point. Absolute matrix entries add up the farthest reach along each
    // axis, so no corners are visited: a cube of half size 1 turned 45 degrees about y reaches
    // 1.414 in x and z.
    const Vec3 center = Point(box.Center());
    const Vec3 half = box.Size() * 0.5f;
    const auto reach = [&](std::size_t row)
    { return std::abs(M[row]) * half.X + std::abs(M[row + 4]) * half.Y + std::abs(M[row + 8]) * half.Z; };
    const Vec3 size{reach(0), reach(1), reach(2)};
    return {center - size, center + size};
}

Matrix Matrix::Inverse() const
{
    // Cofactors from the 2x2 determinants of the upper and the lower two rows.
    const auto& m = M;
    const float s0 = m[0] * m[5] - m[4] * m[1], s1 = m[0] * m[9] - m[8] * m[1], s2 = m[0] * m[13] - m[12] * m[1];
    const float s3 = m[4] * m[9] - m[8] * m[5], s4 = m[4] * m[13] - m[12] * m[5], s5 = m[8] * m[13] - m[12] * m[9];
    const float c5 = m[10] * m[15] - m[14] * m[11], c4 = m[6] * m[15] - m[14] * m[7], c3 = m[6] * m[11] - m[10] * m[7];
    const float c2 = m[2] * m[15] - m[14] * m[3], c1 = m[2] * m[11] - m[10] * m[3], c0 = m[2] * m[7] - m[6] * m[3];
    const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    // A matrix that flattens space, such as one with a zero scale, has no inverse and yields the
    // identity.
    if (determinant == 0)
        return {};
    const float d = 1 / determinant;
    return {{(m[5] * c5 - m[9] * c4 + m[13] * c3) * d, (-m[1] * c5 + m[9] * c2 - m[13] * c1) * d,
             (m[1] * c4 - m[5] * c2 + m[13] * c0) * d, (-m[1] * c3 + m[5] * c1 - m[9] * c0) * d,
             (-m[4] * c5 + m[8] * c4 - m[12] * c3) * d, (m[0] * c5 - m[8] * c2 + m[12] * c1) * d,
             (-m[0] * c4 + m[4] * c2 - m[12] * c0) * d, (m[0] * c3 - m[4] * c1 + m[8] * c0) * d,
             (m[7] * s5 - m[11] * s4 + m[15] * s3) * d, (-m[3] * s5 + m[11] * s2 - m[15] * s1) * d,
             (m[3] * s4 - m[7] * s2 + m[15] * s0) * d, (-m[3] * s3 + m[7] * s1 - m[11] * s0) * d,
             (-m[6] * s5 + m[10] * s4 - m[14] * s3) * d, (m[2] * s5 - m[10] * s2 + m[14] * s1) * d,
             (-m[2] * s4 + m[6] * s2 - m[14] * s0) * d, (m[2] * s3 - m[6] * s1 + m[10] * s0) * d}};
}
}
