#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The play-test service and the storage of its recordings, which anybody on this machine can watch at /playtests.
/// docs/platform-services.md tells of the folder.
class LocalPlaytests final : public LocalService {
public:
    explicit LocalPlaytests(const std::filesystem::path& folder);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Experiments() const;
    Engine::HttpAnswer Recording(const ServiceCall& call) const;
    Engine::HttpAnswer Store(const ServiceCall& call) const;
    Engine::HttpAnswer Show(const std::vector<std::string>& path) const;
    Engine::HttpAnswer ListRecordings() const;
    /// Proves that this service gave the link to a file.
    std::string SignatureOf(const std::filesystem::path& file) const;

    const std::filesystem::path folder;
    const std::string secret;
};

}  // namespace Stratolance
