#pragma once

#include <memory>
#include <string>

namespace Html {

class CssBox;

/// How a page is parsed. Read: with the simple rules for which the game's popups were written. Show: like a browser,
/// for pages of any origin.
enum class PageUse { Read, Show };

/// Converts HTML text to a tree of boxes without styles. Accepts any text. Throws std::length_error if the page has too
/// many boxes.
class HtmlParser {
public:
    /// Elements below this depth become siblings instead of children.
    static constexpr size_t DeepestBox = 500;

    static std::unique_ptr<CssBox> ParseDocument(std::string source, PageUse use = PageUse::Read);
};

}  // namespace Html
