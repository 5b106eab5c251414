/*
 * Parses JSON text into documents and moves values between documents and C++ objects. ParseJson
 * feeds the library's parser events to DocumentBuilder. JsonReader and JsonWriter then work
 * through the functions of a ValueType; for objects, a describe call visits the fields, which
 * ObjectFields fills from members and FieldWriter turns into members. While reading, a chain of
 * Steps records the current place, so that Fail can name its path and attach the part, for which
 * LineOf finds the line by parsing the text again. The functions in Detail do the conversions on
 * untyped pointers, and accept numbers written as text, for example.
 */
#include "engine/base/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <functional>

#include <fmt/format.h>

#include "engine/base/Format.h"
#include "engine/base/Text.h"

// Compiles the members of this document type into this translation unit.
template class nlohmann::basic_json<nlohmann::ordered_map>;

namespace Engine {
namespace {

/// Servers expect an underscore before every capital letter but the first: "userID" becomes "user_i_d".
std::string SnakeCase(std::string_view name) {
    std::string result;
    for (const char c : name) {
        // Tests for ASCII capitals only, so the bytes of UTF-8 characters pass unchanged.
        // "UserName" becomes "user_name", without an underscore in front.
        const bool isCapital = c >= 'A' && c <= 'Z';
        if (isCapital && !result.empty()) result += '_';
        result += isCapital ? char(c + 'a' - 'A') : c;
    }
    return result;
}

std::string MemberName(std::string_view field, JsonNaming naming) {
    return naming == JsonNaming::SnakeCase ? SnakeCase(field) : std::string(field);
}

using Members = std::vector<Json::object_t::value_type>;

/// Adds a member to the end of an object and returns its value. Json's own way copies all members whenever the object
/// needs more memory, because their names can't be moved.
Json& AddMember(Json::object_t& object, std::string name) {
    // ordered_map is derived from a vector of pairs, which allows working on its memory directly.
    Members& members = object;
    if (members.size() == members.capacity()) {
        Members larger;
        larger.reserve(std::max<size_t>(4, members.size() * 2));
        // Copies the name, which is const, but moves the value with everything below it. Doubling
        // the capacity, from 4 to 8 to 16, keeps the number of these moves proportional to the
        // number of members.
        for (auto& one : members) larger.push_back(std::move(one));
        members.swap(larger);
    }
    // The value is null until the caller assigns it, and the reference holds only until the next
    // member is added. Nothing here checks whether the name exists already; callers must do that
    // first.
    return members.emplace_back(std::move(name), nullptr).second;
}

/// Limit for lists and objects inside each other. No real document needs more, and the stack has room for it.
constexpr size_t MaxDepth = 500;

/// Builds a document from the parser's events, in linear time. The library's own builder searches all members of an
/// object for each new one. Lists and objects are created when they end, with their final size.
class DocumentBuilder {
public:
    // Keeps a reference and two views, so the document, the text and the source name must outlive
    // the builder.
    DocumentBuilder(Json& document, std::string_view text, std::string_view source)
        : document(document), text(text), source(source) {}

