#include "engine/base/EnumNames.h"

#include <algorithm>

namespace Engine::Detail {

// Compilers write the signature as follows.
// GCC: "… [with E = Quality; E ...Values = {(Quality)-8, …, Quality::Common, …}; …]"
// Clang: "… [E = Quality, Values = <(Quality)-8, …, Quality::Common, …>]"
EnumNameList::EnumNameList(std::string_view signature) {
    const bool braces = signature.find(" = {") != signature.npos;
    const size_t begin = signature.rfind(braces ? " = {" : " = <") + 4;
    std::string_view rest = signature.substr(begin, signature.rfind(braces ? '}' : '>') - begin);
    for (std::string_view& name : names) {
        size_t end = std::min(rest.find(','), rest.size());
        name = rest.substr(0, end);
        rest.remove_prefix(std::min(end + 2, rest.size()));
        name.remove_prefix(name.find_last_of(":)") + 1);  // if neither is found, npos + 1 is 0
        // No enumerator has this value.
        if (!name.empty() && (name[0] == '-' || (name[0] >= '0' && name[0] <= '9'))) name = {};
    }
}

std::string_view EnumNameList::Name(int64_t value) const {
    int64_t index = value - FirstEnumValue;
    return index < 0 || index >= EnumValues ? std::string_view() : names[index];
}

std::optional<int> EnumNameList::Value(std::string_view text) const {
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    auto same = [&](char a, char b) { return lower(a) == lower(b); };
    for (int i = 0; i < EnumValues && !text.empty(); ++i) {
        if (std::equal(text.begin(), text.end(), names[i].begin(), names[i].end(), same)) return i + FirstEnumValue;
    }
    return std::nullopt;
}

}  // namespace Engine::Detail
