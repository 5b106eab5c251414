#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "libs/html/css/CssBlock.h"
#include "libs/html/css/CssData.h"
#include "libs/html/parsing/CssValueParser.h"
#include "libs/html/parsing/HtmlParser.h"
#include "libs/html/parsing/WorkLimit.h"

namespace Html {

/// Reads style sheets. What it does not understand, it leaves out.
class CssParser {
public:
    /// The adapter may be null, which leaves out named colours. The screen is what vw and vh are measured by.
    explicit CssParser(RAdapter* adapter, RSize screen) : valueParser(adapter, screen) {}

    const CssValueParser& ValueParser() const { return valueParser; }
    /// Only pages that are shown have an adapter.
    PageUse Use() const { return valueParser.Adapter() ? PageUse::Show : PageUse::Read; }

    /// A sheet for all media, on top of the adapter's default styles if so wanted.
    CssData ParseStyleSheet(std::string_view stylesheet, bool combineWithDefault) const;
    /// Adds a sheet's rules to others: those outside of any media and those for the given one, which also apply to
    /// "all". "landscape" and "portrait" stand for "(orientation: landscape)" and "(orientation: portrait)".
    void ParseStyleSheet(CssData& data, std::string_view stylesheet, std::string_view media, WorkLimit& limit) const;
    /// The declarations of a style attribute or of one rule, on a page with these styles. None when the selector can't
    /// be understood.
    std::unique_ptr<CssBlock> ParseCssBlock(std::string_view selector, std::string_view declarations,
                                            const CssData& data = {}) const;

    /// The first of a list of fonts; empty when it names none.
    static std::string_view ParseFontFamily(std::string_view families);
    RColor ParseColor(std::string_view color) const { return valueParser.GetActualColor(color); }

private:
    using PropertyMap = CssBlock::PropertyMap;

    void ParseMediaRules(CssData& data, std::string_view stylesheet, std::string_view media, WorkLimit& limit) const;
    void FeedStyleBlock(CssData& data, std::string_view rule, std::string_view media, WorkLimit& limit) const;
    PropertyMap ParseCssBlockProperties(std::string_view declarations, const CssData& data) const;
    void AddProperty(std::string_view name, std::string value, PropertyMap& properties) const;
    void ParseBackgroundProperty(std::string_view value, PropertyMap& properties) const;
    void ParseBorderProperty(std::string_view value, std::string_view side, PropertyMap& properties) const;

    CssValueParser valueParser;
};

}  // namespace Html
