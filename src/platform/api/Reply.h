#pragma once

#include <optional>

namespace Harrowen::Platform {

/// Result of an operation: exactly one of value and error is set.
template <class Value, class Failure>
struct Reply {
    std::optional<Value> value;
    std::optional<Failure> error;

    explicit operator bool() const { return value.has_value(); }
    const Value& operator*() const { return *value; }
    const Value* operator->() const { return &*value; }
};

}  // namespace Harrowen::Platform
