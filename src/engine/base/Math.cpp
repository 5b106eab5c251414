/*
 * Provides the arithmetic for angles, vectors, quaternions and 4x4 matrices, with rounding and
 * saturating number conversion. Matrices are stored column by column, with the position in
 * elements 12 to 14, and act on vectors to their right. Angles are passed in degrees and converted
 * to radians inside. Input without a usable direction, such as a vector that is too short, gives a
 * default value in the normalizing and rotation-building functions, and the functions built on
 * them test for that value.
 */
#include "engine/base/Math.h"

#include <algorithm>
#include <cstring>
#include <limits>

#include <glm/gtc/matrix_inverse.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace Engine {

const Vector3 Vector3::Zero{0, 0, 0}, Vector3::One{1, 1, 1}, Vector3::Right{1, 0, 0}, Vector3::Up{0, 1, 0},
    Vector3::Forward{0, 0, 1};
const Quaternion Quaternion::Identity{0, 0, 0, 1};
const Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{0, 0, 0, 0};

float Repeat(float value, float length) {
    // Rounding down also wraps negative values: -30 with length 360 gives -30 + 360 = 330. A tiny
    // negative value can round up to length itself, so the upper end is possible. The length
    // mustn't be 0.
    return Clamp(value - std::floor(value / length) * length, 0.0f, length);
}

float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360.0f);
    // Picks the shorter way round: from 10 to 350 the difference 340 becomes -20, and from 350 to
    // 10, -340 wraps to 20. Exactly half a turn stays 180.
    return delta > 180.0f ? delta - 360.0f : delta;
}

bool Approximately(float a, float b) {
    float scale = std::max(std::fabs(a), std::fabs(b));
    // The tolerance grows with the larger value, to about 0.001 at 1000. The second term keeps it
    // above 0, without which two zeros wouldn't count as equal.
    return std::fabs(b - a) < std::max(1e-6f * scale, std::numeric_limits<float>::denorm_min() * 8);
}

// Limits are tested before the cast, because casting a double that is out of range is undefined.
// The largest int64_t becomes 2^63 as a double, one more than fits, so the comparison has to
// include equality. Fractions are cut off, and NaN gives 0.
template <class Integer>
Integer Saturate(double value) {
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value)) return 0;
    if (value <= double(Limits::min())) return Limits::min();
    if (value >= double(Limits::max())) return Limits::max();
    return static_cast<Integer>(value);
}
// The template's body is only visible in this file, so each type that others use needs a line
// here.
template int8_t Saturate<int8_t>(double);
template int16_t Saturate<int16_t>(double);
template int32_t Saturate<int32_t>(double);
template int64_t Saturate<int64_t>(double);
template uint8_t Saturate<uint8_t>(double);
template uint16_t Saturate<uint16_t>(double);
template uint32_t Saturate<uint32_t>(double);
template uint64_t Saturate<uint64_t>(double);

double RoundHalfEven(double value) {
    double floor = std::floor(value);
    double rest = value - floor;
    if (rest < 0.5) return floor;
    if (rest > 0.5) return floor + 1;
    // A tie goes to the even neighbour: 2.5 gives 2, 3.5 gives 4, and -2.5, whose floor is -3,
    // gives -2.
    return std::fmod(floor, 2) == 0 ? floor : floor + 1;
}

double RoundHalfAway(double value) {
    return std::round(value);
}

Vector2 Normalized(Vector2 v) {
    float length = Length(v);
    return length > 1e-5f ? v / length : Vector2{};
}

Vector3 Normalized(Vector3 v) {
    float length = Length(v);
    // The comparison is also false for NaN, which therefore gives the default vector too.
    // LookRotation and FromTo compare with that value to detect a missing direction.
    return length > 1e-5f ? v / length : Vector3{};
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep) {
    Vector3 way = target - current;
    float distance = Length(way);
    // Returning the target itself lets repeated steps arrive exactly instead of overshooting. The
    // test for 0 prevents a division by zero if maxStep is negative.
    if (distance <= maxStep || distance == 0) return target;
    return current + way / distance * maxStep;
}

Vector3 ClampLength(Vector3 v, float maxLength) {
    return LengthSquared(v) > maxLength * maxLength ? Normalized(v) * maxLength : v;
}

