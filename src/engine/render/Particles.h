#pragma once

#include <vector>

#include "engine/base/Curve.h"
#include "engine/base/Random.h"
#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

namespace Engine {

/// Each particle draws a value between the two.
struct Span {
    float low = 0, high = 0;

    constexpr Span() = default;
    constexpr Span(float value) : low(value), high(value) {}
    constexpr Span(float low, float high) : low(low), high(high) {}
    friend bool operator==(const Span&, const Span&) = default;
};
/// One number, or [low, high].
template <>
struct JsonForm<Span> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Span& value, JsonReader& reader);
    static Json Write(const Span& value, const JsonWriter& writer);
};

enum class EmitterShape : uint8_t { Point, Sphere, Cone, Box, Mesh };

/// Many small pictures that fly: smoke, sparks, flames, streaks. Each turns towards the camera. Costs nothing in a
/// world that draws nothing. Calls reach the effects below it too, unless they say otherwise.
class ParticleSystem final : public Renderer {
public:
    // Emission
    /// Particles a second, and how many come at once when it starts to play.
    float rate = 10;
    int burst = 0;
    float duration = 5;
    bool looping = true, playOnEnable = true;
    int maxParticles = 1000;

    // Birth
    EmitterShape shape = EmitterShape::Cone;
    /// Of the sphere, or of the cone's opening; half the side of the box.
    float shapeRadius = 0.1f;
    /// Half the opening of the cone around forward, in degrees.
    float shapeAngle = 15;
    /// For the shape Mesh: particles begin on its surface and leave along its normals.
    Ref<MeshRenderer> shapeMesh;
    Span life = 1, speed = 5, size = 1, startRotation;
    Color startColor;

    // Life
    Gradient colorOverLife;
    Curve sizeOverLife = Curve::Constant(1);
    /// Degrees a second.
    Span spin;
    float gravity = 0, drag = 0;
    /// Length along the flight, in seconds of flight; 0 keeps them square.
    float stretch = 0;
    /// They stay where they were left, instead of moving along with the entity.
    bool worldSpace = true;

    void Play(bool withChildren = true);
    /// Those that fly live on.
    void StopEmitting(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Pause(bool withChildren = true);
    /// From the beginning, without any left over.
    void Restart(bool withChildren = true);
    bool Playing() const { return state == State::Playing; }
    bool Paused() const { return state == State::Paused; }
    /// Emits, or has particles that fly.
    bool Alive() const { return state != State::Stopped || !particles.empty(); }
    int Count() const { return int(particles.size()); }

    /// Emits at once, its shape set around a point of the world.
    void EmitAt(Vector3 position, int count = 1);
    /// The same seed gives the same flight. 0, as at first, draws a new one at each start.
    void SetSeed(uint32_t value) { seed = value; }

    const Mesh* GetMesh() override;
    const Matrix4& Place() override;
    void Sphere(Vector3& center, float& radius) override;
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    enum class State : uint8_t { Stopped, Playing, Paused };
    struct Particle {
        Vector3 position, velocity;
        float age, life, size, rotation, spin;
        Color color;
    };
    template <class Action>
    void ForAll(bool withChildren, Action action);
    void Begin();
    void Simulate(float seconds);
    void Emit(const Matrix4& from);
    void Build();

    std::vector<Particle> particles;
    Mesh mesh{"Particles"};
    Random random;
    uint32_t seed = 0;
    State state = State::Stopped;
    bool emitting = false;
    float time = 0, due = 0;
    /// Where the entity was one frame ago.
    Vector3 before;
    bool started = false;
    // The frame and the camera that the mesh was built for.
    int builtFor = -1;
    const Camera* builtCamera = nullptr;
};

/// Draws a ribbon along the way that its entity takes.
class TrailRenderer final : public Renderer {
public:
    /// Seconds until a place on the way has faded.
    float life = 1;
    float width = 0.5f;
    Curve widthOverLife = Curve::Line(0, 1, 1, 0);
    /// From the entity to the end.
    Gradient color;
    float minDistance = 0.5f;
    bool emitting = true;

    void Clear();

    const Mesh* GetMesh() override;
    const Matrix4& Place() override;
    void Sphere(Vector3& center, float& radius) override;
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnLateFrame() override;

private:
    struct Point {
        Vector3 position;
        float age;
    };
    /// From the oldest to the newest.
    std::vector<Point> points;
    Mesh mesh{"Trail"};
    // The frame and the camera that the mesh was built for.
    int builtFor = -1;
    const Camera* builtCamera = nullptr;
};

}  // namespace Engine