    bool null() { return Add(nullptr); }
    bool boolean(bool value) { return Add(value); }
    bool number_integer(int64_t value) { return Add(value); }
    bool number_unsigned(uint64_t value) { return Add(value); }
    bool number_float(double value, const std::string&) { return Add(value); }
    bool string(std::string& value) { return Add(std::move(value)); }
    // JSON text has no binary values; the library has this event for its binary formats. Returning
    // false would stop the parser.
    bool binary(Json::binary_t&) { return false; }
    bool start_object(size_t) { return Open(); }
    bool start_array(size_t) { return Open(); }
    bool end_array() {
        // Everything from this index on belongs to the list that ends, because inner lists have
        // already shrunk to one value each. For [1,[2,3]], values holds 1, 2, 3 at the first end;
        // the inner list starts at 1 and takes 2 and 3, and Close leaves 1 and [2,3] for the outer
        // one.
        const auto first = values.begin() + std::ptrdiff_t(opened.back().values);
        Json::array_t list(std::make_move_iterator(first), std::make_move_iterator(values.end()));
        return Close(std::move(list));
    }
    bool end_object() {
        // The two starts can differ, because elements of lists have a value but no name. In
        // [5,7,{"b":6}], the object starts at name 0 and value 2, so names[0] goes with values[2].
        const auto [firstName, firstValue] = opened.back();
        Json::object_t object;
        auto& members = static_cast<Members&>(object);
        members.reserve(names.size() - firstName);
        for (size_t i = firstName; i < names.size(); ++i) {
            members.emplace_back(std::move(names[i]), std::move(values[firstValue + i - firstName]));
        }
        RemoveRepeated(object);
        // Close shortens only the values. The names of outer objects, whose own values are still
        // being read, stay in front.
        names.resize(firstName);
        return Close(std::move(object));
    }
    bool key(std::string& name) {
        names.push_back(std::move(name));
        return true;
    }
    bool parse_error(size_t position, const std::string&, const nlohmann::detail::exception& error) {
        // The position includes the character at which the parser gave up. Leaving that one out
        // keeps a line break from counting when it is itself the error. The maximum avoids running
        // below zero.
        std::string_view before = text.substr(0, std::max(position, size_t(1)) - 1), problem = error.what();
        // The library puts an identifier and its own position before "syntax error". That part is
        // cut, since the message below starts with the source and line. Other messages stay whole.
        if (size_t at = problem.find("syntax error"); at != problem.npos) problem.remove_prefix(at);
        throw JsonError(fmt::format("{}:{}: {}", source, 1 + std::count(before.begin(), before.end(), '\n'), problem));
    }

private:
    using Members = std::vector<Json::object_t::value_type>;

    // With nothing open, the value is the document itself. Otherwise it waits in values until its
    // list or object ends.
    bool Add(Json value) {
        if (opened.empty()) {
            document = std::move(value);
        } else {
            values.push_back(std::move(value));
        }
        return true;
    }
    bool Open() {
        // Checked before the new level is added, so 500 levels pass and the 501st throws.
        if (opened.size() >= MaxDepth) throw JsonError(fmt::format("{}: nested too deeply", source));
        opened.push_back({names.size(), values.size()});
        return true;
    }
    // The order matters: the start index must be read before its entry is popped, and the entry
    // must be gone before Add, which checks opened to tell whether this was the outermost value.
    bool Close(Json made) {
        values.resize(opened.back().values);
        opened.pop_back();
        return Add(std::move(made));
    }

    /// Compares all pairs of names. For the few members of most objects, this is faster than a map.
    static bool AreNamesUnique(const Members& members) {
        for (size_t i = 1; i < members.size(); ++i) {
            for (size_t k = 0; k < i; ++k) {
                if (members[i].first == members[k].first) return false;
            }
        }
        return true;
    }

    /// Removes members with repeated names. The last value wins, but stays at the position of the first.
    static void RemoveRepeated(Json::object_t& object) {
        auto& members = static_cast<Members&>(object);
        std::unordered_map<std::string_view, size_t> known;
        std::vector<size_t> repeated;
        // 16 members take at most 120 comparisons. Small objects with a repeated name go on to the
        // map below, like large ones.
        if (members.size() <= 16 && AreNamesUnique(members)) return;
        for (size_t i = 0; i < members.size(); ++i) {
            // The keys are views of the names in members, so members must not be changed in size
            // or order while this loop runs. Repeated ones are only noted and removed later.
            auto [first, fresh] = known.emplace(members[i].first, i);
            if (fresh) continue;
            // {"a":1,"b":2,"a":3} puts 3 into the first member and notes index 2, which leaves
            // {"a":3,"b":2}.
            members[first->second].second = std::move(members[i].second);
            repeated.push_back(i);
        }
        if (repeated.empty()) return;
        Members kept;
        // The indices in repeated rise, so one running position is enough to compare against. The
        // remaining members go to a new list because their const names rule out shifting them by
        // assignment.
        for (size_t i = 0, next = 0; i < members.size(); ++i) {
            if (next < repeated.size() && repeated[next] == i) {
                ++next;
            } else {
                kept.push_back(std::move(members[i]));
            }
        }
        members.swap(kept);
    }

    // The sizes of both stacks when a list or object began, which are also the indices of its
    // first name and value.
    struct Begin {
        size_t names, values;
    };

