#pragma once

#include "libs/html/boxes/CssBoxPicture.h"

namespace Html {

/// An <img> element, or one whose style sheet replaces its content with an image.
class CssBoxImage final : public CssBoxPicture {
public:
    explicit CssBoxImage(Html::HtmlTag tag) : CssBoxPicture(std::move(tag)) {}

    /// Creates a box for the alternative text, which is shown if the image can't be loaded.
    void AddReplacement();

private:
    void MeasureWordsSize() override;
    void OnFailed() override;
    void PaintImp(RGraphics& graphics) override;
    void PaintContent(RGraphics& graphics, const RRect& area) override;
    /// Address of the image: the one in the style sheet or, if there is none, the element's.
    const std::string& Source() const { return Content().empty() || Content() == "normal" ? Src() : Content(); }

    CssBox* replacement = nullptr;
    bool isReplaced = false;
};

}  // namespace Html
