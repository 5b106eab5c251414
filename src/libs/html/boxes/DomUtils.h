#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// How a page is written back with its styles: not at all, in each element, or in the page's head.
enum class HtmlGenerationStyle { None, Inline, InHeader };

}  // namespace Html

/// Questions to a tree of boxes. Points are on the page, whatever has been scrolled.
namespace Html::DomUtils {

/// The box that is current after an element of this name was closed in a box; the fallback when none is open.
CssBox& FindParent(CssBox& root, std::string_view tagName, CssBox& box);

/// The siblings next to a box that take up room in the flow. Null when there is none.
CssBox* GetPreviousSibling(const CssBox& box);
CssBox* GetNextSibling(const CssBox& box);
/// Also looks before the inline boxes around it, up to the containing block.
CssBox* GetPreviousContainingBlockSibling(const CssBox& box);
/// Whether a blank separates its text from the one before.
bool IsBoxHasWhitespace(const CssBox& box);
bool ContainsInlinesOnly(const CssBox& box);

/// Where a box is. What covers nothing itself, such as an empty anchor, is where the next thing is.
RRect GetPlace(CssBox& box);
/// The innermost box at a point.
CssBox* GetCssBox(CssBox& box, RPoint location, bool visible = true);
CssBox* GetLinkBox(CssBox& box, RPoint location);
bool IsInBox(const CssBox& box, RPoint location);
void GetAllLinkBoxes(CssBox& box, std::vector<CssBox*>& linkBoxes);
CssBox* GetBoxById(CssBox& box, std::string_view id);
/// The attribute of the box or of the nearest one around it that has it; null when none does.
const std::string* GetAttribute(const CssBox* box, std::string_view attribute);

/// The line at the height of a point.
CssLineBox* GetCssLineBox(CssBox& box, RPoint location);
CssRect* GetCssBoxWord(CssBox& box, RPoint location);
CssRect* GetCssBoxWord(const CssLineBox& line, RPoint location);
CssLineBox* GetCssLineBoxByWord(const CssRect& word);

// Back to text; the page must have a container.

/// Of the whole page, or of what is selected in it, with marks for other programs around that.
std::string GenerateHtml(CssBox* root, HtmlGenerationStyle style, bool onlySelected = false);
std::string GetSelectedPlainText(const CssBox& root);

/// For developers: one line a box.
std::string GenerateBoxTree(const CssBox& root);

}  // namespace Html::DomUtils
