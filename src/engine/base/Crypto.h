#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// Bytes are held in strings.
namespace Engine {

std::string Base64(std::string_view bytes);
/// White space is skipped; none for anything else that is no Base64.
std::optional<std::string> FromBase64(std::string_view text);
/// The form of web tokens: "-" and "_" for "+" and "/", with or without "=" at the end.
std::optional<std::string> FromBase64Url(std::string_view text);

enum class HexCase { Lower, Upper };
/// Two digits for each byte.
std::string Hex(std::string_view bytes, HexCase letters = HexCase::Lower);

/// 20 bytes. Only to recognise content, not to protect it.
std::string Sha1(std::string_view bytes);
/// 32 bytes.
std::string Sha256(std::string_view bytes);

/// AES-256 in CBC mode with PKCS#7 padding. Throws std::invalid_argument for a key that is not 32 or a vector that is
/// not 16 bytes long.
std::string EncryptAes(std::string_view bytes, std::string_view key, std::string_view vector);
/// None when the bytes can't have been encrypted with this key.
std::optional<std::string> DecryptAes(std::string_view bytes, std::string_view key, std::string_view vector);

/// Unpredictable, fit for keys and tokens.
std::string RandomBytes(size_t count);

}  // namespace Engine
