/*
 * Reads the middle one of a token's three parts, from Base64 to text to JSON. Each step that fails
 * logs a fixed reason and ends the decoding.
 */
#include "platform/core/utilities/JWTHelper.h"

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform {

std::optional<Engine::Json> DecodeTokenPayload(std::string_view token, const PlatformLogger& parent) {
    const PlatformLogger logger = parent.Extend("[JWTHelper]");
    auto refuse = [&logger](const std::string& why) {
        logger.LogError(why);
        return std::nullopt;
    };
    if (token.empty()) return refuse("JWT token is null or empty");
    const std::vector<std::string> parts = Engine::Split(token, ".");
    // Must come before parts[1] is read: "abc" has a single part.
    if (parts.size() != 3) {
        return refuse("Invalid JWT structure. Expected 3 parts, got " + std::to_string(parts.size()));
    }
    if (parts[1].empty()) return refuse("JWT payload part is empty");
    const std::optional<std::string> text = Engine::FromBase64Url(parts[1]);
    if (!text) return refuse("Invalid Base64 format in JWT payload.");
    try {
        Engine::Json claims = Engine::ParseJson(*text);
        // Valid JSON that isn't an object, such as 5 or a list, falls through to the refusal
        // below, like a parse error.
        if (claims.is_object()) return claims;
    } catch (const Engine::JsonError&) {
        // Don't log the parser's message: it could quote a claim.
    }
    return refuse("Invalid JSON format in JWT payload.");
}

}  // namespace Harrowen::Platform
