/*
 * Draws flying bullets as streaks, all in one mesh that is rebuilt in each late frame. The
 * vertices are in world coordinates, which is why Place returns the identity matrix. Without a
 * camera, or with no bullet to show, the mesh stays empty and GetMesh returns null.
 */
#include "match/jets/effects/BulletTracers.h"

#include "engine/base/Picture.h"
#include "engine/render/Camera.h"
#include "match/jets/scene/BetweenTicks.h"

namespace Stratolance::Match {

using Engine::Vector3;

const Engine::RegisterComponents<BulletTracers> registered;

void BulletTracers::Describe(Engine::Fields& fields) {
    Renderer::Describe(fields);
    fields("length", length)("width", width)("head", head)("tail", tail);
}

void BulletTracers::OnLateFrame() {
    mesh.vertices.clear();
    mesh.indices.clear();
    const Engine::Camera* camera = Engine::Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position();
    // Streaks are drawn where the bullets were SecondsBehind() ago. At a speed of 1000 and 0.01
    // seconds, that is 10 behind the entity, so a bullet that has flown 4 isn't shown yet.
    const float speed = bullets->BulletVelocity(), behind = SecondsBehind() * speed;
    for (const BulletComponent* bullet : bullets->Flying()) {
        const Engine::Entity& entity = bullet->Owner();
        if (!entity.ActiveSelf()) continue;
        const float flown = float(bullet->Age()) * Clock::DeltaTime * speed - behind;
        if (flown <= 0) continue;  // still inside the gun
        const Vector3 tip = entity.Position() - entity.Forward() * behind;
        // A young bullet gets a shorter streak, so the tail doesn't start behind the gun.
        AddStreak(tip - entity.Forward() * std::min(length, flown), tip, eye);
    }
    mesh.ComputeBounds();
    mesh.Changed();
}

void BulletTracers::AddStreak(Vector3 from, Vector3 to, Vector3 eye) {
    // At right angles to both the streak and the line of sight, so the flat strip turns its broad
    // side to the camera.
    const Vector3 side = Normalized(Cross(to - from, to - eye)) * (width / 2);
    const auto first = uint32_t(mesh.vertices.size());
    mesh.vertices.push_back({from - side, Vector3::Up, {0, 0}, PackColor(tail)});
    mesh.vertices.push_back({to - side, Vector3::Up, {1, 0}, PackColor(head)});
    mesh.vertices.push_back({to + side, Vector3::Up, {1, 1}, PackColor(head)});
    mesh.vertices.push_back({from + side, Vector3::Up, {0, 1}, PackColor(tail)});
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}

const Engine::Mesh* BulletTracers::GetMesh() {
    return mesh.indices.empty() ? nullptr : &mesh;
}

const Engine::Matrix4& BulletTracers::Place() {
    static const Engine::Matrix4 Identity;
    return Identity;
}

void BulletTracers::Sphere(Vector3& center, float& radius) {
    center = mesh.bounds.center;
    radius = Length(mesh.bounds.extents);
}

}  // namespace Stratolance::Match
