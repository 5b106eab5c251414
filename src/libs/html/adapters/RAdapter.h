#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "libs/html/adapters/FontsHandler.h"
#include "libs/html/adapters/RImage.h"
#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

class CssData;
class RContextMenu;

/// Downloads the images, style sheets and other files of one page. Destroying it cancels all downloads.
class IPageDownloader {
public:
    virtual ~IPageDownloader() = default;

    /// If the image can't be loaded, it is null and `error` says why.
    using ImageCallback = std::function<void(std::shared_ptr<RImage> image, std::string_view error)>;
    /// The status is 0 if no complete answer arrived.
    using TextCallback = std::function<void(int status, const std::string& text)>;

    /// Accepts http and https addresses, and data URLs that contain an image ("data:image/…"). Calls back later, on the
    /// page's thread.
    virtual void DownloadImage(const std::string& address, ImageCallback callback) = 0;
    /// Accepts http and https addresses.
    virtual void DownloadText(const std::string& address, TextCallback callback) = 0;
};

/// Provides fonts, images and other services of the platform to the pages on a screen. Pages that are only parsed don't
/// need one.
class RAdapter {
public:
    explicit RAdapter(RSize screen);
    virtual ~RAdapter();

    RSize Screen() const { return screen; }
    /// Default styles of HTML elements. Parsed on the first call.
    const std::shared_ptr<const CssData>& DefaultCssData();
    /// Returns the colour with a name such as "red". Its alpha is 0 if the platform doesn't know the name.
    RColor GetColor(std::string_view colorName) const;

    FontsHandler& Fonts() { return fontsHandler; }
    const RFont& GetFont(std::string_view family, double size, RFontStyle style) {
        return fontsHandler.GetCachedFont(family, size, style);
    }
    /// Called by FontsHandler, which caches the result. Implementations must substitute missing fonts.
    virtual std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style);

    /// Null if pages should be shown without their external files.
    virtual std::unique_ptr<IPageDownloader> CreateDownloader() { return nullptr; }
    /// Images that are shown while an image is loading, or if it can't be loaded. May be null.
    virtual const RImage* GetLoadingImage() { return nullptr; }
    virtual const RImage* GetLoadingFailedImage() { return nullptr; }

    /// Code of the player's language, such as "de".
    virtual std::string Language() const { return "en"; }
    virtual void SetToClipboard(const std::string& text);
    /// Throws if the platform can't copy images.
    virtual void SetToClipboard(const RImage& image);
    /// Saves an image for the player. The file is named after the image's address, `source`. Throws if it can't be
    /// written.
    virtual void SaveToFile(const RImage& image, const std::string& source);
    /// Null if the platform has no context menus.
    virtual std::unique_ptr<RContextMenu> GetContextMenu();

protected:
    virtual RColor GetColorInt(std::string_view colorName) const = 0;

private:
    RSize screen;
    FontsHandler fontsHandler{*this};
    std::shared_ptr<const CssData> defaultCssData;
};

}  // namespace Html
