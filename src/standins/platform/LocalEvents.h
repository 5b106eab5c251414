#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Receives the analytics events of the players' games and appends them to "events.txt", one per line. A file beyond 64
/// MB is renamed to "events.txt.old", replacing the previous one.
class LocalEvents final : public LocalService {
public:
    /// Without a folder, events are accepted and dropped.
    explicit LocalEvents(const std::filesystem::path& folder) : file(folder.empty() ? folder : folder / "events.txt") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    const std::filesystem::path file;
};

}  // namespace Stratolance
