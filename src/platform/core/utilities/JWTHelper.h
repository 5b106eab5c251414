#pragma once

#include <optional>

#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// The claims of a web token, such as the "sub" of a signed-in user. Nobody checks the signature here: whoever issued
/// the token does when he gets it back. None, with a line in the log that never quotes the token, for anything else.
std::optional<Engine::Json> DecodeTokenPayload(std::string_view token, const PlatformLogger& logger);

}  // namespace Harrowen::Platform
