#pragma once

#include <functional>
#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/boxes/HtmlTag.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class HtmlContainerInt;

/// Loads an image for a box, which owns this object. After it is destroyed, the callback isn't called any more.
class ImageLoadHandler {
public:
    /// `async` is true if the callback is called after LoadImage has returned.
    using LoadComplete = std::function<void(bool async)>;

    ImageLoadHandler(HtmlContainerInt& container, LoadComplete loadComplete);

    /// `src` is an http or https address, an address relative to the page's, or a data URL that contains the image
    /// ("data:image/…"). Handlers of the ImageLoad event can provide another image.
    void LoadImage(const std::string& src, const HtmlTag* element);

    /// Null while the image is loading, and if it can't be loaded.
    const std::shared_ptr<RImage>& Image() const { return self->image; }
    /// Part of the image to show. Empty for the whole image.
    const RRect& Rectangle() const { return self->part; }

private:
    /// Callbacks hold weak references to this state, so that late answers are ignored.
    struct State {
        LoadComplete loadComplete;
        std::shared_ptr<RImage> image;
        RRect part;
        bool async = false;
    };

    HtmlContainerInt& container;
    std::shared_ptr<State> self;
};

}  // namespace Html
