#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/world/Component.h"
#include "engine/world/ComponentType.h"

namespace Engine {

/// An object in a scene. It has a name, a parent, a position in space, and components for its behaviour. Owned by its
/// parent, or by its scene if it has none.
class Entity final : public Object {
public:
    ~Entity() override;

    /// Creates an active entity as a child of parent. Without a parent, it becomes a root of the active scene.
    static Entity& Create(std::string name, Entity* parent = nullptr);
    /// Creates an active entity as a root of the given scene.
    static Entity& Create(std::string name, Scene& scene);
    /// Copies this entity with all descendants, components and their described fields. References between the copied
    /// objects point to the copies; other references stay the same. Without a parent, the copy becomes a root of the
    /// active scene.
    Entity& Clone(Entity* parent = nullptr) const;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    World& GetWorld() const;
    Scene& GetScene() const { return *scene; }
    int Layer() const { return layer; }
    /// Sets the layer, from 0 to 31. Physics and cameras choose objects by layer.
    void SetLayer(int value, bool withChildren = false);

    // Parent and children
    Entity* Parent() const { return parent; }
    /// Moves the entity to another parent, or to the roots of its scene if value is null. If keepWorldPlace is true,
    /// its position, rotation and scale in the world stay the same, otherwise those relative to its parent. Logs an
    /// error and does nothing if value is a descendant.
    void SetParent(Entity* value, bool keepWorldPlace = true);
    int ChildCount() const { return int(children.size()); }
    Entity& Child(int index) const { return *children[size_t(index)]; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(INT32_MAX); }
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    /// Returns the descendant with this path of names, such as "Panel/Title", even if it is inactive. Null if there is
    /// none.
    Entity* Find(std::string_view path) const;
    bool IsChildOf(const Entity& ancestor) const;
    /// Returns the names of all ancestors and the entity itself: "Menu/Panel/Title".
    std::string Path() const;

    // Active state
    /// Returns what SetActive set, even if an ancestor is inactive.
    bool ActiveSelf() const { return activeSelf; }
    /// Returns true if the entity and all its ancestors are active.
    bool ActiveInHierarchy() const { return active; }
    void SetActive(bool value);

    // Components
    template <class T>
    T& Add() {
        return static_cast<T&>(AddComponent(ComponentTypeOf<T>()));
    }
    Component& AddComponent(const ComponentType& type);
    /// Adds a component of the same type with the same values in its described fields. References still point to the
    /// original's objects.
    Component& AddCopy(const Component& original);
    /// Returns the first component that is a T; null if there is none. T may be an interface.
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
    /// Returns the first T of this entity or its closest ancestor; null if there is none.
    template <class T>
    T* GetInParents(bool includeInactive = false) const {
        for (const Entity* at = this; at; at = at->parent) {
            if (!includeInactive && !at->active) continue;
            if (auto found = at->Get<T>()) return found;
        }
        return nullptr;
    }
    /// Returns the first T of this entity or its descendants, depth first; null if there is none.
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

    /// Calls OnMessage of all components of this entity and, if withChildren is true, of its descendants.
    void SendMessage(std::string_view message, const Json& argument, bool withChildren = false);

    // Destruction
    /// Destroys the entity at the end of the frame. It stays usable until then.
    void Destroy();
    /// Destroys the entity and its descendants at once: OnDisable and OnDestroy run before this call returns, and every
    /// Ref to them tests false afterwards. Their memory is freed at the end of the frame, so an object may destroy
    /// itself.
    void DestroyNow();
    static void Destroy(Component& component);
    static void DestroyNow(Component& component);
    /// Returns true if the destruction of this entity or an ancestor has begun, for example in OnDisable and OnDestroy.
    bool IsEnding() const;

    // Position, rotation and scale. Setting them is cheap, even with many descendants: world values are only computed
    // when they are read.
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
    /// Sets position and rotation in the world.
    void SetPlace(Vector3 position, Quaternion rotation);
    /// Returns the product of this entity's scale and those of its ancestors. Only approximate if an ancestor has
    /// different scales along its axes and something below it is rotated.
    Vector3 LossyScale() const;
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    const Matrix4& LocalToWorld() const;
    Vector3 TransformPoint(Vector3 local) const { return Engine::TransformPoint(LocalToWorld(), local); }
    Vector3 InverseTransformPoint(Vector3 world) const;
    /// Turns the entity so that its forward axis points at the target.
    void LookAt(Vector3 target, Vector3 up = Vector3::Up);
    /// Increases whenever the position, rotation or scale in the world may have changed. Compare it with an earlier
    /// value to find out whether cached results are outdated.
    uint32_t PlaceVersion() const {
        LocalToWorld();
        return placeVersion;
    }
    /// Appends id to the list the next time that the world transform or the layer changes. Reports only one change: to
    /// learn of the next one, read LocalToWorld and call this again. Systems that keep copies of transforms, such as
    /// physics, use it to find what has moved. Null stops watching.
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
