#pragma once

#include "libs/html/boxes/CssBoxPicture.h"

namespace Html {

/// Stands for a page inside the page, which is never loaded. A frame with a film of one of two known services shows its
/// title and a picture of it, and leads to its page; any other one is an empty frame.
class CssBoxFrame final : public CssBoxPicture {
public:
    explicit CssBoxFrame(Html::HtmlTag tag);

    bool IsVideo() const { return service != nullptr; }
    bool IsClickable() const override { return true; }
    /// To the film once that is known, else to what the frame would show.
    const std::string& HrefLink() const override { return videoLinkUrl.empty() ? Src() : videoLinkUrl; }

private:
    struct Service;
    static const Service Services[2];

    void MeasureWordsSize() override;
    void PaintImp(RGraphics& graphics) override;
    void PaintContent(RGraphics& graphics, const RRect& area) override;
    void DrawTitle(RGraphics& graphics, const RRect& area);
    void DrawPlay(RGraphics& graphics, const RRect& area);

    void LoadVideoData();
    void OnVideoData(int status, const std::string& text);
    void ReadFirstService(const std::string& text);
    void ReadSecondService(const std::string& text);
    /// Where the page says nothing of it.
    void SetDefaultSize(const char* width, const char* height);

    const Service* service = nullptr;
    bool dataRequested = false;
    std::string videoTitle, videoImageUrl, videoLinkUrl;
};

}  // namespace Html
