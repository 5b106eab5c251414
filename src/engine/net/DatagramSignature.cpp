/*
 * Computes a 64-bit keyed signature over bytes that may come in several Add calls. Add packs them
 * into words, lowest byte first, and passes each full word to Mix; Finish mixes in the remainder
 * and folds the state into one number. Finish changes the state, so use a new object for each
 * message.
 */
#include "engine/net/DatagramSignature.h"

#include <bit>
#include <cstring>

#include "engine/base/Crypto.h"

namespace Engine::Detail {

DatagramSignature::Key DatagramSignature::KeyOf(const std::string& secret) {
    const std::string hash = Sha256(secret);
    Key key;
    std::memcpy(key.data(), hash.data(), sizeof key);
    return key;
}

DatagramSignature::DatagramSignature(const Key& key)
    : state{key[0] ^ 0x736f6d6570736575, key[1] ^ 0x646f72616e646f6d, key[0] ^ 0x6c7967656e657261,
            key[1] ^ 0x7465646279746573} {}

void DatagramSignature::Add(const void* data, size_t size) {
    for (auto* byte = static_cast<const unsigned char*>(data); size > 0; --size, ++byte) {
        rest |= uint64_t(*byte) << (length % 8 * 8);
        if (++length % 8 != 0) continue;
        Mix(rest);
        rest = 0;
    }
}

uint64_t DatagramSignature::Finish() {
    // The remainder fills at most seven bytes, which leaves the top one for the length modulo 256:
    // after 10 bytes, two are left over and the top byte is 10.
    Mix(rest | uint64_t(length) << 56);
    state[2] ^= 0xFF;
    for (int i = 0; i < 4; ++i) Round();
    return state[0] ^ state[1] ^ state[2] ^ state[3];
}

void DatagramSignature::Mix(uint64_t word) {
    state[3] ^= word;
    Round();
    Round();
    state[0] ^= word;
}

void DatagramSignature::Round() {
    auto& [a, b, c, d] = state;
    a += b, b = std::rotl(b, 13) ^ a, a = std::rotl(a, 32);
    c += d, d = std::rotl(d, 16) ^ c;
    a += d, d = std::rotl(d, 21) ^ a;
    c += b, b = std::rotl(b, 17) ^ c, c = std::rotl(c, 32);
}

}  // namespace Engine::Detail
