#pragma once

#include <nlohmann/json_fwd.hpp>

// We only use the library's ordered_json. Its header also defines literals for the default kind of document, which make
// every file that includes it compile a second parser. This empty specialisation takes the place of the default kind,
// so the literals cost nothing. It must come before the library's own definition.
template <>
class nlohmann::basic_json<> {
public:
    using json_pointer = nlohmann::json_pointer<std::string>;
    static basic_json parse(const char* begin, const char* end);
};

#include <nlohmann/json.hpp>

// Json.cpp compiles this once for all files.
extern template class nlohmann::basic_json<nlohmann::ordered_map>;