    Json& document;
    std::string_view text, source;
    std::vector<Begin> opened;  // lists and objects that haven't ended, outermost first
    // Member names and values of all lists and objects that haven't ended.
    std::vector<std::string> names;
    std::vector<Json> values;
};

/// Iterator over a text that counts the lines it has passed.
struct LineCounter {
    using iterator_category = std::forward_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    const char* at;
    // A pointer, so that copies of the iterator, such as the one the parser keeps, count into the
    // same variable that LineFinder reads. Only one copy may run through the text, or its lines
    // are counted twice.
    int* line;
    reference operator*() const { return *at; }
    LineCounter& operator++() {
        *line += *at++ == '\n';
        return *this;
    }
    LineCounter operator++(int) {
        LineCounter before = *this;
        ++*this;
        return before;
    }
    friend bool operator==(const LineCounter& a, const LineCounter& b) { return a.at == b.at; }
};

/// Finds the line of one value: skips the given number of values before it, then stops the parser.
class LineFinder {
public:
    // line must be the variable that the LineCounter raises; it is read anew at each event.
    LineFinder(int valuesBefore, const int& line) : left(valuesBefore), line(line) {}
    // Stays 0 if the text ends or has an error before the value is reached.
    int found = 0;

    bool null() { return Next(); }
    bool boolean(bool) { return Next(); }
    bool number_integer(int64_t) { return Next(); }
    bool number_unsigned(uint64_t) { return Next(); }
    bool number_float(double, const std::string&) { return Next(); }
    bool string(std::string&) { return Next(); }
    bool binary(Json::binary_t&) { return Next(); }
    bool start_object(size_t) { return Next(); }
    bool start_array(size_t) { return Next(); }
    // Lists and objects are counted when they start, as in CountUntil, so their ends must not
    // count again.
    bool end_object() { return true; }
    bool end_array() { return true; }
    bool key(std::string&) {
        // Kept for the value that follows, so that a member is reported at the line of its name
        // even if its value starts further down.
        lineOfName = line;
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) { return false; }

private:
    bool Next() {
        // Takes the name's line and clears it, also for values that are skipped. Otherwise, the
        // first element of a list would be given the line of the list's name.
        int here = std::exchange(lineOfName, 0);
        // With left at 2, the first two values pass and the third is the one.
        if (left-- > 0) return true;
        // Lines start at 1, so 0 means that the value has no name, as in a list.
        found = here ? here : line;
        return false;
    }

    int left;
    const int& line;
    int lineOfName = 0;
};

/// Counts the values that come before a part of the document. Returns true if the part was found.
bool CountUntil(const Json* part, const Json& document, int& count) {
    // Compares addresses, not contents: part must point into this very document, not into a copy.
    if (&document == part) return true;
    // A container counts before its contents. For the 3 in {"a":1,"b":[2,3]}, these are the
    // object, 1, the list and 2, so count ends at 4. Once the part is found, any_of stops on each
    // level and the count stays as it is.
    ++count;
    if (!document.is_structured()) return false;
    return std::any_of(document.begin(), document.end(),
                       [&](const Json& child) { return CountUntil(part, child, count); });
}

// Collects the fields that a describe call visits in one object, in the order of the visits. If a
// name is visited twice, the later value replaces the earlier one in place.
class FieldWriter final : public Fields {
public:
    explicit FieldWriter(const JsonWriter& writer) : writer(writer) {}
    Json object = Json::object();

protected:
    void Visit(const char* name, void* value, const ValueType& type) override {
        Json member = type.write(value, writer);
        if (member.is_null() && writer.Options().omitNull) return;
        auto& members = object.get_ref<Json::object_t&>();
        std::string memberName = MemberName(name, writer.Options().naming);
        // AddMember doesn't look for the name, so it must be looked up here.
        auto known = members.find(memberName);
        (known != members.end() ? known->second : AddMember(members, std::move(memberName))) = std::move(member);
    }

private:
    const JsonWriter& writer;
};

}  // namespace

// Gives each visited field the member with its name. It refers to the document's members and
// remembers positions in them, so the document must not change while it is in use.
class JsonReader::ObjectFields final : public Fields {
public:
    ObjectFields(JsonReader& reader, const Json& json)
        : reader(reader), members(json.get_ref<const Json::object_t&>()), next(members.begin()) {}

