#include "libs/html/parsing/HtmlParser.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/EndTags.h"
#include "libs/html/parsing/HtmlUtils.h"
#include "libs/html/parsing/WorkLimit.h"

namespace Html {
namespace {

/// Finds the next occurrence of a text. It never searches the same part of the page twice, so repeated calls are fast.
class NextPlace {
public:
    NextPlace(std::string_view page, std::string_view what) : page(page), what(what), place(page.find(what)) {}

    size_t From(size_t at) {
        if (place != page.npos && place < at) place = page.find(what, at);
        return place;
    }

private:
    std::string_view page, what;
    size_t place;
};

std::string_view TakeUntil(std::string_view& text, std::string_view ends) {
    std::string_view taken = text.substr(0, text.find_first_of(ends));
    text.remove_prefix(taken.size());
    return taken;
}
void Skip(std::string_view& text, std::string_view characters) {
    text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
}

/// Returns a quoted value or the next word, and removes it from the text.
std::string_view TakeValue(std::string_view& text) {
    char quote = text.empty() ? ' ' : text[0];
    if (quote != '"' && quote != '\'') return TakeUntil(text, Blanks);
    text.remove_prefix(1);
    std::string_view value = TakeUntil(text, std::string_view(&quote, 1));
    text.remove_prefix(std::min<size_t>(1, text.size()));
    return value;
}

HtmlTag::AttributeMap ExtractAttributes(std::string_view text) {
    HtmlTag::AttributeMap attributes;
    for (Skip(text, Blanks); !text.empty(); Skip(text, Blanks)) {
        std::string_view name = text.substr(0, std::max<size_t>(1, text.find_first_of(" \t\r\n\f\v=")));
        text.remove_prefix(name.size());
        Skip(text, " \t\r\n\f\v=");
        attributes[Engine::ToLower(name)] = HtmlUtils::DecodeHtml(TakeValue(text));
    }
    return attributes;
}

/// Puts the content of a page without <body> into one, as browsers do. Converters often leave it out.
void AddMissingBody(CssBox& root) {
    constexpr std::string_view OfHead[] = {"head", "title", "meta", "link", "style", "script", "base", "noscript"};
    CssBox* page = &root;
    for (const auto& child : root.Boxes()) {
        if (child->TagName() == "html") page = child.get();
    }
    const auto isBody = [](auto& child) { return child->TagName() == "body" || child->TagName() == "frameset"; };
    if (std::ranges::any_of(page->Boxes(), isBody) || std::ranges::any_of(root.Boxes(), isBody)) return;
    CssBox* body = nullptr;
    for (auto& child : page->DetachBoxes()) {
        const bool isContent = child->HtmlTag() ? std::ranges::find(OfHead, child->TagName()) == std::end(OfHead)
                                                : !child->Text().IsEmptyOrWhitespace();
        if (!body && isContent) body = &CssBox::CreateBox({"body", false, {}}, *page);
        (body ? *body : *page).Append(std::move(child));
    }
}

/// Parses a page from beginning to end.
class DocumentReader {
public:
    DocumentReader(std::string source, PageUse use)
        : isShown(use == PageUse::Show),
          full(std::make_shared<const std::string>(std::move(source))),
          page(*full),
          tagEnd(page, ">"),
          commentEnd(page, "-->"),
          root(CssBox::CreateBlock()),
          current(root.get()) {}

    std::unique_ptr<CssBox> Read() {
        while (true) {
            size_t tag = FindTag();
            if (tag == page.npos) break;
            AddText(*current, tag);
            if (page.substr(tag).starts_with("<!")) {
                SkipComment(tag);
            } else if (tagEnd.From(tag) == page.npos) {
                at = tag;
                break;
            } else {
                ReadTag(tag, FindTagEnd(tag));
                const std::string_view name = current->TagName();
                if ((name == "style" || (isShown && name == "script")) && !ReadRaw(name)) return std::move(root);
            }
        }
        SubString rest(full, page.substr(std::min(at, page.size())));
        if (!rest.IsEmptyOrWhitespace()) AddText(isShown ? *current : *root, page.size());
        return std::move(root);
    }

private:
    /// Cost of a box for the work limit, which also limits memory.
    static constexpr size_t OneBox = 100;

    /// Returns the position of the next tag. In pages that are shown, a "<" without a name after it is text, as in "2 <
    /// 3".
    size_t FindTag() const {
        const auto begins = [this](size_t tag) {
            const char next = tag + 1 < page.size() ? page[tag + 1] : ' ';
            return next == '/' || next == '!' || next == '?' || (next >= 'a' && next <= 'z') ||
                   (next >= 'A' && next <= 'Z');
        };
        size_t tag = page.find('<', at);
        while (isShown && tag != page.npos && !begins(tag)) tag = page.find('<', tag + 1);
        return tag;
    }

