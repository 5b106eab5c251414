#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

/// Numbers, vectors and rotations. The x axis points right, y up and z forward (left-handed). Angles are in degrees
/// unless the name says radians. A positive rotation turns an aircraft's nose down about the x axis, turns it to the
/// right about y, and lowers its left wing about z.
namespace Engine {

constexpr float Pi = 3.14159265358979f;
constexpr float DegreesToRadians = Pi / 180.0f;
constexpr float RadiansToDegrees = 180.0f / Pi;

template <class T>
constexpr T Clamp(T value, T low, T high) {
    return value < low ? low : value > high ? high : value;
}
constexpr float Clamp01(float value) {
    return Clamp(value, 0.0f, 1.0f);
}
/// t is clamped to [0,1].
constexpr float Lerp(float a, float b, float t) {
    return a + (b - a) * Clamp01(t);
}
constexpr float LerpUnclamped(float a, float b, float t) {
    return a + (b - a) * t;
}
/// Returns where value lies between a and b, from 0 to 1. Returns 0 if a equals b.
constexpr float InverseLerp(float a, float b, float value) {
    return a == b ? 0.0f : Clamp01((value - a) / (b - a));
}
/// Returns current moved towards target by at most maxStep.
constexpr float MoveTowards(float current, float target, float maxStep) {
    float distance = target - current;
    if ((distance < 0 ? -distance : distance) <= maxStep) return target;
    return current + (distance < 0 ? -maxStep : maxStep);
}
/// Wraps a value into [0, length).
float Repeat(float value, float length);
/// Returns the shortest rotation from one angle to another, in (-180, 180].
float DeltaAngle(float from, float to);
/// Returns true if the numbers differ by no more than the rounding errors of a few operations.
bool Approximately(float a, float b);

/// Converts to an integer without undefined behaviour: values outside of its range become the nearest limit, NaN
/// becomes 0.
template <class Integer>
Integer Saturate(double value);
/// Adds without overflow: a sum outside of the type's range becomes the nearest limit.
template <class Integer>
Integer AddSaturated(Integer a, Integer b) {
    Integer sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return a < 0 ? std::numeric_limits<Integer>::min() : std::numeric_limits<Integer>::max();
}
/// Multiplies without overflow: a product outside of the type's range becomes the nearest limit.
template <class Integer>
Integer MultiplySaturated(Integer a, Integer b) {
    Integer product;
    if (!__builtin_mul_overflow(a, b, &product)) return product;
    return (a < 0) != (b < 0) ? std::numeric_limits<Integer>::min() : std::numeric_limits<Integer>::max();
}
/// Rounds to the nearest whole number, halves to the even one.
double RoundHalfEven(double value);
/// Rounds to the nearest whole number, halves away from zero.
double RoundHalfAway(double value);

struct Vector2 {
    float x = 0, y = 0;

    friend constexpr bool operator==(const Vector2&, const Vector2&) = default;
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    static const Vector3 Zero, One, Right, Up, Forward;

    /// Returns the coordinate along an axis: 0 is x, 1 is y, 2 is z.
    constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

