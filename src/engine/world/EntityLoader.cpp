/*
 * Turns JSON descriptions into entities in two passes. Build walks a description, a template
 * before the members that override it, creates entities and components, and queues the components'
 * JSON in toFill. Fill then reads the fields, so a reference may point to an entity that is
 * described later. ContentJson parses files into a cache for each world, and ContentPlace uses the
 * same cache to add file and line to messages. The queue holds pointers into the JSON, so a
 * description must stay unchanged until MakeEntity returns.
 */
#include "engine/world/EntityLoader.h"

#include <fstream>
#include <sstream>

#include "engine/base/JsonFiles.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

struct ContentCache {
    std::unordered_map<std::string, Json> documents;
};
const WorldLocal<ContentCache> contentCache;

std::filesystem::path ContentPath(std::string_view path) {
    std::filesystem::path relative = std::filesystem::path(path).lexically_normal();
    // Normalizing moves a surplus ".." to the front: "a/../b" becomes "b" and passes, "a/../../b"
    // becomes "../b" and throws. The test for an empty path must come before begin() is
    // dereferenced.
    if (relative.is_absolute() || relative.empty() || *relative.begin() == "..") {
        throw std::runtime_error("not a path in the content folder: " + std::string(path));
    }
    return World::Current().Options().content / relative;
}

class Maker : public ReferenceResolver {
public:
    Maker(Scene& scene, std::string_view file) : scene(scene), file(file) {}

    Entity& Make(const Json& description, Entity* parent) {
        Entity& root = parent ? Entity::Create("", parent) : Entity::Create("", scene);
        // Build activates children before their fields are set. Beneath an inactive root they
        // don't start to act until Fill has run for all components.
        root.SetActive(false);
        bool active = Build(description, root);
        for (const Filling& filling : toFill) Fill(filling);
        root.SetActive(active);
        return root;
    }

    void Resolve(const Json& reference, void* field, const ReferenceType& type) override {
        std::string path = reference.is_string() ? reference.get<std::string>() : std::string();
        // Without a leading slash, the path starts at the entity that Fill put into at: the owner
        // of the component being filled.
        Entity* target = path.starts_with('/') ? scene.Find(std::string_view(path).substr(1)) : at->Find(path);
        if (!target) return Problem("nothing at \"" + path + "\"", &reference);
        // Tries the entity itself, then its components in order. For a Ref, a failed assign sets
        // the field to null, so it ends up empty if nothing fits.
        if (type.assign(field, target)) return;
        for (auto& component : target->Components()) {
            if (type.assign(field, component.get())) return;
        }
        Problem("\"" + path + "\" has no " + TypeName(type.target), &reference);
    }

    void Unknown(const std::string& name, const Json& member) override {
        // Compares the address, because a "type" inside a nested value is not the component's own
        // and must still be reported.
        if (&member == typeMember || name == "enabled") return;
        Problem("there is no property \"" + name + "\"", &member);
    }

private:
    struct Filling {
        Component* component;
        const Json* json;
        std::string_view file;
    };

    /// Creates the components and children that the JSON describes. Returns true if the entity should be active.
    bool Build(const Json& description, Entity& entity) {
        bool active = true;
        if (auto base = description.find("template"); base != description.end()) {
            // While the template is built, messages and queued fillings must name its file. The
            // view points into the description's own string, so it is still valid when Fill uses
            // it.
            std::string_view outer = std::exchange(file, base->get_ref<const std::string&>());
            active = Build(ContentJson(file), entity);
            file = outer;
        }
        // Must follow the template, whose Build leaves at on the last entity that it visited.
        at = &entity;
        Own own;
        try {
            ReadJson(description, own);
        } catch (const JsonError& error) {
            Problem(error.what(), error.part);
        }
        for (auto& [name, member] : description.items()) {
            if (!IsKnown(name)) Problem("there is no property \"" + name + "\"", &member);
        }
        if (own.name) entity.SetName(*own.name);
        if (own.layer) entity.SetLayer(*own.layer);
        if (own.position) entity.SetLocalPosition(*own.position);
        if (own.rotation) entity.SetLocalRotation(*own.rotation);
        if (own.scale) entity.SetLocalScale(*own.scale);
        // Without "active", the template's result stands, or true if there is no template.
        if (own.active) active = *own.active;
        if (auto list = description.find("components"); list != description.end()) {
            for (auto& json : *list) AddComponent(json, entity);
        }
        if (auto list = description.find("children"); list != description.end()) {
            for (auto& json : *list) {
                std::string name = json.value("name", "");
                // A name that already exists below the entity changes that entity. If the template
                // made "Title", a child {"name": "Title", "layer": 2} only sets its layer.
                // Children without a name are always created.
                Entity* known = name.empty() ? nullptr : entity.Find(name);
                Entity& child = known ? *known : Entity::Create(name, &entity);
                child.SetActive(Build(json, child));
            }
        }
        return active;
    }

