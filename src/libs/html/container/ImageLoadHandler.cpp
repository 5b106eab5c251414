/*
 * Asks the ImageLoad event for an image first and downloads it if no handler takes over. Both ways
 * end in the same callback, which stores the result before it tells the owner.
 */
#include "libs/html/container/ImageLoadHandler.h"

#include "libs/html/container/HtmlContainerInt.h"

namespace Html {

ImageLoadHandler::ImageLoadHandler(HtmlContainerInt& container, LoadComplete loadComplete)
    : container(container), self(std::make_shared<State>(State{.loadComplete = std::move(loadComplete)})) {}

void ImageLoadHandler::LoadImage(const std::string& src, const HtmlTag* element) {
    auto complete = [state = std::weak_ptr(self)](std::shared_ptr<RImage> image, const RRect& part) {
        auto alive = state.lock();
        if (!alive) return;
        alive->image = std::move(image);
        alive->part = part;
        alive->loadComplete(alive->async);
    };
    HtmlImageLoadEventArgs args{.src = src, .element = element, .callback = complete};
    container.ImageLoad(args);
    if (!args.handled) {
        container.DownloadImage(src, [complete](std::shared_ptr<RImage> image) { complete(std::move(image), {}); });
    }
    // Set last, so that a callback that runs during the calls above still reports false.
    self->async = true;
}

}  // namespace Html
