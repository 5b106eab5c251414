#pragma once

#include "engine/base/Math.h"
#include "libs/html/boxes/CssBox.h"

namespace Html {

/// Keeps the place, in the rows below, of a table's cell that is several rows high. It belongs to the row it stands in.
class CssSpacingBox final : public CssBox {
public:
    /// Rows are counted from the table's first one, which is 0.
    CssSpacingBox(CssBox& extendedBox, int startRow, int rowSpan)
        : CssBox(Html::HtmlTag{"none", false, {{"colspan", "1"}}}),
          extendedBox(extendedBox),
          startRow(startRow),
          endRow(Engine::AddSaturated(startRow, rowSpan - 1)) {
        SetDisplay("none");
    }

    CssBox& ExtendedBox() const { return extendedBox; }
    int StartRow() const { return startRow; }
    /// The last row that the cell spans.
    int EndRow() const { return endRow; }

private:
    CssBox& extendedBox;
    int startRow, endRow;
};

}  // namespace Html
