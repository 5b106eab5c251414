#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Html {

/// Part of a page's text, which lives as long as any of its parts.
class SubString {
public:
    SubString() = default;
    explicit SubString(std::string fullString)
        : full(std::make_shared<const std::string>(std::move(fullString))), text(*full) {}
    /// The text must be part of the full one.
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
