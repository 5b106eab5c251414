#pragma once

#include <array>
#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/base/JsonLibrary.h"

#include "engine/base/Describe.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"

/// Reads and writes JSON for every type with a Describe function. Rules for reading:
/// - A member is read into the field with exactly its name, or else into the field whose name differs only in case.
/// - Unknown members are ignored. Missing and null members leave the field unchanged.
/// - Elements are added to the lists and maps that the fields hold already. In a map of objects, null values are
/// skipped.
/// - Numbers may be written as text.
/// - A value that doesn't fit throws a JsonError, whose message has the value's path in the document.
namespace Engine {

/// A JSON document. Objects keep the order of their members.
using Json = nlohmann::ordered_json;

class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
    JsonError(const std::string& message, const Json* part) : std::runtime_error(message), part(part) {}

    /// The faulty part of the document, from which LineOf finds the line; null if unknown. Don't use it after the
    /// document is destroyed.
    const Json* part = nullptr;
};

enum class JsonNaming { AsWritten, SnakeCase };

struct JsonOptions {
    /// Throws a JsonError for unknown members.
    bool strict = false;
    /// How the document writes the names of fields: unchanged, or "player_name" for playerName.
    JsonNaming naming = JsonNaming::AsWritten;
    /// Leaves out empty optional values and null pointers when writing.
    bool omitNull = false;
    /// Writes enumerations by name instead of number. Reading accepts both.
    bool enumNames = false;
};

/// Lets JsonReader look up scene objects and colours by name while it reads a content file.
class ReferenceResolver {
public:
    virtual ~ReferenceResolver() = default;
    /// Sets a reference field to the scene object that the document refers to. May do so later, when all objects exist.
    virtual void Resolve(const Json& reference, void* field, const ReferenceType& type) = 0;
    /// Called for each member of an object that matches no field.
    virtual void Unknown(const std::string& name, const Json& member) = 0;
    /// Returns the colour with this name; null if there is none.
    virtual const Color* FindColor(std::string_view name) { return (void)name, nullptr; }
};

namespace Detail {
/// Type of a function that calls the Describe function of an object. A template would slow down the compilation of
/// every type with a Describe function.
using DescribeCall = void (*)(void* object, Fields& fields);
template <class Describe>
void CallDescribe(void* describe, Fields& fields) {
    (*static_cast<Describe*>(describe))(fields);
}
}  // namespace Detail

/// Reads values from a document and keeps track of the path to the current one, for error messages.
class JsonReader {
public:
    explicit JsonReader(JsonOptions options = {}, ReferenceResolver* resolver = nullptr)
        : options(options), resolver(resolver) {}

    template <class T>
    void Read(const Json& json, T& value);
    void Read(const Json& json, void* value, const ValueType& type);
    /// Reads a value that lies one step deeper in the document. The step, such as a member's name, becomes part of the
    /// path.
    void ReadAt(std::string_view step, const Json& json, void* value, const ValueType& type);
    template <class T>
    void ReadAt(std::string_view step, const Json& json, T& value);
    /// Reads an object that has no Describe function of its own. The callback describe visits its fields instead.
    template <class Describe>
    void ReadObject(const Json& json, Describe&& describe) {
        ReadObject(json, &describe, Detail::CallDescribe<std::remove_reference_t<Describe>>);
    }
    void ReadObject(const Json& json, void* object, Detail::DescribeCall describe);

    /// Throws a JsonError with the current path.
    [[noreturn]] void Fail(std::string_view problem) const;
    /// Returns the path to the current value, such as "parts.wing.0".
    std::string Path() const;
    const JsonOptions& Options() const { return options; }
    ReferenceResolver* Resolver() const { return resolver; }

private:
    class ObjectFields;
    struct Step {
        std::string_view name;
        const Json* part;
        const Step* before;
    };

    JsonOptions options;
    ReferenceResolver* resolver;
    const Step* last = nullptr;
    const Json* document = nullptr;
};

