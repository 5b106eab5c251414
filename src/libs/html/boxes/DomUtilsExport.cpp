/*
 * Turns a tree of boxes into HTML or into the plain text of the selection. For selected HTML, one
 * walk gathers the boxes to keep, a second finds the element whose content the fragment markers
 * enclose, and a writer then skips elements outside the gathered set. The set must be complete
 * before the other two steps use it. Plain text needs no set: a single walk appends selected words
 * and separators, and the result is cut after the last selected word.
 */
#include <algorithm>
#include <unordered_set>

#include <fmt/format.h>

#include "engine/base/Text.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/parsing/HtmlUtils.h"

namespace Html {
namespace {

using BoxSet = std::unordered_set<const CssBox*>;

/// Returns the word with the spaces around it. If selectedText is set, returns only the selected part.
std::string GetSelectedWord(const CssRect& word, bool selectedText) {
    const std::string& text = word.Text();
    // A negative index means that the selection has no boundary on that side within the word. In
    // "hello", 1 and 3 give "el", while 1 alone gives "ello" and the space after it, if there is
    // one.
    const int start = selectedText ? word.SelectedStartIndex() : -1;
    const int end = selectedText ? word.SelectedEndIndexOffset() : -1;
    const std::string after = word.HasSpaceAfter() ? " " : "";
    // Without the lower bound of 0, an end before the start would become a huge length and return
    // the rest of the word.
    if (start >= 0 && end >= 0) return text.substr(size_t(start), size_t(std::max(end - start, 0)));
    if (start >= 0) return text.substr(size_t(start)) + after;
    if (end >= 0) return text.substr(0, size_t(end));
    const CssBox& box = word.OwnerBox();
    const bool before = &word == box.Words()[0].get() ? DomUtils::IsBoxHasWhitespace(box) : word.HasSpaceBefore();
    return (before ? " " : "") + text + after;
}

/// Collects the boxes that contain selected words, and the elements that lie between them.
bool CollectSelectedBoxes(const CssBox& box, BoxSet& selected, std::vector<const CssBox*>& candidates) {
    bool inSelection = false;
    for (const auto& word : box.Words()) {
        if (!word->Selected()) continue;
        selected.insert(&box);
        selected.insert(candidates.begin(), candidates.end());
        candidates.clear();
        inSelection = true;
    }
    for (const auto& child : box.Boxes()) {
        if (!CollectSelectedBoxes(*child, selected, candidates)) continue;
        // Ancestors join too, because WriteHtml skips the whole subtree of an element that isn't
        // in the set.
        selected.insert(&box);
        inSelection = true;
    }
    // An element that ends after the selection has begun is a candidate. It joins the set once a
    // later selected word turns up, like a br between two selected words.
    if (box.HtmlTag() && !selected.empty()) candidates.push_back(&box);
    return inSelection;
}

bool ContainsNamedBox(const CssBox& box) {
    return std::ranges::any_of(box.Boxes(), [](auto& child) { return child->HtmlTag() || ContainsNamedBox(*child); });
}

// Descends while exactly one child is in the set and remembers the last element on the way. If
// that path ends in an element without inner elements, the nearest element around it is returned,
// so that its own tag lies between the markers: for a word in a b inside a p, that is the p.
const CssBox* GetSelectionRoot(const CssBox& root, const BoxSet& selected) {
    const CssBox *found = &root, *at = &root;
    while (at) {
        const CssBox* next = nullptr;
        for (const auto& child : at->Boxes()) {
            if (!selected.contains(child.get())) continue;
            if (next) return found;  // the selection continues in several children
            next = child.get();
        }
        at = next;
        if (at && at->HtmlTag()) found = at;
    }
    if (ContainsNamedBox(*found)) return found;
    const CssBox* around = found->ParentBox();
    while (around && !around->HtmlTag() && around->ParentBox()) around = around->ParentBox();
    return around && around->HtmlTag() ? around : found;
}

// Appends the tree to `text` in document order. A null `selected` means the whole page. The writer
// doesn't own the container or the boxes, so they must outlive it.
class HtmlWriter {
public:
    HtmlWriter(const HtmlContainerInt& container, HtmlGenerationStyle style, const BoxSet* selected,
               const CssBox* selectionRoot)
        : container(container), style(style), selected(selected), selectionRoot(selectionRoot) {}

    void WriteHtml(const CssBox& box) {
        const Html::HtmlTag* tag = box.HtmlTag();
        // Boxes without a tag pass, since their words are checked one by one below.
        if (tag && selected && !selected->contains(&box)) return;
        if (tag) WriteOpening(box, *tag);
        for (const auto& word : box.Words()) {
            if (selected && !word->Selected()) continue;
            text += HtmlUtils::EncodeHtml(GetSelectedWord(*word, selected != nullptr));
        }
        for (const auto& child : box.Boxes()) WriteHtml(*child);
        if (!tag || tag->isSingle) return;
        if (&box == selectionRoot) text += "<!--EndFragment-->";
        text += "</" + tag->name + ">";
    }
    std::string text;

private:
    void WriteOpening(const CssBox& box, const Html::HtmlTag& tag) {
        const std::string& href = box.GetAttribute("href");
        const bool leftOut = tag.name == "link" && (href.starts_with("property") || href.starts_with("method"));
        if (!leftOut) WriteHtmlTag(tag);
        if (&box == selectionRoot) text += "<!--StartFragment-->";
        if (style != HtmlGenerationStyle::InHeader || tag.name != "html") return;
        text += "<head>\n";
        WriteStylesheet();
        text += "</head>\n";
    }

