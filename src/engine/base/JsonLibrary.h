#pragma once

#include <nlohmann/json_fwd.hpp>

// We only use the library's ordered_json. Its header also has literals for its other kind, and for their sake every
// file that includes it would compile a whole parser, though nobody calls it. With this in the place of the other kind,
// which must stand before the library's own definition, they compile to nothing.
template <>
class nlohmann::basic_json<> {
public:
    using json_pointer = nlohmann::json_pointer<std::string>;
    static basic_json parse(const char* begin, const char* end);
};

#include <nlohmann/json.hpp>

// Compiled once, in Json.cpp.
extern template class nlohmann::basic_json<nlohmann::ordered_map>;
