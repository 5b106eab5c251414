/*
 * Builds and queries the tree of boxes from which a page is laid out. Each box owns its children
 * and points back to its parent, and Insert and Detach keep both sides in step. SetText drops the
 * old words, ParseToWords makes new ones from the text, and SeparateSigns then refines those.
 * Rectangles and the answer of IsFixed are kept until RectanglesReset, which must run before they
 * can be worked out anew.
 */
#include "libs/html/boxes/CssBox.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "libs/html/boxes/CssBoxFrame.h"
#include "libs/html/boxes/CssBoxHr.h"
#include "libs/html/boxes/CssBoxImage.h"
#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/ImageLoadHandler.h"
#include "libs/html/layout/WordOrder.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/HtmlUtils.h"

namespace Html {

CssBox::CssBox(std::optional<Html::HtmlTag> tag) : htmlTag(std::move(tag)) {}

CssBox::~CssBox() {
    // Destroys the children in a loop, because recursion in a deep tree could overflow the stack.
    BoxList doomed = std::move(boxes);
    while (!doomed.empty()) {
        // Taking the children first leaves the box without any, so its own destructor, which
        // pop_back runs, has nothing to go through and the depth of calls stays constant.
        BoxList children = std::move(doomed.back()->boxes);
        doomed.pop_back();
        std::move(children.begin(), children.end(), std::back_inserter(doomed));
    }
}

// Picks the class by the exact tag name. Unlike the next overload, it doesn't make the box inherit
// the parent's style.
CssBox& CssBox::CreateBox(Html::HtmlTag tag, CssBox& parent) {
    if (tag.name == "img") return parent.Append(std::make_unique<CssBoxImage>(std::move(tag)));
    if (tag.name == "iframe") return parent.Append(std::make_unique<CssBoxFrame>(std::move(tag)));
    if (tag.name == "hr") return parent.Append(std::make_unique<CssBoxHr>(std::move(tag)));
    return parent.Append(std::make_unique<CssBox>(std::move(tag)));
}

CssBox& CssBox::CreateBox(CssBox& parent, std::optional<Html::HtmlTag> tag, const CssBox* before) {
    CssBox& box = parent.Insert(std::make_unique<CssBox>(std::move(tag)), before);
    box.InheritStyle(parent);
    return box;
}

CssBox& CssBox::CreateBlock(CssBox& parent, std::optional<Html::HtmlTag> tag, const CssBox* before) {
    CssBox& box = CreateBox(parent, std::move(tag), before);
    box.SetDisplay("block");
    return box;
}

std::unique_ptr<CssBox> CssBox::CreateBlock() {
    auto box = std::make_unique<CssBox>();
    box->SetDisplay("block");
    return box;
}

CssBox& CssBox::Insert(std::unique_ptr<CssBox> box, const CssBox* before) {
    if (before && before->parentBox != this) throw std::invalid_argument("before box doesn't exist on parent");
    box->parentBox = this;
    auto place = before ? boxes.begin() + ptrdiff_t(before->IndexInParent()) : boxes.end();
    return **boxes.insert(place, std::move(box));
}

std::unique_ptr<CssBox> CssBox::Detach() {
    auto place = parentBox->boxes.begin() + ptrdiff_t(IndexInParent());
    // The box must have a parent. It is moved out of the list first, because erase would otherwise
    // destroy it.
    std::unique_ptr<CssBox> box = std::move(*place);
    parentBox->boxes.erase(place);
    parentBox = nullptr;
    return box;
}

void CssBox::SetAllBoxes(CssBox& fromBox) {
    for (auto& box : fromBox.DetachBoxes()) Append(std::move(box));
}

size_t CssBox::IndexInParent() const {
    const BoxList& siblings = parentBox->boxes;
    // `place` is only a guess, which is checked against the list. If a sibling is inserted in
    // front of a box with place 2, the box moves to 3 and the check fails. Then all siblings are
    // numbered again, so the next lookups are quick until the list changes.
    if (place >= siblings.size() || siblings[place].get() != this) {
        for (size_t i = 0; i < siblings.size(); ++i) siblings[i]->place = i;
    }
    return place;
}

HtmlContainerInt* CssBox::HtmlContainer() const {
    // A missing container isn't remembered, so a box outside a page asks again after it has been
    // added to one.
    if (!htmlContainer && parentBox) htmlContainer = parentBox->HtmlContainer();
    return htmlContainer;
}

const std::string& CssBox::GetAttribute(std::string_view name) const {
    static const std::string None;
    return GetAttribute(name, None);
}

const std::string& CssBox::GetAttribute(std::string_view name, const std::string& defaultValue) const {
    return htmlTag ? htmlTag->TryGetAttribute(name, defaultValue) : defaultValue;
}

bool CssBox::IsInline() const {
    return (Display() == "inline" || Display() == "inline-block") && !IsBrElement();
}

bool CssBox::IsFixed() const {
    // A box inside a fixed one is fixed too. Each box asked on the way up keeps its answer, so a
    // change of position or parent shows only after RectanglesReset.
    if (!isFixed) isFixed = Position() == "fixed" || (parentBox && parentBox->IsFixed());
    return *isFixed;
}

bool CssBox::IsSpaceOrEmpty() const {
    // Also true if there are no words.
    return std::all_of(words.begin(), words.end(), [](auto& word) { return word->IsSpaces(); });
}

bool CssBox::HasJustInlineSiblings() const {
    return parentBox && DomUtils::ContainsInlinesOnly(*parentBox);
}

// Goes up to the nearest ancestor with one of the displays below, or to the root if none has one.
// The root is its own containing block.
CssBox& CssBox::ContainingBlock() {
    CssBox* box = this;
    while (box->parentBox) {
        box = box->parentBox;
        const std::string& display = box->Display();
        if (display == "block" || display == "list-item" || display == "table" || display == "table-cell") break;
    }
    return *box;
}

void CssBox::SetText(SubString value) {
    text = std::move(value);
    words.clear();
}

// Each pass of the loop takes a run of spaces or a word, and then a line break if one follows.
// Spaces that aren't kept leave their trace only in the flags of the words beside them.
void CssBox::ParseToWords() {
    words.clear();
    bool keepsSpaces = WhiteSpace() == "pre" || WhiteSpace() == "pre-wrap";
    bool keepsLines = keepsSpaces || WhiteSpace() == "pre-line";
    bool breaksAll = WordBreak() == "break-all";
    std::string_view page = text.Text();
    auto spaceAt = [&](size_t at) { return at < page.size() && IsWhiteSpace(CharacterAt(page, at).code); };
    auto add = [&](std::string word, bool before, bool after) {
        words.push_back(std::make_unique<CssRectWord>(*this, std::move(word), before, after));
    };

    for (size_t begin = page.find_first_not_of('\r'); begin < page.size();
         begin = page.find_first_not_of('\r', begin)) {
        size_t end = begin;
        while (spaceAt(end) && page[end] != '\n') end += CharacterAt(page, end).length;
        if (end > begin) {
            if (keepsSpaces) add(std::string(page.substr(begin, end - begin)), false, false);
        } else {
            for (bool last = false; !last && end < page.size();) {
                Character next = CharacterAt(page, end);
                if (IsWhiteSpace(next.code) && !breaksAll) break;
                // A hyphen or an Asian character ends the word but still belongs to it, so
                // "well-known" gives "well-" and "known", with no space between them.
                last = breaksAll || next.code == '-' || IsAsianCharecter(next.code);
                end += next.length;
            }
            if (end > begin) {
                bool before = !keepsSpaces && words.empty() && begin > 0;  // only white space precedes the first word
                std::string_view word = page.substr(begin, end - begin);
                // Decoding comes after splitting, so a space written as an entity doesn't divide
                // the word.
                add(word.find('&') == word.npos ? std::string(word) : HtmlUtils::DecodeHtml(word), before,
                    !keepsSpaces && spaceAt(end));
            }
        }
        if (end < page.size() && page[end] == '\n') {
            // Goes past the line break even if it isn't kept, because a pass that starts at one
            // may have moved no further.
            ++end;
            if (keepsLines) add("\n", false, false);
        }
        begin = end;
    }
}

/// Returns the length of the signs and small letters at the beginning that can't begin a line.
static size_t SignsBefore(std::string_view text) {
    size_t end = 0;
    while (end < text.size()) {
        const Character next = CharacterAt(text, end);
        if (!NeverBeginsLine(next.code)) break;
        end += next.length;
    }
    return end;
}

static bool EndsWithAsian(std::string_view text) {
    // Steps back over the UTF-8 continuation bytes, whose top bits are 10, to the start of the
    // last character. In the bytes 61 E6 BC A2, `last` goes from 4 to 1, where E6 begins a
    // character of three bytes.
    size_t last = text.size();
    while (last > 0 && (text[--last] & 0xC0) == 0x80) {
    }
    return !text.empty() && IsAsianCharecter(CharacterAt(text, last).code);
}

// Cuts words into a middle piece and the signs around it, which become words marked as attached.
// Signs at the beginning are cut off only if the previous word ends with an Asian character and no
// space follows it.
void CssBox::SeparateSigns() {
    WordList separated;
    bool isBehindAsian = false;
    for (auto& word : words) {
        const std::string& text = word->Text();
        // Needs isBehindAsian as the previous word left it, so this must come before the update.
        // The maximum prevents a middle piece of negative length where the signs at both ends
        // overlap.
        const size_t begin = isBehindAsian ? SignsBefore(text) : 0, end = std::max(SignsBehind(*word), begin);
        isBehindAsian = !word->HasSpaceAfter() && EndsWithAsian(text);
        if (begin == 0 && end == text.size()) {
            separated.push_back(std::move(word));
            continue;
        }
        const auto add = [&](size_t from, size_t to, bool isAttached) {
            if (from == to) return;
            // Only the outermost pieces take over the word's space flags. Otherwise spaces would
            // appear inside the word.
            separated.push_back(std::make_unique<CssRectWord>(*this, text.substr(from, to - from),
                                                              from == 0 && word->HasSpaceBefore(),
                                                              to == text.size() && word->HasSpaceAfter(), isAttached));
        };
        // For a text of 6 bytes with `begin` 1 and `end` 4, the pieces are bytes 0 to 1, 1 to 4
        // and 4 to 6, and the first and last are attached.
        add(0, begin, true);
        add(begin, end, false);
        add(end, text.size(), true);
    }
    words = std::move(separated);
}

std::string CssBox::JoinedWords() const {
    std::string joined;
    for (const auto& word : words) {
        joined += word->Text();
        if (word->HasSpaceAfter() && word != words.back()) joined += ' ';
    }
    return joined;
}

void CssBox::RectanglesReset() {
    rectangles.clear();
    widest.reset();
    isFixed.reset();
}

void CssBox::AddRectangle(const CssLineBox& line, const RRect& rectangle) {
    if (RectangleOn(line)) throw std::logic_error("the box has its rectangle on this line");
    rectangles.emplace_back(&line, rectangle);
}

const RRect* CssBox::RectangleOn(const CssLineBox& line) const {
    // Looks at the last rectangle only, so a box must get its rectangles line by line, and a line
    // must be finished before the next one begins. For an earlier line the result is null.
    return rectangles.empty() || rectangles.back().first != &line ? nullptr : &rectangles.back().second;
}

RColor CssBox::GetActualColor(std::string_view color) const {
    const HtmlContainerInt* container = HtmlContainer();
    // A box without a container can still resolve colours, with a temporary parser that has no
    // adapter.
    return container ? container->ValueParser().GetActualColor(color)
                     : CssValueParser(nullptr, Screen()).GetActualColor(color);
}

std::optional<RPoint> CssBox::GetActualLocation(std::string_view x, std::string_view y) {
    const HtmlContainerInt* container = HtmlContainer();
    // The lengths are relative to the visible size of the page, x to its width and y to its
    // height, so without a container there is no location.
    if (!container) return std::nullopt;
    RSize page = container->VisibleSize();
    return RPoint{CssValueParser::ParseLength(x, page.width, *this),
                  CssValueParser::ParseLength(y, page.height, *this)};
}

std::string CssBox::ToString() const {
    std::string name = fmt::format("{}{}", parentBox ? "" : "Root: ", htmlTag ? "<" + htmlTag->name + ">" : "anon");
    if (IsBlock()) return fmt::format("{} Block {}, Children:{}", name, FontSize(), boxes.size());
    if (Display() == "none") return name + " None";
    return fmt::format("{} {}: {}", name, Display(), text.Text());
}

}  // namespace Html
