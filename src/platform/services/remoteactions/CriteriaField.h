#pragma once

#include <string>
#include <variant>
#include <vector>

namespace Harrowen::Platform::RemoteActions {

/// A value that criteria can compare.
struct CriteriaField {
    /// std::monostate if there is no value, for example if an event lacks the parameter.
    std::variant<std::monostate, double, bool, std::string> Value;

    /// Converts texts such as "10" to a number, and "True" to a boolean.
    static CriteriaField Of(const std::string& text);
    bool HasValue() const { return Value.index() != 0; }
    std::string ToString() const;
};

using CriteriaFields = std::vector<CriteriaField>;

}  // namespace Harrowen::Platform::RemoteActions
