#pragma once

#include "engine/render/Renderer.h"
#include "match/jets/scene/Companion.h"
#include "match/jets/weapons/Bullets.h"

namespace Stratolance::Match {

/// Draws all flying bullets as streaks of light in one mesh. Place it on the entity with the BulletPool.
class BulletTracers : public Engine::Renderer {
public:
    const Engine::Mesh* GetMesh() override;
    const Engine::Matrix4& Place() override;
    void Sphere(Engine::Vector3& center, float& radius) override;

    void Describe(Engine::Fields& fields) override;
    void OnLateFrame() override;

private:
    void AddStreak(Engine::Vector3 tail, Engine::Vector3 tip, Engine::Vector3 eye);

    Companion<BulletPool> bullets{this};
    float length = 30, width = 0.35f;
    Engine::Color head = Engine::Color::Rgb(0xFFF0B8), tail = Engine::Color::Rgb(0xFF7A1E, 0);
    Engine::Mesh mesh{"Tracers"};
};

}  // namespace Stratolance::Match
