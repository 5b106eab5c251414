#include "protocol/Message.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/unknown_field_set.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <unordered_map>
#include <vector>

#include "protocol/Reflection.h"

namespace Protocol {

using google::protobuf::Descriptor;
using google::protobuf::UnknownFieldSet;

bool IsMap(const FieldDescriptor& field) {
    // The only nested messages in our schemas are the entries of maps. The schema compiler generates them and ends
    // their names with "Entry".
    const auto* type = field.message_type();
    return type && type->containing_type() && type->name().ends_with("Entry") && field.is_repeated();
}

int CountValues(const Message& message, const FieldDescriptor& field) {
    const auto& reflection = *message.GetReflection();
    return field.is_repeated() ? reflection.FieldSize(message, &field) : reflection.HasField(message, &field);
}

namespace {

/// The key of a map entry. For numbers, the text is empty.
using Key = std::pair<int64_t, std::string_view>;

Key ToKey(const auto& value) {
    using Value = std::decay_t<decltype(value)>;
    if constexpr (std::integral<Value>) {
        return {int64_t(value), {}};
    } else if constexpr (std::is_same_v<Value, std::string>) {
        return {0, value};
    } else {
        return {};
    }
}

/// Returns the indices of a map's entries, sorted by key. Entries with the same key stay in their order.
std::vector<std::pair<Key, int>> PlacesByKey(const Message& message, const FieldDescriptor& map) {
    const auto& reflection = *message.GetReflection();
    const FieldDescriptor& key = *map.message_type()->FindFieldByNumber(1);
    const int count = reflection.FieldSize(message, &map);
    std::vector<std::pair<Key, int>> places;
    places.reserve(size_t(count));
    for (int i = 0; i < count; ++i) {
        const Message& entry = reflection.GetRepeatedMessage(message, &map, i);
        places.emplace_back(VisitValue(entry, key, 0, [](const auto& value) { return ToKey(value); }), i);
    }
    std::sort(places.begin(), places.end());
    return places;
}

/// Removes entries with repeated keys. The last value wins, but stays at the position of the first.
void MakeKeysUnique(Message& message, const FieldDescriptor& map) {
    if (message.GetReflection()->FieldSize(message, &map) < 2) return;
    const auto places = PlacesByKey(message, map);
    const auto sameKey = [](const auto& a, const auto& b) { return a.first == b.first; };
    if (std::adjacent_find(places.begin(), places.end(), sameKey) == places.end()) return;

    const auto& reflection = *message.GetReflection();
    std::vector<bool> stays(places.size());
    for (size_t first = 0, next; first < places.size(); first = next) {
        for (next = first + 1; next < places.size() && sameKey(places[first], places[next]);) ++next;
        stays[places[first].second] = true;
        if (next > first + 1) reflection.SwapElements(&message, &map, places[first].second, places[next - 1].second);
    }
    int count = 0;
    for (int i = 0; i < int(stays.size()); ++i) {
        if (stays[i] && count++ != i) reflection.SwapElements(&message, &map, count - 1, i);
    }
    while (reflection.FieldSize(message, &map) > count) reflection.RemoveLast(&message, &map);
}

using Fields = std::vector<const FieldDescriptor*>;

/// Returns the fields of a type that are maps, and those whose messages contain maps. Most types have none.
const Fields& FieldsWithMaps(const Descriptor& type) {
    thread_local std::unordered_map<const Descriptor*, Fields> known;
    const auto [found, isNew] = known.try_emplace(&type);
    Fields& fields = found->second;
    if (!isNew) return fields;
    for (int i = 0; i < type.field_count(); ++i) {
        if (type.field(i)->message_type()) fields.push_back(type.field(i));
    }
    Fields withMaps = fields;  // if the type contains itself, the recursive call must find the complete list
    std::erase_if(withMaps, [](const FieldDescriptor* field) {
        return !IsMap(*field) && FieldsWithMaps(*field->message_type()).empty();
    });
    return fields = std::move(withMaps);
}

/// Repairs maps after parsing or merging. The library only appends entries, so keys may be repeated, and an entry may
/// have no value.
void TidyMaps(Message& message) {
    const auto& reflection = *message.GetReflection();
    for (const FieldDescriptor* withMaps : FieldsWithMaps(*message.GetDescriptor())) {
        const FieldDescriptor& field = *withMaps;
        if (!field.is_repeated()) {
            if (reflection.HasField(message, &field)) TidyMaps(*reflection.MutableMessage(&message, &field));
            continue;
        }
        const FieldDescriptor* value = nullptr;
        if (IsMap(field)) {
            MakeKeysUnique(message, field);
            value = field.message_type()->FindFieldByNumber(2);
            if (!value->message_type()) continue;
        }
        for (int i = 0; i < reflection.FieldSize(message, &field); ++i) {
            Message* element = reflection.MutableRepeatedMessage(&message, &field, i);
            if (value) element = element->GetReflection()->MutableMessage(element, value);
            TidyMaps(*element);
        }
    }
}

/// Converts a message's content to bytes. Two messages give the same bytes if and only if they are equal.
class Fingerprint {
public:
    explicit Fingerprint(const Message& message) { Add(message); }
    std::string bytes;

private:
    template <class Number>
    void AddBits(Number number) {
        char bits[sizeof number];
        std::memcpy(bits, &number, sizeof number);
        bytes.append(bits, sizeof number);
    }
    void AddText(std::string_view text) {
        AddBits(text.size());
        bytes += text;
    }
    void Add(const Message& message) {
        std::vector<const FieldDescriptor*> fields;
        message.GetReflection()->ListFields(message, &fields);
        AddBits(fields.size());
        for (const FieldDescriptor* field : fields) {
            const int count = CountValues(message, *field);
            AddBits(field->number());
            AddBits(count);
            if (IsMap(*field)) {
                for (const auto& [key, place] : PlacesByKey(message, *field)) AddValue(message, *field, place);
            } else {
                for (int i = 0; i < count; ++i) AddValue(message, *field, i);
            }
        }
        AddUnknown(message.GetReflection()->GetUnknownFields(message));
    }
    void AddValue(const Message& message, const FieldDescriptor& field, int index) {
        VisitValue(message, field, index, [this](const auto& value) {
            using Value = std::decay_t<decltype(value)>;
            if constexpr (std::is_same_v<Value, Message>) {
                Add(value);
            } else if constexpr (std::is_same_v<Value, std::string>) {
                AddText(value);
            } else {
                AddBits(value);
            }
        });
    }
    /// Adds the fields that the type doesn't define. Their order only matters among fields with the same number.
    void AddUnknown(const UnknownFieldSet& unknown) {
        if (unknown.empty()) return AddText({});
        std::vector<int> order(unknown.field_count());
        for (int i = 0; i < unknown.field_count(); ++i) order[i] = i;
        std::stable_sort(order.begin(), order.end(),
                         [&](int a, int b) { return unknown.field(a).number() < unknown.field(b).number(); });
        UnknownFieldSet sorted;
        for (int i : order) sorted.AddField(unknown.field(i));
        std::string encoded;
        (void)sorted.SerializeToString(&encoded);
        AddText(encoded);
    }
};

}  // namespace

std::string Encode(const Message& message) {
    return message.SerializeAsString();
}

bool Decode(std::string_view bytes, Message& into) {
    if (!std::in_range<int>(bytes.size())) return false;
    const auto decoded = Clone(into);
    google::protobuf::io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes.data()), int(bytes.size()));
    if (!decoded->MergeFromCodedStream(&input) || !input.ConsumedEntireMessage()) return false;
    TidyMaps(*decoded);
    into.GetReflection()->Swap(&into, decoded.get());
    return true;
}

void Merge(const Message& from, Message& into) {
    into.MergeFrom(from);
    TidyMaps(into);
}

std::unique_ptr<Message> Clone(const Message& message) {
    std::unique_ptr<Message> copy(message.New());
    copy->CopyFrom(message);
    return copy;
}

bool Equal(const Message& a, const Message& b) {
    return a.GetDescriptor() == b.GetDescriptor() && Fingerprint(a).bytes == Fingerprint(b).bytes;
}

size_t Hash(const Message& message) {
    return std::hash<std::string>()(Fingerprint(message).bytes);
}

}  // namespace Protocol