class JsonWriter {
public:
    explicit JsonWriter(JsonOptions options = {}) : options(options) {}

    template <class T>
    Json Write(const T& value) const;
    Json Write(const void* value, const ValueType& type) const;
    const JsonOptions& Options() const { return options; }
    /// Writes an object that has no Describe function of its own. The callback describe visits its fields instead.
    template <class Describe>
    Json WriteObject(Describe&& describe) const {
        return WriteObject(&describe, Detail::CallDescribe<std::remove_reference_t<Describe>>);
    }
    Json WriteObject(void* object, Detail::DescribeCall describe) const;

private:
    JsonOptions options;
};

/// Converts T to and from JSON. Specialise it for types without a Describe function, or choose another form for a
/// single field with Fields::As.
template <class T>
struct JsonForm;

enum class ValueKind { Boolean, Integer, Real, Text, Enumeration, List, Map, Object, Reference, Other };

/// Run-time information about a type: lets code work with a field without knowing its C++ type.
struct ValueType {
    const std::type_info& cppType;
    ValueKind kind;
    void (*read)(const Json& json, void* value, JsonReader& reader);
    Json (*write)(const void* value, const JsonWriter& writer);
    /// Copies a value; objects are copied field by field. Null if the type can't be copied.
    void (*copy)(void* to, const void* from);
    /// Calls visit for each element of a List or Map. Null for other types.
    void (*each)(void* value, const std::function<void(void* element, const ValueType& type)>& visit);
    /// Returns the type of the elements of a List or Map. Null for other types.
    const ValueType& (*element)();
    /// Visits the fields of an Object. Null for other types.
    void (*describe)(void* value, Fields& fields);
    /// Set only for the kind Reference.
    const ReferenceType* reference;
};

template <class T, std::same_as<Json> Document>
void ReadJson(const Document& json, T& value, JsonOptions options = {}) {
    JsonReader(options).Read(json, value);
}
/// Parses a document. Throws JsonError if the text isn't JSON; the message begins with the source and the line, such as
/// "views/Menu.json:12". Also throws if lists and objects are nested more than 500 deep. If several members of an
/// object have the same name, the last one counts.
Json ParseJson(std::string_view text, std::string_view source = "line");
/// Returns the line on which a part of the document begins, for example JsonError::part. The text must be the one that
/// the document was parsed from. Returns 0 if the part doesn't belong to the document.
int LineOf(const Json* part, const Json& document, std::string_view text);
template <class T>
void ReadJson(std::string_view text, T& value, JsonOptions options = {}) {
    ReadJson(ParseJson(text), value, options);
}
template <class T, class Document>
T FromJson(const Document& textOrJson, JsonOptions options = {}) {
    T value{};
    ReadJson(textOrJson, value, options);
    return value;
}
template <class T>
Json ToJson(const T& value, JsonOptions options = {}) {
    return JsonWriter(options).Write(value);
}
/// Returns the document as compact text on a single line. Invalid UTF-8 is replaced.
std::string JsonText(const Json& json);
/// Returns the document on several lines, indented by two spaces per level.
std::string IndentedJsonText(const Json& json);
template <class T>
std::string ToJsonText(const T& value, JsonOptions options = {}) {
    return JsonText(ToJson(value, options));
}

