/*
 * Finds the style sheets that a page links to and fetches their text. LoadStylesheet takes a
 * replacement text from the event as it is; otherwise it downloads the sheet and makes its
 * addresses absolute before passing it on. The callback may run before LoadStylesheet returns, or
 * later with the answer of the download.
 */
#include "libs/html/container/StylesheetLoadHandler.h"

#include "engine/base/Text.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/parsing/MediaQuery.h"
#include "libs/html/parsing/WebReference.h"

namespace Html {
namespace {

void AddStylesheets(const CssBox& box, RSize screen, std::vector<std::string>& found) {
    if (box.TagName() == "link" && Engine::EqualIgnoringCase(box.GetAttribute("rel"), "stylesheet") &&
        MediaQuery::Holds(box.GetAttribute("media"), screen)) {
        found.push_back(box.GetAttribute("href"));
    }
    // Children come after their parent, which gives the order of the page. Later sheets can then
    // override earlier ones.
    for (const auto& child : box.Boxes()) AddStylesheets(*child, screen, found);
}

}  // namespace

std::vector<std::string> StylesheetLoadHandler::FindStylesheets(const CssBox& root) {
    std::vector<std::string> found;
    AddStylesheets(root, root.Screen(), found);
    return found;
}

void StylesheetLoadHandler::LoadStylesheet(HtmlContainerInt& container, const std::string& src,
                                           std::function<void(std::string stylesheet)> loaded) {
    HtmlStylesheetLoadEventArgs args{.src = src};
    container.StylesheetLoad(args);
    if (!args.setStyleSheet.empty()) return loaded(std::move(args.setStyleSheet));
    // This address is also the base for references inside the sheet, so it has to be resolved
    // against the page first.
    const std::string address = ResolveReference(container.Address(), args.setSrc.empty() ? src : args.setSrc);
    container.DownloadText(address, [&container, address, loaded](int status, const std::string& text) {
        constexpr int Found = 200;
        if (status == Found) return loaded(CorrectRelativeUrls(text, address));
        container.ReportError(HtmlRenderErrorType::CssParsing, "No stylesheet found by path: " + address);
        // The callback is needed after a failure too, since the caller waits for it.
        loaded({});
    });
}

std::string StylesheetLoadHandler::CorrectRelativeUrls(std::string_view stylesheet, std::string_view address) {
    constexpr std::string_view Start = "url(", Quotes = "'\" ";
    // Limits the growth if thousands of short addresses are replaced by long ones.
    constexpr size_t Longest = 5'000'000;
    std::string corrected;
    while (true) {
        // A sheet that grows too long is dropped as a whole and counts as empty.
        if (corrected.size() > Longest) return {};
        const size_t start = Engine::FindIgnoringCase(stylesheet, Start);
        const size_t end = start == stylesheet.npos ? start : stylesheet.find(')', start);
        // Without another complete "url(…)", the rest is copied unchanged.
        if (end == stylesheet.npos) return corrected + std::string(stylesheet);
        const size_t begin = start + Start.size();
        const std::string reference = Engine::Trim(stylesheet.substr(begin, end - begin), Quotes);
        corrected += stylesheet.substr(0, begin);
        corrected += ResolveReference(address, reference);
        // The closing parenthesis stays in the remaining text and is copied with the next piece.
        // The quotes are gone by then, so url('a.png') becomes url( and the resolved address,
        // followed by the parenthesis.
        stylesheet.remove_prefix(end);
    }
}

}  // namespace Html
