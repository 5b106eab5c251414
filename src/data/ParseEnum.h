#pragma once

#include <optional>
#include <string_view>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"

namespace Stratolance {

/// Parses an enumerator from a server's text, which is its name in any letter case or its number. Numbers without an
/// enumerator are also accepted.
template <class E>
std::optional<E> ParseEnum(std::string_view text) {
    if (auto named = Engine::EnumFromName<E>(text)) return named;
    auto number = Engine::ParseInteger(text);
    return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

}  // namespace Stratolance
