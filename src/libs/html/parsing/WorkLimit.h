#pragma once

#include <cstddef>
#include <stdexcept>

namespace Html {

/// Ends the reading of pages made to cost more time or memory than any honest one: with thousands of rules for each of
/// thousands of elements, for example.
class WorkLimit {
public:
    explicit WorkLimit(size_t steps = 10'000'000) : left(steps) {}

    void Spend(size_t steps) {
        if (steps > left) throw std::length_error("the page takes too much work");
        left -= steps;
    }
    /// For what takes longer, or more memory, the longer a text is.
    void SpendOnText(size_t letters) {
        constexpr size_t LettersAtOnce = 16;
        Spend(1 + letters / LettersAtOnce);
    }

private:
    size_t left;
};

}  // namespace Html
