/*
 * Simulates particles and trails once per frame in OnLateFrame, and builds their meshes on demand
 * in GetMesh, because the quads and ribbons must face the camera that is drawing. The playback
 * functions only set the state, the timing and the list of particles, which the next OnLateFrame
 * picks up. Each mesh is kept for one frame and one camera, so another camera in the same frame
 * causes a new build. If the world's graphics device doesn't draw, no particles or trail points
 * are created.
 */
#include "engine/render/Particles.h"

#include "engine/base/Picture.h"
#include "engine/render/Camera.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/RenderScene.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<ParticleSystem, TrailRenderer> registered;

/// Removes all vertices and indices but keeps their memory.
void Reset(Mesh& mesh) {
    mesh.vertices.clear();
    mesh.indices.clear();
}

void AddQuadIndices(Mesh& mesh) {
    // Connects the four newest vertices, so call this right after adding them. With 8 vertices in
    // the mesh, the new indices are 4, 5, 6 and 4, 6, 7.
    auto first = uint32_t(mesh.vertices.size()) - 4;
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.indices.push_back(first + corner);
}

bool Draws(Component& component) {
    return GraphicsDevice::Of(component.GetWorld()).Draws();
}
}  // namespace

void JsonForm<Span>::Read(const Json& json, Span& value, JsonReader& reader) {
    if (json.is_array()) {
        Vector2 both;
        reader.Read(json, both);
        value = {both.x, both.y};
    } else {
        reader.Read(json, value.low);
        value.high = value.low;
    }
}
Json JsonForm<Span>::Write(const Span& value, const JsonWriter& writer) {
    // A range without extent is written as a plain number, which Read turns back into two equal
    // ends.
    if (value.low == value.high) return writer.Write(value.low);
    return {writer.Write(value.low), writer.Write(value.high)};
}

// Playing

template <class Action>
void ParticleSystem::ForAll(bool withChildren, Action action) {
    action(*this);
    if (!withChildren) return;
    // Walks the whole tree below the entity, also through children that have no particle system.
    // The lambda receives itself as a parameter, because it can't refer to itself by name.
    auto visit = [&](auto& self, Entity& entity) -> void {
        for (int i = 0; i < entity.ChildCount(); ++i) {
            Entity& child = entity.Child(i);
            if (auto effect = child.Get<ParticleSystem>()) action(*effect);
            self(self, child);
        }
    };
    visit(visit, Owner());
}

void ParticleSystem::Begin() {
    // Setting the lowest bit keeps a random seed from being 0.
    random.Seed(seed ? seed : GetWorld().Randoms().Next() | 1u);
    time = 0;
    // The burst counts as particles that are already due, so the first Simulate emits it.
    due = float(burst);
    emitting = true;
    started = false;
}

void ParticleSystem::Play(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& one) {
        // A paused system that was still emitting just continues. One that had stopped emitting
        // starts over, but keeps its living particles.
        if (one.state == State::Stopped || !one.emitting) one.Begin();
        one.state = State::Playing;
    });
}

void ParticleSystem::StopEmitting(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& one) {
        one.emitting = false;
        // With particles left, the state stays as it is, and OnLateFrame stops the system once the
        // last one is gone.
        if (one.particles.empty()) one.state = State::Stopped;
    });
}

void ParticleSystem::Clear(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& one) {
        one.particles.clear();
        // Makes GetMesh build again, even within the same frame.
        one.builtFor = -1;
        if (!one.emitting) one.state = State::Stopped;
    });
}

void ParticleSystem::Pause(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& one) {
        if (one.state == State::Playing) one.state = State::Paused;
    });
}

void ParticleSystem::Restart(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& one) {
        one.particles.clear();
        one.Begin();
        one.state = State::Playing;
    });
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    // Children are left out, because their own OnEnable decides whether they play.
    if (playOnEnable) Play(false);
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    particles.clear();
    emitting = false;
    state = State::Stopped;
}

