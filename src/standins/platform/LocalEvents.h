#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Receives what the players' games report: analytics events, which it appends to "events.txt", one per line, and
/// metrics, which it appends to "metrics.txt", one report per line. A file beyond 64 MB is renamed, for example to
/// "events.txt.old", replacing the previous one.
class LocalEvents final : public LocalService {
public:
    /// Without a folder, everything is accepted and dropped.
    explicit LocalEvents(std::filesystem::path folder) : folder(std::move(folder)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Append(const char* name, const Engine::Json& lines) const;

    const std::filesystem::path folder;
};

}  // namespace Stratolance