namespace Detail {

int64_t ReadInteger(const Json& json, int64_t low, int64_t high, JsonReader& reader);
uint64_t ReadUnsigned(const Json& json, uint64_t high, JsonReader& reader);
double ReadReal(const Json& json, JsonReader& reader);
bool ReadBoolean(const Json& json, JsonReader& reader);
std::string ReadText(const Json& json, JsonReader& reader);
/// Writes the shortest decimal number that reads back as the same float.
Json WriteFloat(float value);
// These functions replace Json's own conversions, which every file that describes fields would compile again.
Json WriteNull();
Json WriteBoolean(bool value);
Json WriteInteger(int64_t value);
Json WriteUnsigned(uint64_t value);
Json WriteReal(double value);
Json WriteText(std::string_view value);
void ExpectArray(const Json& json, JsonReader& reader);
void ExpectObject(const Json& json, JsonReader& reader);
/// Reads count numbers from a list, or from an object whose members are named by the letters in names, such as "xyz".
void ReadComponents(const Json& json, const char* names, float* values, int count, JsonReader& reader);
void ReadColor(const Json& json, Color& value, JsonReader& reader);

/// Reads a list. The callback add appends a new element to it and returns the element's address.
void ReadList(const Json& json, void* list, const ValueType& element, void* (*add)(void* list), JsonReader& reader);
/// Reads a map. The callback place returns the address of a key's value, and adds the key if necessary.
void ReadMap(const Json& json, void* map, const ValueType& element,
             void* (*place)(void* map, const std::string& key, JsonReader& reader), JsonReader& reader);
Json WriteList(const void* list, const ValueType& type, const JsonWriter& writer);
using MemberVisitor = std::function<void(std::string name, const void* element)>;
/// Writes a map. The callback each calls visit for all of its members.
Json WriteMap(const void* map, const ValueType& element, void (*each)(const void* map, const MemberVisitor& visit),
              const JsonWriter& writer);

template <class K>
K KeyFromText(const std::string& text, JsonReader& reader) {
    if constexpr (std::is_same_v<K, std::string>) {
        return text;
    } else {
        K key{};
        reader.Read(WriteText(text), key);
        return key;
    }
}
template <class K>
std::string KeyToText(const K& key) {
    if constexpr (std::is_same_v<K, std::string>) {
        return key;
    } else if constexpr (std::is_enum_v<K>) {
        return std::string(EnumName(key));
    } else {
        return std::to_string(key);
    }
}

template <class T>
concept MapLike = requires { typename T::mapped_type; };
template <class T>
concept SetLike = requires { typename T::key_type; } && !MapLike<T>;
template <class T>
concept ListLike = requires(T& list) { list.emplace_back(); } && !std::is_same_v<T, std::string>;

template <class T>
concept RecordList = ListLike<T> && Described<typename T::value_type>;
template <class T>
concept RecordMap = MapLike<T> && Described<typename T::mapped_type>;

template <class T>
void* AddElement(void* list) {
    return &static_cast<T*>(list)->emplace_back();
}
void CopyFields(void* to, const void* from, DescribeCall describe);
void CopyElements(void* to, const void* from, const ValueType& type, void* (*add)(void* list));

template <class T>
constexpr ValueKind KindOf() {
    if constexpr (requires { JsonForm<T>::Kind; })
        return JsonForm<T>::Kind;
    else if constexpr (std::is_same_v<T, bool>)
        return ValueKind::Boolean;
    else if constexpr (std::is_integral_v<T>)
        return ValueKind::Integer;
    else if constexpr (std::is_floating_point_v<T>)
        return ValueKind::Real;
    else if constexpr (std::is_same_v<T, std::string>)
        return ValueKind::Text;
    else if constexpr (std::is_enum_v<T>)
        return ValueKind::Enumeration;
    else if constexpr (Described<T>)
        return ValueKind::Object;
    else if constexpr (MapLike<T>)
        return ValueKind::Map;
    else if constexpr (ListLike<T> || SetLike<T>)
        return ValueKind::List;
    else
        return ValueKind::Other;
}

// The functions of a ValueType follow. They aren't lambdas, because they exist for every type of field, and lambdas
// took several times as long to compile.

template <class T, class Form>
void ReadValue(const Json& json, void* value, JsonReader& reader) {
    Form::Read(json, *static_cast<T*>(value), reader);
}
template <class T, class Form>
Json WriteValue(const void* value, const JsonWriter& writer) {
    return Form::Write(*static_cast<const T*>(value), writer);
}

template <class T>
void CopyObject(void* to, const void* from) {
    CopyFields(to, from, TypeOf<T>().describe);
}
template <class T>
void CopyList(void* to, const void* from) {
    if (to == from) return;
    static_cast<T*>(to)->clear();
    CopyElements(to, from, TypeOf<T>(), AddElement<T>);
}
template <class T>
void CopyMap(void* to, const void* from) {
    if (to == from) return;
    T& copy = *static_cast<T*>(to);
    copy.clear();
    for (auto& [key, element] : *static_cast<const T*>(from)) {
        TypeOf<typename T::mapped_type>().copy(&copy[key], &element);
    }
}
template <class T>
void CopyValue(void* to, const void* from) {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}
/// Returns the function that copies a T. Types with a Describe function, and lists and maps of them, are copied field
/// by field, because their assignment operators would double the compile time.
template <class T>
constexpr auto CopyOf() -> void (*)(void* to, const void* from) {
    if constexpr (Described<T>)
        return CopyObject<T>;
    else if constexpr (RecordList<T>)
        return CopyList<T>;
    else if constexpr (RecordMap<T>)
        return CopyMap<T>;
    else if constexpr (std::is_copy_assignable_v<T>)
        return CopyValue<T>;
    else
        return nullptr;
}

using ElementVisitor = std::function<void(void* element, const ValueType& type)>;
template <class T>
void VisitMap(void* value, const ElementVisitor& visit) {
    for (auto& [key, element] : *static_cast<T*>(value)) visit(&element, TypeOf<typename T::mapped_type>());
}
template <class T>
void VisitList(void* value, const ElementVisitor& visit) {
    for (auto& element : *static_cast<T*>(value)) {
        visit(const_cast<typename T::value_type*>(&element), TypeOf<typename T::value_type>());
    }
}
template <class T>
constexpr auto EachOf() -> void (*)(void* value, const ElementVisitor& visit) {
    if constexpr (MapLike<T>)
        return VisitMap<T>;
    else if constexpr ((ListLike<T> || SetLike<T>) && !std::is_same_v<T, std::vector<bool>>)
        return VisitList<T>;
    else
        return nullptr;
}
template <class T>
constexpr auto ElementOf() -> const ValueType& (*)() {
    if constexpr (MapLike<T>)
        return TypeOf<typename T::mapped_type>;
    else if constexpr (ListLike<T> || SetLike<T>)
        return TypeOf<typename T::value_type>;
    else
        return nullptr;
}

template <class T>
void DescribeObject(void* value, Fields& fields) {
    static_cast<T*>(value)->Describe(fields);
}
template <class T>
constexpr DescribeCall DescribeOf() {
    if constexpr (Described<T>)
        return DescribeObject<T>;
    else
        return nullptr;
}

template <class T>
const ReferenceType* ReferenceOf() {
    if constexpr (requires { JsonForm<T>::Reference(); })
        return &JsonForm<T>::Reference();
    else
        return nullptr;
}

template <class T, class Form>
const ValueType& TypeWithForm() {
    static const ValueType type{typeid(T),   KindOf<T>(),    ReadValue<T, Form>, WriteValue<T, Form>, CopyOf<T>(),
                                EachOf<T>(), ElementOf<T>(), DescribeOf<T>(),    ReferenceOf<T>()};
    return type;
}
}  // namespace Detail

