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

/// Brings what one page names. Its end also ends what is under way.
class IPageDownloader {
public:
    virtual ~IPageDownloader() = default;

    /// Null when there is no picture, which the error then explains.
    using ImageCallback = std::function<void(std::shared_ptr<RImage> image, std::string_view error)>;
    /// The status is 0 when there was no whole answer.
    using TextCallback = std::function<void(int status, const std::string& text)>;

    /// From an http or https address, or out of one that begins with "data:image/". Answers on the page's thread,
    /// later.
    virtual void DownloadImage(const std::string& address, ImageCallback callback) = 0;
    /// From an http or https address.
    virtual void DownloadText(const std::string& address, TextCallback callback) = 0;
};

/// What the pages of a screen get from the platform that shows them. Pages that are only read have none.
class RAdapter {
public:
    explicit RAdapter(RSize screen);
    virtual ~RAdapter();

    RSize Screen() const { return screen; }
    /// The styles of a page that brings none, read at the first call.
    const std::shared_ptr<const CssData>& DefaultCssData();
    /// The colour of a name such as "red"; one without alpha when the platform does not know the name.
    RColor GetColor(std::string_view colorName) const;

    FontsHandler& Fonts() { return fontsHandler; }
    const RFont& GetFont(std::string_view family, double size, RFontStyle style) {
        return fontsHandler.GetCachedFont(family, size, style);
    }
    /// For the fonts handler, which keeps what it made. Whatever the platform lacks is replaced.
    virtual std::shared_ptr<RFont> CreateFont(const std::string& family, double size, RFontStyle style);

    /// Null where pages are shown without what they name.
    virtual std::unique_ptr<IPageDownloader> CreateDownloader() { return nullptr; }
    /// Shown in the place of pictures that are on their way, or can't be had. May be null.
    virtual const RImage* GetLoadingImage() { return nullptr; }
    virtual const RImage* GetLoadingFailedImage() { return nullptr; }

    /// Of the player, such as "de".
    virtual std::string Language() const { return "en"; }
    virtual void SetToClipboard(const std::string& text);
    /// For the player to keep, with a name like that in the picture's address. Throws when it can't be written.
    virtual void SaveToFile(const RImage& image, const std::string& source);
    /// Null where there are none.
    virtual std::unique_ptr<RContextMenu> GetContextMenu();

protected:
    virtual RColor GetColorInt(std::string_view colorName) const = 0;

private:
    RSize screen;
    FontsHandler fontsHandler{*this};
    std::shared_ptr<const CssData> defaultCssData;
};

}  // namespace Html
