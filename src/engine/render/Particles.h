#pragma once

#include <vector>

#include "engine/base/Curve.h"
#include "engine/base/Random.h"
#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

namespace Engine {

/// A range of values, from which each particle gets a random one.
struct Span {
    float low = 0, high = 0;

    constexpr Span() = default;
    constexpr Span(float value) : low(value), high(value) {}
    constexpr Span(float low, float high) : low(low), high(high) {}
    friend bool operator==(const Span&, const Span&) = default;
};
/// JSON form: a number, or [low, high].
template <>
struct JsonForm<Span> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Span& value, JsonReader& reader);
    static Json Write(const Span& value, const JsonWriter& writer);
};

enum class EmitterShape : uint8_t { Point, Sphere, Cone, Box, Mesh };

/// Emits small images that fly and always face the camera, such as smoke, sparks or flames. Simulates nothing in a
/// headless world. Functions with the parameter `withChildren` also control the particle systems below this entity.
class ParticleSystem final : public Renderer {
public:
    // Emission
    /// Particles per second.
    float rate = 10;
    /// Number of particles emitted at once when the system starts.
    int burst = 0;
    /// Seconds until emission ends, unless `looping` is set.
    float duration = 5;
    bool looping = true, playOnEnable = true;
    int maxParticles = 1000;

    // New particles
    EmitterShape shape = EmitterShape::Cone;
    /// Radius of the sphere or of the cone's base; half the side of the box.
    float shapeRadius = 0.1f;
    /// Angle between the cone's axis, which points forward, and its side, in degrees.
    float shapeAngle = 15;
    /// Used by the shape Mesh: particles start on the mesh's surface and fly along its normals.
    Ref<MeshRenderer> shapeMesh;
    /// `life` is in seconds, `startRotation` in degrees.
    Span life = 1, speed = 5, size = 1, startRotation;
    Color startColor;

    // Changes during a particle's life
    Gradient colorOverLife;
    Curve sizeOverLife = Curve::Constant(1);
    /// Degrees per second.
    Span spin;
    float gravity = 0, drag = 0;
    /// Stretches particles along their direction of flight, by the distance that they fly in this many seconds. 0 keeps
    /// them square.
    float stretch = 0;
    /// If true, emitted particles stay behind when the entity moves. If false, they move along with it.
    bool worldSpace = true;

    void Play(bool withChildren = true);
    /// Stops emitting. Existing particles live on.
    void StopEmitting(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Pause(bool withChildren = true);
    /// Removes all particles and starts again.
    void Restart(bool withChildren = true);
    bool Playing() const { return state == State::Playing; }
    bool Paused() const { return state == State::Paused; }
    /// True until the system has stopped and its last particle is gone.
    bool Alive() const { return state != State::Stopped || !particles.empty(); }
    int Count() const { return int(particles.size()); }

    /// Emits particles at once, with the emitter's shape centred on a point in the world.
    void EmitAt(Vector3 position, int count = 1);
    /// With the same seed, the effect always looks the same. 0, the default, picks a random seed at each start.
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
    /// Position of the entity in the previous frame. Valid if `started` is set.
    Vector3 before;
    bool started = false;
    // Frame and camera for which the mesh was last built.
    int builtFor = -1;
    const Camera* builtCamera = nullptr;
};

/// Draws a ribbon behind its moving entity.
class TrailRenderer final : public Renderer {
public:
    /// Seconds until a point of the trail disappears.
    float life = 1;
    float width = 0.5f;
    Curve widthOverLife = Curve::Line(0, 1, 1, 0);
    /// Colours from the entity (0) to the trail's end (1).
    Gradient color;
    /// Distance that the entity must move before the trail gets another point.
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
    /// Oldest first.
    std::vector<Point> points;
    Mesh mesh{"Trail"};
    // Frame and camera for which the mesh was last built.
    int builtFor = -1;
    const Camera* builtCamera = nullptr;
};

}  // namespace Engine