template <class T>
const ValueType& TypeOf() {
    return Detail::TypeWithForm<T, JsonForm<T>>();
}

template <class Form, class T>
Fields& Fields::As(const char* name, T& value) {
    Visit(name, &value, Detail::TypeWithForm<T, Form>());
    return *this;
}

template <class T>
void JsonReader::Read(const Json& json, T& value) {
    Read(json, &value, TypeOf<T>());
}
template <class T>
void JsonReader::ReadAt(std::string_view step, const Json& json, T& value) {
    ReadAt(step, json, &value, TypeOf<T>());
}
template <class T>
Json JsonWriter::Write(const T& value) const {
    return Write(&value, TypeOf<T>());
}

/// The default form. Supports described objects, numbers, text, enumerations, lists, sets and maps. Specialisations for
/// other types follow.
template <class T>
struct JsonForm {
    static void Read(const Json& json, T& value, JsonReader& reader) {
        if constexpr (std::is_same_v<T, bool>) {
            value = Detail::ReadBoolean(json, reader);
        } else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
            value = T(Detail::ReadInteger(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max(), reader));
        } else if constexpr (std::is_integral_v<T>) {
            value = T(Detail::ReadUnsigned(json, std::numeric_limits<T>::max(), reader));
        } else if constexpr (std::is_floating_point_v<T>) {
            value = T(Detail::ReadReal(json, reader));
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = Detail::ReadText(json, reader);
        } else if constexpr (std::is_enum_v<T>) {
            if (json.is_string()) {
                if (auto named = EnumFromName<T>(json.template get_ref<const std::string&>())) {
                    value = *named;
                    return;
                }
            }
            using Number = std::underlying_type_t<T>;
            value = T(Detail::ReadInteger(json, int64_t(std::numeric_limits<Number>::min()),
                                          int64_t(std::numeric_limits<Number>::max()), reader));
        } else if constexpr (Described<T>) {
            reader.ReadObject(json, &value, TypeOf<T>().describe);
        } else if constexpr (Detail::MapLike<T>) {
            auto place = [](void* map, const std::string& key, JsonReader& at) -> void* {
                return &(*static_cast<T*>(map))[Detail::KeyFromText<typename T::key_type>(key, at)];
            };
            Detail::ReadMap(json, &value, TypeOf<typename T::mapped_type>(), place, reader);
        } else if constexpr (Detail::SetLike<T> || std::is_same_v<T, std::vector<bool>>) {
            // Elements of a set or vector<bool> have no address to read into, those of a deque do.
            std::deque<typename T::value_type> list;
            reader.Read(json, list);
            for (auto& element : list) value.insert(value.end(), std::move(element));
        } else if constexpr (Detail::ListLike<T>) {
            Detail::ReadList(json, &value, TypeOf<typename T::value_type>(), Detail::AddElement<T>, reader);
        } else {
            static_assert(Described<T>, "Give this type a Describe(Fields&) or a JsonForm");
        }
    }

    static Json Write(const T& value, const JsonWriter& writer) {
        if constexpr (std::is_same_v<T, float>) {
            return Detail::WriteFloat(value);
        } else if constexpr (std::is_same_v<T, bool>) {
            return Detail::WriteBoolean(value);
        } else if constexpr (std::is_floating_point_v<T>) {
            return Detail::WriteReal(value);
        } else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>) {
            return Detail::WriteInteger(value);
        } else if constexpr (std::is_integral_v<T>) {
            return Detail::WriteUnsigned(value);
        } else if constexpr (std::is_same_v<T, std::string>) {
            return Detail::WriteText(value);
        } else if constexpr (std::is_enum_v<T>) {
            if (writer.Options().enumNames && !EnumName(value).empty()) return Detail::WriteText(EnumName(value));
            return writer.Write(std::underlying_type_t<T>(value));
        } else if constexpr (Described<T>) {
            return writer.WriteObject(const_cast<T*>(&value), TypeOf<T>().describe);
        } else if constexpr (Detail::MapLike<T>) {
            auto each = [](const void* map, const Detail::MemberVisitor& visit) {
                for (auto& [key, element] : *static_cast<const T*>(map)) visit(Detail::KeyToText(key), &element);
            };
            return Detail::WriteMap(&value, TypeOf<typename T::mapped_type>(), each, writer);
        } else if constexpr (std::is_same_v<T, std::vector<bool>>) {
            return writer.Write(std::deque<bool>(value.begin(), value.end()));
        } else {
            return Detail::WriteList(&value, TypeOf<T>(), writer);
        }
    }
};

