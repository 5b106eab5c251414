#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

namespace Engine::Detail {

/// Computes a SipHash-2-4 signature, which only those who know the key can create. Fast for short data, and allocates
/// no memory.
class DatagramSignature {
public:
    using Key = std::array<uint64_t, 2>;
    static Key KeyOf(const std::string& secret);

    explicit DatagramSignature(const Key& key);

    void Add(const void* data, size_t size);
    uint64_t Finish();

private:
    void Mix(uint64_t word);
    void Round();

    std::array<uint64_t, 4> state;
    uint64_t rest = 0;
    size_t length = 0;
};

}  // namespace Engine::Detail
