#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Html {

class CssBox;
class HtmlContainerInt;

/// External style sheets of a page.
namespace StylesheetLoadHandler {

/// Returns the addresses of the page's external style sheets, in their order.
std::vector<std::string> FindStylesheets(const CssBox& root);
/// Raises StylesheetLoad, so that a handler can replace the sheet, then downloads it. The callback gets an empty text
/// if that fails.
void LoadStylesheet(HtmlContainerInt& container, const std::string& src,
                    std::function<void(std::string stylesheet)> loaded);
/// Makes the addresses in a style sheet absolute. They are relative to the sheet's address, not to the page's.
std::string CorrectRelativeUrls(std::string_view stylesheet, std::string_view address);

}  // namespace StylesheetLoadHandler

}  // namespace Html