    void WriteHtmlTag(const Html::HtmlTag& tag) {
        const bool isInline = style == HtmlGenerationStyle::Inline;
        CssBlock::PropertyMap styles;
        // A later block overwrites the same property of an earlier one. The rules for the tag name
        // are added first, so class and style attributes win over them.
        const auto add = [&styles](const CssBlock& block) {
            for (const auto& [name, value] : block.Properties()) styles[name] = value;
        };
        const auto addAll = [&](const std::string& key) {
            for (const auto& block : container.Styles()->GetCssBlock(key)) add(*block);
        };
        addAll(tag.name);
        text += "<" + tag.name;
        for (const auto& [name, value] : tag.attributes) {
            if (isInline && name == "style") {
                if (auto block = container.Parser().ParseCssBlock(tag.name, value)) add(*block);
            } else if (isInline && name == "class") {
                addAll("." + value);
            } else {
                text += fmt::format(" {}=\"{}\"", name, value);
            }
        }
        if (isInline) WriteStyles(tag, styles);
        text += tag.isSingle ? "/>" : ">";
    }

    /// Writes the styles, except those that all elements with this name have by default.
    void WriteStyles(const Html::HtmlTag& tag, const CssBlock::PropertyMap& styles) {
        std::string written;
        for (const auto& [name, value] : styles) {
            const auto isDefault = [&name = name, &value = value](const auto& block) {
                const std::string* usual = block->Properties().Find(name);
                return usual && Engine::EqualIgnoringCase(*usual, value);
            };
            if (std::ranges::any_of(container.Adapter().DefaultCssData()->GetCssBlock(tag.name), isDefault)) continue;
            written += fmt::format("{}{}: {};", written.empty() ? "" : " ", name, value);
        }
        // The attribute is enclosed in double quotes, so quotes within the styles must be single
        // ones.
        if (!written.empty()) text += fmt::format(" style=\"{}\"", Engine::Replace(written, "\"", "'"));
    }

    void WriteStylesheet() {
        text += "<style type=\"text/css\">\n";
        // Rules for other media are left out. Blocks with the same key are merged into one rule,
        // in list order.
        if (const CssData::MediaMap* blocks = container.Styles()->MediaBlocks().Find(std::string("all"))) {
            for (const auto& [key, list] : *blocks) {
                text += key + " { ";
                for (const auto& block : list) {
                    for (const auto& [name, value] : block->Properties()) text += fmt::format("{}: {};", name, value);
                }
                text += " }\n";
            }
        }
        text += "</style>\n";
    }

    const HtmlContainerInt& container;
    HtmlGenerationStyle style;
    const BoxSet* selected;
    const CssBox* selectionRoot;
};

/// Adds the line breaks and other separators that follow the box in plain text.
void WriteEndOf(const CssBox& box, std::string& text) {
    if (text.empty()) return;
    constexpr size_t RuleLength = 80;
    // Describes the text before this box adds anything. For an hr that is a block, the break after
    // the dashes is therefore followed by the block's own.
    const bool endsLine = text.size() > 1 && text.ends_with('\n');
    const std::string& display = box.Display();
    if (box.TagName() == "hr") {
        if (text.size() > 1 && !endsLine) text += '\n';
        text += std::string(RuleLength, '-') + '\n';
    }
    if (display == "block" || display == "list-item" || display == "table-row") {
        if (!box.IsBrElement() || !endsLine) text += '\n';
    }
    if (display == "table-cell") text += ' ';
    if (box.TagName() == "p") {
        // If the text is all white space, npos + 1 wraps to 0 and the whole text is counted. After
        // "abc", a block p has added one break above; the count is 1, so a second break makes an
        // empty line.
        const size_t end = text.find_last_not_of(" \t\r\n") + 1;
        if (std::count(text.begin() + ptrdiff_t(end), text.end(), '\n') < 2) text += '\n';
    }
}

/// Returns the length of the text up to the end of the last selected word.
size_t WriteSelectedText(const CssBox& box, std::string& text) {
    size_t last = 0;
    for (const auto& word : box.Words()) {
        if (!word->Selected()) continue;
        text += GetSelectedWord(*word, true);
        last = text.size();
    }
    // Keeps words apart when only a box of white space lies between them.
    if (box.Boxes().empty() && !box.Text().IsEmpty() && box.Text().IsEmptyOrWhitespace()) text += ' ';
    if (box.Visibility() != "hidden" && box.Display() != "none") {
        // A child without selected words returns 0, so the maximum keeps the position found before
        // it.
        for (const auto& child : box.Boxes()) last = std::max(last, WriteSelectedText(*child, text));
    }
    WriteEndOf(box, text);
    return last;
}

}  // namespace

std::string DomUtils::GenerateHtml(CssBox* root, HtmlGenerationStyle style, bool onlySelected) {
    if (!root) return {};
    BoxSet selected;
    std::vector<const CssBox*> candidates;
    if (onlySelected) CollectSelectedBoxes(*root, selected, candidates);
    // A null set exports everything; an empty one, when nothing is selected, makes the writer skip
    // every element.
    HtmlWriter writer(*root->HtmlContainer(), style, onlySelected ? &selected : nullptr,
                      onlySelected ? GetSelectionRoot(*root, selected) : nullptr);
    writer.WriteHtml(*root);
    return std::move(writer.text);
}

std::string DomUtils::GetSelectedPlainText(const CssBox& root) {
    std::string text;
    // Boxes after the selection have added separators too. Cutting at the returned length drops
    // them, and leaves nothing if no word is selected.
    text.resize(WriteSelectedText(root, text));
    return Engine::Trim(text);
}

}  // namespace Html
