#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

namespace Engine {

namespace Detail {
constexpr int FirstEnumValue = -8, EnumValues = 136;

class EnumNameList {
public:
    /// Extracts the names from the signature of EnumSignature, in which the compiler spells out all template arguments.
    explicit EnumNameList(std::string_view signature);
    std::string_view Name(int64_t value) const;
    std::optional<int> Value(std::string_view name) const;

private:
    std::string_view names[EnumValues];
};

// One function covers all values of an enumeration. A function for each value would take much longer to compile.
template <class E, E... Values>
std::string_view EnumSignature() {
    return __PRETTY_FUNCTION__;
}
template <class E, int... I>
const EnumNameList& NamesOfEnum(std::integer_sequence<int, I...>) {
    static const EnumNameList names(EnumSignature<E, static_cast<E>(FirstEnumValue + I)...>());
    return names;
}
template <class E>
const EnumNameList& NamesOfEnum() {
    return NamesOfEnum<E>(std::make_integer_sequence<int, EnumValues>());
}
}  // namespace Detail

/// Returns the enumerator's name as written in the code. Empty if no enumerator has this value, or if it is outside of
/// -8 to 127.
template <class E>
std::string_view EnumName(E value) {
    return Detail::NamesOfEnum<E>().Name(int64_t(value));
}

/// Returns the enumerator with this name, ignoring ASCII case. Works for values from -8 to 127.
template <class E>
std::optional<E> EnumFromName(std::string_view text) {
    auto value = Detail::NamesOfEnum<E>().Value(text);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

}  // namespace Engine
