#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Popups, offers and rules out of a folder that whoever runs the stand-in fills. It is read for each request, so that
/// changes count at once. docs/platform-services.md shows its form.
class LocalLiveOps final : public LocalService {
public:
    explicit LocalLiveOps(std::filesystem::path folder) : folder(std::move(folder)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer Popups(const Engine::HttpCall& call) const;
    Engine::HttpAnswer Picture(const std::string& popup, const std::string& name) const;

    const std::filesystem::path folder;
};

}  // namespace Stratolance
