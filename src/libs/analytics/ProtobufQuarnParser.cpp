/*
 * Turns a protobuf message into analytics parameters, with one text for each field that has a
 * value other than its default. ToStringMap takes the fields in the order of their numbers and
 * gives each to ParseField, which uses ParseValue for single values and list elements, and
 * ParseMapEntry for maps. Nested messages go from ParseValue to ParseMessage and from there back
 * to ParseField, to any depth. An empty text from ParseField means that the field is to be left
 * out.
 */
#include "libs/analytics/ProtobufQuarnParser.h"

#include <algorithm>

#include "engine/base/Crypto.h"
#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "protocol/Message.h"
#include "protocol/Reflection.h"

namespace Dravo {
namespace {

using Protocol::FieldDescriptor;
using Protocol::Message;

// None is for a parameter's own value, which is plain text. WhereJsonHasThem is for values inside
// other values, and Always for the keys of maps, which JSON quotes even if they are numbers.
enum class Quotes { None, WhereJsonHasThem, Always };

/// Writes the members of objects in the order of their names, because protobuf keeps them in a random one.
std::string SpacedJson(const Engine::Json& value) {
    if (!value.is_structured()) return Engine::JsonText(value);
    std::vector<std::string> members;
    for (auto& [name, member] : value.items()) {
        members.push_back((value.is_object() ? Engine::JsonText(name) + ": " : "") + SpacedJson(member));
    }
    // Arrays keep their order, because it is part of their value. For example, {"b":1,"a":[]}
    // becomes { "a": [ ], "b": 1 }, with a single space inside the empty array.
    if (value.is_object()) std::ranges::sort(members);
    const std::string inside = members.empty() ? " " : " " + Engine::Join(members, ", ") + " ";
    return value.is_object() ? "{" + inside + "}" : "[" + inside + "]";
}

std::vector<const FieldDescriptor*> FieldsByNumber(const Message& message) {
    std::vector<const FieldDescriptor*> fields;
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i)
        fields.push_back(message.GetDescriptor()->field(i));
    // Descriptors list fields as they are declared, which needn't follow their numbers. Numbers
    // are unique within a message, so the order is always the same.
    std::sort(fields.begin(), fields.end(), [](auto* a, auto* b) { return a->number() < b->number(); });
    return fields;
}

/// Empty if the field has its default value.
std::string ParseField(const Message& message, const FieldDescriptor& field, Quotes quotes);

std::string ParseMessage(const Message& message) {
    const std::string_view type = message.GetDescriptor()->full_name();
    if (type == "google.protobuf.Struct") return SpacedJson(Engine::ParseJson(Protocol::ToJson(message)));
    // Loses its quotes here because ParseValue adds them where they are needed. A timestamp that
    // is itself a parameter's value thus stays without them.
    if (type == "google.protobuf.Timestamp") return Engine::Replace(Protocol::ToJson(message), "\"", "");
    std::string members;
    for (const FieldDescriptor* field : FieldsByNumber(message)) {
        const std::string value = ParseField(message, *field, Quotes::WhereJsonHasThem);
        // Leaves out defaults. If all fields are left out the result is "{}", which isn't empty,
        // so a nested message that is set doesn't vanish from its parent.
        if (value.empty()) continue;
        if (!members.empty()) members += ',';
        members.append("\"").append(field->name()).append("\":").append(value);
    }
    return "{" + members + "}";
}

std::string ParseValue(const Message& message, const FieldDescriptor& field, int index, Quotes quotes) {
    const auto* names = field.enum_type();
    const bool bytes = field.type() == FieldDescriptor::TYPE_BYTES;
    // Right for texts, bytes and enums. For messages the visitor below sets it again, since of
    // those just a Timestamp is written as a text.
    bool quoted = field.cpp_type() == FieldDescriptor::CPPTYPE_STRING || names;
    std::string text = Protocol::VisitValue(message, field, index, [&](const auto& value) -> std::string {
        using Value = std::decay_t<decltype(value)>;
        if constexpr (std::is_same_v<Value, Message>) {
            quoted = value.GetDescriptor()->full_name() == "google.protobuf.Timestamp";
            return ParseMessage(value);
        } else if constexpr (std::is_same_v<Value, std::string>) {
            return bytes ? Engine::Base64(value) : value;
        } else if constexpr (std::is_same_v<Value, bool>) {
            return value ? "true" : "false";
        } else if constexpr (std::is_floating_point_v<Value>) {
            return Engine::FormatValue(value).ToString("R");
        } else {
            // An enum value that has no name in this schema is written as its number, but still
            // quoted like a name.
            const auto* name = names ? names->FindValueByNumber(int(value)) : nullptr;
            return name ? std::string(name->name()) : std::to_string(value);
        }
    });
    // Has to follow the visit, which may change `quoted`. With WhereJsonHasThem the text ok gets
    // quotes and the number 5 doesn't; with Always 5 gets them too.
    const bool adds = quotes == Quotes::Always || (quotes == Quotes::WhereJsonHasThem && quoted);
    return adds ? "\"" + text + "\"" : text;
}

// Protobuf represents a map entry as a message with the key as field 1 and the value as field 2.
// Both are written without a check for defaults, so an entry from 0 to 0 is kept as "0":0.
std::string ParseMapEntry(const Message& entry) {
    const auto& type = *entry.GetDescriptor();
    return ParseValue(entry, *type.FindFieldByNumber(1), 0, Quotes::Always) + ":" +
           ParseValue(entry, *type.FindFieldByNumber(2), 0, Quotes::WhereJsonHasThem);
}

// Also true for a bool that is false. Texts and messages never count as zero, so for them the
// number of values decides in ParseField.
bool IsZero(const Message& message, const FieldDescriptor& field) {
    return Protocol::VisitValue(message, field, 0, [](const auto& value) {
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(value)>>) {
            return value == 0;  // -0 counts as zero here, although protobuf treats it as set
        } else {
            return false;
        }
    });
}

std::string ParseField(const Message& message, const FieldDescriptor& field, Quotes quotes) {
    const int count = Protocol::CountValues(message, field);
    if (count == 0) return {};
    // A single zero is left out even if it was set explicitly. Zeros in lists are kept, because
    // dropping them would shift the others: 0 and 3 give [0,3].
    if (!field.is_repeated()) return IsZero(message, field) ? "" : ParseValue(message, field, 0, quotes);
    const bool map = Protocol::IsMap(field);
    std::string values;
    for (int i = 0; i < count; ++i) {
        if (i > 0) values += ',';
        // Elements get their quotes whatever the caller asked for. A text "a" as a parameter's own
        // value is written as a, but a list with it as ["a"].
        values += map ? ParseMapEntry(message.GetReflection()->GetRepeatedMessage(message, &field, i))
                      : ParseValue(message, field, i, Quotes::WhereJsonHasThem);
    }
    return map ? "{" + values + "}" : "[" + values + "]";
}

}  // namespace

std::string ProtobufQuarnParser::GetProtoName(const Message& message) {
    return std::string(message.GetDescriptor()->full_name());
}

AnalyticsParameters ProtobufQuarnParser::ToStringMap(const Message& message) {
    AnalyticsParameters parameters;
    for (const FieldDescriptor* field : FieldsByNumber(message)) {
        std::string text = ParseField(message, *field, Quotes::None);
        // A field at its default gives no parameter at all, not one with an empty value.
        if (!text.empty()) parameters[std::string(field->name())] = std::move(text);
    }
    return parameters;
}

}  // namespace Dravo
