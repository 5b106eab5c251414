/*
 * Starts out as a block and replaces the usual layout and painting of a box with its own.
 */
#pragma once

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// A horizontal line.
class CssBoxHr final : public CssBox {
public:
    explicit CssBoxHr(Html::HtmlTag tag) : CssBox(std::move(tag)) { SetDisplay("block"); }

private:
    void PerformLayoutImp() override;
    void PaintImp(RGraphics& graphics) override;
};

}  // namespace Html
