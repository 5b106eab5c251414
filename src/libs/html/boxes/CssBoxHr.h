#pragma once

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// A rule across the page.
class CssBoxHr final : public CssBox {
public:
    explicit CssBoxHr(Html::HtmlTag tag) : CssBox(std::move(tag)) { SetDisplay("block"); }
};

}  // namespace Html
