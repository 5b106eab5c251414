#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Html {

class CssBox;
class HtmlContainerInt;

/// Style sheets that stand outside of their page.
namespace StylesheetLoadHandler {

/// The addresses of those that a page names, in its order.
std::vector<std::string> FindStylesheets(const CssBox& root);
/// Asks whoever shows the page first, then the web. Empty when the sheet can't be had.
void LoadStylesheet(HtmlContainerInt& container, const std::string& src,
                    std::function<void(std::string stylesheet)> loaded);
/// Addresses in a sheet are meant relative to the sheet, not to the page that uses it.
std::string CorrectRelativeUrls(std::string_view stylesheet, std::string_view address);

}  // namespace StylesheetLoadHandler

}  // namespace Html
