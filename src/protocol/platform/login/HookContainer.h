#pragma once

#include <span>

#include "protocol/Message.h"

/// The byte fields of the platform's login messages carry a list of the game's own messages. Each message is found by
/// its type.
namespace Protocol {

/// Encodes messages as such a list.
std::string Marshal(std::span<const Message* const> messages);

/// Returns the list's first message of the wanted type; null if there is none. Throws std::invalid_argument if the
/// bytes aren't such a list.
std::unique_ptr<Message> Unmarshal(std::string_view bytes, const Message& wantedType);

template <std::derived_from<Message> Type>
std::optional<Type> Unmarshal(std::string_view bytes) {
    const auto message = Unmarshal(bytes, Type::default_instance());
    if (!message) return std::nullopt;
    return std::move(static_cast<Type&>(*message));
}

}  // namespace Protocol
