#pragma once

#include <cstddef>
#include <stdexcept>

namespace Html {

/// Limits the work that a page can cause. Throws std::length_error if a page, for example with thousands of rules for
/// thousands of elements, would take too much time or memory.
class WorkLimit {
public:
    explicit WorkLimit(size_t steps = 10'000'000) : left(steps) {}

    void Spend(size_t steps) {
        if (steps > left) throw std::length_error("the page takes too much work");
        left -= steps;
    }
    /// Spends steps in proportion to the length of a text.
    void SpendOnText(size_t letters) {
        constexpr size_t LettersAtOnce = 16;
        Spend(1 + letters / LettersAtOnce);
    }

private:
    size_t left;
};

}  // namespace Html
