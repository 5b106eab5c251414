#pragma once

#include "engine/physics/BodySolver.h"
#include "engine/physics/BoundsList.h"
#include "engine/physics/Physics.h"

/// Implementation of Physics. Only engine/physics includes this.
namespace Engine::Detail {

/// Data about an enabled collider. Its index in PhysicsParts::known is the collider's id.
struct Known {
    /// Null if this entry is free for reuse.
    Collider* collider = nullptr;
    RigidBody* body = nullptr;
    Shape shape;
    Box bounds;
    int layer = -1;
    /// Slot in the BoundsList of the layer, or -1 before the first Sync.
    int slot = -1;
    /// Ids of the first and next collider of the same entity, which move together. `next` is -1 at the end of the list.
    int first = -1, next = -1;
    /// Increased when the entry is freed, to recognise whether it was reused for another collider.
    uint32_t serial = 0;
    bool trigger = false;
    /// True if the collider has moved or changed since the last physics step.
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
    /// Records where the body was, so that the next step checks its whole path for triggers.
    void BeginMove(RigidBody& body);

    /// Updates the shapes and bounds of all colliders whose entity has moved since the last call.
    void Sync();
    /// Calls visit(known, hit) for every collider that the path hits. The visitor may shorten path.length to skip
    /// colliders farther away.
    template <class Visit>
    void Along(Path& path, LayerMask mask, Triggers triggers, Visit visit);
    void Step(float seconds);

    std::vector<Known> known;
    std::vector<RigidBody*> bodies;
    /// Bounds of the enabled colliders, by layer.
    BoundsList layers[32];
    LayerMask usedLayers = 0;
    /// For each layer, the layers that it collides with.
    LayerMask touches[32];
    Vector3 gravity{0, -9.81f, 0};

private:
    /// Two colliders, by id, that touched during the step. `when` is the distance that the moving collider had
    /// travelled by then.
    struct Contact {
        int a, b;
        float when;
        uint64_t Key() const { return uint64_t(a) << 32 | uint32_t(b); }
    };
    /// A pending call of OnTriggerEnter or, if `begins` is false, OnTriggerExit.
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

    /// Free entries of `known`.
    std::vector<int> free;
    /// Ids of colliders whose entity or shape has changed since the last Sync.
    std::vector<int32_t> moved;
    /// `changed` contains the ids of colliders that have changed since the last step, `changedAgain` those to check
    /// again in the next step.
    std::vector<int> changed, changedAgain;
    /// Bodies that were moved with MovePosition since the last step.
    std::vector<RigidBody*> moving;
    std::vector<Contact> contacts;
    /// Sorted keys of the pairs that touched in the last step and in this one.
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
