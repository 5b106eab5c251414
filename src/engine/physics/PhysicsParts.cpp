/*
 * Keeps a record of each enabled collider, sorts their bounds into layers and works out which
 * trigger contacts begin and end. Changes queue ids in `moved`; Sync turns these into new shapes
 * and bounds and passes the ids on to `changed`, which the next step uses up. A step runs the
 * solver before Sync so that contacts are found at the final positions. It calls listeners last,
 * when its own lists are settled, because they may move or disable anything.
 */
#include "engine/physics/PhysicsParts.h"

#include <bit>

namespace Engine::Detail {

PhysicsParts::PhysicsParts() : solver(*this) {
    std::fill(std::begin(touches), std::end(touches), AllLayers);
}

// Registration of colliders and bodies

RigidBody* PhysicsParts::FindBody(const Collider& collider) {
    // The search starts at the collider's own entity, so the nearest active body wins over one
    // farther up.
    for (const Entity* at = &collider.Owner(); at; at = at->Parent()) {
        for (auto& component : at->Components()) {
            auto body = dynamic_cast<RigidBody*>(component.get());
            if (body && body->IsActiveAndEnabled()) return body;
        }
    }
    return nullptr;
}

void PhysicsParts::Add(Collider& collider) {
    int id = int(known.size());
    if (free.empty()) {
        known.emplace_back();
    } else {
        id = free.back();
        free.pop_back();
    }
    // A reused entry keeps its serial. It may also keep its changed flag, in which case its id is
    // already waiting in `changed`.
    Known& one = known[size_t(id)];
    one.collider = &collider;
    one.body = FindBody(collider);
    one.first = id;
    one.next = -1;
    // Links the collider in behind the first registered one on the entity. If that is 4 in the
    // list 4, 7 and the new id is 9, the list becomes 4, 9, 7. The new collider's own id must
    // still be negative here, or it would find itself.
    for (auto& component : collider.Owner().Components()) {
        auto sibling = dynamic_cast<Collider*>(component.get());
        if (!sibling || sibling->id < 0) continue;
        Known& before = known[size_t(sibling->id)];
        one.first = before.first;
        one.next = std::exchange(before.next, id);
        break;
    }
    collider.id = id;
    moved.push_back(id);
}

void PhysicsParts::Remove(Collider& collider) {
    int id = std::exchange(collider.id, -1);
    Known& one = known[size_t(id)];
    if (one.slot >= 0) {
        BoundsList& layer = layers[one.layer];
        // Remove returns the id of the entry that now occupies the freed slot, and that collider's
        // record must follow it.
        known[size_t(layer.Remove(one.slot))].slot = one.slot;
        if (layer.Empty()) usedLayers &= ~MaskOf(one.layer);
        one.slot = -1;
    }
    // These pairs vanish without an OnTriggerExit. Erasing keeps the rest sorted, which the binary
    // search in CompareContacts needs.
    std::erase_if(touching, [&](uint64_t key) { return int(key >> 32) == id || int(uint32_t(key)) == id; });

    if (one.first != id) {
        int before = one.first;
        while (known[size_t(before)].next != id) before = known[size_t(before)].next;
        known[size_t(before)].next = one.next;
    } else if (one.next >= 0) {
        // The next collider becomes the head of the list. It is queued because the entity is still
        // watched under the removed id, and Sync registers the new one.
        for (int at = one.next; at >= 0; at = known[size_t(at)].next) known[size_t(at)].first = one.next;
        moved.push_back(one.next);
    } else {
        collider.Owner().WatchPlace(nullptr);
    }
    one.collider = nullptr;
    // Pending notices for the removed collider carry the old serial and are dropped in
    // SendNotices.
    ++one.serial;
    free.push_back(id);
}

void PhysicsParts::Add(RigidBody& body) {
    body.index = int32_t(bodies.size());
    bodies.push_back(&body);
    FindBodies(body.Owner());
}

void PhysicsParts::Remove(RigidBody& body) {
    solver.Forget(body);
    if (std::exchange(body.moving, false)) std::erase(moving, &body);
    // The last body takes over the freed index. The removed body's index is cleared only
    // afterwards, since it may be the last one itself.
    bodies.back()->index = body.index;
    bodies[size_t(body.index)] = bodies.back();
    bodies.pop_back();
    body.index = -1;
    FindBodies(body.Owner());
}

// Looks up the body again for all registered colliders on the entity and below. They count as
// changed because contacts depend on the body: colliders that share one report none with each
// other.
void PhysicsParts::FindBodies(const Entity& entity) {
    for (auto& component : entity.Components()) {
        auto collider = dynamic_cast<Collider*>(component.get());
        if (!collider || collider->id < 0) continue;
        known[size_t(collider->id)].body = FindBody(*collider);
        MarkChanged(collider->id);
    }
    for (int i = 0; i < entity.ChildCount(); ++i) FindBodies(entity.Child(i));
}

void PhysicsParts::BeginMove(RigidBody& body) {
    // Only the first move in a step records the start. Moves from 0 to 5 and then to 9 are checked
    // as one path from 0 to 9.
    if (body.index < 0 || body.moving) return;
    body.moving = true;
    body.movedFrom = body.Owner().Position();
    moving.push_back(&body);
}

// Positions

void PhysicsParts::Sync() {
    for (size_t i = 0; i < moved.size(); ++i) {
        int id = moved[i];
        // The collider may have been removed after its id was queued.
        if (!known[size_t(id)].collider) continue;
        // An entity is watched under the id of its first collider only, so that one id has to
        // refresh the whole list.
        int first = known[size_t(id)].first;
        for (int at = first; at >= 0; at = known[size_t(at)].next) Refresh(at);
        known[size_t(first)].collider->Owner().WatchPlace(&moved, first);
    }
    moved.clear();
}

void PhysicsParts::Refresh(int id) {
    Known& one = known[size_t(id)];
    one.shape = one.collider->MakeShape();
    one.bounds = one.shape.Bounds();
    one.trigger = one.collider->Trigger();
    MarkChanged(id);

    int layer = one.collider->Owner().Layer() & 31;
    if (one.slot >= 0 && layer == one.layer) return layers[layer].Set(one.slot, one.bounds);
    if (one.slot >= 0) {
        known[size_t(layers[one.layer].Remove(one.slot))].slot = one.slot;
        if (layers[one.layer].Empty()) usedLayers &= ~MaskOf(one.layer);
    }
    one.layer = layer;
    one.slot = layers[layer].Add(one.bounds, id);
    usedLayers |= MaskOf(layer);
}

void PhysicsParts::MarkChanged(int id) {
    // The flag ensures that an id is listed only once, however often the collider changes between
    // steps.
    if (std::exchange(known[size_t(id)].changed, true)) return;
    changed.push_back(id);
}

// Steps

void PhysicsParts::Step(float seconds) {
    solver.Step(seconds);
    Sync();
    contacts.clear();
    changedAgain.clear();
    // If every collider of a layer moves, as with bullets, these find their contacts with other layers by themselves.
    // Colliders that didn't move with MovePosition can then skip the layer.
    int movers[32] = {};
    for (int id : changed) {
        const Known& one = known[size_t(id)];
        if (one.collider && one.body && one.body->moving) ++movers[one.layer];
    }
    LayerMask still = 0;
    for (int layer = 0; layer < 32; ++layer) {
        // A layer with 3 of 5 colliders moving stays in the mask. With 5 of 5 it drops out, as
        // does an empty layer.
        if (movers[layer] < layers[layer].Count()) still |= MaskOf(layer);
    }
    for (int id : changed) {
        if (known[size_t(id)].collider) ListContacts(id, still);
    }
    CompareContacts();
    // Cleared before the listeners run, so that a MovePosition in a listener starts a new path for
    // the next step.
    for (RigidBody* body : moving) body->moving = false;
    moving.clear();
    SendNotices();
}

void PhysicsParts::ListContacts(int id, LayerMask still) {
    const Known& one = known[size_t(id)];
    bool onTheMove = one.body && one.body->moving;
    Vector3 way = onTheMove ? one.body->Owner().Position() - one.body->movedFrom : Vector3();
    Box bounds = one.bounds;
    // Extends the box back to the start of the path. After a move from 0 to 10, bounds of 9 to 11
    // grow to -1 to 11.
    if (onTheMove) bounds.Include({bounds.low - way, bounds.high - way});
    size_t begin = contacts.size();
    for (LayerMask left = touches[one.layer] & (onTheMove ? usedLayers : still); left; left &= left - 1) {
        layers[std::countr_zero(left)].Within(bounds, [&](int otherId) {
            const Known& other = known[size_t(otherId)];
            // The body check also drops the collider itself and pairs in which neither collider
            // has a body, as null equals null.
            if (!(one.trigger || other.trigger) || one.body == other.body) return;
            // If both colliders have changed, only one of them may report the pair. A collider that travelled a path
            // takes precedence.
            bool otherMoves = other.body && other.body->moving;
            if (other.changed && (otherMoves != onTheMove ? otherMoves : otherId < id)) return;
            if (!MayTouch(bounds, other.shape)) return;
            float when = 0;
            if (!Meet(one, way, other, when)) return;
            // Ordering the ids gives a pair the same key whichever collider reports it.
            contacts.push_back({std::min(id, otherId), std::max(id, otherId), when});
        });
    }
    if (!onTheMove || contacts.size() == begin) return;
    // Sorts only this collider's contacts, so that its triggers are reported in the order it
    // reached them. Keys break ties to keep the order stable between runs.
    std::sort(contacts.begin() + ptrdiff_t(begin), contacts.end(), [](const Contact& a, const Contact& b) {
        return a.when != b.when ? a.when < b.when : a.Key() < b.Key();
    });
    // The collider may already have left what it touched on its way, so the next step must check it again.
    changedAgain.push_back(id);
}

// Sweeps the shape from where it was to where it is now. A contact that exists at the start isn't
// a hit for the sweep, so Touch checks for it and `when` stays 0. The early return for a zero
// length also avoids a division by zero.
bool PhysicsParts::Meet(const Known& one, Vector3 way, const Known& other, float& when) const {
    float length = Length(way);
    if (length == 0) return Touch(one.shape, other.shape);
    Shape before = one.shape;
    before.center = before.center - way;
    PathHit hit;
    if (!Sweep(before, way / length, length, other.shape, hit)) return Touch(before, other.shape);
    when = hit.distance;
    return true;
}

void PhysicsParts::CompareContacts() {
    notices.clear();
    auto note = [&](int a, int b, bool begins) {
        const Known &one = known[size_t(a)], &other = known[size_t(b)];
        notices.push_back({one.collider, other.collider, one.serial, other.serial, begins});
    };
    touchingNow.clear();
    for (auto& contact : contacts) touchingNow.push_back(contact.Key());
    std::sort(touchingNow.begin(), touchingNow.end());
    // Only this front part is sorted while the loop below appends more keys, so the searches must
    // end here.
    size_t found = touchingNow.size();
    for (uint64_t key : touching) {
        int a = int(key >> 32), b = int(uint32_t(key));
        // Neither collider was checked in this step, so the pair still touches. Had one changed, a
        // pair that isn't among the new contacts would have ended.
        if (!known[size_t(a)].changed && !known[size_t(b)].changed) {
            touchingNow.push_back(key);
        } else if (!std::binary_search(touchingNow.begin(), touchingNow.begin() + ptrdiff_t(found), key)) {
            note(a, b, false);
        }
    }
    // Goes through `contacts` rather than the sorted keys to keep the order along the path.
    // `touching` must still hold the last step's pairs here.
    for (auto& contact : contacts) {
        if (!std::binary_search(touching.begin(), touching.end(), contact.Key())) note(contact.a, contact.b, true);
    }
    std::sort(touchingNow.begin(), touchingNow.end());
    std::swap(touching, touchingNow);

    for (int id : changed) known[size_t(id)].changed = false;
    changed.clear();
    // The flags must be cleared first, or MarkChanged would ignore these ids.
    for (int id : changedAgain) MarkChanged(id);
}

namespace {
void Tell(const Entity& entity, Collider& other, bool begins) {
    // The size is read anew each time because a listener may add or remove components.
    for (size_t i = 0; i < entity.Components().size(); ++i) {
        Component& component = *entity.Components()[i];
        auto listener = component.IsActiveAndEnabled() ? dynamic_cast<TriggerListener*>(&component) : nullptr;
        if (!listener) continue;
        // An exception from one listener is logged and doesn't keep the others from being told.
        try {
            begins ? listener->OnTriggerEnter(other) : listener->OnTriggerExit(other);
        } catch (...) {
            LogCurrentException("in a trigger contact of " + component.Type().name);
        }
    }
}
}  // namespace

void PhysicsParts::SendNotices() {
    // A listener may disable colliders and enable others that reuse their ids, so each notice checks the serials.
    for (size_t i = 0; i < notices.size(); ++i) {
        Notice notice = notices[i];
        auto there = [&](Collider* collider, uint32_t serial) {
            return collider->id >= 0 && known[size_t(collider->id)].serial == serial;
        };
        if (!there(notice.a, notice.serialA) || !there(notice.b, notice.serialB)) continue;
        // Each side is told on the collider's entity and on its body's entity. If these are the
        // same, the listeners there are called only once.
        const RigidBody *bodyA = notice.a->Body(), *bodyB = notice.b->Body();
        Tell(notice.a->Owner(), *notice.b, notice.begins);
        if (bodyA && &bodyA->Owner() != &notice.a->Owner()) Tell(bodyA->Owner(), *notice.b, notice.begins);
        Tell(notice.b->Owner(), *notice.a, notice.begins);
        if (bodyB && &bodyB->Owner() != &notice.b->Owner()) Tell(bodyB->Owner(), *notice.a, notice.begins);
    }
}

}  // namespace Engine::Detail
