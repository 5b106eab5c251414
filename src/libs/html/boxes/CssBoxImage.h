#pragma once

#include "libs/html/boxes/CssBoxPicture.h"

namespace Html {

/// A picture of the page.
class CssBoxImage final : public CssBoxPicture {
public:
    explicit CssBoxImage(Html::HtmlTag tag) : CssBoxPicture(std::move(tag)) {}

    /// Puts the text that stands for the picture behind it, to be shown if there is none.
    void AddReplacement();

private:
    void MeasureWordsSize() override;
    void OnFailed() override;
    void PaintImp(RGraphics& graphics) override;
    void PaintContent(RGraphics& graphics, const RRect& area) override;
    /// Style sheets may replace what the element says.
    const std::string& Source() const { return Content().empty() || Content() == "normal" ? Src() : Content(); }

    CssBox* replacement = nullptr;
};

}  // namespace Html
