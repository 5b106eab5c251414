#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "libs/html/css/CssData.h"
#include "libs/html/parsing/CssParser.h"

namespace Html {

class CssBox;
class HtmlContainerInt;

/// Makes boxes with all of their styles out of a page's text. Pages that would take seconds to read end in an error.
class DomParser {
public:
    /// The container, if there is one, hears of the boxes that look different under the pointer.
    explicit DomParser(const CssParser& cssParser, HtmlContainerInt* container = nullptr)
        : cssParser(cssParser), container(container) {}

    /// A page that brings styles of its own gets a copy of the given ones with its own added, which then is what
    /// cssData points to. The media chooses among the page's rules.
    std::unique_ptr<CssBox> GenerateCssTree(std::string html, std::shared_ptr<const CssData>& cssData,
                                            std::string_view media) const;

private:
    void CascadeParseStyles(const CssBox& box, std::shared_ptr<CssData>& own, const CssData& given,
                            std::string_view media, WorkLimit& limit) const;

    const CssParser& cssParser;
    HtmlContainerInt* container;
};

}  // namespace Html
