#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Serves popups, offers and rules from a folder that the operator fills. The folder is read again for each request, so
/// changes take effect at once. docs/platform-services.md describes the files.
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