Vector3 Project(Vector3 v, Vector3 onto) {
    float square = LengthSquared(onto);
    // Dividing by the squared length means that onto needn't be a unit vector: (3, 4, 0) onto (2,
    // 0, 0) is 6 / 4 = 1.5 times onto, (3, 0, 0).
    return square < std::numeric_limits<float>::epsilon() ? Vector3{} : onto * (Dot(v, onto) / square);
}

Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) {
    return v - Project(v, normal);
}

float Angle(Vector3 a, Vector3 b) {
    float product = std::sqrt(LengthSquared(a) * LengthSquared(b));
    if (product < 1e-15f) return 0;
    // Versions of the C library round the arc cosine of floats differently, but that of doubles always gives the same
    // float. Games and servers on different systems must compute the same flight.
    return float(std::acos(double(Clamp(Dot(a, b) / product, -1.0f, 1.0f)))) * RadiansToDegrees;
}

float SignedAngle(Vector3 a, Vector3 b, Vector3 axis) {
    // The sign tells on which side of the axis the turn lies: about up, forward to right is 90 and
    // right to forward -90. Parallel and opposite vectors have no cross product and count as
    // positive.
    return Angle(a, b) * (Dot(axis, Cross(a, b)) < 0 ? -1.0f : 1.0f);
}

bool IsFinite(Vector3 v) {
    return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

Quaternion Quaternion::Euler(Vector3 degrees) {
    // The rightmost factor acts first, so a vector turns about forward, then right, then up.
    // EulerAngles relies on this order.
    return AngleAxis(degrees.y, Vector3::Up) * AngleAxis(degrees.x, Vector3::Right) *
           AngleAxis(degrees.z, Vector3::Forward);
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    float length = Length(axis);
    if (length <= 1e-5f) return {};
    // A quaternion holds the sine and cosine of half the angle: 90 degrees about up gives about
    // (0, 0.707, 0, 0.707).
    float half = degrees * DegreesToRadians / 2;
    Vector3 v = axis / length * std::sin(half);
    return {v.x, v.y, v.z, std::cos(half)};
}

namespace {
// Converts a rotation matrix with the columns x, y and z, which must be perpendicular unit vectors
// with z as the cross product of x and y. Each branch computes one component from the diagonal,
// with s as four times its size, and divides by s for the others. Choosing a large component keeps
// s away from 0: half a turn about up has the trace -1 and w = 0, so the y branch is taken, with s
// = 4 and y = 1.
Quaternion FromAxes(Vector3 x, Vector3 y, Vector3 z) {
    float trace = x.x + y.y + z.z;
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}
}  // namespace

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = Normalized(forward);
    if (z == Vector3{}) return {};
    Vector3 x = Normalized(Cross(up, z));
    // There is no sideways axis if up is missing or parallel to forward, so the shortest turn is
    // used instead.
    if (x == Vector3{}) return FromTo(Vector3::Forward, z);
    // The second axis is computed anew, so up only has to point roughly upwards.
    return FromAxes(x, Cross(z, x), z);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    Vector3 a = Normalized(from), b = Normalized(to);
    if (a == Vector3{} || b == Vector3{}) return {};
    // This also works for opposite directions, for which the cross product of a and b has no length.
    Vector3 sum = a + b;
    float square = LengthSquared(sum);
    if (square < 1e-12f) {  // opposite directions: any perpendicular axis will do
        Vector3 side = Cross(Vector3::Right, a);
        // If a lies along right, this product vanishes too, and up serves instead.
        return AngleAxis(180, LengthSquared(side) > 1e-6f ? side : Cross(Vector3::Up, a));
    }
    Vector3 axis = Cross(a, sum);
    // For unit vectors, the axis has the length sin(angle) and square / 2 is 1 + cos(angle), which
    // have the same ratio as the sine and cosine of half the angle. For 90 degrees both are 1, and
    // normalizing makes them 0.707.
    return Normalized(Quaternion{axis.x, axis.y, axis.z, square / 2});
}

