#include "engine/render/Material.h"

namespace Engine {

Material::Material(std::shared_ptr<const Shader> given) : name(given->Name()), shader(std::move(given)) {
    Merge(shader->Defaults());
}

std::shared_ptr<Material> Material::Create(std::string_view shader) {
    auto found = Shader::Find(shader);
    return found ? std::make_shared<Material>(std::move(found)) : nullptr;
}

void Material::CopyValues(const Material& other) {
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
        variant |= uint64_t(on) << i;
    }
    return variant;
}

}  // namespace Engine
