#pragma once

#include <functional>
#include <memory>
#include <string>

#include "libs/html/adapters/RImage.h"
#include "libs/html/boxes/HtmlTag.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class HtmlContainerInt;

/// Loads one picture for a box, which owns it and is told of nothing once it is gone.
class ImageLoadHandler {
public:
    /// async: the answer comes after LoadImage has returned.
    using LoadComplete = std::function<void(bool async)>;

    ImageLoadHandler(HtmlContainerInt& container, LoadComplete loadComplete);

    /// An http or https address, perhaps relative to the page's, or the picture itself as "data:image/…". Whoever shows
    /// the page may bring another one.
    void LoadImage(const std::string& src, const HtmlTag* element);

    /// Null until it is there, and when it can't be had.
    const std::shared_ptr<RImage>& Image() const { return self->image; }
    /// The part that is to be shown; empty for all of it.
    const RRect& Rectangle() const { return self->part; }

private:
    /// Answers that come late find it gone.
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