template <class T>
struct JsonForm<std::optional<T>> {
    static void Read(const Json& json, std::optional<T>& value, JsonReader& reader) {
        if (!value) value = T();
        reader.Read(json, *value);
    }
    static Json Write(const std::optional<T>& value, const JsonWriter& writer) {
        return value ? writer.Write(*value) : Detail::WriteNull();
    }
};

namespace Detail {
template <class Pointer>
struct PointerForm {
    using T = typename Pointer::element_type;
    static void Read(const Json& json, Pointer& value, JsonReader& reader) {
        if (!value) value = Pointer(new T());
        reader.Read(json, *value);
    }
    static Json Write(const Pointer& value, const JsonWriter& writer) {
        return value ? writer.Write(*value) : WriteNull();
    }
};
}  // namespace Detail
template <class T>
struct JsonForm<std::unique_ptr<T>> : Detail::PointerForm<std::unique_ptr<T>> {};
template <class T>
struct JsonForm<std::shared_ptr<T>> : Detail::PointerForm<std::shared_ptr<T>> {};

template <class T, size_t N>
struct JsonForm<std::array<T, N>> {
    static void Read(const Json& json, std::array<T, N>& value, JsonReader& reader) {
        Detail::ExpectArray(json, reader);
        if (json.size() > N) reader.Fail("too many elements");
        for (size_t i = 0; i < json.size(); ++i) reader.ReadAt(std::to_string(i), json[i], value[i]);
    }
    static Json Write(const std::array<T, N>& value, const JsonWriter& writer) {
        return writer.Write(std::deque<T>(value.begin(), value.end()));
    }
};

