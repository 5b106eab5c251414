#include "libs/html/adapters/RAdapter.h"

#include <stdexcept>

#include "libs/html/css/CssData.h"
#include "libs/html/css/CssDefaults.h"

namespace Html {

RAdapter::RAdapter(RSize screen) : screen(screen) {}
RAdapter::~RAdapter() = default;

const CssData& RAdapter::DefaultCssData() {
    if (!defaultCssData) {
        defaultCssData = std::make_unique<CssData>(CssData::Parse(this, CssDefaults::DefaultStyleSheet, screen, false));
    }
    return *defaultCssData;
}

RColor RAdapter::GetColor(std::string_view colorName) const {
    if (colorName.empty()) throw std::invalid_argument("colorName");
    return GetColorInt(colorName);
}

}  // namespace Html
