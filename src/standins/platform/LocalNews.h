#pragma once

#include <functional>
#include <map>

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The maker's news, out of content/news/: a list of them, and pages. Where a page says {{key}}, the player reads that
/// text of the game in his language.
class LocalNews final : public LocalService {
public:
    /// A picture by its name, as a file; empty when there is none. Then it may be one of content/pictures/.
    using Pictures = std::function<std::string(const std::string& name)>;

    explicit LocalNews(std::filesystem::path content, Pictures pictures = {})
        : folder(content / "news"), texts(content / "localization"), pictures(std::move(pictures)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    using Words = std::map<std::string, std::string, std::less<>>;

    Engine::HttpAnswer ShippedPicture(const std::string& name) const;
    Engine::HttpAnswer Page(const std::string& language, const std::string& name) const;
    /// English for a language that the game doesn't speak.
    Words WordsIn(const std::string& language) const;

    std::filesystem::path folder, texts;
    Pictures pictures;
};

}  // namespace Stratolance
