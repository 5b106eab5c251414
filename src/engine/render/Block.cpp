/*
 * Stores values for shaders by name, with all numbers packed into one array of floats and textures
 * in a separate list. Each entry in `values` records a type, a count and a place in one of the
 * two, and Remove closes the gap it leaves in that store. Names are turned into small ids through
 * a table shared by the whole program and guarded by a lock. Whatever alters a block also gives it
 * a new version number.
 */
#include "engine/render/Block.h"

#include <atomic>
#include <bit>
#include <deque>
#include <mutex>
#include <unordered_map>

namespace Engine {
namespace {
// The keys of `ids` point into `texts`. It has to be a deque, because appending to one never moves
// the strings already there.
struct Names {
    std::mutex lock;
    std::unordered_map<std::string_view, int> ids;
    std::deque<std::string> texts;
};
Names& AllNames() {
    // Created on first use, so names built during static initialisation work too.
    static Names names;
    return names;
}
// Floats per element, indexed by Value::Type. Textures have no entry and must be handled before
// using it.
constexpr size_t SizeOf[] = {1, 1, 4, 16};
}  // namespace

ShaderName::ShaderName(std::string_view name) {
    Names& all = AllNames();
    std::lock_guard guard(all.lock);
    auto found = all.ids.find(name);
    if (found == all.ids.end()) {
        all.texts.emplace_back(name);
        // The key must be the stored copy, as the caller's text may not live long enough. The id
        // is the index in `texts`, starting at 0.
        found = all.ids.emplace(all.texts.back(), int(all.texts.size()) - 1).first;
    }
    id = found->second;
}

const std::string& ShaderName::Text() const {
    Names& all = AllNames();
    std::lock_guard guard(all.lock);
    // The reference stays valid after unlocking, because names are never removed or changed.
    return all.texts[size_t(id)];
}

void Block::Changed() {
    // All blocks share this counter, so two changes never get the same version, even in different
    // blocks. Only uniqueness matters, so relaxed order is enough.
    static std::atomic<uint64_t> next{0};
    version = next.fetch_add(1, std::memory_order_relaxed) + 1;
}

// Returns where to write the numbers of a value, reusing its place if type and count are the same.
// The pointer is valid only until values are next added or removed.
float* Block::Place(ShaderName name, Value::Type type, size_t count) {
    Changed();
    Value* found = const_cast<Value*>(Find(name));
    if (found && (found->type != type || found->count != count)) {
        Remove(name);
        // Remove has shifted the entries, so the old pointer no longer refers to this value.
        found = nullptr;
    }
    if (!found) {
        // The new value begins at the current end: with 5 floats stored, a vector gets place 5 and
        // the array grows to 9.
        values.push_back({name, type, uint16_t(count), uint32_t(numbers.size())});
        numbers.resize(numbers.size() + count * SizeOf[type]);
        found = &values.back();
    }
    return numbers.data() + found->place;
}

void Block::Set(ShaderName name, int value) {
    *Place(name, Value::Int, 1) = std::bit_cast<float>(value);
}
void Block::Set(ShaderName name, float value) {
    *Place(name, Value::Float, 1) = value;
}
void Block::Set(ShaderName name, Vector4 value) {
    SetArray(name, std::span(&value, 1));
}
void Block::Set(ShaderName name, const Matrix4& value) {
    std::copy_n(value.m, 16, Place(name, Value::Matrix, 1));
}
void Block::SetArray(ShaderName name, std::span<const float> elements) {
    std::copy(elements.begin(), elements.end(), Place(name, Value::Float, elements.size()));
}
void Block::SetArray(ShaderName name, std::span<const Vector4> elements) {
    std::copy_n(reinterpret_cast<const float*>(elements.data()), elements.size() * 4,
                Place(name, Value::Vector, elements.size()));
}

// A null texture removes the value.
void Block::Set(ShaderName name, std::shared_ptr<Engine::Texture> texture) {
    const Value* found = Find(name);
    if (found && found->type == Value::Texture && texture) {
        Changed();
        // Replacing it in place keeps the indexes of all other textures.
        textures[found->place] = std::move(texture);
        return;
    }
    if (found) Remove(name);
    if (!texture) return;
    Changed();
    values.push_back({name, Value::Texture, 1, uint32_t(textures.size())});
    textures.push_back(std::move(texture));
}

void Block::SetTiling(ShaderName texture, Vector2 scale, Vector2 offset) {
    // The scale goes into x and y, the offset into z and w. A texture called "Wall" gets the
    // vector "Wall_ST".
    Set(ShaderName(texture.Text() + "_ST"), Vector4{scale.x, scale.y, offset.x, offset.y});
}

int Block::GetInt(ShaderName name) const {
    const Value* value = Find(name);
    if (!value || value->type == Value::Texture) return 0;
    // For vectors, matrices and arrays, this converts the first number. Missing values and
    // textures give 0.
    return value->type == Value::Int ? std::bit_cast<int>(*Numbers(*value)) : Saturate<int>(*Numbers(*value));
}

float Block::GetFloat(ShaderName name) const {
    const Value* value = Find(name);
    if (!value || value->type == Value::Texture) return 0;
    // A stored integer 3 must become 3.0, so its bits can't be read directly as a float.
    return value->type == Value::Int ? float(GetInt(name)) : *Numbers(*value);
}

Vector4 Block::GetVector(ShaderName name) const {
    const Value* value = Find(name);
    // Values of other types supply only x. For an array of vectors, the first one is returned.
    if (!value || value->type != Value::Vector) return {GetFloat(name)};
    const float* v = Numbers(*value);
    return {v[0], v[1], v[2], v[3]};
}

Color Block::GetColor(ShaderName name) const {
    Vector4 v = GetVector(name);
    return {v.x, v.y, v.z, v.w};
}

std::shared_ptr<Texture> Block::GetTexture(ShaderName name) const {
    const Value* value = Find(name);
    return value && value->type == Value::Texture ? TextureOf(*value) : nullptr;
}

void Block::Remove(ShaderName name) {
    const Value* found = Find(name);
    if (!found) return;
    Changed();
    // Copied because `found` points into the vector that the next line changes.
    Value gone = *found;
    values.erase(values.begin() + (found - values.data()));
    bool texture = gone.type == Value::Texture;
    auto size = uint32_t(texture ? 1 : gone.count * SizeOf[gone.type]);
    if (texture) {
        textures.erase(textures.begin() + gone.place);
    } else {
        numbers.erase(numbers.begin() + gone.place, numbers.begin() + gone.place + size);
    }
    for (auto& value : values) {
        // Moves only values in the same store. With a float at 0, a vector at 1 and a float at 5,
        // removing the vector moves the last to 1.
        if ((value.type == Value::Texture) == texture && value.place > gone.place) value.place -= size;
    }
}

void Block::Clear() {
    Changed();
    values.clear();
    numbers.clear();
    textures.clear();
}

// Values of the other block win, even with another type or count; those it lacks stay. Integers
// are copied as bits, like everything else.
void Block::Merge(const Block& other) {
    for (auto& value : other.values) {
        if (value.type == Value::Texture) {
            Set(value.name, other.TextureOf(value));
        } else {
            std::copy_n(other.Numbers(value), value.count * SizeOf[value.type],
                        Place(value.name, value.type, value.count));
        }
    }
}

// Adds to what the block already contains. The form of each member decides its type, and every
// plain number becomes a float.
void JsonForm<Block>::Read(const Json& json, Block& value, JsonReader& reader) {
    Detail::ExpectObject(json, reader);
    for (auto& [name, member] : json.items()) {
        if (member.is_number()) {
            value.Set(ShaderName(name), member.template get<float>());
        } else if (member.is_string() && !member.template get_ref<const std::string&>().starts_with('#')) {
            std::shared_ptr<Texture> texture;
            reader.ReadAt(name, member, texture);
            value.Set(ShaderName(name), std::move(texture));
        } else if (member.is_array() && member.size() < 4) {
            Vector4 vector;
            float* place = &vector.x;
            for (auto& number : member) reader.ReadAt(name, number, *place++);
            value.Set(ShaderName(name), vector);
        } else {
            Color color;
            reader.ReadAt(name, member, color);
            value.Set(ShaderName(name), color);
        }
    }
}

// Writes single numbers and single vectors. Textures, matrices and longer arrays are left out, so
// reading the result doesn't restore them.
Json JsonForm<Block>::Write(const Block& value, const JsonWriter& writer) {
    Json object = Json::object();
    for (auto& one : value.Values()) {
        const std::string& name = one.name.Text();
        if (one.type == Block::Value::Vector && one.count == 1)
            object[name] = writer.Write(value.GetVector(one.name));
        else if (one.type <= Block::Value::Float && one.count == 1)
            object[name] = writer.Write(value.GetFloat(one.name));
    }
    return object;
}

void JsonForm<std::shared_ptr<Texture>>::Read(const Json& json, std::shared_ptr<Texture>& value, JsonReader& reader) {
    value = Texture::Named(Detail::ReadText(json, reader));
    if (!value) reader.Fail("there is no such texture");
}

}  // namespace Engine
