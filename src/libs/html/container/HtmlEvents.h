#pragma once

#include <functional>
#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/boxes/HtmlTag.h"
#include "libs/html/values/Geometry.h"

/// Events of an HTML container.
namespace Html {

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

struct HtmlLinkClickedEventArgs {
    std::string link;
    const HtmlTag::AttributeMap& attributes;
    /// Set it to true to prevent the container from scrolling to a place in the page.
    bool handled = false;
};

struct HtmlImageLoadEventArgs {
    std::string src;
    /// Null if the image doesn't belong to an element, such as a background.
    const HtmlTag* element = nullptr;
    /// To provide the image yourself, set `handled` to true and call `callback`, now or later. Pass a null image if
    /// there is none, and an empty `part` for the whole image.
    bool handled = false;
    std::function<void(std::shared_ptr<RImage> image, const RRect& part)> callback = {};
};

struct HtmlStylesheetLoadEventArgs {
    std::string src;
    /// Set one of these to use another style sheet instead: its text, or its address.
    std::string setStyleSheet = {}, setSrc = {};
};

/// A link in a page, with its position.
struct LinkElementData {
    std::string id, href;
    RRect rectangle;

    bool IsAnchor() const { return href.starts_with('#'); }
    /// Id of the element to which the link leads. Empty for links to other pages.
    std::string AnchorId() const { return IsAnchor() ? href.substr(1) : std::string(); }
};

}  // namespace Html
