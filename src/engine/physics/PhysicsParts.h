#pragma once

#include "engine/physics/BodySolver.h"
#include "engine/physics/BoundsList.h"
#include "engine/physics/Physics.h"

/// The inside of a world's physics. Only engine/physics includes this.
namespace Engine::Detail {

/// What is kept of a collider that is switched on.
struct Known {
    /// Null while this place is free.
    Collider* collider = nullptr;
    RigidBody* body = nullptr;
    Shape shape;
    Box bounds;
    int layer = -1;
    int slot = -1;
    /// Colliders of one entity form a chain, for they move together.
    int first = -1, next = -1;
    /// Tells one user of this place from the next.
    uint32_t serial = 0;
    bool trigger = false;
    /// Since the last step.
    bool changed = false;
};

struct PhysicsParts {
    PhysicsParts();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void ShapeChanged(Collider& collider) {
        if (moved.empty() || moved.back() != collider.id) moved.push_back(collider.id);
    }
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void BeginMove(RigidBody& body);

    /// Brings the list up to date with the entities that have moved.
    void Sync();
    /// Calls visit(known, hit) for everything on the path that the visitor leaves.
    template <class Visit>
    void Along(Path& path, LayerMask mask, Triggers triggers, Visit visit);
    void Step(float seconds);

    std::vector<Known> known;
    std::vector<RigidBody*> bodies;
    BoundsList layers[32];
    LayerMask usedLayers = 0;
    LayerMask touches[32];
    Vector3 gravity{0, -9.81f, 0};

private:
    struct Contact {
        int a, b;
        float when;
        uint64_t Key() const { return uint64_t(a) << 32 | uint32_t(b); }
    };
    struct Notice {
        Collider *a, *b;
        uint32_t serialA, serialB;
        bool begins;
    };

    static RigidBody* FindBody(const Collider& collider);
    void FindBodies(const Entity& entity);
    void Refresh(int id);
    void MarkChanged(int id);
    void ListContacts(int id, LayerMask still);
    bool Meet(const Known& one, Vector3 way, const Known& other, float& when) const;
    void CompareContacts();
    void SendNotices();

    std::vector<int> free;
    /// Colliders whose entity has moved since the last Sync.
    std::vector<int32_t> moved;
    /// Colliders that are not where they were in the last step.
    std::vector<int> changed, changedAgain;
    std::vector<RigidBody*> moving;
    std::vector<Contact> contacts;
    /// Keys of the pairs in touch, sorted.
    std::vector<uint64_t> touching, touchingNow;
    std::vector<Notice> notices;
    BodySolver solver;
};

template <class Visit>
void PhysicsParts::Along(Path& path, LayerMask mask, Triggers triggers, Visit visit) {
    Sync();
    for (LayerMask left = mask & usedLayers; left; left &= left - 1) {
        layers[std::countr_zero(left)].Along(path, [&](int id) {
            const Known& one = known[size_t(id)];
            PathHit hit;
            if ((triggers == Triggers::Ignore && one.trigger) || !Cast(path, one.shape, hit)) return;
            visit(one, hit);
        });
    }
}

}  // namespace Engine::Detail
