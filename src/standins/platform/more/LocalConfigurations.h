#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Serves remote configuration, audiences and experiments from a folder that the operator fills, and accepts devices
/// that register for push messages. The folder is read for each request; docs/services-for-other-games.md describes it.
class LocalConfigurations final : public LocalService {
public:
    explicit LocalConfigurations(std::filesystem::path folder) : folder(std::move(folder)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Scopes(const Engine::HttpCall& call) const;
    /// Returns the single document of the older configuration service.
    Engine::HttpAnswer OlderConfiguration(const Engine::HttpCall& call) const;
    Engine::Json ReadObject(const std::string& name) const;

    const std::filesystem::path folder;
};

}  // namespace Stratolance
