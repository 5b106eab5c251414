#pragma once

#include "engine/base/Math.h"
#include "libs/html/boxes/CssBox.h"

namespace Html {

/// Placeholder for a table cell that spans several rows. It occupies the cell's column in the rows below the first.
/// Owned by its row.
class CssSpacingBox final : public CssBox {
public:
    /// Rows are counted from 0.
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