// Simulation

void ParticleSystem::Emit(const Matrix4& from) {
    // When the system is full, the new particle is dropped without notice. Simulate detects this
    // by comparing the count.
    if (int(particles.size()) >= maxParticles) return;
    auto between = [&](Span span) { return random.Range(span.low, span.high); };
    Vector3 position, direction = Vector3::Forward;
    switch (shape) {
        case EmitterShape::Point:
            break;
        case EmitterShape::Sphere:
            position = random.InsideUnitSphere() * shapeRadius;
            direction = Normalized(position);
            break;
        case EmitterShape::Cone: {
            Vector2 disc = random.InsideUnitCircle();
            position = {disc.x * shapeRadius, disc.y * shapeRadius, 0};
            // The tilt grows from the axis to the rim: with an angle of 45°, a particle at the rim
            // flies at 45°, one at half the radius at about 27°. The limit of 89° stays clear of
            // 90°, where the tangent has no finite value.
            float spread = std::tan(Clamp(shapeAngle, 0.0f, 89.0f) * DegreesToRadians);
            direction = Normalized(Vector3{disc.x * spread, disc.y * spread, 1});
            break;
        }
        case EmitterShape::Box:
            position =
                Vector3{random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)} * shapeRadius;
            break;
        case EmitterShape::Mesh:
            // Without a mesh, the particle starts at the emitter's centre and flies forward, as
            // with the shape Point.
            if (const Mesh* surface = shapeMesh ? shapeMesh->mesh.get() : nullptr;
                surface && !surface->indices.empty()) {
                size_t face = size_t(random.Range(0, int(surface->indices.size() / 3))) * 3;
                float a = random.Value(), b = random.Value();
                // Two edges span a parallelogram, and a + b > 1 lies in its outer half. Mirroring
                // brings the point back into the triangle: (0.75, 0.5) becomes (0.25, 0.5).
                if (a + b > 1) a = 1 - a, b = 1 - b;
                auto corner = [&](size_t i) -> const MeshVertex& {
                    return surface->vertices[surface->indices[face + i]];
                };
                const Matrix4& place = shapeMesh->Place();
                Vector3 edge1 = corner(1).position - corner(0).position,
                        edge2 = corner(2).position - corner(0).position;
                // The surface point is known in the world, but `from` is applied to it below and
                // expects the space of this entity. Hence the way back through the inverse.
                Matrix4 back = Inverse(Owner().LocalToWorld());
                position = TransformPoint(back, TransformPoint(place, corner(0).position + edge1 * a + edge2 * b));
                direction = Normalized(TransformDirection(back, TransformDirection(place, corner(0).normal)));
            }
            break;
    }
    position = TransformPoint(from, position);
    // Normalized again, so that the entity's scale doesn't change the speed.
    direction = Normalized(TransformDirection(from, direction));
    // The minimum life lets GetMesh divide by it. Values in braces are evaluated from left to
    // right, so reordering them would change the look of an effect with a fixed seed.
    particles.push_back({position, direction * between(speed), 0, std::max(between(life), 1e-3f), between(size),
                         between(startRotation), between(spin), startColor});
}

void ParticleSystem::EmitAt(Vector3 position, int count) {
    if (!Draws(*this)) return;
    Matrix4 from = Owner().LocalToWorld();
    // Replaces only the translation, so the entity's rotation and scale still apply to the shape.
    from.m[12] = position.x, from.m[13] = position.y, from.m[14] = position.z;
    if (!worldSpace) from = Inverse(Owner().LocalToWorld()) * from;
    // OnLateFrame moves particles only while playing. As `emitting` stays false, the system stops
    // again when they are gone.
    if (state == State::Stopped) state = State::Playing;
    for (int i = 0; i < count; ++i) {
        Emit(from);
    }
}

