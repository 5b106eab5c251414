#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Stratolance {

/// The configuration lacks something that somebody needs. The text names the section and what it lacks, for the
/// operator's log.
class MissingEntry : public std::out_of_range {
public:
    MissingEntry(std::string_view section, std::string_view lacks)
        : std::out_of_range("The configuration's section \"" + std::string(section) + "\" has no " +
                            std::string(lacks)) {}
};

/// What one of the section's tables holds under that key. Throws MissingEntry when it holds nothing.
template <class Section, class Table>
const typename Table::mapped_type& EntryOf(const Section& section, const Table& table, std::string_view key) {
    if (auto entry = table.Find(key)) return *entry;
    throw MissingEntry(section.Key(), "\"" + std::string(key) + "\"");
}

}  // namespace Stratolance
