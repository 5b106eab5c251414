#include "engine/base/Json.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <functional>

#include <fmt/format.h>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Engine {
namespace {

std::string SnakeCase(std::string_view name) {
    std::string result;
    for (size_t i = 0; i < name.size(); ++i) {
        bool upper = name[i] >= 'A' && name[i] <= 'Z';
        bool afterLower = i > 0 && !(name[i - 1] >= 'A' && name[i - 1] <= 'Z') && name[i - 1] != '_';
        bool beforeLower =
            i > 0 && i + 1 < name.size() && name[i + 1] >= 'a' && name[i + 1] <= 'z' && name[i - 1] != '_';
        if (upper && (afterLower || beforeLower)) result += '_';
        result += upper ? char(name[i] + 32) : name[i];
    }
    return result;
}

std::string MemberName(std::string_view field, JsonNaming naming) {
    return naming == JsonNaming::SnakeCase ? SnakeCase(field) : std::string(field);
}

class FieldWriter final : public Fields {
public:
    explicit FieldWriter(const JsonWriter& writer) : writer(writer) {}
    Json object = Json::object();

protected:
    void Visit(const char* name, void* value, const ValueType& type) override {
        Json member = type.write(value, writer);
        if (member.is_null() && writer.Options().omitNull) return;
        object[MemberName(name, writer.Options().naming)] = std::move(member);
    }

private:
    const JsonWriter& writer;
};

}  // namespace

class JsonReader::ObjectFields final : public Fields {
public:
    ObjectFields(JsonReader& reader, const Json& object) : reader(reader), object(object) {}

    void RejectUnknown() const {
        for (auto& [name, member] : object.items()) {
            bool known = std::any_of(used.begin(), used.end(), [&](const Json* one) { return one == &member; });
            if (!known) reader.Fail("unknown member \"" + name + "\"");
        }
    }

protected:
    void Visit(const char* name, void* value, const ValueType& type) override {
        std::string wanted = MemberName(name, reader.options.naming);
        auto member = object.find(wanted);
        if (member == object.end()) {
            for (auto it = object.begin(); it != object.end() && member == object.end(); ++it) {
                if (EqualIgnoringCase(it.key(), wanted)) member = it;
            }
        }
        if (member == object.end()) return;
        if (reader.options.strict) used.push_back(&*member);
        reader.ReadAt(member.key(), *member, value, type);
    }

private:
    JsonReader& reader;
    const Json& object;
    std::vector<const Json*> used;
};

void JsonReader::Read(const Json& json, void* value, const ValueType& type) {
    if (!json.is_null()) type.read(json, value, *this);
}

void JsonReader::ReadAt(std::string_view step, const Json& json, void* value, const ValueType& type) {
    size_t length = path.size();
    if (length) path += '.';
    path += step;
    Read(json, value, type);
    path.resize(length);
}

void JsonReader::Fail(std::string_view problem) const {
    throw JsonError((path.empty() ? std::string("document") : path) + ": " + std::string(problem));
}

void JsonReader::ReadFields(const Json& json, const std::function<void(Fields&)>& describe) {
    Detail::ExpectObject(json, *this);
    ObjectFields fields(*this, json);
    describe(fields);
    if (options.strict) fields.RejectUnknown();
}

Json JsonWriter::Write(const void* value, const ValueType& type) const {
    return type.write(value, *this);
}

Json JsonWriter::WriteFields(const std::function<void(Fields&)>& describe) const {
    FieldWriter fields(*this);
    describe(fields);
    return std::move(fields.object);
}

Json ParseJson(std::string_view text) {
    try {
        return Json::parse(text);
    } catch (const nlohmann::json::exception& error) {
        throw JsonError(error.what());
    }
}