void ParticleSystem::Simulate(float seconds) {
    Vector3 fall{0, -gravity * seconds, 0};
    // Limited to 0, so that strong drag stops a particle but never reverses it. In 0.1 seconds, a
    // drag of 2 leaves 0.8 of the velocity, and a drag of 20 leaves none.
    float slower = std::max(1 - drag * seconds, 0.0f);
    for (size_t i = 0; i < particles.size();) {
        Particle& one = particles[i];
        one.age += seconds;
        if (one.age >= one.life) {
            // Fills the gap with the last particle. The index stays, because that particle hasn't
            // been updated yet. The particles therefore have no fixed order.
            one = particles.back();
            particles.pop_back();
            continue;
        }
        one.velocity = (one.velocity + fall) * slower;
        one.position += one.velocity * seconds;
        one.rotation += one.spin * seconds;
        ++i;
    }
    // New particles are added after this point, so the loop above doesn't move them a second time.
    if (!emitting) return;
    time += seconds;
    // Spreads new particles over the frame's duration and the entity's path, so that a fast entity leaves no gaps.
    Matrix4 from = worldSpace ? Owner().LocalToWorld() : Matrix4();
    // In the first frame after a start, `before` is out of date, so the path has no length.
    Vector3 now = from.Position(), step = worldSpace && started ? now - before : Vector3::Zero;
    before = now;
    started = true;
    // `due` carries the fraction of a particle over from frame to frame, and `first` is what was
    // missing for the next whole one. With a rate of 10, 0.25 seconds and 0.5 due, `first` is 0.5,
    // `count` 2.5 and `due` becomes 3. The three particles then have 0.8, 0.4 and 0 of the frame
    // left.
    float first = 1 - due, count = rate * seconds;
    due += count;
    for (int i = 0; due >= 1; --due, ++i) {
        // Share of the frame that remains after the particle's birth. For a burst the value is
        // limited to 1, so all its particles start at the beginning of the frame.
        float left = count > 0 ? Clamp01(1 - (first + float(i)) / count) : 1;
        Vector3 at = now - step * left;
        from.m[12] = at.x, from.m[13] = at.y, from.m[14] = at.z;
        size_t known = particles.size();
        Emit(from);
        // If nothing was added, back() would be an older particle, which must not be moved again.
        if (particles.size() == known) continue;
        particles.back().age = left * seconds;
        particles.back().position += particles.back().velocity * (left * seconds);
    }
    if (!looping && time >= duration) emitting = false;
}

void ParticleSystem::OnLateFrame() {
    if (state != State::Playing) return;
    float seconds = GetWorld().Time().Delta();
    // Without drawing, only the clock of an effect that doesn't loop runs, so that it still ends
    // after its duration.
    if (Draws(*this)) {
        Simulate(seconds);
    } else if (emitting && !looping && (time += seconds) >= duration) {
        emitting = false;
    }
    if (!emitting && particles.empty()) state = State::Stopped;
}

// Drawing

const Matrix4& ParticleSystem::Place() {
    static const Matrix4 Identity;
    // Particles in world space already have world positions, so the entity's matrix must not be
    // applied again.
    return worldSpace ? Identity : Owner().LocalToWorld();
}

void ParticleSystem::Sphere(Vector3& center, float& radius) {
    center = {}, radius = 0;
    if (particles.empty()) return;
    Vector3 low = particles[0].position, high = low;
    float largest = 0;
    for (auto& one : particles) {
        Vector3 p = one.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
        largest = std::max(largest, one.size + Length(one.velocity) * stretch);
    }
    // The margin leaves room for the quads around the outermost centres, even if sizeOverLife
    // doubles them. The bounds are in the particles' own space, and the sphere below is their
    // circumscribed one, moved to the world.
    mesh.bounds = {(low + high) * 0.5f, (high - low) * 0.5f + Vector3::One * (largest * 2)};
    const Matrix4& place = Place();
    center = TransformPoint(place, mesh.bounds.center);
    radius = Length(mesh.bounds.extents) * Length(place.Axis(0));
}

