#pragma once

#include <filesystem>

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// What the operator tells all players: the first line of his file is the title, the rest the message. Without a file
/// there is none. Their games ask at each start and after each match.
class LocalMessage final : public LocalService {
public:
    explicit LocalMessage(std::filesystem::path file) : file(std::move(file)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    const std::filesystem::path file;
};

}  // namespace Stratolance
