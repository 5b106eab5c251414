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

/// Parses style sheets. Skips everything that it doesn't support.
class CssParser {
public:
    /// If adapter is null, colour names aren't recognized. The units vw and vh depend on the size of the screen.
    explicit CssParser(RAdapter* adapter, RSize screen) : CssParser(adapter, screen, screen) {}
    /// `view` is the size of the area that shows the page. Rules for narrow or wide windows depend on it.
    CssParser(RAdapter* adapter, RSize screen, RSize view) : valueParser(adapter, screen), view(view) {}

    const CssValueParser& ValueParser() const { return valueParser; }
    RSize View() const { return view; }
    /// Returns Show if there is an adapter, because only pages that are shown need one.
    PageUse Use() const { return valueParser.Adapter() ? PageUse::Show : PageUse::Read; }

    /// Parses a style sheet with its rules for all media. If combineWithDefault is set, they are added to the adapter's
    /// default styles.
    CssData ParseStyleSheet(std::string_view stylesheet, bool combineWithDefault) const;
    /// Adds rules of a style sheet to `data`: those without a media type, and those for the given media type, which are
    /// also listed under "all". The media types "landscape" and "portrait" mean "(orientation: landscape)" and
    /// "(orientation: portrait)".
    void ParseStyleSheet(CssData& data, std::string_view stylesheet, std::string_view media, WorkLimit& limit) const;
    /// Parses the content of a style attribute or a rule. `data` contains the page's variables. Null if the selector
    /// isn't supported.
    std::unique_ptr<CssBlock> ParseCssBlock(std::string_view selector, std::string_view declarations,
                                            const CssData& data = {}) const;

    /// Returns the first font in a list. Empty if the list has none.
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
    RSize view;
};

}  // namespace Html
