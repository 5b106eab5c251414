#pragma once

#include <functional>
#include <map>

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// Serves the studio's news from content/news/: a list, and HTML pages. In a page, {{key}} is replaced by the game's
/// text with that key, in the player's language.
class LocalNews final : public LocalService {
public:
    /// Returns a picture as the bytes of a PNG file. If this function is empty, pictures come from content/pictures/.
    using Pictures = std::function<std::string(const std::string& name)>;

    explicit LocalNews(std::filesystem::path content, Pictures pictures = {})
        : folder(content / "news"), texts(content / "localization"), pictures(std::move(pictures)) {}
    std::optional<Engine::HttpAnswer> Answer(const ServiceCall& call) override;

private:
    using Words = std::map<std::string, std::string, std::less<>>;

    Engine::HttpAnswer ShippedPicture(const std::string& name) const;
    Engine::HttpAnswer Page(const std::string& language, const std::string& name) const;
    /// Returns the game's texts in a language, or in English if the game isn't translated into it.
    Words WordsIn(const std::string& language) const;

    std::filesystem::path folder, texts;
    Pictures pictures;
};

}  // namespace Stratolance