/// A field of type Json receives its part of the document unchanged.
template <>
struct JsonForm<Json> {
    static void Read(const Json& json, Json& value, JsonReader& reader);
    static Json Write(const Json& value, const JsonWriter& writer);
};

/// A date is written as ISO 8601 text.
template <>
struct JsonForm<DateTime> {
    static void Read(const Json& json, DateTime& value, JsonReader& reader);
    static Json Write(const DateTime& value, const JsonWriter& writer);
};
template <>
struct JsonForm<TimeSpan> {
    static void Read(const Json& json, TimeSpan& value, JsonReader& reader);
    static Json Write(const TimeSpan& value, const JsonWriter& writer);
};

/// Vectors are written as [x, y]; {"x": …, "y": …} can be read too.
template <>
struct JsonForm<Vector2> {
    static void Read(const Json& json, Vector2& v, JsonReader& reader) {
        Detail::ReadComponents(json, "xy", &v.x, 2, reader);
    }
    static Json Write(const Vector2& v, const JsonWriter& writer);
};
template <>
struct JsonForm<Vector3> {
    static void Read(const Json& json, Vector3& v, JsonReader& reader) {
        Detail::ReadComponents(json, "xyz", &v.x, 3, reader);
    }
    static Json Write(const Vector3& v, const JsonWriter& writer);
};
template <>
struct JsonForm<Vector4> {
    static void Read(const Json& json, Vector4& v, JsonReader& reader) {
        Detail::ReadComponents(json, "xyzw", &v.x, 4, reader);
    }
    static Json Write(const Vector4& v, const JsonWriter& writer);
};
/// A rotation is written as the quaternion [x, y, z, w]. [x, y, z] is read as Euler angles in degrees.
template <>
struct JsonForm<Quaternion> {
    static void Read(const Json& json, Quaternion& q, JsonReader& reader);
    static Json Write(const Quaternion& q, const JsonWriter& writer);
};
/// Reads a colour from "#RRGGBB", "#RRGGBBAA", [r, g, b], [r, g, b, a], {"r": …} or a name that the ReferenceResolver
/// knows.
template <>
struct JsonForm<Color> {
    static void Read(const Json& json, Color& color, JsonReader& reader) { Detail::ReadColor(json, color, reader); }
    static Json Write(const Color& c, const JsonWriter& writer);
};

}  // namespace Engine
