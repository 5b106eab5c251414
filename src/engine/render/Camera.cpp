/*
 * Derives view and projection matrices from the entity's placement and the camera's settings, and
 * uses them to convert points between world, viewport and pixels. The matrices are computed anew
 * at each call, so they follow changes to the entity, the target or the fields. Enabled cameras
 * are entries in their world's RenderScene, where Main looks for one.
 */
#include "engine/render/Camera.h"

#include "engine/render/GraphicsDevice.h"
#include "engine/render/RenderScene.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<Camera> registered;
}

// A point is visible if its clip x, y and z lie between -w and w, so each plane is the matrix's w
// row plus or minus another row. For example, i = 3 gives row 1 and sign -1, which is w - y >= 0.
// Dividing by the normal's length gives the true distances that Touches compares with a radius.
Frustum Frustum::Of(const Matrix4& m) {
    Frustum frustum;
    for (int i = 0; i < 6; ++i) {
        int row = i / 2;
        float sign = i % 2 ? -1.0f : 1.0f;
        Vector3 normal{m.m[3] + sign * m.m[row], m.m[7] + sign * m.m[4 + row], m.m[11] + sign * m.m[8 + row]};
        float length = std::max(Length(normal), 1e-20f);
        frustum.planes[i] = {normal / length, (m.m[15] + sign * m.m[12 + row]) / length};
    }
    return frustum;
}

bool Frustum::Touches(Vector3 center, float radius) const {
    for (auto& plane : planes) {
        // One plane with the whole sphere behind it is enough to reject. With radius 2, a distance
        // of -1.5 passes and -2.5 doesn't. A sphere outside near a corner can pass all six tests.
        if (plane.DistanceTo(center) < -radius) return false;
    }
    return true;
}

Camera* Camera::Main() {
    for (Camera* camera : RenderScene::Current().cameras) {
        if (camera->kind == CameraKind::Game && camera->drawsAlone && !camera->target) return camera;
    }
    return nullptr;
}

Matrix4 Camera::View() const {
    const Matrix4& place = Owner().LocalToWorld();
    // Ignores the entity's scale.
    Quaternion rotation = Quaternion::LookRotation(place.Axis(2), place.Axis(1));
    // With unit scale, depths and the near and far planes stay in world units even if the entity
    // is scaled.
    return Inverse(Matrix4::Transform(place.Position(), rotation, Vector3::One));
}

Matrix4 Camera::Projection() const {
    if (orthographicSize <= 0) return Matrix4::Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
    float width = orthographicSize * Aspect();
    return Matrix4::Orthographic(-width, width, -orthographicSize, orthographicSize, nearPlane, farPlane);
}

int Camera::Width() const {
    // At least 1, because Aspect and ScreenToWorld divide by the size.
    return std::max(target ? target->Width() : GraphicsDevice::Of(GetWorld()).Display().width, 1);
}
int Camera::Height() const {
    return std::max(target ? target->Height() : GraphicsDevice::Of(GetWorld()).Display().height, 1);
}

Vector3 Camera::WorldToViewport(Vector3 point) const {
    Vector3 seen = TransformPoint(View(), point);
    Vector4 clip = Projection() * Vector4{seen.x, seen.y, seen.z, 1};
    // In a perspective view, w is 0 for points in the camera's own plane; the substitute keeps the
    // result finite.
    float w = std::abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    return {clip.x / w / 2 + 0.5f, clip.y / w / 2 + 0.5f, seen.z};
}

Vector3 Camera::WorldToScreen(Vector3 point) const {
    Vector3 share = WorldToViewport(point);
    return {share.x * float(Width()), share.y * float(Height()), share.z};
}

Vector3 Camera::ScreenToWorld(Vector3 point) const {
    Matrix4 inverse = Inverse(Projection());
    auto through = [&](float depth) {
        Vector4 p = inverse * Vector4{point.x / float(Width()) * 2 - 1, point.y / float(Height()) * 2 - 1, depth, 1};
        return Vector3{p.x / p.w, p.y / p.w, p.z / p.w};
    };
    Vector3 near = through(-1), far = through(1);
    // Finds where the pixel's line reaches the wanted depth: between z = 1 and z = 101, a depth of
    // 51 gives 0.5. The share isn't clamped, so depths outside the two planes work too.
    float share = far.z == near.z ? 0 : (point.z - near.z) / (far.z - near.z);
    return TransformPoint(Inverse(View()), LerpUnclamped(near, far, share));
}

void Camera::Describe(Fields& fields) {
    fields("kind", kind)("nearPlane", nearPlane)("farPlane", farPlane)("fieldOfView", fieldOfView)(
        "orthographicSize", orthographicSize)("layerMask", layerMask)("clearMode", clearMode)("background", background)(
        "renderScale", renderScale)("postEffects", postEffects)("target", target)("order", order)("overlay", overlay)(
        "drawsAlone", drawsAlone);
}

void Camera::OnEnable() {
    RenderScene::Of(GetWorld()).cameras.push_back(this);
}
void Camera::OnDisable() {
    std::erase(RenderScene::Of(GetWorld()).cameras, this);
}

}  // namespace Engine
