/*
 * Builds UUIDs from random bytes, optionally led by a timestamp, and checks the form of a text
 * against the layout of NilUuid.
 */
#include "engine/base/Uuid.h"

#include "engine/base/Crypto.h"

namespace Engine {

static std::string MakeUuid(std::string bytes, int version) {
    // The version replaces the upper half of byte 6, and the variant the top two bits of byte 8.
    bytes[6] = char((bytes[6] & 0x0F) | version << 4);
    bytes[8] = char((bytes[8] & 0x3F) | 0x80);
    std::string text = Hex(bytes);
    // These are positions in the finished text, so they must be inserted in rising order.
    for (size_t hyphen : {8, 13, 18, 23}) text.insert(hyphen, 1, '-');
    return text;
}

std::string NewUuid() {
    return MakeUuid(RandomBytes(16), 4);
}

std::string NewUuid(int64_t unixMilliseconds) {
    std::string bytes = RandomBytes(16);
    // The highest of the 48 bits comes first, so that text order follows time.
    for (size_t i = 0; i < 6; ++i) bytes[i] = char(unixMilliseconds >> (40 - 8 * i) & 0xFF);
    return MakeUuid(std::move(bytes), 7);
}

bool IsUuid(std::string_view text) {
    if (text.size() != NilUuid.size()) return false;
    for (size_t i = 0; i < text.size(); ++i) {
        bool hyphen = NilUuid[i] == '-';
        bool digit = (text[i] >= '0' && text[i] <= '9') || ((text[i] | 32) >= 'a' && (text[i] | 32) <= 'f');
        if (hyphen ? text[i] != '-' : !digit) return false;
    }
    return true;
}

}  // namespace Engine
