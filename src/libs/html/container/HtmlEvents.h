#pragma once

#include <functional>
#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/boxes/HtmlTag.h"
#include "libs/html/values/Geometry.h"

/// What a container tells whoever shows its page.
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
    /// Set it to keep the container from scrolling to a place in the page.
    bool handled = false;
};

struct HtmlImageLoadEventArgs {
    std::string src;
    /// Null when it is no element's picture.
    const HtmlTag* element = nullptr;
    /// Set it to bring the picture instead of the container, now or later. Null when there is none; an empty part means
    /// all of it.
    bool handled = false;
    std::function<void(std::shared_ptr<RImage> image, const RRect& part)> callback = {};
};

struct HtmlStylesheetLoadEventArgs {
    std::string src;
    /// Set one of them to bring another sheet: its text, or where it is.
    std::string setStyleSheet = {}, setSrc = {};
};

/// A link of a page, and where it stands.
struct LinkElementData {
    std::string id, href;
    RRect rectangle;

    bool IsAnchor() const { return href.starts_with('#'); }
    /// The id of the element that it leads to; empty for links to other pages.
    std::string AnchorId() const { return IsAnchor() ? href.substr(1) : std::string(); }
};

}  // namespace Html