    // Has to list the names in Own::Describe and those that Build looks up itself. A name missing
    // here is logged as an error although it is read.
    static bool IsKnown(std::string_view name) {
        for (std::string_view known :
             {"name", "active", "layer", "position", "rotation", "scale", "template", "components", "children"}) {
            if (name == known) return true;
        }
        return false;
    }

    void AddComponent(const Json& json, Entity& entity) {
        // A plain string is short for an object with nothing but a type. Such a component gets no
        // filling and keeps its defaults or the template's values.
        std::string name = json.is_string() ? json.get<std::string>() : json.value("type", "");
        const ComponentType* type = ComponentType::Find(name);
        if (!type) return Problem("there is no component type \"" + name + "\"", &json);
        Component* component = nullptr;
        for (auto& known : entity.Components()) {
            // Reuses a component of exactly this type, so that an entry overrides the template's
            // component instead of adding a second one. Two entries of one type in the same list
            // also end up in one component.
            if (&known->Type() == type) component = known.get();
        }
        if (!component) component = &entity.AddComponent(*type);
        if (json.is_object()) toFill.push_back({component, &json, file});
    }

    /// Sets the fields of a component. Runs after Build, so that references can point to any entity.
    void Fill(const Filling& filling) {
        const auto& [component, json, source] = filling;
        at = &component->Owner();
        file = source;
        typeMember = &(*json)["type"];
        component->SetEnabled(json->value("enabled", true));
        JsonReader reader({}, this);
        try {
            reader.ReadObject(*json, [&, component = component](Fields& fields) { component->Describe(fields); });
        } catch (const JsonError& error) {
            Problem(component->Type().name + ": " + error.what(), error.part);
        }
    }

    void Problem(const std::string& text, const Json* part) const {
        Log(LogLevel::Error, ContentPlace(file, part) + ", " + (at ? at->Path() : "") + ": " + text);
    }

    /// The described members of the entity itself.
    struct Own {
        // An empty optional means that the member is absent, and Build then leaves the template's
        // value alone.
        std::optional<std::string> name;
        std::optional<bool> active;
        std::optional<int> layer;
        std::optional<Vector3> position, scale;
        std::optional<Quaternion> rotation;
        void Describe(Fields& fields) {
            fields("name", name)("active", active)("layer", layer)("position", position)("scale", scale)("rotation",
                                                                                                         rotation);
        }
    };

    Scene& scene;
    std::string_view file;
    Entity* at = nullptr;
    const Json* typeMember = nullptr;  // names the component's type, so it isn't one of its fields
    // In the order of Build, so a template's filling comes before the one that overrides it. If
    // both set a field, the later value wins.
    std::vector<Filling> toFill;
};

}  // namespace

std::string ReadContentFile(std::string_view path) {
    std::ifstream stream(ContentPath(path), std::ios::binary);
    if (!stream) throw std::runtime_error("there is no content file " + std::string(path));
    std::ostringstream text;
    // An empty file sets the failbit of text here. That isn't checked, and the result is an empty
    // string.
    text << stream.rdbuf();
    return std::move(text).str();
}

const Json& ContentJson(std::string_view path) {
    auto& documents = contentCache->documents;
    if (auto known = documents.find(std::string(path)); known != documents.end()) return known->second;
    const std::string file = std::string(path) + ".json";
    const std::string text = ReadContentFile(file);
    Json document = ParseJson(text, file);
    // Logged only when the file is first parsed, since later calls return from the cache. The
    // document is used all the same.
    for (const std::string& name : RepeatedNames(text)) {
        Log(LogLevel::Error, file + ": the name \"" + name + "\" comes twice in one object");
    }
    // Elements of an unordered_map keep their address when it grows, so returned references and
    // queued pointers survive the loading of further documents. If parsing throws, nothing is
    // cached and the next call reads the file again.
    return documents[std::string(path)] = std::move(document);
}

std::string ContentPlace(std::string_view path, const Json* part) {
    const std::string file = std::string(path) + ".json";
    auto document = contentCache->documents.find(std::string(path));
    int line = document == contentCache->documents.end() ? 0 : LineOf(part, document->second, ReadContentFile(file));
    return line ? file + ":" + std::to_string(line) : file;
}

bool TemplateExists(std::string_view path) {
    return std::filesystem::is_regular_file(ContentPath(std::string(path) + ".json"));
}

Entity& MakeEntity(const Json& description, Scene& scene, Entity* parent, std::string_view file) {
    return Maker(scene, file).Make(description, parent);
}

Entity& MakeFromTemplate(std::string_view path, Entity* parent) {
    const Json& description = ContentJson(path);
    // The scene matters even with a parent: references with a leading slash are searched in it.
    Scene& scene = parent ? parent->GetScene() : World::Current().GetScenes().Active();
    return MakeEntity(description, scene, parent, path);
}

}  // namespace Engine
