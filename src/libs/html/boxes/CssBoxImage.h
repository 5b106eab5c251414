#pragma once

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// A picture, which is the box's only word.
class CssBoxImage final : public CssBox {
public:
    explicit CssBoxImage(Html::HtmlTag tag) : CssBox(std::move(tag)), imageWord(NewWord()) {}

    CssRectImage& ImageWord() const { return imageWord; }

private:
    CssRectImage& NewWord() { return static_cast<CssRectImage&>(AddWord(std::make_unique<CssRectImage>(*this))); }

    CssRectImage& imageWord;
};

}  // namespace Html
