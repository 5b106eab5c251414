#pragma once

#include <string_view>

#include "libs/html/parsing/CssValueParser.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class CssBlock;
class CssBox;

enum class HtmlRenderErrorType {
    General,
    CssParsing,
    HtmlParsing,
    Image,
    Paint,
    Layout,
    KeyboardMouse,
    Iframe,
    ContextMenu
};

/// What the boxes of a page ask of the screen that shows them. Boxes that are only read have none.
class IHtmlContainer {
public:
    virtual ~IHtmlContainer() = default;

    virtual RSize PageSize() const = 0;
    virtual double MarginTop() const = 0;
    virtual const CssValueParser& ValueParser() const = 0;
    /// The block holds for the box while the pointer is over it.
    virtual void AddHoverBox(CssBox& box, const CssBlock& block) = 0;
    virtual void ReportError(HtmlRenderErrorType type, std::string_view message) = 0;
};

}  // namespace Html
