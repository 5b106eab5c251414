#pragma once

#include "libs/html/ui/NamedColors.h"

namespace Html {

/// Connects pages to the UI's fonts, the network and the clipboard. Use it only on the main thread.
class PageAdapter final : public NamedColors {
public:
    explicit PageAdapter(RSize screen);

    std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style) override;
    std::unique_ptr<IPageDownloader> CreateDownloader() override;
    const RImage* GetLoadingImage() override;
    const RImage* GetLoadingFailedImage() override;
    std::string Language() const override;
    void SetToClipboard(const std::string& text) override;
    void SetToClipboard(const RImage& image) override;
    void SaveToFile(const RImage& image, const std::string& source) override;
    std::unique_ptr<RContextMenu> GetContextMenu() override;

private:
    /// Drawn when they are first needed.
    std::unique_ptr<RImage> loadingImage, loadingFailedImage;
};

}  // namespace Html
