#pragma once

namespace Html {

/// An image that the platform has loaded for a page.
class RImage {
public:
    virtual ~RImage() = default;

    virtual double Width() const = 0;
    virtual double Height() const = 0;
};

}  // namespace Html