    // Call this after the fields have been visited, since members count as unknown until a field
    // has read them. In strict mode the first unknown member throws; otherwise each one goes to
    // the resolver, which ReadObject has checked to be there.
    void TellUnknown() const {
        for (auto& [name, member] : members) {
            if (std::find(used.begin(), used.end(), &member) != used.end()) continue;
            if (reader.options.strict) {
                const std::string path = reader.last ? reader.Path() : "document";
                throw JsonError(path + ": unknown member \"" + name + "\"", &member);
            }
            reader.resolver->Unknown(name, member);
        }
    }

protected:
    void Visit(const char* name, void* value, const ValueType& type) override {
        auto member =
            Find(reader.options.naming == JsonNaming::AsWritten ? name : MemberName(name, reader.options.naming));
        // A field without a member keeps the value it had, which is how defaults survive.
        if (member == members.end()) return;
        // Continues behind the member that was found, so after one member out of order, the
        // following ones can match at the first try again.
        next = member + 1;
        // Recorded only under the condition on which ReadObject calls TellUnknown.
        if (reader.options.strict || reader.resolver) used.push_back(&member->second);
        reader.ReadAt(member->first, member->second, value, type);
    }

private:
    using Members = Json::object_t;

    Members::const_iterator Find(std::string_view name) const {
        // Most documents have their members in the order of the fields, so try the next one first.
        if (next != members.end() && next->first == name) return next;
        // An exact match goes first in the whole object: with members "ID" and "id", a field "id"
        // gets the second one. Case is ignored only if there is none.
        auto exact = std::find_if(members.begin(), members.end(), [&](auto& one) { return one.first == name; });
        if (exact != members.end()) return exact;
        return std::find_if(members.begin(), members.end(),
                            [&](auto& one) { return EqualIgnoringCase(one.first, name); });
    }