Vector3 Quaternion::EulerAngles() const {
    // Half the sum and half the difference of the angles about up and forward follow from sums and differences of the
    // components. This stays precise even if the nose points almost straight up.
    double x = this->x, y = this->y, z = this->z, w = this->w;
    // If p is half the angle about right, these are |cos p + sin p| and |cos p - sin p|. Their
    // ratio is the tangent of p + 45 degrees, so twice the arc tangent minus 90 degrees gives the
    // full angle below.
    double differenceFactor = std::hypot(w + x, y - z), sumFactor = std::hypot(w - x, y + z);
    double halfDifference = std::atan2(y - z, w + x), halfSum = std::atan2(y + z, w - x);
    // If the nose points straight up or down, only the sum or the difference is defined. The angle about forward
    // becomes 0.
    if (sumFactor < 1e-6 * differenceFactor) halfSum = halfDifference;
    if (differenceFactor < 1e-6 * sumFactor) halfDifference = halfSum;
    auto degrees = [](double radians) {
        auto angle = float(radians * (180 / 3.14159265358979323846));
        if (angle < 0) angle += 360;
        // Adding 360 to a tiny negative angle can round to exactly 360, which has to become 0.
        return angle >= 360 ? angle - 360 : angle;
    };
    return {degrees(2 * std::atan2(differenceFactor, sumFactor) - 3.14159265358979323846 / 2),
            degrees(halfSum + halfDifference), degrees(halfSum - halfDifference)};
}

Vector3 operator*(Quaternion rotation, Vector3 v) {
    Vector3 u{rotation.x, rotation.y, rotation.z};
    Vector3 t = Cross(u, v) * 2;
    // This shortcut for multiplying by the rotation and its inverse only holds for unit
    // quaternions.
    return v + t * rotation.w + Cross(u, t);
}

Quaternion Normalized(Quaternion q) {
    float length = std::sqrt(Dot(q, q));
    return length > 1e-12f ? Quaternion{q.x / length, q.y / length, q.z / length, q.w / length} : Quaternion{};
}

Quaternion Inverse(Quaternion q) {
    float square = Dot(q, q);
    // Dividing by the squared length also inverts quaternions that aren't normalized.
    return square > 0 ? Quaternion{-q.x / square, -q.y / square, -q.z / square, q.w / square} : Quaternion{};
}

Quaternion Lerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    // A quaternion and its negative mean the same rotation; flipping b to the nearer one takes the
    // shorter way.
    float sign = Dot(a, b) < 0 ? -1.0f : 1.0f;
    return Normalized(Quaternion{a.x + (b.x * sign - a.x) * t, a.y + (b.y * sign - a.y) * t,
                                 a.z + (b.z * sign - a.z) * t, a.w + (b.w * sign - a.w) * t});
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
    t = Clamp01(t);
    float cosine = Dot(a, b);
    if (cosine < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    // For small angles the sine below nears 0, and rounding could push the cosine above 1, where
    // the arc cosine is NaN. This limit is a turn of about 3.6 degrees, where a straight blend is
    // close enough.
    if (cosine > 0.9995f) return Lerp(a, b, t);
    float angle = std::acos(cosine);
    float from = std::sin((1 - t) * angle) / std::sin(angle), to = std::sin(t * angle) / std::sin(angle);
    return {a.x * from + b.x * to, a.y * from + b.y * to, a.z * from + b.z * to, a.w * from + b.w * to};
}

float Angle(Quaternion a, Quaternion b) {
    // The arc cosine of the dot product would return 0 for angles below a sixth of a degree.
    Quaternion turn = Quaternion{-a.x, -a.y, -a.z, a.w} * b;
    // The lengths of a and b cancel out in the ratio. Taking w without its sign treats a
    // quaternion and its negative alike, so the result stays within 0 to 180.
    return std::atan2(Length(Vector3{turn.x, turn.y, turn.z}), std::fabs(turn.w)) * 2 * RadiansToDegrees;
}

bool IsFinite(Quaternion q) {
    return std::isfinite(q.x) && std::isfinite(q.y) && std::isfinite(q.z) && std::isfinite(q.w);
}

Matrix4 Matrix4::Transform(Vector3 p, Quaternion r, Vector3 s) {
    float x2 = 2 * r.x, y2 = 2 * r.y, z2 = 2 * r.z;
    float xx = r.x * x2, yy = r.y * y2, zz = r.z * z2, xy = r.x * y2, xz = r.x * z2, yz = r.y * z2;
    float wx = r.w * x2, wy = r.w * y2, wz = r.w * z2;
    // Each rotated axis is multiplied by its own scale, so scaling acts first, then rotation, then
    // translation. The rotation must be a unit quaternion.
    return {{(1 - yy - zz) * s.x, (xy + wz) * s.x, (xz - wy) * s.x, 0, (xy - wz) * s.y, (1 - xx - zz) * s.y,
             (yz + wx) * s.y, 0, (xz + wy) * s.z, (yz - wx) * s.z, (1 - xx - yy) * s.z, 0, p.x, p.y, p.z, 1}};
}