    friend constexpr bool operator==(const Vector3&, const Vector3&) = default;
};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    friend constexpr bool operator==(const Vector4&, const Vector4&) = default;
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2 operator-(Vector2 a, Vector2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 operator-(Vector2 v) {
    return {-v.x, -v.y};
}
constexpr Vector2 operator*(Vector2 v, float s) {
    return {v.x * s, v.y * s};
}
constexpr Vector2 operator*(float s, Vector2 v) {
    return v * s;
}
constexpr Vector2 operator*(Vector2 a, Vector2 b) {
    return {a.x * b.x, a.y * b.y};
}
constexpr Vector2 operator/(Vector2 v, float s) {
    return {v.x / s, v.y / s};
}
constexpr Vector2& operator+=(Vector2& a, Vector2 b) {
    return a = a + b;
}
constexpr Vector2& operator-=(Vector2& a, Vector2 b) {
    return a = a - b;
}
constexpr Vector2& operator*=(Vector2& v, float s) {
    return v = v * s;
}
constexpr float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
inline float Length(Vector2 v) {
    return std::sqrt(Dot(v, v));
}
inline float Distance(Vector2 a, Vector2 b) {
    return Length(a - b);
}
Vector2 Normalized(Vector2 v);
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) {
    return a + (b - a) * Clamp01(t);
}

constexpr Vector3 operator+(Vector3 a, Vector3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3 operator-(Vector3 a, Vector3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3 operator-(Vector3 v) {
    return {-v.x, -v.y, -v.z};
}
constexpr Vector3 operator*(Vector3 v, float s) {
    return {v.x * s, v.y * s, v.z * s};
}
constexpr Vector3 operator*(float s, Vector3 v) {
    return v * s;
}
constexpr Vector3 operator/(Vector3 v, float s) {
    return {v.x / s, v.y / s, v.z / s};
}
constexpr Vector3& operator+=(Vector3& a, Vector3 b) {
    return a = a + b;
}
constexpr Vector3& operator-=(Vector3& a, Vector3 b) {
    return a = a - b;
}
constexpr Vector3& operator*=(Vector3& v, float s) {
    return v = v * s;
}
constexpr Vector3& operator/=(Vector3& v, float s) {
    return v = v / s;
}
/// Multiplies component by component.
constexpr Vector3 Scale(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
constexpr float Dot(Vector3 a, Vector3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
constexpr float LengthSquared(Vector3 v) {
    return Dot(v, v);
}
inline float Length(Vector3 v) {
    return std::sqrt(Dot(v, v));
}
inline float Distance(Vector3 a, Vector3 b) {
    return Length(a - b);
}
/// Returns v with length 1, or zero if its length is 1e-5 or less.
Vector3 Normalized(Vector3 v);
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * Clamp01(t);
}
constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * t;
}
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep);
/// Shortens v to maxLength if it is longer.
Vector3 ClampLength(Vector3 v, float maxLength);
Vector3 Project(Vector3 v, Vector3 onto);
Vector3 ProjectOnPlane(Vector3 v, Vector3 normal);
/// Returns the angle between two vectors, from 0 to 180. Returns 0 if one of them has (almost) no length.
float Angle(Vector3 a, Vector3 b);
/// Returns the angle between a and b, from -180 to 180. Negative if turning from a to b is a negative rotation about
/// axis.
float SignedAngle(Vector3 a, Vector3 b, Vector3 axis);
bool IsFinite(Vector3 v);

constexpr Vector4 operator+(Vector4 a, Vector4 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr Vector4 operator-(Vector4 a, Vector4 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
constexpr Vector4 operator*(Vector4 v, float s) {
    return {v.x * s, v.y * s, v.z * s, v.w * s};
}
constexpr float Dot(Vector4 a, Vector4 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

/// A rotation. The product a * b rotates by b first, then by a.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion Identity;
    /// Returns a rotation from angles about the right (x), up (y) and forward (z) axes. Forward is applied first, then
    /// right, then up.
    static Quaternion Euler(Vector3 degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    /// Returns the rotation that turns the forward axis to the given direction. Identity if forward has no length.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
    /// Returns the shortest rotation from one direction to another.
    static Quaternion FromTo(Vector3 from, Vector3 to);

    /// Returns the angles about the right, up and forward axes, each from 0 to 360. Reverses Euler.
    Vector3 EulerAngles() const;

    friend constexpr bool operator==(const Quaternion&, const Quaternion&) = default;
};

constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
Vector3 operator*(Quaternion rotation, Vector3 v);
constexpr float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
Quaternion Normalized(Quaternion q);
Quaternion Inverse(Quaternion q);
/// Interpolates along the shorter arc by normalised linear interpolation: fast, but the speed varies slightly. t is
/// clamped to [0, 1].
Quaternion Lerp(Quaternion a, Quaternion b, float t);
/// Interpolates along the shorter arc at constant speed. t is clamped to [0, 1].
Quaternion Slerp(Quaternion a, Quaternion b, float t);
float Angle(Quaternion a, Quaternion b);
bool IsFinite(Quaternion q);

/// A 4×4 matrix in column-major order: column c, row r is m[c * 4 + r]. Vectors are columns, so in a * b, b applies
/// first.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Transform(Vector3 position, Quaternion rotation, Vector3 scale);
    static Matrix4 Translation(Vector3 position);
    static Matrix4 Scaling(Vector3 scale);
    /// Returns a projection for a camera that looks along +z. Depth goes from -1 (near) to 1 (far).
    static Matrix4 Perspective(float verticalFieldOfView, float aspect, float near, float far);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);

    Vector3 Position() const { return {m[12], m[13], m[14]}; }
    Vector3 Axis(int column) const { return {m[column * 4], m[column * 4 + 1], m[column * 4 + 2]}; }

    friend constexpr bool operator==(const Matrix4&, const Matrix4&) = default;
};

Matrix4 operator*(const Matrix4& a, const Matrix4& b);
Vector4 operator*(const Matrix4& matrix, Vector4 v);
/// Transforms a position.
Vector3 TransformPoint(const Matrix4& matrix, Vector3 point);
/// Transforms a direction: the matrix's translation is ignored.
Vector3 TransformDirection(const Matrix4& matrix, Vector3 direction);
/// Returns the inverse matrix, or identity if there is none.
Matrix4 Inverse(const Matrix4& matrix);

/// An sRGB colour with opacity. Components usually lie between 0 and 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static const Color White, Black, Clear;
    /// Converts from 0xRRGGBB, as in style sheets.
    static constexpr Color Rgb(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr bool operator==(const Color&, const Color&) = default;
};
constexpr Color operator*(Color a, Color b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
constexpr Color operator*(Color c, float s) {
    return {c.r * s, c.g * s, c.b * s, c.a * s};
}
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

/// A rectangle, given by its lower left corner and its size. The y axis points up, on the screen too.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool Overlaps(const Rect& o) const {
        return o.x < Right() && o.Right() > x && o.y < Top() && o.Top() > y;
    }

    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

/// An axis-aligned box, given by its centre and half of its size.
struct Bounds {
    Vector3 center, extents;

    Vector3 Min() const { return center - extents; }
    Vector3 Max() const { return center + extents; }
};

struct Plane {
    Vector3 normal;
    float distance = 0;

    /// Returns the distance of a point from the plane; negative if the point lies behind it.
    float DistanceTo(Vector3 point) const { return Dot(normal, point) + distance; }
};

}  // namespace Engine
