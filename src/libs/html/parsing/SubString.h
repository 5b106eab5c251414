#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Html {

/// Part of a page's text. The whole text stays in memory as long as any part exists.
class SubString {
public:
    SubString() = default;
    explicit SubString(std::string fullString)
        : full(std::make_shared<const std::string>(std::move(fullString))), text(*full) {}
    /// `text` must be part of fullString.
    SubString(std::shared_ptr<const std::string> fullString, std::string_view text)
        : full(std::move(fullString)), text(text) {}

    std::string_view Text() const { return text; }
    bool IsEmpty() const { return text.empty(); }
    bool IsEmptyOrWhitespace() const;

private:
    std::shared_ptr<const std::string> full;
    std::string_view text;
};

}  // namespace Html
