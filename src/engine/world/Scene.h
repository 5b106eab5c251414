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

/// A group of entities that are loaded and destroyed together. Created from the content file scenes/<Name>.json or in
/// code.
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
    /// Returns the entity with this path of names, such as "Root/Child", even if it is inactive. Null if there is none.
    Entity* Find(std::string_view path) const;

private:
    friend struct Detail::ComponentAccess;
    friend class Scenes;

    World& world;
    std::string name;
    std::vector<std::unique_ptr<Entity>> roots;
    bool loaded = false;
};

/// Single replaces all loaded scenes. Additive keeps them.
enum class LoadMode { Single, Additive };

/// The loaded scenes of a world. Loading completes in a later frame. With LoadMode::Single, the old scenes' objects are
/// destroyed before the new scene's are created.
class Scenes {
public:
    explicit Scenes(World& world);
    ~Scenes();

    Event<Scene&> OnLoaded;
    Event<const std::string&> OnUnloaded;

    /// Loads a scene by name. The task fails if the scene doesn't exist.
    Task<> Load(const std::string& name, LoadMode mode = LoadMode::Single);
    /// Destroys a scene in the next frame. The task completes afterwards.
    Task<> Unload(const std::string& name);
    bool Exists(const std::string& name) const;
    /// Defines a scene that Load builds by calling a function instead of reading a content file.
    void Define(std::string name, std::function<void(Scene&)> build);

    /// Returns the scene that receives new entities without a parent.
    Scene& Active() const { return *active; }
    void SetActive(Scene& scene) { active = &scene; }
    /// Returns null if no such scene is loaded.
    Scene* Find(std::string_view name) const;
    const std::vector<std::unique_ptr<Scene>>& All() const { return scenes; }
    /// Adds an empty scene at once.
    Scene& Create(std::string name);
    /// Moves an entity and its descendants to another scene. Logs an error and does nothing if the entity has a parent.
    void Move(Entity& entity, Scene& to);
    /// Moves an entity to a scene that stays when other scenes are loaded, even with LoadMode::Single.
    void Keep(Entity& entity) { Move(entity, *kept); }
    /// Returns the scene of the entities that Keep protects.
    Scene& Kept() const { return *kept; }
    /// Destroys all scenes and kept entities. Called when the world ends.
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
