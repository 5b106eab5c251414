#pragma once

#include <string>
#include <variant>
#include <vector>

namespace Harrowen::Platform::RemoteActions {

/// One value that criteria compare.
struct CriteriaField {
    /// The first: there is none, such as for a parameter that an event lacks.
    std::variant<std::monostate, double, bool, std::string> Value;

    /// "10" is a number and "True" a boolean.
    static CriteriaField Of(const std::string& text);
    bool HasValue() const { return Value.index() != 0; }
    std::string ToString() const;
};

using CriteriaFields = std::vector<CriteriaField>;

}  // namespace Harrowen::Platform::RemoteActions
