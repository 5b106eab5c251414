/*
 * Fits a surface to its page by laying the page out under one width limit after another. Both
 * public functions go through LayOutWithin, which sets the limit, runs the layout and then reads
 * the resulting size. The container stays laid out as the last pass left it.
 */
#include "libs/html/container/HtmlRendererUtils.h"

#include <cmath>

#include "libs/html/container/HtmlContainerInt.h"

namespace Html {
namespace {

RSize LayOutWithin(HtmlContainerInt& container, RSize maxSize) {
    container.SetMaxSize(maxSize);
    container.PerformLayout();
    return container.ActualSize();
}

double Within(double length, double min, double max) {
    // The minimum is applied last, so it wins over a smaller maximum. A length of 120.7 within 0
    // and 100 gives 100; with a maximum of 0 it gives 120.
    return std::max(max > 0 ? std::min(std::trunc(length), max) : std::trunc(length), min);
}

}  // namespace

RSize HtmlRendererUtils::MeasureHtmlByRestrictions(HtmlContainerInt& container, RSize minSize, RSize maxSize) {
    container.PerformLayout();
    RSize actual = container.ActualSize();
    if (maxSize.width > 0 && maxSize.width < actual.width) actual = LayOutWithin(container, {maxSize.width, 0});
    const double width = Within(actual.width, minSize.width, maxSize.width);
    // Percentages must refer to the full width, so the page needs another layout.
    if (width > actual.width) actual = LayOutWithin(container, {width, 0});
    return {width, Within(actual.height, minSize.height, maxSize.height)};
}

RSize HtmlRendererUtils::Layout(HtmlContainerInt& container, RSize size, RSize minSize, RSize maxSize,
                                AutoSize autoSize) {
    if (autoSize == AutoSize::None) {
        LayOutWithin(container, size);
        return size;
    }
    if (autoSize == AutoSize::HeightOnly) {
        return {size.width, std::max(LayOutWithin(container, {size.width, 0}).height, minSize.height)};
    }
    // This pass sets no limit, to find the natural width. Another pass follows only if that width
    // breaks a limit.
    const RSize actual = LayOutWithin(container, {});
    if (maxSize.width > 0 && maxSize.width < actual.width) return LayOutWithin(container, maxSize);
    if (minSize.width > actual.width) return LayOutWithin(container, {minSize.width, 0});
    return actual;
}

}  // namespace Html
