/*
 * Searches a tree of boxes for neighbours, for elements by id, name or attribute, and for the
 * link, line or word at a point. Downward searches go depth first in document order, upward ones
 * follow the parents. Searches by point or place compare rectangles, bounds and word positions, so
 * these must have been computed before. The boxes, lines and words returned still belong to the
 * tree.
 */
#include "libs/html/boxes/DomUtils.h"

#include <algorithm>
#include <optional>

#include <fmt/format.h>

#include "engine/base/Text.h"

namespace Html {
namespace {

bool InFlow(const CssBox& box) {
    return box.Display() != "none" && box.Position() != "absolute" && box.Position() != "fixed";
}

/// Returns the last child before index `end` that takes up space, or the first child if there is none.
CssBox& LastInFlow(const CssBox& parent, size_t end) {
    // The end index must be at least 1, since 0 - 1 would wrap around. The loop stops at child 0
    // without testing it, so callers check the result themselves.
    size_t i = end - 1;
    while (i > 0 && !InFlow(*parent.Boxes()[i])) --i;
    return *parent.Boxes()[i];
}

std::optional<RRect> PlaceIn(CssBox& box) {
    // The order matters: line rectangles, then the first word, then the bounds, then the children.
    // A box with display none has no place, and its children aren't tried.
    if (box.Display() == "none") return std::nullopt;
    if (!box.Rectangles().empty()) return box.FirstRectangle();
    if (!box.Words().empty()) return box.Words()[0]->Rectangle();
    if (!box.Bounds().IsEmpty()) return box.Bounds();
    for (const auto& child : box.Boxes()) {
        if (const auto place = PlaceIn(*child)) return place;
    }
    return std::nullopt;
}

CssBox* FindAnchor(CssBox& box, std::string_view name) {
    if (box.TagName() == "a" && box.GetAttribute("name") == name) return &box;
    for (const auto& child : box.Boxes()) {
        if (CssBox* found = FindAnchor(*child, name)) return found;
    }
    return nullptr;
}

void WriteBox(const CssBox& box, size_t depth, std::string& text) {
    std::string indent(depth * 2, ' ');
    text += indent + "<" + box.Display();
    if (box.HtmlTag()) text += fmt::format(" element=\"{}\"", box.TagName());
    if (!box.Words().empty()) text += fmt::format(" words=\"{}\"", box.Words().size());
    text += box.Boxes().empty() ? "/>\r\n" : ">\r\n";
    if (box.Boxes().empty()) return;
    for (const auto& child : box.Boxes()) WriteBox(*child, depth + 1, text);
    text += indent + "</" + box.Display() + ">\r\n";
}

}  // namespace

CssBox& DomUtils::FindParent(CssBox& root, std::string_view tagName, CssBox& box) {
    for (CssBox* at = &box; at; at = at->ParentBox()) {
        if (at->HtmlTag() && Engine::EqualIgnoringCase(at->TagName(), tagName)) {
            // The result is the parent of the match: from a cell, the name tr gives the box around
            // the row. A match without a parent gives the root.
            return at->ParentBox() ? *at->ParentBox() : root;
        }
    }
    return root;
}

CssBox* DomUtils::GetPreviousSibling(const CssBox& box) {
    size_t index = box.ParentBox() ? box.IndexInParent() : 0;
    if (index == 0) return nullptr;
    CssBox& found = LastInFlow(*box.ParentBox(), index);
    // Tested again because LastInFlow may have fallen back to a first child that is out of flow.
    return found.Display() == "none" || found.Position() == "fixed" ? nullptr : &found;
}

CssBox* DomUtils::GetNextSibling(const CssBox& box) {
    if (!box.ParentBox()) return nullptr;
    const CssBox::BoxList& boxes = box.ParentBox()->Boxes();
    auto after = boxes.begin() + ptrdiff_t(box.IndexInParent()) + 1;
    auto found = std::find_if(after, boxes.end(), [](auto& sibling) { return InFlow(*sibling); });
    return found == boxes.end() ? nullptr : found->get();
}

CssBox* DomUtils::GetPreviousContainingBlockSibling(const CssBox& box) {
    const CssBox* at = &box;
    while (at->ParentBox()) {
        size_t index = at->IndexInParent();
        if (index > 0) {
            CssBox& found = LastInFlow(*at->ParentBox(), index);
            return found.Display() == "none" ? nullptr : &found;
        }
        // A first child has nothing before it in its parent, so the search goes on one level up,
        // but not out of a box of these kinds. For a box that comes first in a span, the result is
        // the box before the span.
        const std::string& display = at->Display();
        if (display == "block" || display == "table" || display == "table-cell" || display == "list-item") break;
        at = at->ParentBox();
    }
    return nullptr;
}

bool DomUtils::IsBoxHasWhitespace(const CssBox& box) {
    if (box.Words().empty() || box.Words()[0]->IsImage() || !box.Words()[0]->HasSpaceBefore()) return false;
    if (!box.IsInline()) return false;
    const CssBox* sibling = GetPreviousContainingBlockSibling(box);
    // The space counts only after inline content. At the start of a block there is no such
    // sibling, and the result is false.
    return sibling && sibling->IsInline();
}

bool DomUtils::ContainsInlinesOnly(const CssBox& box) {
    return std::all_of(box.Boxes().begin(), box.Boxes().end(), [](auto& child) { return child->IsInline(); });
}

RRect DomUtils::GetPlace(CssBox& box) {
    if (const auto place = PlaceIn(box)) return *place;
    // A box without a place, such as an empty anchor, takes that of the content after it: later
    // siblings first, then those of its parent, and so on upward.
    for (const CssBox* at = &box; at->ParentBox(); at = at->ParentBox()) {
        const CssBox::BoxList& siblings = at->ParentBox()->Boxes();
        for (size_t i = at->IndexInParent() + 1; i < siblings.size(); ++i) {
            if (const auto place = PlaceIn(*siblings[i])) return *place;
        }
    }
    return box.FirstRectangle();
}

CssBox* DomUtils::GetCssBox(CssBox& box, RPoint location, bool visible) {
    if (visible && box.Visibility() != "visible") return nullptr;
    if (!box.Bounds().IsEmpty() && !box.Bounds().Contains(location)) return nullptr;
    for (const auto& child : box.Boxes()) {
        if (!child->FirstRectangle().Contains(location)) continue;
        CssBox* inner = GetCssBox(*child, location);
        // The first child at the point decides; later siblings aren't tried even if nothing deeper
        // is found. The box passed in is never the result.
        return inner ? inner : child.get();
    }
    return nullptr;
}

CssBox* DomUtils::GetLinkBox(CssBox& box, RPoint location) {
    if (box.IsClickable()) {
        const bool isBlock = !box.IsInline() && box.Bounds().Contains(location);
        if (!isBlock && !IsInBox(box, location)) return nullptr;  // a link inside it can't be at this point either
        // A link that isn't visible is not returned, but the search goes on in its children.
        if (box.Visibility() == "visible") return &box;
    }
    RRect client = box.ClientRectangle();
    if (!client.IsEmpty() && !client.Contains(location)) return nullptr;
    for (const auto& child : box.Boxes()) {
        if (CssBox* link = GetLinkBox(*child, location)) return link;
    }
    return nullptr;
}

bool DomUtils::IsInBox(const CssBox& box, RPoint location) {
    auto inRectangle = [&](auto& on) { return on.second.Contains(location); };
    auto inChild = [&](auto& child) { return IsInBox(*child, location); };
    return std::any_of(box.Rectangles().begin(), box.Rectangles().end(), inRectangle) ||
           std::any_of(box.Boxes().begin(), box.Boxes().end(), inChild);
}

void DomUtils::GetAllLinkBoxes(CssBox& box, std::vector<CssBox*>& linkBoxes) {
    // Parents come before their children. The list isn't cleared first, so the results of several
    // calls add up.
    if (box.IsClickable() && box.Visibility() == "visible") linkBoxes.push_back(&box);
    for (const auto& child : box.Boxes()) GetAllLinkBoxes(*child, linkBoxes);
}

CssBox* DomUtils::GetBoxById(CssBox& box, std::string_view id) {
    if (id.empty()) return nullptr;
    if (Engine::EqualIgnoringCase(box.GetAttribute("id"), id)) return &box;
    for (const auto& child : box.Boxes()) {
        if (CssBox* found = GetBoxById(*child, id)) return found;
    }
    return nullptr;
}

CssBox* DomUtils::GetLinkTarget(CssBox& root, std::string_view name) {
    if (name.empty()) return nullptr;
    // The whole tree is searched for the id first, so an id near the end beats an anchor name near
    // the start. Ids ignore case, anchor names don't.
    CssBox* box = GetBoxById(root, name);
    return box ? box : FindAnchor(root, name);
}

const std::string* DomUtils::GetAttribute(const CssBox* box, std::string_view attribute) {
    for (; box; box = box->ParentBox()) {
        // Boxes without an element are passed over; the nearest element upward that has the
        // attribute wins.
        const std::string* value = box->HtmlTag() ? box->HtmlTag()->Find(attribute) : nullptr;
        if (value) return value;
    }
    return nullptr;
}

CssLineBox* DomUtils::GetCssLineBox(CssBox& box, RPoint location) {
    CssLineBox* result = nullptr;
    // Cells of a row lie side by side at the same height, so a cell must contain the point. Other
    // boxes are judged by height alone.
    if (box.TagName() != "td" || box.Bounds().Contains(location)) {
        for (const auto& line : box.LineBoxes()) {
            for (const auto& [on, rectangle] : line->Rectangles()) {
                // Picks the last line that starts at or above the point, which relies on lines
                // running from top to bottom. With tops 0, 20 and 40, a y of 25 gives the line at
                // 20.
                if (rectangle.Top() > location.y) return result;
                result = line.get();
            }
        }
    }
    for (const auto& child : box.Boxes()) {
        // A match in a later child replaces an earlier one.
        if (CssLineBox* line = GetCssLineBox(*child, location)) result = line;
    }
    return result;
}

CssRect* DomUtils::GetCssBoxWord(CssBox& box, RPoint location) {
    // Unlike in GetLinkBox, a box that isn't visible ends the search for its children too.
    if (box.Visibility() != "visible") return nullptr;
    for (const auto& line : box.LineBoxes()) {
        if (CssRect* word = GetCssBoxWord(*line, location)) return word;
    }
    RRect client = box.ClientRectangle();
    if (!client.IsEmpty() && !client.Contains(location)) return nullptr;
    for (const auto& child : box.Boxes()) {
        if (CssRect* word = GetCssBoxWord(*child, location)) return word;
    }
    return nullptr;
}

CssRect* DomUtils::GetCssBoxWord(const CssLineBox& line, RPoint location) {
    for (const auto& [box, rectangle] : line.Rectangles()) {
        for (CssRect* word : line.WordsOf(*box)) {
            RRect withGap = word->Rectangle();
            // The gap after a word belongs to it: a word at 10 with width 30 and spacing 4 is hit
            // up to 44.
            withGap.width += box->ActualWordSpacing();
            if (withGap.Contains(location)) return word;
        }
    }
    return nullptr;
}

CssLineBox* DomUtils::GetCssLineBoxByWord(const CssRect& word) {
    const CssBox* box = &word.OwnerBox();
    while (box && box->LineBoxes().empty()) box = box->ParentBox();
    if (!box) return nullptr;
    auto has = [&](auto& line) {
        return std::find(line->Words().begin(), line->Words().end(), &word) != line->Words().end();
    };
    auto found = std::find_if(box->LineBoxes().begin(), box->LineBoxes().end(), has);
    // If none of the lines holds the word, the first one stands in. Null therefore means that no
    // box from the owner upward has lines.
    return (found == box->LineBoxes().end() ? box->LineBoxes().front() : *found).get();
}

std::string DomUtils::GenerateBoxTree(const CssBox& root) {
    std::string text;
    // The root is written without indent, and each level below it is indented by two more spaces.
    WriteBox(root, 0, text);
    return text;
}

}  // namespace Html
