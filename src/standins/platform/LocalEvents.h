#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Takes the analytics events of the players' games, for whoever reads "events.txt": one a line, the newest last. A
/// full file begins anew, and the one before stays as "events.txt.old".
class LocalEvents final : public LocalService {
public:
    /// Without a folder it keeps nothing.
    explicit LocalEvents(const std::filesystem::path& folder) : file(folder.empty() ? folder : folder / "events.txt") {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    const std::filesystem::path file;
};

}  // namespace Stratolance
