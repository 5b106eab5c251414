#pragma once

#include <memory>
#include <string>

namespace Html {

class CssBox;

/// Turns the text of a page into boxes without style. Any text gives a page, unless it has more boxes than memory is
/// meant for.
class HtmlParser {
public:
    /// Elements in deeper ones are still read, but side by side.
    static constexpr size_t DeepestBox = 500;

    static std::unique_ptr<CssBox> ParseDocument(std::string source);
};

}  // namespace Html
