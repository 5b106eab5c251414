/*
 * Wraps single values so that they can be sent as call payloads, with implicit conversions in both
 * directions so that callers can use them like plain values.
 */
#pragma once

#include <cstdint>
#include <string>

#include "match/net/scheme/Scheme.h"

namespace Stratolance::Match {

using SchemeSerialization::Scheme;

/// Payload that consists of a single value.
template <class T>
struct SingleValue {
    T value{};

    SingleValue() = default;
    SingleValue(T value) : value(std::move(value)) {}
    operator const T&() const { return value; }
    void OnSerialize(Scheme& scheme) { scheme.Set(value); }
};

using Short = SingleValue<int16_t>;
using Int = SingleValue<int32_t>;
using Long = SingleValue<int64_t>;
using Float = SingleValue<float>;
using String = SingleValue<std::string>;

struct Bool : SingleValue<bool> {
    using SingleValue::SingleValue;
    // Only declared here, because Bool is still incomplete inside its own body and can't be
    // constructed there.
    static const Bool True, False;

    /// Returns a if t is below 0.5, otherwise b.
    static Bool Lerp(Bool a, Bool b, float t) { return t < 0.5f ? a : b; }
};
inline const Bool Bool::True = true;
inline const Bool Bool::False = false;

}  // namespace Stratolance::Match
