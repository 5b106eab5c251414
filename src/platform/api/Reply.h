#pragma once

#include <optional>

namespace Harrowen::Platform {

/// What an operation gave, or why it failed: exactly one of the two is there.
template <class Value, class Failure>
struct Reply {
    std::optional<Value> value;
    std::optional<Failure> error;

    explicit operator bool() const { return value.has_value(); }
    const Value& operator*() const { return *value; }
    const Value* operator->() const { return &*value; }
};

}  // namespace Harrowen::Platform
