/*
 * Converts messages to JSON and back. Writing walks over a message by reflection: Write goes
 * through the fields, WriteField handles lists and maps, and the WriteValue overload for the
 * value's C++ type formats it, calling Write again for a nested message. Reading is left to the
 * library: FromJson lets it turn the JSON into the binary format, using schemas in which
 * DeclaredSchemas has marked maps, and Decode fills the message from those bytes.
 */
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/descriptor_database.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/type_resolver_util.h>

#include <cmath>

#include <fmt/format.h>

#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "protocol/Message.h"
#include "protocol/Reflection.h"

namespace Protocol {

namespace {

constexpr const char* typeUrlPrefix = "type.googleapis.com";

/// Writes messages in the standard JSON format of protocol buffers. We don't use the library's writer, because it
/// leaves out map entries whose value is the default.
class JsonWriter {
public:
    explicit JsonWriter(bool withDefaults) : withDefaults(withDefaults) {}

    std::string Write(const Message& message) const {
        // The library's own types have special JSON forms that a walk over their fields wouldn't
        // give. A Duration of 1.5 seconds, for example, is the text "1.500s". Nested messages pass
        // through here as well.
        if (message.GetDescriptor()->file()->package() == "google.protobuf") return WriteWellKnown(message);
        const auto& type = *message.GetDescriptor();
        std::string members;
        for (int f = 0; f < type.field_count(); ++f) {
            const FieldDescriptor& field = *type.field(f);
            const bool absentMessage = field.message_type() && !field.is_repeated();
            // With defaults, a number 0 gives "n":0 and an empty list gives "n":[]; without them,
            // both are left out. An unset message is left out either way, because a type that
            // contains itself would otherwise be written without end.
            if (CountValues(message, field) == 0 && (!withDefaults || absentMessage)) continue;
            AddMember(members, Quote(field.json_name()), WriteField(message, field));
        }
        return "{" + members + "}";
    }

private:
    static void AddMember(std::string& members, std::string_view quotedName, std::string_view value) {
        if (!members.empty()) members += ',';
        members.append(quotedName).append(":").append(value);
    }

    static std::string Quote(std::string_view text) { return Engine::JsonText(text); }

    static std::string WriteWellKnown(const Message& message) {
        std::string json;
        const auto status = google::protobuf::util::MessageToJsonString(message, &json);
        // The conversion can fail, for example for a Timestamp after the year 9999. A null keeps
        // the surrounding JSON valid.
        return status.ok() ? json : "null";
    }

    std::string WriteField(const Message& message, const FieldDescriptor& field) const {
        if (!field.is_repeated()) return WriteValue(message, field, 0);
        const bool isMap = IsMap(field);
        std::string values;
        for (int i = 0; i < CountValues(message, field); ++i) {
            if (isMap) {
                AddEntry(values, message.GetReflection()->GetRepeatedMessage(message, &field, i));
            } else {
                if (i > 0) values += ',';
                values += WriteValue(message, field, i);
            }
        }
        return isMap ? "{" + values + "}" : "[" + values + "]";
    }

    void AddEntry(std::string& members, const Message& entry) const {
        const auto& type = *entry.GetDescriptor();
        // Key and value are written without asking CountValues, so an entry with the key "a" and
        // the value 0 gives "a":0. JSON keys must be text: the int 7 gets its quotes below, while
        // strings and 64-bit numbers already have them.
        std::string key = WriteValue(entry, *type.FindFieldByNumber(1), 0);
        if (!key.starts_with('"')) key = Quote(key);
        AddMember(members, key, WriteValue(entry, *type.FindFieldByNumber(2), 0));
    }

