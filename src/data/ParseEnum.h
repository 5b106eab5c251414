#pragma once

#include <optional>
#include <string_view>

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"

namespace Stratolance {

/// What servers write for an enumerator: its name in any letter case or its number, which may have no name here.
template <class E>
std::optional<E> ParseEnum(std::string_view text) {
    if (auto named = Engine::EnumFromName<E>(text)) return named;
    auto number = Engine::ParseInteger(text);
    return number ? std::optional(static_cast<E>(*number)) : std::nullopt;
}

}  // namespace Stratolance
