#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "engine/render/Texture.h"

namespace Engine {

/// The name of a shader parameter, keyword or pass, stored as a number for fast comparison. The constructor looks the
/// name up under a lock, so keep names that are used every frame:
///     static const ShaderName BoxSize = "_BoxSize";
class ShaderName {
public:
    ShaderName(std::string_view name);
    ShaderName(const char* name) : ShaderName(std::string_view(name)) {}
    ShaderName(const std::string& name) : ShaderName(std::string_view(name)) {}

    const std::string& Text() const;
    int Id() const { return id; }
    static ShaderName FromId(int id) { return ShaderName(id, 0); }
    friend bool operator==(ShaderName, ShaderName) = default;

private:
    ShaderName(int id, int) : id(id) {}
    int id;
};

/// A set of shader parameter values by name. For each draw, the renderer's block overrides the material, and the
/// material overrides the global values. Colours are sRGB; shaders convert them to linear light.
class Block {
public:
    void Set(ShaderName name, int value);
    void Set(ShaderName name, float value);
    void Set(ShaderName name, Vector4 value);
    void Set(ShaderName name, Color value) { Set(name, Vector4{value.r, value.g, value.b, value.a}); }
    void Set(ShaderName name, const Matrix4& value);
    /// Null removes the value, so that a global texture or the shader's default is used.
    void Set(ShaderName name, std::shared_ptr<Texture> texture);
    void SetArray(ShaderName name, std::span<const float> values);
    void SetArray(ShaderName name, std::span<const Vector4> values);
    /// Sets how a texture is scaled and shifted on the surface. Shaders read the values as a vector that is named after
    /// the texture, such as "_BaseMap_ST".
    void SetTiling(ShaderName texture, Vector2 scale, Vector2 offset = {});

    bool Has(ShaderName name) const { return Find(name) != nullptr; }
    // These return 0 or null if the block has no such value.
    int GetInt(ShaderName name) const;
    float GetFloat(ShaderName name) const;
    Vector4 GetVector(ShaderName name) const;
    Color GetColor(ShaderName name) const;
    std::shared_ptr<Texture> GetTexture(ShaderName name) const;

    void Remove(ShaderName name);
    void Clear();
    bool Empty() const { return values.empty(); }
    /// Copies all values of the other block, replacing those with the same name.
    void Merge(const Block& other);
    /// Changes with each modification. Blocks with equal versions have equal values; use it to skip repeated work.
    uint64_t Version() const { return version; }

    struct Value {
        enum Type : uint8_t { Int, Float, Vector, Matrix, Texture };
        ShaderName name;
        Type type;
        /// Number of array elements; 1 for a single value.
        uint16_t count;
        /// Index of the value's first number, or of its texture.
        uint32_t place;
    };
    const std::vector<Value>& Values() const { return values; }
    const Value* Find(ShaderName name) const {
        for (auto& value : values) {
            if (value.name == name) return &value;
        }
        return nullptr;
    }
    /// Returns the value's numbers. An int is stored as its bits, not converted to float.
    const float* Numbers(const Value& value) const { return numbers.data() + value.place; }
    const std::shared_ptr<Texture>& TextureOf(const Value& value) const { return textures[value.place]; }

private:
    float* Place(ShaderName name, Value::Type type, size_t count);
    void Changed();

    std::vector<Value> values;
    std::vector<float> numbers;
    std::vector<std::shared_ptr<Texture>> textures;
    uint64_t version = 0;
};

/// JSON form: {"_Smoothness": 0.4, "_BaseColor": "#8090A0", "_Params": [1, 0, 0, 2]}. A texture can only be one of
/// those that Texture::Named knows.
template <>
struct JsonForm<Block> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Block& value, JsonReader& reader);
    static Json Write(const Block& value, const JsonWriter& writer);
};

/// Content files can only name the built-in textures: "white", "black", "grey", "normal" and "noise".
template <>
struct JsonForm<std::shared_ptr<Texture>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<Texture>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<Texture>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
