/*
 * Owns the scenes of a world and replaces, adds or removes them. Load and Unload are coroutines
 * that first yield, then destroy or build entities. A scene's entities are destroyed before the
 * scene object itself, and listeners hear of the unloading while its name still exists. The kept
 * scene lives outside the list, so loading and searching by name pass it by.
 */
#include "engine/world/Scene.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/Parts.h"

namespace Engine {

using Detail::ComponentAccess;

Scene::~Scene() = default;

Entity* Scene::Find(std::string_view path) const {
    // "Root/Child/Leaf" splits into "Root" and "Child/Leaf". Without a slash, the whole path is
    // the first name and the rest is empty.
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    std::string_view rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    // Several roots can have the same name, so a failed search below one goes on with the next.
    for (auto& root : roots) {
        if (root->Name() != first) continue;
        if (Entity* found = root->Find(rest)) return found;
    }
    return nullptr;
}

Scenes::Scenes(World& world) : world(world), kept(std::make_unique<Scene>(world, "")) {
    kept->loaded = true;
    // Gives entities without a parent a scene before anything has been loaded.
    active = &Create("Start");
}

Scenes::~Scenes() = default;

void Scenes::Define(std::string name, std::function<void(Scene&)> build) {
    builders[std::move(name)] = std::move(build);
}

bool Scenes::Exists(const std::string& name) const {
    return builders.contains(name) || TemplateExists("scenes/" + name);
}

Scene& Scenes::Create(std::string name) {
    // Names may repeat; Find then returns the scene that was added first. The reference stays
    // valid when the vector grows, since it holds pointers.
    Scene& scene = *scenes.emplace_back(std::make_unique<Scene>(world, std::move(name)));
    scene.loaded = true;
    return scene;
}

Scene* Scenes::Find(std::string_view name) const {
    for (auto& scene : scenes) {
        if (scene->name == name) return scene.get();
    }
    return nullptr;
}

void Scenes::Move(Entity& entity, Scene& to) {
    if (entity.Parent()) {
        Log(LogLevel::Error, entity.Path() + " can't change scenes: it has a parent");
        return;
    }
    if (&entity.GetScene() != &to) ComponentAccess::Insert(ComponentAccess::Detach(entity), to, nullptr);
}

void Scenes::DestroyScene(Scene& scene) {
    while (!scene.roots.empty()) scene.roots.back()->DestroyNow();
    world.parts->FreeDestroyed();
    auto at = std::find_if(scenes.begin(), scenes.end(), [&](auto& one) { return one.get() == &scene; });
    if (at == scenes.end()) return;
    // Keeps the scene's name alive for the event, while listeners already see the list without the
    // scene.
    std::unique_ptr<Scene> gone = std::move(*at);
    scenes.erase(at);
    // The oldest remaining scene takes over. After the last one, active is null.
    if (active == &scene) active = scenes.empty() ? nullptr : scenes.front().get();
    OnUnloaded(gone->name);
}

// Scenes only change at the beginning of a frame, when no component's function is running.
Task<> Scenes::Load(const std::string& nameToLoad, LoadMode mode) {
    // The reference may be dangling once the coroutine has been suspended, so the name is copied
    // first.
    std::string name = nameToLoad;
    if (!Exists(name)) throw std::runtime_error("There is no scene " + name);
    co_await Yield();
    if (mode == LoadMode::Single) {
        auto old = std::move(scenes);
        scenes.clear();
        // The new scene is active before the old entities are destroyed, so code that runs during
        // their destruction doesn't reach an old scene through Active.
        Scene& next = Create(name);
        active = &next;
        for (auto& scene : old) {
            while (!scene->roots.empty()) scene->roots.back()->DestroyNow();
        }
        world.parts->FreeDestroyed();
        for (auto& scene : old) OnUnloaded(scene->name);
        world.clock.sceneLoadedAt = world.clock.now;
    }
    Scene& scene = mode == LoadMode::Single ? *active : Create(name);
    if (auto builder = builders.find(name); builder != builders.end()) {
        // The builder's scene is active while it builds, so that new entities without a parent
        // land there. An additive load then restores the previous active scene.
        Scene* before = std::exchange(active, &scene);
        builder->second(scene);
        active = mode == LoadMode::Single ? &scene : before;
    } else {
        std::string file = "scenes/" + name;
        const Json& description = ContentJson(file);
        auto entities = description.find("entities");
        // The file can hold an object with an "entities" array or just the array.
        const Json& list = entities == description.end() ? description : *entities;
        if (!list.is_array()) throw JsonError(file + ".json has no entities");
        for (auto& entity : list) MakeEntity(entity, scene, nullptr, file);
    }
    OnLoaded(scene);
}

Task<> Scenes::Unload(const std::string& nameToUnload) {
    std::string name = nameToUnload;
    co_await Yield();
    // An unknown name isn't an error: the task simply completes.
    if (Scene* scene = Find(name)) DestroyScene(*scene);
}

// Each DestroyScene call shortens the list by one, which ends the loop. The kept scene is emptied
// last, but its object remains.
void Scenes::Clear() {
    while (!scenes.empty()) DestroyScene(*scenes.back());
    while (!kept->roots.empty()) kept->roots.back()->DestroyNow();
    world.parts->FreeDestroyed();
}

}  // namespace Engine
