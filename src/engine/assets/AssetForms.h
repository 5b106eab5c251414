#pragma once

#include "engine/assets/AssetCatalog.h"
#include "engine/ui/Sprite.h"
#include "engine/world/Entity.h"
#include "engine/world/Task.h"

namespace Engine {

/// Creates copies of an entity with its components and children. A template is loaded from a content file, or names a
/// view that is defined in code.
class EntityTemplate {
public:
    EntityTemplate() = default;
    EntityTemplate(std::string name, std::shared_ptr<const Json> content)
        : name(std::move(name)), content(std::move(content)) {}

    const std::string& Name() const { return name; }
    /// False if the template isn't loaded yet or couldn't be loaded.
    explicit operator bool() const { return !name.empty(); }
    /// Creates a new entity. Without a parent, it becomes a root of the active scene.
    Entity& Make(Entity* parent = nullptr) const;

private:
    std::string name;
    std::shared_ptr<const Json> content;  // null for views
};

/// Reads an asset's file on a worker thread. The task fails if there is no file, or if a downloaded file is damaged.
Task<std::string> ReadAsset(AssetLocation location);

/// Defines how Assets::Load loads assets of type T. Value is the type that callers receive. Load reports failures as
/// exceptions; callers then receive a default-constructed Value.
template <class T>
struct AssetForm;

template <>
struct AssetForm<std::string> {
    using Value = std::string;
    static Task<Value> Load(AssetLocation location) { return ReadAsset(std::move(location)); }
};
template <>
struct AssetForm<EntityTemplate> {
    using Value = EntityTemplate;
    static Task<Value> Load(AssetLocation location);
};
/// Loads a texture from a picture file, or draws it if a picture with this name is defined in code.
template <>
struct AssetForm<Texture> {
    using Value = std::shared_ptr<Texture>;
    static Task<Value> Load(AssetLocation location);
};
template <>
struct AssetForm<Sprite> {
    using Value = Sprite;
    static Task<Value> Load(AssetLocation location);
};

}  // namespace Engine
