/*
 * Moves the non-kinematic rigid bodies by running them through a Bullet world. The entities and
 * RigidBody fields hold the lasting state: Step writes it into Bullet, advances the world once and
 * reads places and velocities back, so the world can be dropped and rebuilt between steps.
 * Colliders without such a body become obstacles, while a moving body gets a compound of its own
 * colliders when it is first stepped. Both are built from PhysicsParts::known, so Sync must run
 * before them.
 */
#include "engine/physics/BodySolver.h"

#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <btBulletDynamicsCommon.h>

#include "engine/physics/MeshParts.h"
#include "engine/physics/PhysicsParts.h"

namespace Engine::Detail {
namespace {
btTransform PlaceOf(Vector3 position, Quaternion rotation) {
    return btTransform(btQuaternion(rotation.x, rotation.y, rotation.z, rotation.w), ToBullet(position));
}

btTransform PlaceOf(const Shape& shape) {
    const Vector3* axes = shape.axes;
    // The axes are the columns of the rotation, but Bullet takes the numbers row by row. Passing
    // the axes one after another would turn the shape the opposite way.
    btMatrix3x3 turned(axes[0].x, axes[1].x, axes[2].x, axes[0].y, axes[1].y, axes[2].y, axes[0].z, axes[1].z,
                       axes[2].z);
    btTransform place(turned, ToBullet(shape.center));
    if (shape.kind == ShapeKind::Field) {
        // Bullet puts the origin of a height field at the middle of its area and of its height range.
        const HeightField& field = *shape.field;
        Vector2 middle = field.Area().Center();
        // For an area from 0 to 10 by 0 to 20 and heights from 2 to 6 this is (5, 4, 10), which is
        // then scaled and turned like the field itself.
        Vector3 center{middle.x, (field.Lowest() + field.Highest()) / 2, middle.y};
        place.getOrigin() += ToBullet(shape.TurnOut(Scale(center, shape.size)));
    }
    return place;
}

// Hull points, mesh trees and heights are borrowed, not copied, so the mesh or field must outlive
// the shape made here.
std::unique_ptr<btCollisionShape> ShapeOf(const Shape& shape) {
    switch (shape.kind) {
        case ShapeKind::None:
            return std::make_unique<btEmptyShape>();
        case ShapeKind::Sphere:
            return std::make_unique<btSphereShape>(shape.radius);
        case ShapeKind::Capsule:
            // Bullet's height is the length of the core line without the round ends, and size.y is
            // half of that line.
            return std::make_unique<btCapsuleShape>(shape.radius, shape.size.y * 2);
        case ShapeKind::Box:
            return std::make_unique<btBoxShape>(ToBullet(shape.size));
        case ShapeKind::Hull: {
            auto& hull = shape.mesh->Parts().hull;
            return std::make_unique<btConvexPointCloudShape>(const_cast<btVector3*>(hull.data()), int(hull.size()),
                                                             ToBullet(shape.size));
        }
        case ShapeKind::Mesh: {
            auto tree = shape.mesh->Parts().tree.get();
            if (!tree) return std::make_unique<btEmptyShape>();
            return std::make_unique<btScaledBvhTriangleMeshShape>(tree, ToBullet(shape.size));
        }
        case ShapeKind::Field: {
            const HeightField& field = *shape.field;
            auto made = std::make_unique<btHeightfieldTerrainShape>(
                field.SamplesX(), field.SamplesZ(), field.Heights().data(), field.Lowest(), field.Highest(), 1, false);
            // Bullet places the samples 1 apart. 51 samples enclose 50 cells, so an area 100 wide
            // needs a factor of 2.
            Vector3 cell{field.Area().width / float(field.SamplesX() - 1), 1,
                         field.Area().height / float(field.SamplesZ() - 1)};
            made->setLocalScaling(ToBullet(Scale(cell, shape.size)));
            return made;
        }
    }
    return nullptr;
}

// Center and axes are left out, because a collider that only moved needs a new transform but no
// new Bullet shape.
bool SameForm(const Shape& a, const Shape& b) {
    return a.kind == b.kind && a.radius == b.radius && a.size == b.size && a.mesh == b.mesh;
}
}  // namespace

struct BodySolver::Dynamics {
    /// A collider that bodies bump into. It isn't moved by the simulation.
    struct Obstacle {
        Shape shape;
        int layer = -1;
        std::unique_ptr<btCollisionShape> form;
        std::unique_ptr<btCollisionObject> object;
    };
    /// A rigid body that the simulation moves.
    struct Mover {
        RigidBody* body;
        std::vector<std::unique_ptr<btCollisionShape>> forms;
        btCompoundShape form;
        /// Moment of inertia for a mass of 1.
        btVector3 inertia{0.4f, 0.4f, 0.4f};
        std::unique_ptr<btRigidBody> object;
    };

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    /// Indexed like PhysicsParts::known.
    std::vector<Obstacle> obstacles;
    std::vector<std::unique_ptr<Mover>> movers;

