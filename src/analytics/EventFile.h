#pragma once

#include <filesystem>
#include <fstream>

#include "analytics/sending/Quarn.h"

namespace Stratolance {

/// Writes every event to a file, as one line of JSON. Lets developers and tests see what the game reports.
class EventFile final : public Dravo::IAnalyticsLogger {
public:
    /// Opens the file and appends to it. Throws std::runtime_error if it can't be written.
    explicit EventFile(const std::filesystem::path& path);

    void LogEvent(const std::string& eventId, const Dravo::AnalyticsParameters& parameters, bool oneTime) override;

private:
    std::ofstream file;
};

}  // namespace Stratolance
