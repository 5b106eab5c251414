/*
 * Implements the entity tree: ownership, activity, transforms, messages, copying and destruction.
 * Joining the tree or changing parents goes through ComponentAccess::Insert, preceded by Detach if
 * the entity already has a place, so that parent, scene, owning list, transform and activity are
 * updated in one fixed order. Changes to the local transform mark the subtree as outdated through
 * PlaceChanged, and LocalToWorld recomputes a matrix when it is read. UpdateActivity passes
 * activity down from parents to children. Destruction disables first, then runs OnDestroy, ends
 * the objects' lives and hands the memory to the world's list of dead entities.
 */
#include "engine/world/Entity.h"

#include "engine/world/Parts.h"

namespace Engine {

using Detail::ComponentAccess;

// Starts inactive and in no list of siblings. Insert gives it an owner and then activates it,
// unless its parent is inactive.
Entity::Entity(Key, std::string name, Scene& scene) : name(std::move(name)), scene(&scene) {}
Entity::~Entity() = default;

Entity& Entity::Create(std::string name, Entity* parent) {
    Scene& scene = parent ? *parent->scene : World::Current().GetScenes().Active();
    return ComponentAccess::Insert(std::make_unique<Entity>(Key(), std::move(name), scene), scene, parent);
}

Entity& Entity::Create(std::string name, Scene& scene) {
    return ComponentAccess::Insert(std::make_unique<Entity>(Key(), std::move(name), scene), scene, nullptr);
}

World& Entity::GetWorld() const {
    return scene->GetWorld();
}

void Entity::SetLayer(int value, bool withChildren) {
    // Tells the watcher only if this entity's own layer changes. The children are visited even if
    // it doesn't, since theirs may differ.
    if (layer != value) ReportPlace();
    layer = value;
    if (!withChildren) return;
    for (auto& child : children) child->SetLayer(value, true);
}

void Entity::SetParent(Entity* value, bool keepWorldPlace) {
    if (value == parent) return;
    // A loop of parents would own itself and would make every walk up the tree endless.
    if (value && (value == this || value->IsChildOf(*this))) {
        Log(LogLevel::Error, Path() + " can't become a child of its own descendant");
        return;
    }
    Vector3 position, scale;
    Quaternion rotation;
    // The world values must be read before Insert changes the parent, since they are computed
    // through it.
    if (keepWorldPlace) {
        position = Position();
        rotation = Rotation();
        scale = LossyScale();
    }
    Scene& target = value ? *value->scene : *scene;
    // Activity isn't updated between the two calls, so a move from one active parent to another
    // runs neither OnDisable nor OnEnable.
    ComponentAccess::Insert(ComponentAccess::Detach(*this), target, value);
    if (keepWorldPlace) {
        SetPlace(position, rotation);
        Vector3 above = parent ? parent->LossyScale() : Vector3::One;
        // A world scale of 2 under a parent scaled by 4 becomes a local scale of 0.5. Under a
        // parent scaled by 0, no local scale could restore the old one, so the world value is used
        // as it is.
        auto ratio = [](float own, float parents) { return parents == 0 ? own : own / parents; };
        SetLocalScale({ratio(scale.x, above.x), ratio(scale.y, above.y), ratio(scale.z, above.z)});
    }
}

int Entity::SiblingIndex() const {
    auto& siblings = ComponentAccess::Siblings(const_cast<Entity&>(*this));
    for (size_t i = 0; i < siblings.size(); ++i) {
        if (siblings[i].get() == this) return int(i);
    }
    return -1;
}

void Entity::SetSiblingIndex(int index) {
    auto& siblings = ComponentAccess::Siblings(*this);
    // The clamp lets callers pass INT32_MAX for the last place, as SetAsLastSibling does.
    int from = SiblingIndex(), to = Clamp(index, 0, int(siblings.size()) - 1);
    if (from == to) return;
    // Shifts the entities in between by one place and keeps their order. With A B C D, moving
    // index 1 to 3 gives A C D B; the next line moves index 3 to 1 and gives A D B C.
    if (from < to) std::rotate(siblings.begin() + from, siblings.begin() + from + 1, siblings.begin() + to + 1);
    if (from > to) std::rotate(siblings.begin() + to, siblings.begin() + from, siblings.begin() + from + 1);
    ComponentAccess::CallHook(parent, &Component::OnChildrenChanged);
}

Entity* Entity::Find(std::string_view path) const {
    // Ends the recursion: "Panel/Title" looks for "Title" in a child called "Panel", then for an
    // empty path in "Title", which returns itself.
    if (path.empty()) return const_cast<Entity*>(this);
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    for (auto& child : children) {
        if (child->name != first) continue;
        // Siblings may share a name, so if this one doesn't contain the rest of the path, the
        // search goes on with the next.
        if (Entity* found = child->Find(rest)) return found;
    }
    return nullptr;
}

bool Entity::IsChildOf(const Entity& ancestor) const {
    for (const Entity* at = parent; at; at = at->parent) {
        if (at == &ancestor) return true;
    }
    return false;
}

std::string Entity::Path() const {
    return parent ? parent->Path() + "/" + name : name;
}

void Entity::SetActive(bool value) {
    if (activeSelf == value) return;
    activeSelf = value;
    // Changes nothing under an inactive parent, but the parent's OnChildrenChanged below still
    // runs, because activeSelf has changed.
    ComponentAccess::UpdateActivity(*this);
    ComponentAccess::CallHook(parent, &Component::OnChildrenChanged);
}

Component& Entity::AddComponent(const ComponentType& type) {
    return ComponentAccess::Attach(*this, type.make(), type);
}

void Entity::SendMessage(std::string_view message, const Json& argument, bool withChildren) {
    // Loops by index, because OnMessage may add components, which can move the vector's storage
    // and invalidate iterators.
    for (size_t i = 0; i < components.size(); ++i) {
        Component& component = *components[i];
        try {
            component.OnMessage(message, argument);
        } catch (...) {
            LogCurrentException("in message " + std::string(message) + " to " + component.Type().name);
        }
    }
    if (!withChildren) return;
    for (size_t i = 0; i < children.size(); ++i) children[i]->SendMessage(message, argument, true);
}

void Entity::Destroy() {
    // Only queues the entity. IsEnding stays false until ComponentAccess::Destroy runs for it or
    // an ancestor.
    ComponentAccess::Parts(GetWorld()).dyingEntities.push_back(this);
}
void Entity::DestroyNow() {
    ComponentAccess::Destroy(*this);
}
void Entity::Destroy(Component& component) {
    ComponentAccess::Parts(component.GetWorld()).dyingComponents.push_back(&component);
}
void Entity::DestroyNow(Component& component) {
    ComponentAccess::Destroy(component);
}
bool Entity::IsEnding() const {
    // While the hooks run, only the entity on which destruction began is marked; EndLives marks
    // its descendants later. Hence the look at the ancestors.
    return destroyed || (parent && parent->IsEnding());
}

void Entity::SetLocalPosition(Vector3 value) {
    localPosition = value;
    ComponentAccess::PlaceChanged(*this);
}

void Entity::SetLocalRotation(Quaternion value) {
    localRotation = value;
    ComponentAccess::PlaceChanged(*this);
}

void Entity::SetLocalScale(Vector3 value) {
    localScale = value;
    ComponentAccess::PlaceChanged(*this);
}

Quaternion Entity::Rotation() const {
    Quaternion rotation = localRotation;
    // Multiplies each ancestor's rotation from the left, which leaves scales out of the result,
    // unlike taking the rotation from LocalToWorld.
    for (const Entity* at = parent; at; at = at->parent) rotation = at->localRotation * rotation;
    return rotation;
}

void Entity::SetPosition(Vector3 value) {
    SetLocalPosition(parent ? parent->InverseTransformPoint(value) : value);
}

void Entity::SetRotation(Quaternion value) {
    // World rotation is the parent's times the local one, so the parent's inverse gives the local
    // one. Normalizing removes the rounding errors of the product.
    SetLocalRotation(parent ? Normalized(Inverse(parent->Rotation()) * value) : value);
}

void Entity::SetPlace(Vector3 position, Quaternion rotation) {
    // Written directly, because SetPosition calls PlaceChanged anyway and covers both changes.
    localRotation = parent ? Normalized(Inverse(parent->Rotation()) * rotation) : rotation;
    SetPosition(position);
}

Vector3 Entity::LossyScale() const {
    Vector3 scale = localScale;
    for (const Entity* at = parent; at; at = at->parent) scale = Scale(scale, at->localScale);
    return scale;
}

const Matrix4& Entity::LocalToWorld() const {
    if (placeDirty) {
        localToWorld = Matrix4::Transform(localPosition, localRotation, localScale);
        // Reading the parent first also brings all ancestors up to date. So an up-to-date entity
        // never has an outdated ancestor, which PlaceChanged relies on when it stops early.
        if (parent) localToWorld = parent->LocalToWorld() * localToWorld;
        placeDirty = false;
    }
    return localToWorld;
}

Vector3 Entity::InverseTransformPoint(Vector3 world) const {
    return Engine::TransformPoint(Engine::Inverse(LocalToWorld()), world);
}

void Entity::LookAt(Vector3 target, Vector3 up) {
    SetRotation(Quaternion::LookRotation(target - Position(), up));
}

// Copies

namespace {
/// The fields of a component in the order of Describe, so that those of two components can be compared by index.
class FieldList final : public Fields {
public:
    explicit FieldList(Component& component) { component.Describe(*this); }
    struct Field {
        void* value;
        const ValueType* type;
    };
    std::vector<Field> all;

protected:
    void Visit(const char*, void* value, const ValueType& type) override { all.push_back({value, &type}); }
};

/// Maps each original object to its copy.
using CopiedObjects = std::unordered_map<const Object*, Object*>;

/// Changes references to original objects into references to their copies.
class ReferenceMover final : public Fields {
public:
    explicit ReferenceMover(const CopiedObjects& copies) : copies(copies) {}