    // Obstacles and movers are declared after the world and so destroyed before it. They must
    // leave it first, or it would hold dangling pointers.
    ~Dynamics() {
        while (!movers.empty()) Remove(*movers.back()->body);
        for (Obstacle& obstacle : obstacles) Remove(obstacle);
    }

    void Remove(Obstacle& obstacle) {
        if (obstacle.object) world.removeCollisionObject(obstacle.object.get());
        obstacle = {};
    }
    void Remove(RigidBody& body) {
        auto at = std::find_if(movers.begin(), movers.end(), [&](auto& mover) { return mover->body == &body; });
        if (at == movers.end()) return;
        world.removeRigidBody((*at)->object.get());
        movers.erase(at);
    }
    void UpdateObstacles(const PhysicsParts& parts);
    Mover& MoverOf(RigidBody& body, const PhysicsParts& parts);
};

void BodySolver::Dynamics::UpdateObstacles(const PhysicsParts& parts) {
    obstacles.resize(parts.known.size());
    for (size_t i = 0; i < obstacles.size(); ++i) {
        const Known& known = parts.known[i];
        Obstacle& obstacle = obstacles[i];
        // Triggers stop nothing, and a collider on a non-kinematic body belongs to that body's
        // mover. Colliders on kinematic bodies do count as obstacles.
        if (!known.collider || known.trigger || (known.body && !known.body->Kinematic())) {
            if (obstacle.object) Remove(obstacle);
            continue;
        }
        // A changed layer also requires a new object, because the collision filter is passed only
        // when the object is added.
        if (!obstacle.object || obstacle.layer != known.layer || !SameForm(obstacle.shape, known.shape)) {
            Remove(obstacle);
            obstacle.layer = known.layer;
            obstacle.form = ShapeOf(known.shape);
            obstacle.object = std::make_unique<btCollisionObject>();
            obstacle.object->setCollisionShape(obstacle.form.get());
            obstacle.object->setWorldTransform(PlaceOf(known.shape));
            obstacle.object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
            world.addCollisionObject(obstacle.object.get(), int(MaskOf(known.layer)), int(parts.touches[known.layer]));
        } else if (known.changed) {
            obstacle.object->setWorldTransform(PlaceOf(known.shape));
        }
        obstacle.shape = known.shape;
    }
}

// An existing mover is returned unchanged. Its shape and layer come from the colliders found when
// it was made; gathering them again requires Remove first.
BodySolver::Dynamics::Mover& BodySolver::Dynamics::MoverOf(RigidBody& body, const PhysicsParts& parts) {
    for (auto& mover : movers) {
        if (mover->body == &body) return *mover;
    }
    Mover& mover = *movers.emplace_back(std::make_unique<Mover>());
    mover.body = &body;
    btTransform place = PlaceOf(body.Owner().Position(), body.Owner().Rotation());
    int layer = body.Owner().Layer() & 31;
    for (const Known& known : parts.known) {
        // Relies on the order of ShapeKind: kinds after Hull don't become part of a moving body.
        if (!known.collider || known.body != &body || known.trigger || known.shape.kind > ShapeKind::Hull) continue;
        layer = known.layer;
        mover.forms.push_back(ShapeOf(known.shape));
        mover.form.addChildShape(place.inverseTimes(PlaceOf(known.shape)), mover.forms.back().get());
    }
    if (!mover.forms.empty()) mover.form.calculateLocalInertia(1, mover.inertia);
    btRigidBody::btRigidBodyConstructionInfo info(body.Mass(), nullptr, &mover.form);
    mover.object = std::make_unique<btRigidBody>(info);
    // Step adds gravity itself. The flag must be set before addRigidBody, which would otherwise
    // give the object the world's gravity.
    mover.object->setFlags(BT_DISABLE_WORLD_GRAVITY);
    mover.object->setActivationState(DISABLE_DEACTIVATION);
    world.addRigidBody(mover.object.get(), int(MaskOf(layer)), int(parts.touches[layer]));
    return mover;
}

BodySolver::BodySolver(PhysicsParts& parts) : parts(parts) {}
BodySolver::~BodySolver() = default;

void BodySolver::Forget(RigidBody& body) {
    if (dynamics) dynamics->Remove(body);
}

void BodySolver::Step(float seconds) {
    auto isFree = [](RigidBody* body) { return !body->Kinematic(); };
    if (std::none_of(parts.bodies.begin(), parts.bodies.end(), isFree)) {
        dynamics.reset();
        return;
    }
    if (!dynamics) dynamics = std::make_unique<Dynamics>();
    parts.Sync();
    dynamics->UpdateObstacles(parts);
    for (RigidBody* body : parts.bodies) {
        if (body->Kinematic()) {
            dynamics->Remove(*body);
            continue;
        }
        Dynamics::Mover& mover = dynamics->MoverOf(*body, parts);
        btRigidBody& object = *mover.object;
        auto axes = [&](int first) {
            auto open = [&](int axis) { return body->frozen & axis ? 0.0f : 1.0f; };
            return btVector3(open(first), open(first * 2), open(first * 4));
        };
        object.setMassProps(body->mass, mover.inertia * body->mass);
        object.setLinearFactor(axes(FreezePositionX));
        object.setAngularFactor(axes(FreezeRotationX));
        object.setWorldTransform(PlaceOf(body->Owner().Position(), body->Owner().Rotation()));
        // The result depends on both mass and rotation, so this comes after they are set.
        object.updateInertiaTensor();
        // Gravity is added as a velocity and so doesn't depend on mass: -9.81 over 0.02 s adds
        // about -0.196.
        Vector3 velocity = body->velocity + (body->useGravity ? parts.gravity * seconds : Vector3());
        // Drag can't turn the motion around: with drag 60 and 0.02 s, 1 - 1.2 is negative and
        // becomes 0. Bullet applies the factors to forces and impulses but not to a velocity set
        // here, hence the multiplication.
        object.setLinearVelocity(ToBullet(velocity * std::max(0.0f, 1 - body->drag * seconds)) *
                                 object.getLinearFactor());
        object.setAngularVelocity(ToBullet(body->angularVelocity * std::max(0.0f, 1 - body->angularDrag * seconds)) *
                                  object.getAngularFactor());
        object.applyCentralForce(ToBullet(body->force));
        object.applyTorque(ToBullet(body->torque));
        // Forces act for one step and are gathered anew until the next.
        body->force = body->torque = {};
    }
    // With 0 substeps Bullet advances once by exactly this time, without dividing it into fixed
    // steps or interpolating the result.
    dynamics->world.stepSimulation(seconds, 0);
    for (auto& mover : dynamics->movers) {
        const btTransform& place = mover->object->getWorldTransform();
        btQuaternion turn = place.getRotation();
        mover->body->velocity = FromBullet(mover->object->getLinearVelocity());
        mover->body->angularVelocity = FromBullet(mover->object->getAngularVelocity());
        mover->body->Owner().SetPlace(FromBullet(place.getOrigin()), {turn.x(), turn.y(), turn.z(), turn.w()});
    }
}

}  // namespace Engine::Detail
