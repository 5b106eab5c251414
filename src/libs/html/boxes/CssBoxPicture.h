#pragma once

#include "libs/html/boxes/CssBox.h"

namespace Html {

/// A box whose only word is a picture.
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
    /// Whether the picture may change the places of other boxes.
    bool IsLayoutRequired() const;
    virtual void OnFailed() { SetErrorBorder(); }

    void MeasureWordsSize() override;
    void PaintImp(RGraphics& graphics) override;
    /// In the box's inner area.
    virtual void PaintContent(RGraphics& graphics, const RRect& area) = 0;
    /// False when there is none yet.
    bool DrawImage(RGraphics& graphics, const RRect& area);

private:
    CssRectImage& NewWord() { return static_cast<CssRectImage&>(AddWord(std::make_unique<CssRectImage>(*this))); }
    void OnLoadImageComplete(bool async);

    CssRectImage& imageWord;
    std::unique_ptr<ImageLoadHandler> imageLoadHandler;
    bool loadingComplete = false;
};

}  // namespace Html
