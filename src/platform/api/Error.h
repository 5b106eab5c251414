#pragma once

#include <string>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform::Utilities {

/// A failure that a service tells the game. Services keep theirs as constants and add what is known of one occurrence.
struct Error {
    /// Short, for programs, such as "NotInitialized".
    std::string Code;
    std::string Message;
    Engine::OrderedMap<std::string, std::string> Metadata;

    Error WithMetadata(Engine::OrderedMap<std::string, std::string> metadata) const {
        return {Code, Message, std::move(metadata)};
    }
    std::string ToString() const;

    /// The same kind of failure, whatever is known of the occurrence.
    friend bool operator==(const Error& a, const Error& b) { return a.Code == b.Code && a.Message == b.Message; }
};

}  // namespace Harrowen::Platform::Utilities
