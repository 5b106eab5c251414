/*
 * Builds the error for a name outside a fixed list, with the valid choices in its text.
 */
#include "data/KnownNames.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace Stratolance {

std::string UnknownName(std::string_view name, const KnownNames& known) {
    return "\"" + std::string(name) + "\" is unknown. There are " + Engine::Join(known, ", ");
}

void RequireKnownName(std::string_view name, const KnownNames& known, const Engine::Json& part,
                      const std::string& path) {
    if (std::ranges::find(known, name) != known.end()) return;
    // The error points to the part, from which Engine::LineOf can find the line.
    throw Engine::JsonError(path + ": " + UnknownName(name, known), &part);
}

}  // namespace Stratolance
