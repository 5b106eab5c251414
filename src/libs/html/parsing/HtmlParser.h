#pragma once

#include <memory>
#include <string>

namespace Html {

class CssBox;

/// Popups read facts out of their pages, which are written for these rules. Pages that are shown come from anywhere,
/// and are read as browsers do.
enum class PageUse { Read, Show };

/// Turns the text of a page into boxes without style. Any text gives a page, unless it has more boxes than memory is
/// meant for.
class HtmlParser {
public:
    /// Elements in deeper ones are still read, but side by side.
    static constexpr size_t DeepestBox = 500;

    static std::unique_ptr<CssBox> ParseDocument(std::string source, PageUse use = PageUse::Read);
};

}  // namespace Html