const Mesh* ParticleSystem::GetMesh() {
    RenderScene& scene = RenderScene::Of(GetWorld());
    // If no camera is drawing, there is nothing to face, so the mesh is returned as it was last
    // built.
    if (particles.empty() || !scene.drawing) return particles.empty() ? nullptr : &mesh;
    if (builtFor == scene.frame && builtCamera == scene.drawing) return &mesh;
    builtFor = scene.frame;
    builtCamera = scene.drawing;

    Matrix4 toCamera = scene.drawing->View();
    if (!worldSpace) toCamera = toCamera * Owner().LocalToWorld();
    // Leads from the camera to the particles' space, so its axes and position are the camera's
    // right, up and eye there. The axes are normalized because the entity's scale is part of the
    // matrix.
    Matrix4 back = Inverse(toCamera);
    Vector3 right = Normalized(back.Axis(0)), up = Normalized(back.Axis(1)), eye = back.Position();
    Vector3 normal = -Normalized(back.Axis(2));
    Reset(mesh);
    for (auto& one : particles) {
        float share = one.age / one.life;
        float half = one.size * sizeOverLife.At(share) / 2;
        uint32_t color = PackColor(one.color * colorOverLife.At(share));
        Vector3 across, along;
        // A particle that hardly moves has no usable direction, so it is drawn as a square.
        if (stretch > 0 && LengthSquared(one.velocity) > 1e-6f) {
            // Half the length of the streak. At speed 10, stretch 0.1 and size 1, this is 0.5 +
            // 0.5, so the quad is 2 long. `across` is at a right angle to the flight and to the
            // line of sight, which turns the broad side to the camera.
            along = one.velocity * (stretch / 2) + Normalized(one.velocity) * half;
            across = Normalized(Cross(along, one.position - eye)) * half;
        } else {
            float turn = one.rotation * DegreesToRadians, c = std::cos(turn) * half, s = std::sin(turn) * half;
            // Turns the camera's right and up by the particle's rotation within the picture plane.
            across = right * c + up * s;
            along = up * c - right * s;
        }
        mesh.vertices.push_back({one.position - across - along, normal, {0, 0}, color});
        mesh.vertices.push_back({one.position - across + along, normal, {0, 1}, color});
        mesh.vertices.push_back({one.position + across + along, normal, {1, 1}, color});
        mesh.vertices.push_back({one.position + across - along, normal, {1, 0}, color});
        AddQuadIndices(mesh);
    }
    mesh.Changed();
    return &mesh;
}

void ParticleSystem::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("rate", rate)("burst", burst)("duration", duration)("looping", looping)("playOnEnable", playOnEnable)(
        "maxParticles", maxParticles);
    fields("shape", shape)("shapeRadius", shapeRadius)("shapeAngle", shapeAngle)("shapeMesh", shapeMesh);
    fields("life", life)("speed", speed)("size", size)("startRotation", startRotation)("startColor", startColor);
    fields("colorOverLife", colorOverLife)("sizeOverLife", sizeOverLife)("spin", spin)("gravity", gravity)(
        "drag", drag)("stretch", stretch)("worldSpace", worldSpace);
}

// Trails

void TrailRenderer::OnEnable() {
    Renderer::OnEnable();
    // Otherwise, a ribbon would lead from the place where the trail was disabled to the new one.
    Clear();
}

void TrailRenderer::Clear() {
    points.clear();
    builtFor = -1;
}

void TrailRenderer::OnLateFrame() {
    if (!Draws(*this)) return;
    float seconds = GetWorld().Time().Delta();
    for (auto& point : points) point.age += seconds;
    // Keeps the newest expired point, because the ribbon ends between it and the next one.
    size_t old = 0;
    while (old + 1 < points.size() && points[old + 1].age > life) ++old;
    // With a life of 1 and ages of 1.4, 1.2 and 0.9, only the first point is removed.
    points.erase(points.begin(), points.begin() + ptrdiff_t(old));
    // A single expired point has no successor towards which the ribbon could end.
    if (points.size() == 1 && points[0].age > life) points.clear();
    Vector3 here = Owner().Position();
    if (emitting && (points.empty() || Distance(points.back().position, here) >= minDistance))
        points.push_back({here, 0});
}