    JsonReader& reader;
    const Members& members;
    Members::const_iterator next;
    std::vector<const Json*> used;
};

/// Returns the names of an enumeration's values. Needs a value of that type to try them, and restores it.
static std::vector<std::string> EnumeratorNames(void* scratch, const ValueType& type, JsonReader& reader) {
    constexpr int MostValues = 32;
    // The loop overwrites the caller's value, so its state is kept as JSON and read back at the
    // end.
    const Json before = type.write(scratch, JsonWriter());
    std::vector<std::string> names;
    for (int number = 0; number < MostValues; ++number) {
        type.read(number, scratch, reader);
        // Tries the numbers 0 to 31 and keeps those that are written as text. Enumerators outside
        // this range are missing from the list.
        const Json name = type.write(scratch, JsonWriter({.enumNames = true}));
        if (name.is_string()) names.push_back(name.get<std::string>());
    }
    type.read(before, scratch, reader);
    return names;
}

void JsonReader::Read(const Json& json, void* value, const ValueType& type) {
    // Without a step, this is the outermost value. Fail attaches it to errors that occur before
    // any member is entered.
    if (!last) document = &json;
    // Null counts as absent: the value stays as it was.
    if (json.is_null()) return;
    try {
        type.read(json, value, *this);
    } catch (const JsonError&) {
        // Only text that doesn't fit an enumeration gets the message with the possible names.
        // Other errors go on unchanged, with the path they already have.
        if (type.kind != ValueKind::Enumeration || !json.is_string()) throw;
        Fail("\"" + json.get<std::string>() + "\" is unknown. There are " +
             Join(EnumeratorNames(value, type, *this), ", "));
    }
}

void JsonReader::ReadAt(std::string_view name, const Json& json, void* value, const ValueType& type) {
    // Puts the previous step back on every way out, including exceptions. Without this, last would
    // point to a Step on a stack frame that is gone.
    struct Restore {
        JsonReader& reader;
        const Step* before;
        ~Restore() { reader.last = before; }
    } restore{*this, last};
    // Lives on the stack and links to the step before it, so keeping track of the place needs no
    // allocation. The name is only a view and must last until the read ends.
    Step step{name, &json, last};
    last = &step;
    Read(json, value, type);
}

std::string JsonReader::Path() const {
    std::string path;
    // Runs from the innermost step outwards and inserts in front. Steps items, 2 and price give
    // ".price", then ".2.price", then "items.2.price"; the outermost gets no dot.
    for (const Step* step = last; step; step = step->before) {
        path.insert(0, step->before ? "." + std::string(step->name) : std::string(step->name));
    }
    return path;
}

// Always throws, and callers count on it: they use the checked value right after the call, or end
// without a return. The error carries the innermost part, or the whole document at the top.
void JsonReader::Fail(std::string_view problem) const {
    throw JsonError((last ? Path() : "document") + ": " + std::string(problem), last ? last->part : document);
}

void JsonReader::ReadObject(const Json& json, void* object, Detail::DescribeCall describe) {
    // Needed here as in Read, because this can be the first call for a document.
    if (!last) document = &json;
    // Must come before ObjectFields, whose constructor takes the JSON as an object; the library
    // would throw its own error, without a path, for other types.
    Detail::ExpectObject(json, *this);
    ObjectFields fields(*this, json);
    describe(object, fields);
    if (options.strict || resolver) fields.TellUnknown();
}

Json JsonWriter::Write(const void* value, const ValueType& type) const {
    return type.write(value, *this);
}

Json JsonWriter::WriteObject(void* object, Detail::DescribeCall describe) const {
    FieldWriter fields(*this);
    describe(object, fields);
    // The move is written out because a member of a local variable would otherwise be copied on
    // return.
    return std::move(fields.object);
}

Json ParseJson(std::string_view text, std::string_view source) {
    Json document;
    DocumentBuilder builder(document, text, source);
    // The result needs no check: the builder reports syntax errors by throwing JsonError from
    // within the parser.
    Json::sax_parse(text.begin(), text.end(), &builder);
    return document;
}

// Needs the same text that the document was parsed from. Returns 0 if part is null or not within
// the document.
int LineOf(const Json* part, const Json& document, std::string_view text) {
    int valuesBefore = 0, line = 1;
    if (!part || !CountUntil(part, document, valuesBefore)) return 0;
    LineFinder finder(valuesBefore, line);
    // Both iterators and the finder share line. The parser stops as soon as the finder has its
    // value, so the rest of the text isn't read.
    Json::sax_parse(LineCounter{text.data(), &line}, LineCounter{text.data() + text.size(), &line}, &finder);
    return finder.found;
}

std::string JsonText(const Json& json) {
    // Bytes that aren't valid UTF-8 are replaced; by default, the library would throw. An indent
    // of -1 writes everything on one line.
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
std::string IndentedJsonText(const Json& json) {
    return json.dump(2, ' ', false, Json::error_handler_t::replace);
}

void JsonForm<DateTime>::Read(const Json& json, DateTime& value, JsonReader& reader) {
    auto parsed = DateTime::Parse(Detail::ReadText(json, reader));
    if (!parsed) reader.Fail("expected a date, such as 2027-01-31");
    value = *parsed;
}

void JsonForm<TimeSpan>::Read(const Json& json, TimeSpan& value, JsonReader& reader) {
    auto parsed = TimeSpan::Parse(Detail::ReadText(json, reader));
    if (!parsed) reader.Fail("expected a duration such as 01:30:00");
    value = *parsed;
}

void JsonForm<Json>::Read(const Json& json, Json& value, JsonReader&) {
    value = json;
}
Json JsonForm<Json>::Write(const Json& value, const JsonWriter&) {
    return value;
}
Json JsonForm<Vector2>::Write(const Vector2& v, const JsonWriter&) {
    // Braces around plain numbers make a JSON list, here [x, y].
    return {Detail::WriteFloat(v.x), Detail::WriteFloat(v.y)};
}
Json JsonForm<Vector3>::Write(const Vector3& v, const JsonWriter&) {
    return {Detail::WriteFloat(v.x), Detail::WriteFloat(v.y), Detail::WriteFloat(v.z)};
}
Json JsonForm<Vector4>::Write(const Vector4& v, const JsonWriter&) {
    return {Detail::WriteFloat(v.x), Detail::WriteFloat(v.y), Detail::WriteFloat(v.z), Detail::WriteFloat(v.w)};
}
void JsonForm<Quaternion>::Read(const Json& json, Quaternion& q, JsonReader& reader) {
    // Three numbers are Euler angles, while four are the components themselves. Writing gives
    // four, so a written rotation is read back without a conversion.
    if (json.is_array() && json.size() == 3) {
        Vector3 angles;
        reader.Read(json, angles);
        q = Quaternion::Euler(angles);
    } else {
        // Writes four floats starting at x, which relies on x, y, z and w following each other in
        // memory.
        Detail::ReadComponents(json, "xyzw", &q.x, 4, reader);
    }
}
Json JsonForm<Quaternion>::Write(const Quaternion& q, const JsonWriter&) {
    return {Detail::WriteFloat(q.x), Detail::WriteFloat(q.y), Detail::WriteFloat(q.z), Detail::WriteFloat(q.w)};
}
Json JsonForm<Color>::Write(const Color& c, const JsonWriter&) {
    return {Detail::WriteFloat(c.r), Detail::WriteFloat(c.g), Detail::WriteFloat(c.b), Detail::WriteFloat(c.a)};
}
Json JsonForm<DateTime>::Write(const DateTime& value, const JsonWriter&) {
    return value.ToString("yyyy-MM-ddTHH:mm:ss.FFFFFFFZ");
}
Json JsonForm<TimeSpan>::Write(const TimeSpan& value, const JsonWriter&) {
    return value.ToString();
}

namespace Detail {
int64_t ReadInteger(const Json& json, int64_t low, int64_t high, JsonReader& reader) {
    int64_t number = 0;
    if (json.is_number_unsigned()) {
        uint64_t value = json.get<uint64_t>();
        // Checked before the conversion, which would turn larger numbers negative.
        if (value > uint64_t(INT64_MAX)) reader.Fail("number out of range");
        number = int64_t(value);
    } else if (json.is_number_integer()) {
        number = json.get<int64_t>();
    } else if (json.is_number_float()) {
        double value = json.get<double>();
        // 3.0 passes and 3.5 doesn't. NaN fails here too, as it differs from itself; infinity
        // passes and is caught by the next line.
        if (value != std::floor(value)) reader.Fail("not a whole number");
        // The bounds are -2^63 and 2^63. The upper one is excluded because int64_t ends one below
        // it, and converting a double outside the range is undefined.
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
    // Applies the limits of the field's type after the number is known to fit 64 bits. With limits
    // of -128 and 127, 200 is refused here.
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
        // Covers the remaining forms with 0 as the lower limit: -1 fails, while 3.0 and true pass.
        // Numbers above INT64_MAX are accepted only through the two branches before.
        number = uint64_t(ReadInteger(json, 0, INT64_MAX, reader));
    }
    if (number > high) reader.Fail("number out of range");
    return number;
}

double ReadReal(const Json& json, JsonReader& reader) {
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) {
        // ParseNumber accepts group separators, so "1,234.5" is read as 1234.5.
        if (auto parsed = ParseNumber(json.get_ref<const std::string&>())) return *parsed;
    }
    reader.Fail("expected a number");
}

bool ReadBoolean(const Json& json, JsonReader& reader) {
    if (json.is_boolean()) return json.get<bool>();
    // Any number but zero is true, also 0.5. As text, however, only the two words are accepted, so
    // "1" fails.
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
    // Numbers and booleans become their JSON text: 12 gives "12" and true gives "true".
    if (json.is_primitive()) return json.dump();
    reader.Fail("expected text");
}

Json WriteFloat(float value) {
    if (!std::isfinite(value)) return double(value);
    // Converting 0.1f straight to double would write 0.10000000149011612. fmt gives the shortest
    // text that identifies the float, "0.1", and the double read from it is written as 0.1 again.
    return std::strtod(fmt::format("{}", value).c_str(), nullptr);
}

Json WriteNull() {
    return {};
}
Json WriteBoolean(bool value) {
    return value;
}
Json WriteInteger(int64_t value) {
    return value;
}
Json WriteUnsigned(uint64_t value) {
    return value;
}
Json WriteReal(double value) {
    return value;
}
Json WriteText(std::string_view value) {
    return value;
}

void ExpectArray(const Json& json, JsonReader& reader) {
    if (!json.is_array()) reader.Fail("expected a list");
}

void ExpectObject(const Json& json, JsonReader& reader) {
    if (!json.is_object()) reader.Fail("expected an object");
}

// Visits both objects and pairs their fields by position, so describe must visit the fields of
// both in the same order. Pairs whose types differ, or whose type has no copy function, are left
// alone.
void CopyFields(void* to, const void* from, DescribeCall describe) {
    struct List final : Fields {
        std::vector<std::pair<void*, const ValueType*>> all;
        void Visit(const char*, void* value, const ValueType& type) override { all.emplace_back(value, &type); }
    };
    List source, target;
    describe(const_cast<void*>(from), source);
    describe(to, target);
    for (size_t i = 0; i < source.all.size() && i < target.all.size(); ++i) {
        auto [value, type] = source.all[i];
        if (type->copy && type == target.all[i].second) type->copy(target.all[i].first, value);
    }
}

// Appends to what the target list already holds. An element whose type can't be copied stays as
// add created it.
void CopyElements(void* to, const void* from, const ValueType& type, void* (*add)(void* list)) {
    type.each(const_cast<void*>(from), [&](void* element, const ValueType& elementType) {
        void* copy = add(to);
        if (elementType.copy) elementType.copy(copy, element);
    });
}

void ReadList(const Json& json, void* list, const ValueType& element, void* (*add)(void* list), JsonReader& reader) {
    ExpectArray(json, reader);
    size_t index = 0;
    for (const Json& one : json.get_ref<const Json::array_t&>()) {
        // 24 characters hold the 20 digits of the largest 64-bit index. The step's name is a view
        // of this buffer, which therefore has to last until ReadAt returns.
        char step[24];
        auto end = std::to_chars(step, std::end(step), index++).ptr;
        // add runs for null elements as well. They stay as created, and the following elements
        // keep their positions.
        reader.ReadAt({step, end}, one, add(list), element);
    }
}

void ReadMap(const Json& json, void* map, const ValueType& element,
             void* (*place)(void* map, const std::string& key, JsonReader& reader), JsonReader& reader) {
    ExpectObject(json, reader);
    for (auto& [name, member] : json.get_ref<const Json::object_t&>()) {
        // Null in a map of objects adds no entry. For other element types, place still runs for
        // the name, and Read then leaves the value alone.
        if (member.is_null() && element.kind == ValueKind::Object) continue;
        reader.ReadAt(name, member, place(map, name, reader), element);
    }
}

Json WriteList(const void* list, const ValueType& type, const JsonWriter& writer) {
    Json json = Json::array();
    type.each(const_cast<void*>(list),
              [&](void* element, const ValueType& elementType) { json.push_back(elementType.write(element, writer)); });
    return json;
}

Json WriteMap(const void* map, const ValueType& element, void (*each)(const void* map, const MemberVisitor& visit),
              const JsonWriter& writer) {
    Json object = Json::object();
    // Appends without searching for the name first, which would make large maps slow.
    using Members = std::vector<Json::object_t::value_type>;
    Members& members = object.get_ref<Json::object_t&>();
    each(map, [&](std::string name, const void* value) {
        // Nothing here looks for repeated names, so each must deliver a name only once.
        members.emplace_back(std::move(name), element.write(value, writer));
    });
    return object;
}

// Expects names to have at least count letters and values to point to count floats in a row. A
// list must have exactly count numbers, whereas an object may leave some out: {"y":2} changes y
// and keeps the rest.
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
    // Three numbers mean an opaque colour. Without this case they would be refused, because the
    // general one below expects four.
    if (json.is_array() && json.size() == 3) {
        ReadComponents(json, "rgb", &color.r, 3, reader);
        color.a = 1;
    } else if (!json.is_string()) {
        ReadComponents(json, "rgba", &color.r, 4, reader);
    } else {
        const std::string& text = json.get_ref<const std::string&>();
        // The resolver's names are tried before the hexadecimal form, so they win if a text could
        // be both.
        if (const Color* named = reader.Resolver() ? reader.Resolver()->FindColor(text) : nullptr) {
            color = *named;
            return;
        }
        uint32_t bits = 0;
        // Seven characters are # with six digits, and nine add two digits for alpha.
        bool rightLength = text.size() == 7 || text.size() == 9;
        // Skips the # only if the length is right, so that begin doesn't pass the end of an empty
        // text.
        const char *begin = text.data() + rightLength, *last = text.data() + text.size();
        auto [end, error] = std::from_chars(begin, last, bits, 16);
        // The length is tested before text[0] is looked at. Comparing end with last refuses texts
        // such as "#12345G", where the conversion stops early without an error.
        bool whole = rightLength && text[0] == '#' && error == std::errc() && end == last;
        if (!whole) reader.Fail("expected a colour such as #3A7BFF");
        // "#3A7BFF80" is split into 3A7BFF for the colour and 80, which is 128 / 255 or about 0.5,
        // for alpha.
        color = text.size() == 7 ? Color::Rgb(bits) : Color::Rgb(bits >> 8, float(bits & 255) / 255);
    }
}

}  // namespace Detail
}  // namespace Engine
