#pragma once

#include <functional>

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The maker's news, out of content/news/: a list of them, and pages in the player's language.
class LocalNews final : public LocalService {
public:
    /// A picture by its name, as a file; empty when there is none. Then it may be one of content/pictures/.
    using Pictures = std::function<std::string(const std::string& name)>;

    explicit LocalNews(std::filesystem::path content, Pictures pictures = {})
        : folder(content / "news"), pictures(std::move(pictures)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    Engine::HttpAnswer ShippedPicture(const std::string& name) const;
    Engine::HttpAnswer Page(const std::string& language, const std::string& name) const;

    std::filesystem::path folder;
    Pictures pictures;
};

}  // namespace Stratolance
