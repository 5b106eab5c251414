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

/// The name of a shader parameter, keyword or pass as a number. Looked up when made, so keep frequent ones:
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

/// Values of shader parameters by name. A block given to a draw beats the material's values, and those beat the global
/// ones. Colours are as on screen; shaders take them to linear light.
class Block {
public:
    void Set(ShaderName name, int value);
    void Set(ShaderName name, float value);
    void Set(ShaderName name, Vector4 value);
    void Set(ShaderName name, Color value) { Set(name, Vector4{value.r, value.g, value.b, value.a}); }
    void Set(ShaderName name, const Matrix4& value);
    /// No texture brings back what the shader's file names for it.
    void Set(ShaderName name, std::shared_ptr<Texture> texture);
    void SetArray(ShaderName name, std::span<const float> values);
    void SetArray(ShaderName name, std::span<const Vector4> values);
    /// How a texture is laid over the surface; the shader reads it as the texture's name followed by "_ST".
    void SetTiling(ShaderName texture, Vector2 scale, Vector2 offset = {});

    bool Has(ShaderName name) const { return Find(name) != nullptr; }
    // Zero, or no texture, when there is no such value.
    int GetInt(ShaderName name) const;
    float GetFloat(ShaderName name) const;
    Vector4 GetVector(ShaderName name) const;
    Color GetColor(ShaderName name) const;
    std::shared_ptr<Texture> GetTexture(ShaderName name) const;

    void Remove(ShaderName name);
    void Clear();
    bool Empty() const { return values.empty(); }
    /// Adds the other's values to these, replacing those of the same name.
    void Merge(const Block& other);
    /// Equal only between copies that nobody changed since.
    uint64_t Version() const { return version; }

    struct Value {
        enum Type : uint8_t { Int, Float, Vector, Matrix, Texture };
        ShaderName name;
        Type type;
        /// Elements of an array.
        uint16_t count;
        /// Place in Numbers, or in Textures.
        uint32_t place;
    };
    const std::vector<Value>& Values() const { return values; }
    const Value* Find(ShaderName name) const {
        for (auto& value : values) {
            if (value.name == name) return &value;
        }
        return nullptr;
    }
    /// Ints keep their bits.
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

/// {"_Smoothness": 0.4, "_BaseColor": "#8090A0", "_Params": [1, 0, 0, 2]}. Textures come from code.
template <>
struct JsonForm<Block> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, Block& value, JsonReader& reader);
    static Json Write(const Block& value, const JsonWriter& writer);
};

/// Pictures can't be written in content files, only named: "white", "black", "grey", "normal" and "noise".
template <>
struct JsonForm<std::shared_ptr<Texture>> {
    static constexpr ValueKind Kind = ValueKind::Other;
    static void Read(const Json& json, std::shared_ptr<Texture>& value, JsonReader& reader);
    static Json Write(const std::shared_ptr<Texture>&, const JsonWriter&) { return Detail::WriteNull(); }
};

}  // namespace Engine
