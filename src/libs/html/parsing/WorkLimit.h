#pragma once

#include <cstddef>
#include <stdexcept>

namespace Html {

/// Ends the reading of pages made to cost more time or memory than any honest one: with thousands of rules for each of
/// thousands of elements, for example.
class WorkLimit {
public:
    void Spend(size_t steps) {
        if (steps > left) throw std::length_error("the page takes too much work to read");
        left -= steps;
    }

private:
    size_t left = 10'000'000;
};

}  // namespace Html
