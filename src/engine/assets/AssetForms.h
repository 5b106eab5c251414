#pragma once

#include "engine/assets/AssetCatalog.h"
#include "engine/ui/Sprite.h"
#include "engine/world/Entity.h"
#include "engine/world/Task.h"

namespace Engine {

/// Something in space or on the screen that can be made again and again: a content file of the form that scenes have,
/// or the name of a view.
class EntityTemplate {
public:
    EntityTemplate() = default;
    EntityTemplate(std::string name, std::shared_ptr<const Json> content)
        : name(std::move(name)), content(std::move(content)) {}

    const std::string& Name() const { return name; }
    /// False until it is loaded, and when that failed.
    explicit operator bool() const { return !name.empty(); }
    Entity& Make(Entity* parent = nullptr) const;

private:
    std::string name;
    std::shared_ptr<const Json> content;  // null for views
};

/// The file's bytes on a worker thread. Throws when there is none, and when a downloaded file is damaged.
Task<std::string> ReadAsset(AssetLocation location);

/// How assets of a type are loaded: Load throws when that fails, and Value is what the owner gets, empty at first.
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
/// From a picture file, or drawn by its name.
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