    void Move(void* value, const ValueType& type) {
        if (type.reference) {
            // References to null or to objects outside the copied tree aren't in the map and stay
            // as they are. A reference to a copied child is moved to the child's copy.
            auto copy = copies.find(type.reference->get(value));
            if (copy != copies.end()) type.reference->assign(value, copy->second);
        } else if (type.describe) {
            type.describe(value, *this);
        } else if (type.each) {
            // Elements go through Move again, so references nested in lists or described
            // structures are found too.
            type.each(value, [this](void* element, const ValueType& elementType) { Move(element, elementType); });
        }
    }

protected:
    void Visit(const char*, void* value, const ValueType& type) override { Move(value, type); }

private:
    const CopiedObjects& copies;
};

void CopyTree(const Entity& from, Entity& to, CopiedObjects& copies) {
    copies[&from] = &to;
    to.SetLayer(from.Layer());
    to.SetLocalPosition(from.LocalPosition());
    to.SetLocalRotation(from.LocalRotation());
    to.SetLocalScale(from.LocalScale());
    for (auto& component : from.Components()) copies[component.get()] = &to.AddCopy(*component);
    for (int i = 0; i < from.ChildCount(); ++i) {
        Entity& child = Entity::Create(from.Child(i).Name(), &to);
        // Create makes the child active in itself, but the root of the copy is still inactive, so
        // no hook for enabling runs here.
        child.SetActive(from.Child(i).ActiveSelf());
        CopyTree(from.Child(i), child, copies);
    }
}
}  // namespace

Component& Entity::AddCopy(const Component& original) {
    Component& copy = AddComponent(original.Type());
    copy.SetEnabled(original.Enabled());
    // The const_cast is safe: Describe only visits the fields.
    FieldList source(const_cast<Component&>(original)), target(copy);
    // Both lists come from the same Describe, so equal indexes mean the same field. The second
    // bound matters if Describe visits fewer fields in the new component than in the original.
    for (size_t i = 0; i < source.all.size() && i < target.all.size(); ++i) {
        if (source.all[i].type->copy) source.all[i].type->copy(target.all[i].value, source.all[i].value);
    }
    return copy;
}

Entity& Entity::Clone(Entity* newParent) const {
    Scene& target = newParent ? *newParent->scene : World::Current().GetScenes().Active();
    auto made = std::make_unique<Entity>(Key(), name, target);
    // Keeps the whole copy inactive until its fields and references are complete, so that OnCreate
    // and OnEnable don't see half-copied values. SetActive at the end starts them if the
    // original's own switch is on.
    made->activeSelf = false;
    Entity& copy = ComponentAccess::Insert(std::move(made), target, newParent);
    CopiedObjects copies;
    CopyTree(*this, copy, copies);
    ReferenceMover mover(copies);
    for (auto& [from, to] : copies) {
        // The map also holds the entities, which the cast skips.
        if (auto component = dynamic_cast<Component*>(to)) component->Describe(mover);
    }
    copy.SetActive(activeSelf);
    return copy;
}

namespace Detail {
namespace {

/// Visits all elements, even if a visit adds or removes some. Starts again from the beginning then, so a visit must do
/// no harm when it is repeated. Stops when a visit returns false.
template <class List, class Visit>
void VisitAll(List& list, Visit visit) {
    for (size_t i = 0; i < list.size();) {
        auto one = list[i].get();
        if (!visit(*one)) return;
        // If the visit to B in A B C removes A, index 1 now holds C, so the loop restarts at 0. If
        // it appends D, B is still in place and the loop reaches D normally.
        i = i < list.size() && list[i].get() == one ? i + 1 : 0;
    }
}

}  // namespace

std::vector<std::unique_ptr<Entity>>& ComponentAccess::Siblings(Entity& entity) {
    return entity.parent ? entity.parent->children : entity.scene->roots;
}

// The entity must be in the list that its parent or scene indicates. Its parent pointer stays
// unchanged, so the caller must insert it elsewhere or dispose of it.
std::unique_ptr<Entity> ComponentAccess::Detach(Entity& entity) {
    auto& siblings = Siblings(entity);
    auto at = std::find_if(siblings.begin(), siblings.end(), [&](auto& one) { return one.get() == &entity; });
    std::unique_ptr<Entity> owned = std::move(*at);
    siblings.erase(at);
    CallHook(entity.parent, &Component::OnChildrenChanged);
    return owned;
}

Entity& ComponentAccess::Insert(std::unique_ptr<Entity> entity, Scene& scene, Entity* parent) {
    Entity& inserted = *entity;
    inserted.parent = parent;
    if (inserted.scene != &scene) SetScene(inserted, scene);
    (parent ? parent->children : scene.roots).push_back(std::move(entity));
    PlaceChanged(inserted);
    CallHook(&inserted, &Component::OnParentChanged);
    CallHook(parent, &Component::OnChildrenChanged);
    // Comes last, so the hooks for enabling find the entity in its new place. OnParentChanged
    // above still sees the previous activity.
    UpdateActivity(inserted);
    return inserted;
}

void ComponentAccess::SetScene(Entity& entity, Scene& scene) {
    entity.scene = &scene;
    for (auto& child : entity.children) SetScene(*child, scene);
}

void ComponentAccess::UpdateActivity(Entity& entity) {
    bool active = entity.activeSelf && !entity.destroyed && (!entity.parent || entity.parent->active);
    // Stopping here also spares the descendants: their activity depends on this value, which
    // hasn't changed.
    if (entity.active == active) return;
    // Set before the hooks run. If a hook switches the entity back, a nested call does the
    // complete walk, and the comparisons below end this outdated one.
    entity.active = active;
    // Hooks may add components and children or change the activity again, so each step checks the state anew.
    VisitAll(entity.components, [&](Component& component) {
        active ? Activate(component) : Deactivate(component);
        return entity.active == active;
    });
    VisitAll(entity.children, [&](Entity& child) {
        if (entity.active == active) UpdateActivity(child);
        return entity.active == active;
    });
}

void ComponentAccess::CallHook(Entity* entity, void (Component::*hook)()) {
    if (!entity || entity->destroyed) return;
    for (size_t i = 0; i < entity->components.size(); ++i) (*entity->components[i].*hook)();
}

void ComponentAccess::PlaceChanged(Entity& entity) {
    // If an entity is already marked, nobody has read its transform since, and its descendants are marked too.
    if (entity.placeDirty) return;
    entity.placeDirty = true;
    // Counts only the step from up to date to outdated: three changes without a read in between
    // raise the version once.
    ++entity.placeVersion;
    entity.ReportPlace();
    for (auto& child : entity.children) PlaceChanged(*child);
}

void ComponentAccess::Destroy(Entity& entity) {
    if (entity.destroyed || !entity.Alive()) return;
    const EndOfOwner nothingReachesIt;
    // Must precede UpdateActivity, which then computes inactive and disables the components. It
    // also makes a repeated call from a hook return at once.
    entity.destroyed = true;
    WorldParts& parts = Parts(entity.GetWorld());
    UpdateActivity(entity);
    RunDestroyHooks(entity);
    EndLives(entity);
    // Moves ownership to the world, so the object's memory outlives this call even if the call
    // came from one of its own components.
    parts.deadEntities.push_back(Detach(entity));
}

void ComponentAccess::RunDestroyHooks(Entity& entity) {
    VisitAll(entity.components, [](Component& component) {
        // Skips components whose OnCreate never ran. Clearing the flag first keeps OnDestroy from
        // running twice when VisitAll starts over.
        if (!std::exchange(component.created, false)) return true;
        try {
            component.OnDestroy();
        } catch (...) {
            LogCurrentException("in OnDestroy of " + component.type->name);
        }
        return true;
    });
    VisitAll(entity.children, [](Entity& child) {
        RunDestroyHooks(child);
        return true;
    });
}

// Runs after all OnDestroy hooks, so that references within the tree still work in them. Marking
// every descendant makes a later DestroyNow on one of them do nothing.
void ComponentAccess::EndLives(Entity& entity) {
    entity.destroyed = true;
    entity.EndLife();
    for (auto& component : entity.components) component->EndLife();
    for (auto& child : entity.children) EndLives(*child);
}

}  // namespace Detail
}  // namespace Engine
