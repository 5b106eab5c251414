/*
 * Encodes and decodes text, groups of bits, compressed integers, byte arrays and lossy numbers.
 * Lossy numbers are clamped to a range and stored as a step within it. Range and bit count aren't
 * written, so reader and writer must agree on them. Corrupt lengths throw, while a byte array that
 * is cut short is padded and marks the reader as incomplete.
 */
#include "match/net/scheme/Scheme.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace SchemeSerialization {
namespace {
bool IsAscii(std::string_view text) {
    return std::ranges::none_of(text, [](char c) { return uint8_t(c) > 127; });
}
}  // namespace

float Scheme::ToRangeRatio(float value, float min, float max) {
    float ratio = (value - min) / (max - min);
    if (ratio < 0) return 0;
    return ratio > 1 ? 1 : ratio;
}

// Writing

void SchemeWriter::Enlarge(size_t count) {
    // Doubling keeps repeated small writes cheap, and size + count covers a single large one: a
    // buffer of 64 with 60 used and 100 to add grows to 160, not 128.
    buffer.resize(std::max({buffer.size() * 2, size + count, size_t(64)}));
}

void SchemeWriter::Write(std::string_view text) {
    // ASCII is always valid UTF-8, so only other text needs the costlier check.
    if (!IsAscii(text) && Engine::ValidUtf8(text) != text) throw std::invalid_argument("text is not valid UTF-8");
    WriteBytes(text);
}

Engine::Vector3 SchemeWriter::Angles(Engine::Quaternion rotation) {
    constexpr float AlmostFullTurn = 359.99426f;
    Engine::Vector3 angles = rotation.EulerAngles();
    for (float* angle : {&angles.x, &angles.y, &angles.z}) {
        // Moves an angle just below a full turn next to zero: 359.995 becomes -0.005.
        if (*angle > AlmostFullTurn) *angle -= 360;
    }
    return angles;
}

void SchemeWriter::WriteBits(uint64_t value, int bits) {
    // Low bits go first, in pieces of 16, 8 and 1: 27 bits become one 16-bit value, one byte and
    // three bools. ReadNBits must take the same pieces.
    for (; bits >= 16; bits -= 16, value >>= 16) Write(uint16_t(value));
    if (bits >= 8) {
        Write(uint8_t(value));
        bits -= 8, value >>= 8;
    }
    for (; bits > 0; --bits, value >>= 1) Write((value & 1) != 0);
}

void SchemeWriter::WriteLossy(float value, float min, float max, int bits) {
    const uint32_t steps = LossySteps(bits);
    float code = ToRangeRatio(value, min, max) * float(steps);
    // A float can't hold every integer above 24 bits, so float(steps) may round up; the cap keeps
    // the code within steps.
    WriteBits(std::min(Engine::Saturate<uint32_t>(Engine::RoundHalfEven(double(code))), steps), bits);
}

void SchemeWriter::WriteLossy(Engine::Vector2 value, Engine::Vector2 min, Engine::Vector2 max) {
    WriteLossy(value.x, min.x, max.x, 16);
    WriteLossy(value.y, min.y, max.y, 16);
}

void SchemeWriter::WriteLossy(Engine::Vector3 value, Engine::Vector3 min, Engine::Vector3 max) {
    WriteLossy(value.x, min.x, max.x, 16);
    WriteLossy(value.y, min.y, max.y, 16);
    WriteLossy(value.z, min.z, max.z, 16);
}

void SchemeWriter::WriteLossy(Engine::Quaternion rotation) {
    WriteLossy(Angles(rotation), Engine::Vector3::One * -360, Engine::Vector3::One * 360);
}

// Reading

uint64_t SchemeReader::ReadCompressed(int maxBytes) {
    uint64_t value = 0;
    for (int i = 0; i < maxBytes; ++i) {
        uint8_t byte = ReadByte();
        // Each byte adds seven bits, lowest first: 172 and 2 give 44 + (2 << 7) = 300.
        value |= uint64_t(byte & ~VlqEncoding::Bit8) << i * 7;
        if (byte < VlqEncoding::Bit8) return value;
    }
    throw SchemeError("[Scheme] Corrupted data? Compressed integer is too large!");
}

uint32_t SchemeReader::ReadCount(uint32_t maxLength) {
    uint64_t count = ReadCompressedUnsigned();
    // Checked before ReadByteArrayInto resizes its array, so a corrupt count can't allocate more
    // than maxLength.
    if (count > maxLength) throw SchemeError("[SchemeReader] Corrupted data? Collection is larger than maxLength!");
    return uint32_t(count);
}

std::string_view SchemeReader::ReadRawString() {
    // Five bytes carry up to 35 bits, so the length can still exceed INT32_MAX and needs the check
    // below.
    uint64_t length = ReadCompressed(5);
    if (length > INT32_MAX) throw SchemeError("[SchemeReader] Corrupted data? Text is too long!");
    return Take(length);
}

std::string SchemeReader::ReadString() {
    std::string_view text = ReadRawString();
    return IsAscii(text) ? std::string(text) : Engine::ValidUtf8(text);
}

uint64_t SchemeReader::ReadNBits(int bits) {
    uint64_t value = 0;
    int at = 0;
    for (; bits - at >= 16; at += 16) value |= uint64_t(ReadUShort()) << at;
    if (bits - at >= 8) {
        value |= uint64_t(ReadByte()) << at;
        at += 8;
    }
    for (; at < bits; ++at) value |= uint64_t(ReadBool()) << at;
    return value;
}

float SchemeReader::ReadLossyFloat(float min, float max, int bits) {
    return FromRangeRatio(float(ReadNBits(bits)) / float(LossySteps(bits)), min, max);
}

std::string SchemeReader::ReadByteArray(uint32_t maxLength) {
    std::string array;
    ReadByteArrayInto(array, maxLength);
    return array;
}

void SchemeReader::ReadByteArrayInto(std::string& array, uint32_t maxLength) {
    array.resize(ReadCount(maxLength));
    ReadFixedByteArray(array);
}

void SchemeReader::ReadFixedByteArray(std::span<char> array) {
    // With 10 bytes wanted and 4 left, copies 4, zeroes 6 and sets incomplete, which later full
    // reads don't reset.
    std::string_view there = Take(std::min(array.size(), bytes.size()));
    std::ranges::copy(there, array.begin());
    std::ranges::fill(array.subspan(there.size()), '\0');
    incomplete |= there.size() < array.size();
}

}  // namespace SchemeSerialization
