#pragma once

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// A box whose only content is an image.
class CssBoxPicture : public CssBox {
public:
    CssRectImage& ImageWord() const { return imageWord; }
    const std::shared_ptr<RImage>& Image() const { return imageWord.Image(); }

protected:
    explicit CssBoxPicture(Html::HtmlTag tag);
    ~CssBoxPicture() override;

    bool IsLoading() const { return bool(imageLoadHandler); }
    void LoadImage(const std::string& src);
    bool LoadingComplete() const { return loadingComplete; }
    void SetLoadingComplete() { loadingComplete = true; }
    /// True if the image's size can change the layout of the page.
    bool IsLayoutRequired() const;
    virtual void OnFailed() { SetErrorBorder(); }

    void MeasureWordsSize() override;
    void PaintImp(RGraphics& graphics) override;
    /// Paints the inside of the box, without border and padding.
    virtual void PaintContent(RGraphics& graphics, const RRect& area) = 0;
    /// Returns false if no image has been loaded.
    bool DrawImage(RGraphics& graphics, const RRect& area);

private:
    CssRectImage& NewWord() { return static_cast<CssRectImage&>(AddWord(std::make_unique<CssRectImage>(*this))); }
    void OnLoadImageComplete(bool async);

    CssRectImage& imageWord;
    std::unique_ptr<ImageLoadHandler> imageLoadHandler;
    bool loadingComplete = false;
};

}  // namespace Html
