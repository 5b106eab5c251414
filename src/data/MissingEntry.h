#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Stratolance {

/// Thrown if the configuration lacks a required entry. The text is for the operator's log and names the section and the
/// missing entry.
class MissingEntry : public std::out_of_range {
public:
    MissingEntry(std::string_view section, std::string_view lacks)
        : std::out_of_range("The configuration's section \"" + std::string(section) + "\" has no " +
                            std::string(lacks)) {}
};

/// Returns an entry of a section's table. Throws MissingEntry if there is none with this key.
template <class Section, class Table>
const typename Table::mapped_type& EntryOf(const Section& section, const Table& table, std::string_view key) {
    if (auto entry = table.Find(key)) return *entry;
    throw MissingEntry(section.Key(), "\"" + std::string(key) + "\"");
}

}  // namespace Stratolance
