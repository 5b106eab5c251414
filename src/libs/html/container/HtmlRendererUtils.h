#pragma once

#include "libs/html/values/Geometry.h"

namespace Html {

class HtmlContainerInt;

/// For surfaces that are as large as their page.
namespace HtmlRendererUtils {

/// Lays the page out and tells how large it is, in whole pixels. A limit of 0 is none.
RSize MeasureHtmlByRestrictions(HtmlContainerInt& container, RSize minSize, RSize maxSize);

enum class AutoSize { None, HeightOnly, Both };
/// Lays the page out for a surface of this size and tells which size it should have.
RSize Layout(HtmlContainerInt& container, RSize size, RSize minSize, RSize maxSize, AutoSize autoSize);

}  // namespace HtmlRendererUtils

}  // namespace Html
