#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// How styles are written when a page is exported as HTML: not at all, in each element, or in the page's head.
enum class HtmlGenerationStyle { None, Inline, InHeader };

}  // namespace Html

/// Functions that search a tree of boxes. Points are in page coordinates, so they don't depend on scrolling.
namespace Html::DomUtils {

/// Returns the box in which parsing continues after an end tag: the parent of the nearest open element with this name,
/// starting at `box`. Returns the root if no such element is open.
CssBox& FindParent(CssBox& root, std::string_view tagName, CssBox& box);

/// Return the nearest sibling that takes up space in the layout. Null if there is none.
CssBox* GetPreviousSibling(const CssBox& box);
CssBox* GetNextSibling(const CssBox& box);
/// Like GetPreviousSibling, but also searches the siblings of the inline boxes around the box, up to its containing
/// block.
CssBox* GetPreviousContainingBlockSibling(const CssBox& box);
/// True if there is a space between the box's text and the text before it.
bool IsBoxHasWhitespace(const CssBox& box);
bool ContainsInlinesOnly(const CssBox& box);

/// Returns the area of the box. For a box without an area, such as an empty anchor, returns the area of the content
/// after it.
RRect GetPlace(CssBox& box);
/// Returns the innermost box at a point. Null if there is none.
CssBox* GetCssBox(CssBox& box, RPoint location, bool visible = true);
CssBox* GetLinkBox(CssBox& box, RPoint location);
bool IsInBox(const CssBox& box, RPoint location);
void GetAllLinkBoxes(CssBox& box, std::vector<CssBox*>& linkBoxes);
CssBox* GetBoxById(CssBox& box, std::string_view id);
/// Returns the place in the page that a link to "#name" leads to: the element with this id, or `<a name="name">`. Null
/// if there is none.
CssBox* GetLinkTarget(CssBox& root, std::string_view name);
/// Returns the attribute's value from the box, or from the nearest ancestor that has the attribute. Null if there is
/// none.
const std::string* GetAttribute(const CssBox* box, std::string_view attribute);

/// Returns the line of text at the height of the point, or the nearest line above it.
CssLineBox* GetCssLineBox(CssBox& box, RPoint location);
CssRect* GetCssBoxWord(CssBox& box, RPoint location);
CssRect* GetCssBoxWord(const CssLineBox& line, RPoint location);
CssLineBox* GetCssLineBoxByWord(const CssRect& word);

// Export as text. The page must have a container.

/// Returns the whole page or only its selected part. The selected part is enclosed in the markers that other programs
/// expect in HTML on the clipboard.
std::string GenerateHtml(CssBox* root, HtmlGenerationStyle style, bool onlySelected = false);
std::string GetSelectedPlainText(const CssBox& root);

/// Returns one line per box, for debugging.
std::string GenerateBoxTree(const CssBox& root);

}  // namespace Html::DomUtils
