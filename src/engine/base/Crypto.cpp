/*
 * Turns binary strings into text and back, and wraps OpenSSL for hashes, AES and random bytes.
 * Both hash functions share Digest, and both AES directions go through RunAes. Malformed text
 * gives the decoders an empty result, while failures of hashing, encryption or the random source
 * throw.
 */
#include "engine/base/Crypto.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace Engine {
namespace {

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}

std::string Digest(std::string_view bytes, const EVP_MD* kind) {
    std::string digest(size_t(EVP_MD_get_size(kind)), '\0');
    if (!EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, kind, nullptr)) {
        throw std::runtime_error("can't compute a hash");
    }
    return digest;
}

struct FreeCipher {
    void operator()(EVP_CIPHER_CTX* cipher) const { EVP_CIPHER_CTX_free(cipher); }
};

/// Encrypts or decrypts. Empty if the decrypted data doesn't end with valid padding.
std::optional<std::string> RunAes(std::string_view bytes, std::string_view key, std::string_view vector, bool encrypt) {
    // OpenSSL gets bare pointers and reads a fixed number of bytes from them, so wrong sizes must
    // be stopped here.
    if (key.size() != 32 || vector.size() != 16)
        throw std::invalid_argument("AES needs a key of 32 bytes and an initialization vector of 16");
    std::unique_ptr<EVP_CIPHER_CTX, FreeCipher> cipher(EVP_CIPHER_CTX_new());
    // Padding adds 1 to 16 bytes: 20 bytes become 32, and so do 16. The resize at the end cuts off
    // what wasn't used.
    std::string result(bytes.size() + 16, '\0');
    int length = 0, rest = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Bytes(key), Bytes(vector), encrypt) ||
        !EVP_CipherUpdate(cipher.get(), Bytes(result), &length, Bytes(bytes), int(bytes.size())) ||
        !EVP_CipherFinal_ex(cipher.get(), Bytes(result) + length, &rest)) {
        return std::nullopt;
    }
    result.resize(size_t(length + rest));
    return result;
}

}  // namespace

std::string Base64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the encoder appends a zero byte
    text.resize(size_t(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size()))));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string bare(text);
    std::erase_if(bare, [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); });
    // Counts from the first "=" to the end; 0 if there is none. The next check then refuses an "="
    // that is followed by another character.
    size_t padding = bare.size() - std::min(bare.find('='), bare.size());
    if (bare.size() % 4 || padding > 2 || !bare.ends_with(std::string(padding, '='))) return std::nullopt;
    std::string bytes(bare.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(bare), int(bare.size())) < 0) return std::nullopt;
    // The decoder writes three bytes for every four characters, with zeros for the padding: "YQ=="
    // gives 3 bytes, of which 1 stays.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::optional<std::string> FromBase64Url(std::string_view text) {
    std::string standard(text);
    std::replace(standard.begin(), standard.end(), '-', '+');
    std::replace(standard.begin(), standard.end(), '_', '/');
    // Restores padding that was left out: 6 characters get 2 signs, 8 get none. A remainder of 1
    // gets 3, which FromBase64 rejects.
    standard.append((4 - standard.size() % 4) % 4, '=');
    return FromBase64(standard);
}

std::string Hex(std::string_view bytes, HexCase letters) {
    const char* digits = letters == HexCase::Upper ? "0123456789ABCDEF" : "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    // Unsigned, because a negative char would give an index outside of digits. Byte 0x3C becomes
    // "3c".
    for (unsigned char byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string Sha1(std::string_view bytes) {
    return Digest(bytes, EVP_sha1());
}
std::string Sha256(std::string_view bytes) {
    return Digest(bytes, EVP_sha256());
}

std::string EncryptAes(std::string_view bytes, std::string_view key, std::string_view vector) {
    auto encrypted = RunAes(bytes, key, vector, true);
    if (!encrypted) throw std::runtime_error("encryption failed");
    return std::move(*encrypted);
}
std::optional<std::string> DecryptAes(std::string_view bytes, std::string_view key, std::string_view vector) {
    return RunAes(bytes, key, vector, false);
}

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    // RAND_bytes can also report failure with -1, so only 1 counts as success.
    if (RAND_bytes(Bytes(bytes), int(count)) != 1) throw std::runtime_error("the system provides no random numbers");
    return bytes;
}

}  // namespace Engine
