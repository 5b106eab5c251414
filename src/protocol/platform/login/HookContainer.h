#pragma once

#include <span>

#include "protocol/Message.h"

/// The byte fields of the login messages carry the game's own messages as a list, in which each is found by its type.
namespace Protocol {

std::string Marshal(std::span<const Message* const> messages);

/// The first carried message of a type, null when there is none. Throws std::invalid_argument for bytes that are no
/// such list.
std::unique_ptr<Message> Unmarshal(std::string_view bytes, const Message& wantedType);

template <std::derived_from<Message> Type>
std::optional<Type> Unmarshal(std::string_view bytes) {
    const auto message = Unmarshal(bytes, Type::default_instance());
    if (!message) return std::nullopt;
    return std::move(static_cast<Type&>(*message));
}

}  // namespace Protocol
