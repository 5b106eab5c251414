#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "engine/world/Task.h"

namespace Engine {

/// Entities that come and go together. Made from the content file scenes/<Name>.json, or empty.
class Scene {
public:
    explicit Scene(World& world, std::string name) : world(world), name(std::move(name)) {}
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    World& GetWorld() const { return world; }
    const std::string& Name() const { return name; }
    bool Loaded() const { return loaded; }
    const std::vector<std::unique_ptr<Entity>>& Roots() const { return roots; }
    /// By path from the top, also an inactive one; null when there is none.
    Entity* Find(std::string_view path) const;

private:
    friend struct Detail::ComponentAccess;
    friend class Scenes;

    World& world;
    std::string name;
    std::vector<std::unique_ptr<Entity>> roots;
    bool loaded = false;
};

enum class LoadMode { Single, Additive };

/// The scenes of a world. Loading takes until a later frame; single loads destroy the old scenes' objects before the
/// new scene's are made.
class Scenes {
public:
    explicit Scenes(World& world);
    ~Scenes();

    Event<Scene&> OnLoaded;
    Event<const std::string&> OnUnloaded;

    /// Fails when there is no such scene.
    Task<> Load(const std::string& name, LoadMode mode = LoadMode::Single);
    /// The scene is gone, with release of unused assets, when the task completes.
    Task<> Unload(const std::string& name);
    bool Exists(const std::string& name) const;
    /// A scene that code builds instead of a content file.
    void Define(std::string name, std::function<void(Scene&)> build);

    /// New entities without a parent go here.
    Scene& Active() const { return *active; }
    void SetActive(Scene& scene) { active = &scene; }
    /// Null when it is not loaded.
    Scene* Find(std::string_view name) const;
    const std::vector<std::unique_ptr<Scene>>& All() const { return scenes; }
    /// An empty scene made by code.
    Scene& Create(std::string name);
    /// Moves a top entity with everything below it.
    void Move(Entity& entity, Scene& to);
    /// The entity outlives every load.
    void Keep(Entity& entity) { Move(entity, *kept); }
    Scene& Kept() const { return *kept; }
    /// Destroys everything, as at the end of the world.
    void Clear();

private:
    void DestroyScene(Scene& scene);

    World& world;
    std::unique_ptr<Scene> kept;
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* active = nullptr;
    std::map<std::string, std::function<void(Scene&)>> builders;
};

}  // namespace Engine
