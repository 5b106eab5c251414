#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "libs/html/css/CssData.h"
#include "libs/html/parsing/CssParser.h"

namespace Html {

class CssBox;
class HtmlContainerInt;

/// Converts the HTML text of a page to a tree of boxes with styles. Throws std::length_error if the page is too
/// complex.
class DomParser {
public:
    /// If there is a container, it is notified of styles that apply only while the mouse is over a box.
    explicit DomParser(const CssParser& cssParser, HtmlContainerInt* container = nullptr)
        : cssParser(cssParser), container(container) {}

    /// cssData contains the styles to use. If the page has styles of its own, cssData is replaced by a copy that
    /// includes them. `media` selects the page's rules for that media type.
    std::unique_ptr<CssBox> GenerateCssTree(std::string html, std::shared_ptr<const CssData>& cssData,
                                            std::string_view media) const;

private:
    void CascadeParseStyles(const CssBox& box, std::shared_ptr<CssData>& own, const CssData& given,
                            std::string_view media, WorkLimit& limit) const;

    const CssParser& cssParser;
    HtmlContainerInt* container;
};

}  // namespace Html
