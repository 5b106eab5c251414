#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/css/CssDefaults.h"
#include "libs/html/parsing/DomParser.h"

namespace Html {

/// Reads a page as a popup does: without a screen to show it, so names of colours are unknown.
struct Page {
    explicit Page(std::string html, std::string_view media = "landscape") {
        root = DomParser(parser).GenerateCssTree(std::move(html), styles, media);
    }

    /// Returns the box with this id. Throws std::out_of_range if there is none.
    CssBox& operator[](std::string_view id) const {
        CssBox* box = DomUtils::GetBoxById(*root, id);
        if (!box) throw std::out_of_range(std::string(id));
        return *box;
    }

    CssParser parser{nullptr, {2340, 1080}};
    std::shared_ptr<const CssData> styles =
        std::make_shared<CssData>(parser.ParseStyleSheet(CssDefaults::DefaultStyleSheet, false));
    std::unique_ptr<CssBox> root;
};

/// Returns the elements and words in a box as text, such as "p(one b(two))". Boxes that have children but no element
/// are in brackets.
inline std::string Outline(const CssBox& box) {
    std::string inner;
    for (const auto& word : box.Words()) inner += (inner.empty() ? "" : " ") + (word->IsImage() ? "#" : word->Text());
    for (const auto& child : box.Boxes()) inner += (inner.empty() ? "" : " ") + Outline(*child);
    if (box.HtmlTag()) return std::string(box.TagName()) + "(" + inner + ")";
    return box.ParentBox() && !box.Boxes().empty() ? "[" + inner + "]" : inner;
}

}  // namespace Html
