#pragma once

#include <filesystem>
#include <fstream>

#include "analytics/sending/Quarn.h"

namespace Stratolance {

/// Writes every event as a line of JSON, for people and tests who want to know what the game reports.
class EventFile final : public Dravo::IAnalyticsLogger {
public:
    /// Events come after those that are there. Throws std::runtime_error when it can't be written.
    explicit EventFile(const std::filesystem::path& path);

    void LogEvent(const std::string& eventId, const Dravo::AnalyticsParameters& parameters, bool oneTime) override;

private:
    std::ofstream file;
};

}  // namespace Stratolance
