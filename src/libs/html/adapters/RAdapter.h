#pragma once

#include <memory>
#include <string_view>

#include "libs/html/values/Geometry.h"
#include "libs/html/values/RColor.h"

namespace Html {

class CssData;

/// What the pages of a screen get from the platform that shows them. Pages that are only read have none.
class RAdapter {
public:
    explicit RAdapter(RSize screen);
    virtual ~RAdapter();

    RSize Screen() const { return screen; }
    /// The styles of a page that brings none, read at the first call.
    const CssData& DefaultCssData();
    /// The colour of a name such as "red"; one without alpha when the platform does not know the name.
    RColor GetColor(std::string_view colorName) const;

protected:
    virtual RColor GetColorInt(std::string_view colorName) const = 0;

private:
    RSize screen;
    std::unique_ptr<const CssData> defaultCssData;
};

}  // namespace Html
