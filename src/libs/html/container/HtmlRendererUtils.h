#pragma once

#include "libs/html/values/Geometry.h"

namespace Html {

class HtmlContainerInt;

/// Layout for surfaces that adapt to the size of their page.
namespace HtmlRendererUtils {

/// Lays out the page and returns its size in whole pixels, within the given limits. A limit of 0 is ignored.
RSize MeasureHtmlByRestrictions(HtmlContainerInt& container, RSize minSize, RSize maxSize);

enum class AutoSize { None, HeightOnly, Both };
/// Lays out the page on a surface with this size, and returns the size that the surface should have.
RSize Layout(HtmlContainerInt& container, RSize size, RSize minSize, RSize maxSize, AutoSize autoSize);

}  // namespace HtmlRendererUtils

}  // namespace Html
