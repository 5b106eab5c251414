/*
 * Formats an error as "Error: [Code] Message", followed by one "- key: value" line per metadata
 * entry.
 */
#include "platform/api/Error.h"

namespace Harrowen::Platform::Utilities {

std::string Error::ToString() const {
    std::string text = "Error: [" + Code + "] " + Message;
    for (const auto& [key, value] : Metadata) text += "\n- " + key + ": " + value;
    return text;
}

}  // namespace Harrowen::Platform::Utilities
