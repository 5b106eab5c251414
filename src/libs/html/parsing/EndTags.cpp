#include "libs/html/parsing/EndTags.h"

#include <algorithm>
#include <initializer_list>

#include "libs/html/boxes/CssBox.h"

namespace Html {
namespace {

/// Constants of this type can't be constexpr, because GCC refuses that with the address sanitizer.
using Names = std::initializer_list<std::string_view>;

bool IsIn(Names names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

const Names TableParts = {"caption", "colgroup", "tbody", "thead", "tfoot", "tr", "td", "th"};
/// End tags inside a cell can't close elements outside its table.
const Names Cells = {"table", "td", "th", "caption"};
const Names Headings = {"h1", "h2", "h3", "h4", "h5", "h6"};

/// Lists which open elements end when a new one starts. The search stops at the nearest element in `limits`.
struct Rule {
    Names beginning, ending, limits;
};
const Names Blocks = {"address", "article",  "aside",  "blockquote", "center", "details", "dialog", "dir",  "div",
                      "dl",      "fieldset", "figure", "figcaption", "footer", "form",    "h1",     "h2",   "h3",
                      "h4",      "h5",       "h6",     "header",     "hr",     "li",      "main",   "menu", "nav",
                      "ol",      "p",        "pre",    "section",    "table",  "ul",      "dt",     "dd"};
const Rule Rules[] = {
    {{"td", "th"}, {"td", "th", "caption", "colgroup"}, {"table", "tr"}},
    {{"tr"}, {"tr", "td", "th", "caption", "colgroup"}, {"table"}},
    {{"tbody", "thead", "tfoot", "colgroup", "caption"}, TableParts, {"table"}},
    {{"li"}, {"li"}, {"ul", "ol", "menu", "dir", "table", "td", "th", "caption"}},
    {{"dt", "dd"}, {"dt", "dd"}, {"dl", "table", "td", "th", "caption"}},
    {{"option", "optgroup"}, {"option"}, {"select", "datalist"}},
    {Blocks, {"p"}, {"table", "td", "th", "caption", "button"}},
};

/// Returns the outermost open element with one of the names, searching only up to the nearest limit.
CssBox* FindOpen(Names names, Names limits, CssBox& current) {
    CssBox* found = nullptr;
    for (CssBox* at = &current; at->ParentBox(); at = at->ParentBox()) {
        if (IsIn(limits, at->TagName())) break;
        if (IsIn(names, at->TagName())) found = at;
    }
    return found;
}

}  // namespace

CssBox* EndTags::EndedByStart(std::string_view name, CssBox& current) {
    static const Names OfHead = {"title", "meta", "link", "style", "script", "base", "template"};
    if (!IsIn(OfHead, name) && !current.TagName().empty()) {
        if (CssBox* head = FindOpen({"head"}, {}, current)) return head;
    }
    for (const auto& [beginning, ending, limits] : Rules) {
        if (!IsIn(beginning, name)) continue;
        if (CssBox* ended = FindOpen(ending, limits, current)) return ended;
    }
    return nullptr;
}

CssBox* EndTags::EndedByEnd(std::string_view name, CssBox& current) {
    if (name == "body" || name == "html") return nullptr;  // content after these end tags still belongs to the body
    const bool isPart = IsIn(TableParts, name), isHeading = IsIn(Headings, name);
    for (CssBox* at = &current; at->ParentBox(); at = at->ParentBox()) {
        const std::string_view open = at->TagName();
        if (open == name || (isHeading && IsIn(Headings, open))) return at;
        if (isPart ? open == "table" : name != "table" && IsIn(Cells, open)) return nullptr;
    }
    return nullptr;
}

}  // namespace Html
