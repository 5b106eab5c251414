#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The play-test service with its storage of recordings. Anybody on this computer can watch them at /playtests.
/// docs/platform-services.md describes the folder.
class LocalPlaytests final : public LocalService {
public:
    explicit LocalPlaytests(const std::filesystem::path& folder);
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Experiments() const;
    Engine::HttpAnswer Recording(const ServiceCall& call) const;
    Engine::HttpAnswer Store(const ServiceCall& call) const;
    Engine::HttpAnswer Show(const ServiceCall& call) const;
    Engine::HttpAnswer ListRecordings() const;
    /// Signs an upload link, so that only files for which this service gave out a link can be stored.
    std::string SignatureOf(const std::filesystem::path& file) const;

    const std::filesystem::path folder;
    const std::string secret;
};

}  // namespace Stratolance
