#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/world/Component.h"
#include "engine/world/ComponentType.h"

namespace Engine {

/// An object of a scene: a name, a place in the tree and in space, and components. Owned by its parent or its scene.
class Entity final : public Object {
public:
    ~Entity() override;

    /// Makes an active entity at the scene's top, or below parent.
    static Entity& Create(std::string name, Entity* parent = nullptr);
    static Entity& Create(std::string name, Scene& scene);
    /// A copy of this entity with its descendants, components and their described fields; references inside the copy
    /// point into it. The copy is as active as the original says it is.
    Entity& Clone(Entity* parent = nullptr) const;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    World& GetWorld() const;
    Scene& GetScene() const { return *scene; }
    int Layer() const { return layer; }
    /// Layer of physics and cameras, 0 to 31.
    void SetLayer(int value, bool withChildren = false);

    // The tree
    Entity* Parent() const { return parent; }
    /// keepWorldPlace leaves it where it stands in space; otherwise its local place stays as it is.
    void SetParent(Entity* value, bool keepWorldPlace = true);
    int ChildCount() const { return int(children.size()); }
    Entity& Child(int index) const { return *children[size_t(index)]; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    /// A descendant by path ("Panel/Title"), also an inactive one; null when there is none.
    Entity* Find(std::string_view path) const;
    bool IsChildOf(const Entity& ancestor) const;
    std::string Path() const;

    // Activity
    /// What was set here, whatever the parents say.
    bool ActiveSelf() const { return activeSelf; }
    bool ActiveInHierarchy() const { return active; }
    void SetActive(bool value);

    // Components
    template <class T>
    T& Add() {
        return static_cast<T&>(AddComponent(ComponentTypeOf<T>()));
    }
    Component& AddComponent(const ComponentType& type);
    /// One of the same type with the same described fields. References still point where the original's do.
    Component& AddCopy(const Component& original);
    /// The first component that is a T (T may be an interface); null when there is none.
    template <class T>
    T* Get() const {
        for (auto& component : components) {
            if (auto found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    /// The first one here or in an ancestor.
    template <class T>
    T* GetInParents(bool includeInactive = false) const {
        for (const Entity* at = this; at; at = at->parent) {
            if (!includeInactive && !at->active) continue;
            if (auto found = at->Get<T>()) return found;
        }
        return nullptr;
    }
    /// The first one here or in a descendant, depth first.
    template <class T>
    T* GetInChildren(bool includeInactive = false) const {
        if (includeInactive || active) {
            if (auto found = Get<T>()) return found;
        }
        for (auto& child : children) {
            if (!includeInactive && !child->active) continue;
            if (auto found = child->GetInChildren<T>(includeInactive)) return found;
        }
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllInChildren(bool includeInactive = false) const {
        std::vector<T*> found;
        CollectInChildren(found, includeInactive);
        return found;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    /// Calls OnMessage of every component here and, if wanted, below.
    void SendMessage(std::string_view message, const Json& argument, bool withChildren = false);

    // Destruction
    /// At the end of the frame. The entity stays usable until then.
    void Destroy();
    /// Now, with everything below it: their OnDisable and OnDestroy run inside this call and every Ref tests false
    /// afterwards. The memory is kept to the end of the frame, so an object may destroy itself.
    void DestroyNow();
    static void Destroy(Component& component);
    static void DestroyNow(Component& component);
    /// Its destruction has begun, or that of one above it: OnDisable and OnDestroy are running.
    bool IsEnding() const;

    // Space. Changing the local place moves all descendants; world values are computed when asked for.
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 value);
    void SetLocalRotation(Quaternion value);
    void SetLocalScale(Vector3 value);
    Vector3 Position() const { return LocalToWorld().Position(); }
    Quaternion Rotation() const;
    void SetPosition(Vector3 value);
    void SetRotation(Quaternion value);
    void SetPlace(Vector3 position, Quaternion rotation);
    /// The product of all scales, exact while no parent is both turned and scaled unevenly.
    Vector3 LossyScale() const;
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    const Matrix4& LocalToWorld() const;
    Vector3 TransformPoint(Vector3 local) const { return Engine::TransformPoint(LocalToWorld(), local); }
    Vector3 InverseTransformPoint(Vector3 world) const;
    void LookAt(Vector3 target, Vector3 up = Vector3::Up);
    /// Grows whenever the world place may have changed, so that caches can tell.
    uint32_t PlaceVersion() const {
        LocalToWorld();
        return placeVersion;
    }
    /// For one who keeps world places in a structure of its own: changed receives id once, when the world place or the
    /// layer next changes after LocalToWorld was read. Null ends the watch.
    void WatchPlace(std::vector<int32_t>* changed, int32_t id = 0) {
        placeWatcher = changed;
        placeWatchId = id;
    }

private:
    friend class Scene;
    friend class World;
    friend struct Detail::ComponentAccess;
    struct Key {};

public:
    Entity(Key, std::string name, Scene& scene);

private:
    template <class T>
    void CollectInChildren(std::vector<T*>& found, bool includeInactive) const {
        if (!includeInactive && !active) return;
        for (auto& component : components) {
            if (auto one = dynamic_cast<T*>(component.get())) found.push_back(one);
        }
        for (auto& child : children) child->CollectInChildren(found, includeInactive);
    }
    void ReportPlace() {
        if (placeWatcher) std::exchange(placeWatcher, nullptr)->push_back(placeWatchId);
    }

    std::string name;
    Scene* scene;
    Entity* parent = nullptr;
    std::vector<std::unique_ptr<Entity>> children;
    std::vector<std::unique_ptr<Component>> components;
    int layer = 0;
    bool activeSelf = true;
    bool active = false;
    bool destroyed = false;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    mutable Matrix4 localToWorld;
    mutable bool placeDirty = true;
    uint32_t placeVersion = 0;
    int32_t placeWatchId = 0;
    std::vector<int32_t>* placeWatcher = nullptr;
};

template <class T>
T* Component::Get() const {
    return owner->Get<T>();
}

}  // namespace Engine
