/*
 * Holds what platforms share, the parsed default styles and a check of colour names, and gives
 * optional services a default that throws or returns null. A platform overrides the ones it
 * supports.
 */
#include "libs/html/adapters/RAdapter.h"

#include <stdexcept>

#include "libs/html/adapters/RControl.h"
#include "libs/html/css/CssData.h"
#include "libs/html/css/CssDefaults.h"

namespace Html {

RAdapter::RAdapter(RSize screen) : screen(screen) {}
RAdapter::~RAdapter() = default;

const std::shared_ptr<const CssData>& RAdapter::DefaultCssData() {
    if (!defaultCssData) {
        // Both constants are joined into one sheet, which is parsed for the screen size given to
        // the constructor.
        const std::string sheet = std::string(CssDefaults::DefaultStyleSheet) + std::string(CssDefaults::ShownPages);
        defaultCssData = std::make_shared<CssData>(CssData::Parse(this, sheet, screen, false));
    }
    return defaultCssData;
}

RColor RAdapter::GetColor(std::string_view colorName) const {
    if (colorName.empty()) throw std::invalid_argument("colorName");
    return GetColorInt(colorName);
}

std::shared_ptr<RFont> RAdapter::CreateFont(const std::string&, double, RFontStyle) {
    // FontsHandler catches this, tries again with the regular style and lets the second exception
    // through to the caller of GetFont.
    throw std::logic_error("this platform draws no text");
}

void RAdapter::SetToClipboard(const std::string&) {
    throw std::logic_error("this platform has no clipboard");
}

void RAdapter::SetToClipboard(const RImage&) {
    throw std::logic_error("this platform has no clipboard for images");
}

void RAdapter::SaveToFile(const RImage&, const std::string&) {
    throw std::logic_error("this platform has no files");
}

std::unique_ptr<RContextMenu> RAdapter::GetContextMenu() {
    return nullptr;
}

}  // namespace Html
