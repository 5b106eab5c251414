#pragma once

#include "libs/html/boxes/CssBoxPicture.h"

namespace Html {

/// A picture of the page.
class CssBoxImage final : public CssBoxPicture {
public:
    explicit CssBoxImage(Html::HtmlTag tag) : CssBoxPicture(std::move(tag)) {}

    /// Makes a box for the text that stands there if the picture can't be had.
    void AddReplacement();

private:
    void MeasureWordsSize() override;
    void OnFailed() override;
    void PaintImp(RGraphics& graphics) override;
    void PaintContent(RGraphics& graphics, const RRect& area) override;
    /// Style sheets may replace what the element says.
    const std::string& Source() const { return Content().empty() || Content() == "normal" ? Src() : Content(); }

    CssBox* replacement = nullptr;
    bool isReplaced = false;
};

}  // namespace Html
