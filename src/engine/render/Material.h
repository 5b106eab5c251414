#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Shader.h"

namespace Engine {

/// A shader with values for its parameters and keywords switched on. Shared by what looks alike; copy it to change one.
class Material : public Block {
public:
    explicit Material(std::shared_ptr<const Shader> shader);
    /// Null when there is no such shader.
    static std::shared_ptr<Material> Create(std::string_view shader);

    const Shader& GetShader() const { return *shader; }
    const std::shared_ptr<const Shader>& SharedShader() const { return shader; }
    /// Takes over the values and keywords of another one; the shader stays.
    void CopyValues(const Material& other);

    void SetKeyword(ShaderName keyword, bool on);
    bool HasKeyword(ShaderName keyword) const;
    const std::vector<ShaderName>& Keywords() const { return keywords; }

    /// -1 when there is none.
    int FindPass(ShaderName pass) const { return shader->FindPass(pass); }

    /// Solid surfaces have queues up to this one and are drawn front to back. Those above are drawn back to front.
    static constexpr int LastSolidQueue = 2500;
    static constexpr int LastQueue = 5000;
    /// Returns the material's place in the order of drawing: the shader's queue unless SetQueue changed it.
    int Queue() const { return queue >= 0 ? queue : shader->Queue(); }
    void SetQueue(int value) { queue = value; }

    /// The switched-on keywords that a shader knows, with those that are on globally.
    uint64_t Variant(const Shader& shader, const std::vector<ShaderName>& globalKeywords) const;

    std::string name;

private:
    std::shared_ptr<const Shader> shader;
    std::vector<ShaderName> keywords;
    int queue = -1;
};

/// {"shader": "Particle", "keywords": ["_DISC"], "queue": 3100, "values": {"_Brightness": 2}}, or the name of a content
/// file that holds that: "materials/smoke". What was read from one file is one material.
template <>
struct JsonForm<std::shared_ptr<Material>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<Material>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<Material>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