    /// Returns the position of the ">" that ends a tag. In pages that are shown, a ">" inside a quoted attribute
    /// doesn't count.
    size_t FindTagEnd(size_t tag) {
        if (!isShown || !quotesEnd) return tagEnd.From(tag);
        for (size_t i = page.find_first_of(">=", tag); i != page.npos; i = page.find_first_of(">=", i)) {
            if (page[i] == '>') return i;
            i = page.find_first_not_of(Blanks, i + 1);
            if (i != page.npos && (page[i] == '"' || page[i] == '\'')) i = page.find(page[i], i + 1);
        }
        quotesEnd = false;  // avoids searching up to the end of the page for every tag
        return tagEnd.From(tag);
    }

    /// Adds the text between the current position and `end` to a box.
    void AddText(CssBox& parent, size_t end) {
        if (isShown && parent.TagName() == "head" && !IsAllWhiteSpace(page.substr(at, end - at))) {
            Leave(parent);  // the end tag of <head> is missing
            return AddText(*current, end);
        }
        if (end > at) {
            limit.Spend(OneBox);
            parent.Append(std::make_unique<CssBox>()).SetText(SubString(full, page.substr(at, end - at)));
        }
        at = end;
    }

    void SkipComment(size_t begin) {
        bool comment = page.substr(begin).starts_with("<!-");
        size_t end = (comment ? commentEnd : tagEnd).From(begin + 2);
        at = end == page.npos ? begin + 2 : end + (comment ? 3 : 1);
    }

    void ReadTag(size_t begin, size_t end) {
        std::string_view text = page.substr(begin + 1, end - begin - 1);
        at = end + 1;
        bool closing = text.starts_with('/');
        bool selfClosed = !closing && text.ends_with('/');
        if (closing) text.remove_prefix(1);
        if (selfClosed) text.remove_suffix(1);
        std::string name = Engine::ToLower(TakeUntil(text, Blanks));
        if (closing) {
            CloseTag(name);
        } else if (isShown && name.starts_with('?')) {
            return;  // an XML processing instruction
        } else if (name.empty()) {
            at = begin + 2;
        } else {
            bool single = selfClosed || HtmlUtils::IsSingleTag(name);
            Open({std::move(name), single, ExtractAttributes(text)});
        }
    }

    void Open(HtmlTag tag) {
        limit.Spend(OneBox);
        if (isShown && tooDeep == 0) {
            if (const CssBox* ended = EndTags::EndedByStart(tag.name, *current)) Leave(*ended);
        }
        bool single = tag.isSingle;
        CssBox& box = CssBox::CreateBox(std::move(tag), *current);
        if (single) return;
        if (depth == HtmlParser::DeepestBox) {
            ++tooDeep;
        } else {
            ++depth;
            current = &box;
        }
    }

    /// Closes the nearest open element with this name, or the innermost one if there is none.
    void CloseTag(std::string_view name) {
        if (HtmlUtils::IsSingleTag(name) || current == root.get()) return;
        if (tooDeep > 0) {
            --tooDeep;
            return;
        }
        if (isShown) {
            if (const CssBox* ended = EndTags::EndedByEnd(name, *current)) Leave(*ended);
            return;
        }
        LeaveFor(DomUtils::FindParent(*current->ParentBox(), name, *current));
    }

    void Leave(const CssBox& element) { LeaveFor(*element.ParentBox()); }
    void LeaveFor(const CssBox& next) {
        for (; current != &next; current = current->ParentBox()) --depth;
    }

    /// Adds the content of a style sheet or script as text. Returns false if its end tag is missing.
    bool ReadRaw(std::string_view name) {
        const std::string endTag = "</" + std::string(name) + (isShown ? "" : ">");
        size_t end = page.find("</", at);
        while (end != page.npos && !Engine::StartsWithIgnoringCase(page.substr(end), endTag)) {
            end = page.find("</", end + 2);
        }
        if (end == page.npos) return false;
        AddText(*current, end);
        return true;
    }

    const bool isShown;
    std::shared_ptr<const std::string> full;
    std::string_view page;
    NextPlace tagEnd, commentEnd;
    std::unique_ptr<CssBox> root;
    CssBox* current;
    WorkLimit limit;
    size_t at = 0;
    size_t depth = 0;
    /// Number of open elements below the maximum depth.
    size_t tooDeep = 0;
    bool quotesEnd = true;
};

}  // namespace

std::unique_ptr<CssBox> HtmlParser::ParseDocument(std::string source, PageUse use) {
    std::unique_ptr<CssBox> root = DocumentReader(Engine::ValidUtf8(source), use).Read();
    if (use == PageUse::Show) AddMissingBody(*root);
    return root;
}

}  // namespace Html
