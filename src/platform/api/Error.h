#pragma once

#include <string>

#include "engine/base/OrderedMap.h"

namespace Harrowen::Platform::Utilities {

/// An error that a service returns to the game. Services define their errors as constants, and add details of a single
/// occurrence with WithMetadata().
struct Error {
    /// Short identifier for programs, such as "NotInitialized".
    std::string Code;
    std::string Message;
    Engine::OrderedMap<std::string, std::string> Metadata;

    Error WithMetadata(Engine::OrderedMap<std::string, std::string> metadata) const {
        return {Code, Message, std::move(metadata)};
    }
    std::string ToString() const;

    /// Ignores the metadata, so that each occurrence equals the service's constant.
    friend bool operator==(const Error& a, const Error& b) { return a.Code == b.Code && a.Message == b.Message; }
};

}  // namespace Harrowen::Platform::Utilities
