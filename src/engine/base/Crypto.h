#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

/// Encoding, hashing and encryption. Binary data is held in std::string.
namespace Engine {

std::string Base64(std::string_view bytes);
/// Decodes standard Base64, skipping white space. Empty if the text isn't valid Base64.
std::optional<std::string> FromBase64(std::string_view text);
/// Decodes the URL-safe variant that web tokens use: "-" and "_" in place of "+" and "/". The "=" at the end is
/// optional.
std::optional<std::string> FromBase64Url(std::string_view text);

enum class HexCase { Lower, Upper };
/// Returns two hexadecimal digits for each byte.
std::string Hex(std::string_view bytes, HexCase letters = HexCase::Lower);

/// Returns the 20-byte SHA-1 hash. Use it only to recognise content: it is too weak to protect anything.
std::string Sha1(std::string_view bytes);
/// Returns the 32-byte SHA-256 hash.
std::string Sha256(std::string_view bytes);

/// Encrypts with AES-256 in CBC mode and PKCS#7 padding. The key must have 32 bytes and the initialization vector 16;
/// throws std::invalid_argument otherwise.
std::string EncryptAes(std::string_view bytes, std::string_view key, std::string_view vector);
/// Reverses EncryptAes. Empty if the bytes can't have been encrypted with this key. Throws like EncryptAes.
std::optional<std::string> DecryptAes(std::string_view bytes, std::string_view key, std::string_view vector);

/// Returns cryptographically secure random bytes, fit for keys and tokens.
std::string RandomBytes(size_t count);

}  // namespace Engine
