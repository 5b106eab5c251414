#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Configuration, audiences, experiments and devices that servers want to reach. What it answers stands in a folder
/// that whoever runs the stand-in fills; docs/platform-services.md shows its form. It is read for each request.
class LocalConfigurations final : public LocalService {
public:
    explicit LocalConfigurations(std::filesystem::path folder) : folder(std::move(folder)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Scopes(const Engine::HttpCall& call) const;
    Engine::Json ReadObject(const std::string& name) const;

    const std::filesystem::path folder;
};

}  // namespace Stratolance
