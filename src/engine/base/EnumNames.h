#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Engine {

namespace Detail {
template <auto Value>
constexpr std::string_view EnumeratorName() {
    std::string_view text = __PRETTY_FUNCTION__;
    size_t begin = text.find("Value = ") + 8;
    text = text.substr(begin, text.find_first_of(";]", begin) - begin);
    if (text.empty() || text[0] == '(' || text[0] == '-' || (text[0] >= '0' && text[0] <= '9')) return {};
    size_t colon = text.rfind(':');
    return colon == text.npos ? text : text.substr(colon + 1);
}

template <class E, int First, int... I>
constexpr auto EnumeratorNames(std::integer_sequence<int, I...>) {
    return std::array<std::string_view, sizeof...(I)>{EnumeratorName<static_cast<E>(First + I)>()...};
}

constexpr int FirstEnumValue = -8, EnumValues = 136;
template <class E>
inline constexpr auto NamesOfEnum = EnumeratorNames<E, FirstEnumValue>(std::make_integer_sequence<int, EnumValues>{});
}  // namespace Detail

/// The enumerator's name as written in the code; empty for a value without one. Knows values from -8 to 127.
template <class E>
constexpr std::string_view EnumName(E value) {
    int64_t index = int64_t(value) - Detail::FirstEnumValue;
    return index < 0 || index >= Detail::EnumValues ? std::string_view() : Detail::NamesOfEnum<E>[size_t(index)];
}

/// The value whose name is text, ignoring ASCII case.
template <class E>
constexpr std::optional<E> EnumFromName(std::string_view text) {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    for (int i = 0; i < Detail::EnumValues; ++i) {
        std::string_view name = Detail::NamesOfEnum<E>[size_t(i)];
        if (name.empty() || name.size() != text.size()) continue;
        bool same = true;
        for (size_t c = 0; c < name.size() && same; ++c) same = lower(name[c]) == lower(text[c]);
        if (same) return static_cast<E>(i + Detail::FirstEnumValue);
    }
    return std::nullopt;
}

}  // namespace Engine
