#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Shader.h"

namespace Engine {

/// A shader together with values for its parameters and its enabled keywords. Objects that look alike share a material;
/// copy it to change a single object.
class Material : public Block {
public:
    explicit Material(std::shared_ptr<const Shader> shader);
    /// Returns null if the shader doesn't exist or has an error.
    static std::shared_ptr<Material> Create(std::string_view shader);

    const Shader& GetShader() const { return *shader; }
    const std::shared_ptr<const Shader>& SharedShader() const { return shader; }
    /// Copies the values, keywords and queue of another material, but not its shader.
    void CopyValues(const Material& other);

    void SetKeyword(ShaderName keyword, bool on);
    bool HasKeyword(ShaderName keyword) const;
    const std::vector<ShaderName>& Keywords() const { return keywords; }

    /// Returns -1 if the shader has no such pass.
    int FindPass(ShaderName pass) const { return shader->FindPass(pass); }

    /// Materials with a queue up to this value are opaque and drawn front to back. Those above it are transparent and
    /// drawn back to front.
    static constexpr int LastSolidQueue = 2500;
    static constexpr int LastQueue = 5000;
    /// Returns the position in the drawing order; lower queues are drawn first. This is the shader's queue unless
    /// SetQueue was called.
    int Queue() const { return queue >= 0 ? queue : shader->Queue(); }
    void SetQueue(int value) { queue = value; }

    /// Returns the shader's keywords that are enabled, on this material or globally, as a set of bits.
    uint64_t Variant(const Shader& shader, const std::vector<ShaderName>& globalKeywords) const;

    std::string name;

private:
    std::shared_ptr<const Shader> shader;
    std::vector<ShaderName> keywords;
    int queue = -1;
};

/// JSON form: {"shader": "Particle", "keywords": ["_DISC"], "queue": 3100, "values": {"_Brightness": 2}}, or the name
/// of a content file with such an object, for example "materials/smoke". All users of a file share one material.
template <>
struct JsonForm<std::shared_ptr<Material>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<Material>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<Material>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