const Matrix4& TrailRenderer::Place() {
    static const Matrix4 Identity;
    // The points are stored in world space.
    return Identity;
}

void TrailRenderer::Sphere(Vector3& center, float& radius) {
    center = {}, radius = 0;
    if (points.size() < 2) return;
    center = (points.front().position + points.back().position) * 0.5f;
    // A curved trail can reach farther than its ends, so each point counts.
    for (auto& point : points) radius = std::max(radius, Distance(center, point.position));
    radius += width;
}

const Mesh* TrailRenderer::GetMesh() {
    RenderScene& scene = RenderScene::Of(GetWorld());
    if (points.size() < 2 || !scene.drawing) return points.size() < 2 ? nullptr : &mesh;
    if (builtFor == scene.frame && builtCamera == scene.drawing) return &mesh;
    builtFor = scene.frame;
    builtCamera = scene.drawing;

    // Where the trail would be thinner than this many pixels, it is widened and becomes more transparent instead.
    // Otherwise, gaps would appear in it.
    constexpr float FewestPixels = 2.5f;
    const float viewHeight = 2 * std::tan(scene.drawing->fieldOfView * DegreesToRadians / 2);  // at a distance of 1
    // Width per unit of distance that covers this many pixels. With a field of view of 90° and a
    // height of 1000 pixels, it is 2.5 · 2 / 1000 = 0.005, so a trail 100 away is at least 0.5
    // wide.
    const float thinnest = FewestPixels * viewHeight / float(GraphicsDevice::Of(GetWorld()).cameraColor->Height());
    Vector3 eye = Inverse(scene.drawing->View()).Position(), here = Owner().Position();
    Reset(mesh);
    // While emitting, the entity's current position serves as an extra last point. Otherwise, the
    // ribbon would lag behind by up to minDistance.
    size_t count = points.size() + (emitting ? 1 : 0);
    auto position = [&](size_t i) { return i < points.size() ? points[i].position : here; };
    for (size_t i = 0; i < count; ++i) {
        // The direction at a point runs from its predecessor to its successor; at the ends, the
        // point itself replaces the missing neighbour.
        Vector3 at = position(i), along = position(std::min(i + 1, count - 1)) - position(i ? i - 1 : 0);
        float share = Clamp01((i < points.size() ? points[i].age : 0) / std::max(life, 1e-3f));
        float own = width * widthOverLife.At(share), drawn = std::max(own, thinnest * Distance(at, eye));
        Vector3 side = Normalized(Cross(along, at - eye)) * (drawn / 2);
        Color faded = color.At(share);
        // Keeps the overall coverage: a trail of width 0.1 that is drawn 0.5 wide gets a fifth of
        // its opacity.
        if (drawn > own) faded.a *= own / drawn;
        uint32_t tint = PackColor(faded);
        mesh.vertices.push_back({at - side, Vector3::Up, {share, 0}, tint});
        mesh.vertices.push_back({at + side, Vector3::Up, {share, 1}, tint});
        if (i == 0) continue;
        // Each point has two vertices, so the piece from point 1 to point 2 starts at vertex 2 and
        // uses vertices 2 to 5.
        auto first = uint32_t(i) * 2 - 2;
        for (uint32_t corner : {0, 1, 3, 0, 3, 2}) mesh.indices.push_back(first + corner);
    }
    mesh.Changed();
    return &mesh;
}

void TrailRenderer::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields("life", life)("width", width)("widthOverLife", widthOverLife)("color", color)("minDistance", minDistance)(
        "emitting", emitting);
}

}  // namespace Engine
