/*
 * Combines a shader with parameter values, keywords and a queue, and reads such materials from
 * JSON. The constructor starts from the shader's defaults, over which a JSON object lays its own
 * values. A JSON string names a content file instead. Each world remembers the materials of its
 * files by weak pointer, so the users of a file share one material for as long as somebody holds
 * it.
 */
#include "engine/render/Material.h"

#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"

namespace Engine {

// The name is declared before the shader, so it is read from `given` before the move empties it.
Material::Material(std::shared_ptr<const Shader> given) : name(given->Name()), shader(std::move(given)) {
    Merge(shader->Defaults());
}

std::shared_ptr<Material> Material::Create(std::string_view shader) {
    auto found = Shader::Find(shader);
    return found ? std::make_shared<Material>(std::move(found)) : nullptr;
}

void Material::CopyValues(const Material& other) {
    // Assigns only the Block part, which leaves the shader and the name alone.
    static_cast<Block&>(*this) = other;
    keywords = other.keywords;
    queue = other.queue;
}

void Material::SetKeyword(ShaderName keyword, bool on) {
    auto found = std::find(keywords.begin(), keywords.end(), keyword);
    if (on && found == keywords.end()) keywords.push_back(keyword);
    if (!on && found != keywords.end()) keywords.erase(found);
}

bool Material::HasKeyword(ShaderName keyword) const {
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

uint64_t Material::Variant(const Shader& shader, const std::vector<ShaderName>& globalKeywords) const {
    uint64_t variant = 0;
    auto& known = shader.Keywords();
    for (size_t i = 0; i < known.size(); ++i) {
        bool on = HasKeyword(known[i]) ||
                  std::find(globalKeywords.begin(), globalKeywords.end(), known[i]) != globalKeywords.end();
        // Bit i stands for keyword i of the given shader, so there can be at most 64. If its first
        // and third keywords are on, the result is 1 + 4 = 5.
        variant |= uint64_t(on) << i;
    }
    return variant;
}

namespace {
struct MaterialFiles {
    /// Materials that are in use. Maps set large pictures in them, which must be freed with the map.
    std::map<std::string, std::weak_ptr<Material>> read;
};
WorldLocal<MaterialFiles> files;

struct MaterialDescription {
    std::string shader = "Lit";
    std::vector<std::string> keywords;
    int queue = -1;
    Block values;

    void Describe(Fields& fields) { fields("shader", shader)("keywords", keywords)("queue", queue)("values", values); }
};
}  // namespace

void JsonForm<std::shared_ptr<Material>>::Read(const Json& json, std::shared_ptr<Material>& value, JsonReader& reader) {
    if (json.is_string()) {
        auto& name = json.get_ref<const std::string&>();
        // A reference into a std::map stays valid even if the nested read below adds entries.
        auto& known = files->read[name];
        value = known.lock();
        if (value) return;
        reader.Read(ContentJson(name), value);
        if (value) value->name = name;
        known = value;
        return;
    }
    MaterialDescription given;
    reader.Read(json, given);
    value = Material::Create(given.shader);
    if (!value) reader.Fail("there is no shader " + given.shader);
    value->Merge(given.values);
    for (auto& keyword : given.keywords) value->SetKeyword(keyword, true);
    // -1 keeps the shader's own queue.
    value->SetQueue(given.queue);
}

}  // namespace Engine
