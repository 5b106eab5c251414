#pragma once

#include <optional>

#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Returns the claims of a JSON web token, such as "sub" of a signed-in user. Doesn't verify the signature, so the
/// claims may be forged. If the token is malformed, returns nothing and logs an error that doesn't quote it.
std::optional<Engine::Json> DecodeTokenPayload(std::string_view token, const PlatformLogger& logger);

}  // namespace Harrowen::Platform