    std::string WriteValue(const Message& message, const FieldDescriptor& field, int index) const {
        return VisitValue(message, field, index, [&](const auto& value) { return WriteValue(field, value); });
    }
    std::string WriteValue(const FieldDescriptor&, const Message& value) const { return Write(value); }
    std::string WriteValue(const FieldDescriptor& field, const std::string& value) const {
        return field.type() == FieldDescriptor::TYPE_BYTES ? Quote(Engine::Base64(value)) : Quote(value);
    }
    std::string WriteValue(const FieldDescriptor&, bool value) const { return value ? "true" : "false"; }
    std::string WriteValue(const FieldDescriptor& field, int value) const {
        // Plain int32 fields arrive here too and have no enum_type(). A number that the
        // enumeration doesn't name is written as a number.
        const auto* name = field.enum_type() ? field.enum_type()->FindValueByNumber(value) : nullptr;
        return name ? Quote(name->name()) : std::to_string(value);
    }
    std::string WriteValue(const FieldDescriptor&, uint32_t value) const { return std::to_string(value); }
    // Receives int64_t and uint64_t. For bool, int and uint32_t the compiler prefers the overloads
    // above, because they aren't templates.
    std::string WriteValue(const FieldDescriptor&, std::integral auto value) const {
        return Quote(std::to_string(value));  // as text, because many JSON readers can't represent all 64-bit numbers
    }
    std::string WriteValue(const FieldDescriptor&, std::floating_point auto value) const {
        if (std::isnan(value)) return Quote("NaN");
        if (std::isinf(value)) return Quote(value > 0 ? "Infinity" : "-Infinity");
        // Gives the shortest digits that read back as the same value. The type matters: 0.1f gives
        // 0.1, but converted to double it would give 0.10000000149011612.
        return fmt::format("{}", value);
    }

    bool withDefaults;
};

// Needs no body, because it is only named inside decltype, where the compiler deduces Name from
// the function's signature.
template <class Name>
Name ParameterOf(bool (google::protobuf::DescriptorDatabase::*)(Name, google::protobuf::FileDescriptorProto*));
/// The type in which the library passes names. Older versions use const std::string&, newer ones a string_view.
using NameParameter = decltype(ParameterOf(&google::protobuf::DescriptorDatabase::FindFileByName));

/// The program's schemas, changed so that the library's JSON reader recognises our maps.
class DeclaredSchemas : public google::protobuf::DescriptorDatabase {
public:
    bool FindFileByName(NameParameter name, google::protobuf::FileDescriptorProto* file) override {
        return Copy(google::protobuf::DescriptorPool::generated_pool()->FindFileByName(name), file);
    }
    bool FindFileContainingSymbol(NameParameter name, google::protobuf::FileDescriptorProto* file) override {
        return Copy(google::protobuf::DescriptorPool::generated_pool()->FindFileContainingSymbol(name), file);
    }
    bool FindFileContainingExtension(NameParameter, int, google::protobuf::FileDescriptorProto*) override {
        return false;
    }

private:
    static bool Copy(const google::protobuf::FileDescriptor* from, google::protobuf::FileDescriptorProto* to) {
        if (!from) return false;
        from->CopyTo(to);
        for (int m = 0; m < from->message_type_count(); ++m) {
            const auto& type = *from->message_type(m);
            for (int f = 0; f < type.field_count(); ++f) {
                if (!IsMap(*type.field(f))) continue;
                // The entry type is nested in the message that has the map, and CopyTo keeps the
                // order, so its index also finds it in the copy. Without the option, the reader
                // would expect a list of key and value objects instead of {"a":1}.
                const int entry = type.field(f)->message_type()->index();
                to->mutable_message_type(m)->mutable_nested_type(entry)->mutable_options()->set_map_entry(true);
            }
        }
        return true;
    }
};

google::protobuf::util::TypeResolver& DeclaredTypes() {
    // Created on the first call, in this order because each object uses the one before it, and
    // destroyed in reverse.
    static DeclaredSchemas schemas;
    static google::protobuf::DescriptorPool pool(&schemas);
    static const std::unique_ptr<google::protobuf::util::TypeResolver> types(
        google::protobuf::util::NewTypeResolverForDescriptorPool(typeUrlPrefix, &pool));
    return *types;
}

}  // namespace

std::string ToText(const Message& message) {
    return JsonWriter(false).Write(message);
}

std::string ToJson(const Message& message) {
    return JsonWriter(true).Write(message);
}

bool FromJson(std::string_view json, Message& into, UnknownMembers unknown) {
    const std::string type = fmt::format("{}/{}", typeUrlPrefix, into.GetDescriptor()->full_name());
    std::string bytes;
    google::protobuf::util::JsonParseOptions options;
    options.ignore_unknown_fields = unknown == UnknownMembers::Ignore;
    const auto status =
        google::protobuf::util::JsonToBinaryString(&DeclaredTypes(), type, {json.data(), json.size()}, &bytes, options);
    // If the library rejects the JSON, Decode isn't called and the message stays as it was.
    return status.ok() && Decode(bytes, into);
}

}  // namespace Protocol