std::string JsonText(const Json& json) {
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
std::string IndentedJsonText(const Json& json) {
    return json.dump(2, ' ', false, Json::error_handler_t::replace);
}

void JsonForm<DateTime>::Read(const Json& json, DateTime& value, JsonReader& reader) {
    auto parsed = DateTime::Parse(Detail::ReadText(json, reader));
    if (!parsed) reader.Fail("no date");
    value = *parsed;
}

void JsonForm<TimeSpan>::Read(const Json& json, TimeSpan& value, JsonReader& reader) {
    auto parsed = TimeSpan::Parse(Detail::ReadText(json, reader));
    if (!parsed) reader.Fail("no duration");
    value = *parsed;
}

namespace Detail {
int64_t ReadInteger(const Json& json, int64_t low, int64_t high, JsonReader& reader) {
    int64_t number = 0;
    if (json.is_number_unsigned()) {
        uint64_t value = json.get<uint64_t>();
        if (value > uint64_t(INT64_MAX)) reader.Fail("number out of range");
        number = int64_t(value);
    } else if (json.is_number_integer()) {
        number = json.get<int64_t>();
    } else if (json.is_number_float()) {
        double value = json.get<double>();
        if (value != std::floor(value)) reader.Fail("not a whole number");
        if (value < -9.2233720368547758e18 || value >= 9.2233720368547758e18) reader.Fail("number out of range");
        number = int64_t(value);
    } else if (json.is_string()) {
        auto parsed = ParseInteger<int64_t>(json.get_ref<const std::string&>());
        if (!parsed) reader.Fail("not a whole number");
        number = *parsed;
    } else if (json.is_boolean()) {
        number = json.get<bool>();
    } else {
        reader.Fail("expected a number");
    }
    if (number < low || number > high) reader.Fail("number out of range");
    return number;
}

uint64_t ReadUnsigned(const Json& json, uint64_t high, JsonReader& reader) {
    uint64_t number = 0;
    if (json.is_number_unsigned()) {
        number = json.get<uint64_t>();
    } else if (json.is_string()) {
        auto parsed = ParseInteger<uint64_t>(json.get_ref<const std::string&>());
        if (!parsed) reader.Fail("not a whole number of this range");
        number = *parsed;
    } else {
        number = uint64_t(ReadInteger(json, 0, INT64_MAX, reader));
    }
    if (number > high) reader.Fail("number out of range");
    return number;
}

double ReadReal(const Json& json, JsonReader& reader) {
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) {
        if (auto parsed = ParseNumber(json.get_ref<const std::string&>())) return *parsed;
    }
    reader.Fail("expected a number");
}

bool ReadBoolean(const Json& json, JsonReader& reader) {
    if (json.is_boolean()) return json.get<bool>();
    if (json.is_number()) return json.get<double>() != 0;
    if (json.is_string()) {
        std::string text = Trim(json.get_ref<const std::string&>());
        if (EqualIgnoringCase(text, "true")) return true;
        if (EqualIgnoringCase(text, "false")) return false;
    }
    reader.Fail("expected true or false");
}

std::string ReadText(const Json& json, JsonReader& reader) {
    if (json.is_string()) return json.get<std::string>();
    if (json.is_primitive()) return json.dump();
    reader.Fail("expected text");
}

Json WriteFloat(float value) {
    if (!std::isfinite(value)) return double(value);
    return std::strtod(fmt::format("{}", value).c_str(), nullptr);
}

void ExpectArray(const Json& json, JsonReader& reader) {
    if (!json.is_array()) reader.Fail("expected a list");
}

void ExpectObject(const Json& json, JsonReader& reader) {
    if (!json.is_object()) reader.Fail("expected an object");
}

void ReadComponents(const Json& json, const char* names, float* values, int count, JsonReader& reader) {
    if (json.is_array()) {
        if (json.size() != size_t(count)) reader.Fail("expected " + std::to_string(count) + " numbers");
        for (int i = 0; i < count; ++i) values[i] = float(ReadReal(json[size_t(i)], reader));
        return;
    }
    ExpectObject(json, reader);
    for (int i = 0; i < count; ++i) {
        auto member = json.find(std::string(1, names[i]));
        if (member != json.end()) values[i] = float(ReadReal(*member, reader));
    }
}

void ReadColor(const Json& json, Color& color, JsonReader& reader) {
    if (json.is_array() && json.size() == 3) {
        ReadComponents(json, "rgb", &color.r, 3, reader);
        color.a = 1;
    } else if (!json.is_string()) {
        ReadComponents(json, "rgba", &color.r, 4, reader);
    } else {
        const std::string& text = json.get_ref<const std::string&>();
        uint32_t bits = 0;
        auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
        bool whole = !text.empty() && text[0] == '#' && error == std::errc() && end == text.data() + text.size();
        if (!whole || (text.size() != 7 && text.size() != 9)) reader.Fail("expected a colour such as #3A7BFF");
        color = text.size() == 7 ? Color::Rgb(bits) : Color::Rgb(bits >> 8, float(bits & 255) / 255);
    }
}

}  // namespace Detail
}  // namespace Engine
