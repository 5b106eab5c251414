#pragma once

#include <filesystem>

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Serves the operator's message to all players. The first line of the file is the title, the rest is the text. Without
/// a file there is no message. Games request it at each start and after each match.
class LocalMessage final : public LocalService {
public:
    explicit LocalMessage(std::filesystem::path file) : file(std::move(file)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    const std::filesystem::path file;
};

}  // namespace Stratolance
