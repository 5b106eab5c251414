#pragma once

#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Stands in for the Adjust attribution service, which was removed, so that older games still run. Each call only logs
/// a warning to use PlatformSingular instead.
class Adjust {
public:
    explicit Adjust(const PlatformLogger& logger) : logger(logger.Extend("[Adjust]")) {}

    PlatformLogLevel LogLevel = PlatformLogLevel::Fatal;
    bool IsInitialized() const { return true; }
    void LogEvent(const std::string& /*eventId*/) const { LogServiceRemoval(); }
    void AppWillOpen(const std::string& /*url*/) const { LogServiceRemoval(); }

private:
    void LogServiceRemoval() const {
        logger.LogWarning(
            "The Adjust service is being deprecated and will be completely removed in a future release. Please migrate "
            "to the Singular service.");
    }

    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