Matrix4 Matrix4::Translation(Vector3 p) {
    return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, p.x, p.y, p.z, 1}};
}
Matrix4 Matrix4::Scaling(Vector3 s) {
    return {{s.x, 0, 0, 0, 0, s.y, 0, 0, 0, 0, s.z, 0, 0, 0, 0, 1}};
}

Matrix4 Matrix4::Perspective(float verticalFieldOfView, float aspect, float near, float far) {
    float f = 1 / std::tan(verticalFieldOfView * DegreesToRadians / 2);
    // Element 11 copies z into w, so the view looks along positive z, and dividing by w maps near
    // to -1 and far to 1. For 1 and 3, elements 10 and 14 are 2 and -3: z = 1 gives -1 / 1 and z =
    // 3 gives 3 / 3.
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0,
             -2 * far * near / (far - near), 0}};
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    // Here w stays 1, so depth is linear: near 1 and far 3 give z * 1 - 2, which is -1 and 1.
    // Opposite bounds must differ.
    return {{2 / (right - left), 0, 0, 0, 0, 2 / (top - bottom), 0, 0, 0, 0, 2 / (far - near), 0,
             -(right + left) / (right - left), -(top + bottom) / (top - bottom), -(far + near) / (far - near), 1}};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    // Computes four rows at once. Each sum is added up in the same order as in scalar code, so the results are
    // identical.
    typedef float Column __attribute__((vector_size(16)));
    Column columns[4];
    std::memcpy(columns, a.m, sizeof columns);
    Matrix4 result;
    for (int column = 0; column < 4; ++column) {
        const float* factors = b.m + column * 4;
        Column sum{};
        // Each result column is a sum of a's columns, weighted by one column of b, so the product
        // applies b first.
        for (int k = 0; k < 4; ++k) sum += columns[k] * factors[k];
        std::memcpy(result.m + column * 4, &sum, sizeof sum);
    }
    return result;
}

Vector4 operator*(const Matrix4& a, Vector4 v) {
    return {a.m[0] * v.x + a.m[4] * v.y + a.m[8] * v.z + a.m[12] * v.w,
            a.m[1] * v.x + a.m[5] * v.y + a.m[9] * v.z + a.m[13] * v.w,
            a.m[2] * v.x + a.m[6] * v.y + a.m[10] * v.z + a.m[14] * v.w,
            a.m[3] * v.x + a.m[7] * v.y + a.m[11] * v.z + a.m[15] * v.w};
}

Vector3 TransformPoint(const Matrix4& matrix, Vector3 p) {
    // The result isn't divided by w, so this doesn't suit perspective matrices.
    return matrix.Axis(0) * p.x + matrix.Axis(1) * p.y + matrix.Axis(2) * p.z + matrix.Position();
}

Vector3 TransformDirection(const Matrix4& matrix, Vector3 d) {
    // Leaves out the position, since moving doesn't change a direction; scaling still changes its
    // length.
    return matrix.Axis(0) * d.x + matrix.Axis(1) * d.y + matrix.Axis(2) * d.z;
}

namespace {
Matrix4 ComputeInverse(const Matrix4& matrix) {
    glm::mat4 m = glm::make_mat4(matrix.m);
    // A matrix that flattens space, for example with a scale of 0, has no inverse and gives the
    // default matrix.
    if (glm::determinant(m) == 0) return {};
    Matrix4 result;
    std::copy_n(glm::value_ptr(glm::inverse(m)), 16, result.m);
    return result;
}
}  // namespace

Matrix4 Inverse(const Matrix4& matrix) {
    // Most parents have never moved, so the inverse of the identity matrix is cached.
    static const Matrix4 nowhere, inverseOfNowhere = ComputeInverse(nowhere);
    // Compares bits, so a matrix with -0 in place of 0 isn't recognised; its inverse is then
    // simply computed.
    return std::memcmp(matrix.m, nowhere.m, sizeof matrix.m) == 0 ? inverseOfNowhere : ComputeInverse(matrix);
}

}  // namespace Engine
