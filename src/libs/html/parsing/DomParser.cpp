/*
 * Builds the tree of styled boxes for an HTML page. The steps depend on their order: the text is
 * parsed into boxes, the style elements of the whole tree are collected, styles are applied from
 * the root down, and finally invisible white space is dropped and text is split into words.
 * Because the sheets are read first, a rule at the end of a page also reaches elements before it.
 * One WorkLimit is shared by the parsing of sheets and the matching of rules. PageUse decides
 * whether default styles and the extras for shown pages take part.
 */
#include "libs/html/parsing/DomParser.h"

#include <algorithm>
#include <vector>

#include "engine/base/Text.h"
#include "libs/html/boxes/CssBox.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/parsing/HtmlParser.h"
#include "libs/html/parsing/MediaQuery.h"
#include "libs/html/values/CssLength.h"

namespace Html {
namespace {

// Compares the words one by one: in "note big" the first round sees "note" and removes five
// characters, the second sees "big". The last word has no blank after it, so min turns npos into
// the size of the text.
bool HasWord(std::string_view text, std::string_view word) {
    while (!text.empty()) {
        const size_t end = std::min(text.find_first_of(Blanks), text.size());
        if (Engine::EqualIgnoringCase(text.substr(0, end), word)) return true;
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return false;
}

/// True if a selector such as "div", ".note", "div.note" or "#title" matches the element. In pages that are only
/// parsed, a class must match the whole attribute, not just one of its words.
bool SelectorFits(std::string_view key, const CssBox& box, PageUse use) {
    if (Engine::EqualIgnoringCase(key, box.TagName())) return true;
    // The part before the mark is empty in ".note" and "div" in "div.note". Such a part is
    // accepted only for classes and must equal the tag name, so "div#title" doesn't match here.
    size_t mark = key.find_first_of(".#");
    if (mark == key.npos) return false;
    bool byClass = key[mark] == '.';
    bool ofElement = byClass && Engine::EqualIgnoringCase(key.substr(0, mark), box.TagName());
    if (mark > 0 && !ofElement) return false;
    // The box must have a tag. FindAncestor skips boxes without one before it calls this function.
    const std::string* name = box.HtmlTag()->Find(byClass ? "class" : "id");
    if (!name) return false;
    if (byClass && use == PageUse::Show) return HasWord(*name, key.substr(mark + 1));
    return Engine::EqualIgnoringCase(key.substr(mark + 1), *name);
}

/// Returns the nearest ancestor that the condition matches. Null if there is none.
const CssBox* FindAncestor(const CssBox& box, const CssBlockSelectorItem& item, PageUse use, WorkLimit& limit) {
    for (const CssBox* at = box.ParentBox(); at; at = at->ParentBox()) {
        // Charged before the box is examined, so that ancestors without a tag count towards the
        // limit too.
        limit.SpendOnText(item.key.size());
        if (!at->HtmlTag()) continue;
        if (SelectorFits(item.key, *at, use)) return at;
        // Boxes without a tag were skipped above, so the direct parent is the nearest ancestor
        // that has a tag. If that one doesn't fit, the search ends.
        if (item.directParent) return nullptr;
    }
    return nullptr;
}

/// Rules for the mouse pointer are never applied, only passed to the container.
bool IsBlockAssignableToBox(CssBox& box, const std::shared_ptr<CssBlock>& block, PageUse use, WorkLimit& limit) {
    const CssBox* at = &box;
    for (const CssBlockSelectorItem& item : block->Selectors()) {
        // Each search starts above the ancestor that the previous item matched, so the items are
        // expected from the innermost outwards. A block without items passes at once.
        at = FindAncestor(*at, item, use, limit);
        if (!at) return false;
    }
    // A plain rule for "a" is meant for links. An anchor without href, which only marks a place in
    // the page, doesn't get it.
    if (block->Selectors().empty() && block->Class() == "a" && !box.HtmlTag()->HasAttribute("href")) return false;
    // Reached only after the selectors have matched, so the container hears just of boxes that the
    // rule really concerns. A box may have no container.
    if (block->Hover() && box.HtmlContainer()) box.HtmlContainer()->AddHoverBox(box, block);
    return !block->Hover();
}

/// Returns false if a style would change the display type of a table or one of its parts.
bool IsStyleOnElementAllowed(const CssBox& box, CssProperty property, std::string_view value) {
    constexpr std::pair<std::string_view, std::string_view> Displays[] = {{"table", "table"},
                                                                          {"tr", "table-row"},
                                                                          {"tbody", "table-row-group"},
                                                                          {"thead", "table-header-group"},
                                                                          {"tfoot", "table-footer-group"},
                                                                          {"td", "table-cell"},
                                                                          {"th", "table-cell"},
                                                                          {"caption", "table-caption"},
                                                                          {"col", "table-column"},
                                                                          {"colgroup", "table-column-group"}};
    if (property != CssProperty::Display) return true;
    auto found = std::find_if(std::begin(Displays), std::end(Displays),
                              [&](auto& display) { return display.first == box.TagName(); });
    // Elements outside tables may take any display type. A "td" accepts only "table-cell", so
    // "block" is ignored for it and the table keeps its structure.
    return found == std::end(Displays) || found->second == value;
}

void AssignCssBlock(CssBox& box, const CssBlock& block, WorkLimit& limit) {
    for (const auto& [name, value] : block.Properties()) {
        limit.Spend(1);
        auto property = CssPropertyNamed(name);
        if (!property) continue;
        // The parent has already been styled, because CascadeApplyStyles works from the root down,
        // so its current value can be copied. For a box without a parent, the word "inherit"
        // itself is passed on.
        bool inherits = value == "inherit" && box.ParentBox();
        const std::string& text = inherits ? box.ParentBox()->Get(*property) : value;
        limit.SpendOnText(text.size());
        // The check gets the resolved text, so a display type that comes from the parent through
        // "inherit" is tested as well.
        if (IsStyleOnElementAllowed(box, *property, text)) box.Set(*property, text);
    }
}

void AssignCssBlocks(CssBox& box, const CssData& data, std::string_view key, PageUse use, WorkLimit& limit) {
    limit.SpendOnText(key.size());
    for (const auto& block : data.GetCssBlock(key)) {
        limit.Spend(1);
        if (IsBlockAssignableToBox(box, block, use, limit)) AssignCssBlock(box, *block, limit);
    }
}

// For a div with the class "note big", looks up ".note", "div.note", ".big" and "div.big" in this
// order. For each word, the rule that also names the element is therefore applied after the
// general one.
void AssignClassBlocks(CssBox& box, const CssData& data, PageUse use, WorkLimit& limit) {
    std::string_view classes = box.GetAttribute("class");
    for (size_t begin = classes.find_first_not_of(Blanks); begin != classes.npos;
         begin = classes.find_first_not_of(Blanks, begin)) {
        size_t end = std::min(classes.find_first_of(Blanks, begin), classes.size());
        std::string key = "." + std::string(classes.substr(begin, end - begin));
        AssignCssBlocks(box, data, key, use, limit);
        AssignCssBlocks(box, data, std::string(box.TagName()) + key, use, limit);
        // Continues at the blank after the word, which the loop's next search skips. After the
        // last word that search starts at the end of the text and returns npos.
        begin = end;
    }
}

/// Adds "px" to numbers without a unit.
std::string TranslateLength(const std::string& length) {
    return CssLength(length).HasError() ? length + "px" : length;
}

/// Calls the action for each cell of the table.
template <class Action>
void SetForAllCells(const CssBox& table, Action action) {
    // Rows may be in a group or directly in the table. In the first case `row` is a row and its
    // children are the cells; in the second `group` is the row and `row` is already a cell. The
    // cells are styled after the table, so their own rules and attributes are applied on top of
    // what the action sets.
    for (const auto& group : table.Boxes()) {
        if (group->TagName() == "caption") continue;
        for (const auto& row : group->Boxes()) {
            if (row->TagName() == "td" || row->TagName() == "th") {
                action(*row);
            } else {
                for (const auto& cell : row->Boxes()) action(*cell);
            }
        }
    }
}

// The arguments of SetAllBorders are style, width and colour, and empty ones stand for parts that
// a call isn't about. A table with border="5" gets solid borders of 5px, but its cells get 1px.
// With "0" the table isn't made solid and its cells are left alone. Other elements become solid
// for any value.
void TranslateBorder(CssBox& box, const std::string& value) {
    if (!value.empty() && value != "0") box.SetAllBorders("solid", {}, {});
    box.SetAllBorders({}, TranslateLength(value), {});
    if (box.TagName() != "table") {
        box.SetAllBorders("solid", {}, {});
    } else if (value != "0") {
        SetForAllCells(box, [](CssBox& cell) { cell.SetAllBorders("solid", "1px", {}); });
    }
}

void TranslateAttribute(CssBox& box, const std::string& name, const std::string& value) {
    auto set = [&](std::initializer_list<CssProperty> properties, const std::string& text) {
        for (CssProperty property : properties) box.Set(property, text);
    };
    // For keywords and colours, whose case doesn't matter. The address of a background image is
    // passed on as written, because case can matter there.
    std::string lower = Engine::ToLower(value);
    if (name == "align") {
        // One attribute serves two properties: "center" sets text-align, while a word such as
        // "top" sets vertical-align.
        bool horizontal = value == "left" || value == "center" || value == "right" || value == "justify";
        set({horizontal ? CssProperty::TextAlign : CssProperty::VerticalAlign}, lower);
    } else if (name == "background") {
        set({CssProperty::BackgroundImage}, value);
    } else if (name == "bgcolor") {
        set({CssProperty::BackgroundColor}, lower);
    } else if (name == "border") {
        TranslateBorder(box, value);
    } else if (name == "bordercolor") {
        box.SetAllBorders({}, {}, lower);
    } else if (name == "cellpadding") {
        // The length is converted once and kept in the lambda, not converted again for each cell.
        SetForAllCells(box, [padding = TranslateLength(value)](CssBox& cell) {
            cell.SetPaddingTop(padding);
            cell.SetPaddingRight(padding);
            cell.SetPaddingBottom(padding);
            cell.SetPaddingLeft(padding);
        });
    } else if (name == "cellspacing") {
        set({CssProperty::BorderSpacing}, TranslateLength(value));
    } else if (name == "color") {
        set({CssProperty::Color}, lower);
    } else if (name == "dir") {
        set({CssProperty::Direction}, lower);
    } else if (name == "face") {
        std::string_view family = value.empty() ? value : CssParser::ParseFontFamily(value);
        // If the list names no font, the box keeps the font that it has so far.
        if (!family.empty()) box.SetFontFamily(std::string(family));
    } else if (name == "height") {
        set({CssProperty::Height}, TranslateLength(value));
    } else if (name == "hspace") {
        set({CssProperty::MarginLeft, CssProperty::MarginRight}, TranslateLength(value));
    } else if (name == "max-height") {
        set({CssProperty::MaxHeight}, TranslateLength(value));
    } else if (name == "max-width") {
        set({CssProperty::MaxWidth}, TranslateLength(value));
    } else if (name == "nowrap") {
        set({CssProperty::WhiteSpace}, "nowrap");
    } else if (name == "size") {
        if (box.TagName() == "hr") set({CssProperty::Height}, TranslateLength(value));
        // Reached only for pages that are just read. In shown pages, TranslateForShowing has
        // already handled the size of a font element.
        if (box.TagName() == "font") set({CssProperty::FontSize}, value);
    } else if (name == "valign") {
        set({CssProperty::VerticalAlign}, lower);
    } else if (name == "vspace") {
        set({CssProperty::MarginTop, CssProperty::MarginBottom}, TranslateLength(value));
    } else if (name == "width") {
        set({CssProperty::Width}, TranslateLength(value));
    }
}

/// Handles attributes that are supported only in pages that are shown. Returns false if TranslateAttribute should
/// handle the attribute.
bool TranslateForShowing(CssBox& box, const std::string& name, const std::string& value) {
    if (name == "hidden") {
        box.SetDisplay("none");
    } else if (name == "text" && box.TagName() == "body") {
        box.SetColor(Engine::ToLower(value));
    } else if (name == "align" && box.TagName() == "table" && value == "center") {
        // Centres the table itself through its margins. As the attribute is then handled,
        // TranslateAttribute doesn't set text-align, which would centre the text in the cells.
        box.SetMarginLeft("auto");
        box.SetMarginRight("auto");
    } else if (name == "size" && box.TagName() == "font") {
        constexpr int Usual = 3;
        constexpr const char* Sizes[] = {"x-small", "small", "medium", "large", "x-large", "1.6em", "2em"};
        const bool isStep = value.starts_with('+') || value.starts_with('-');
        // Only a plus sign is cut off; a minus sign stays part of the number. "+1" gives 1 + 3 = 4
        // and thus "large", "-1" gives 2 and thus "small".
        const double size = ReadNumber(value.substr(value.starts_with('+'))).value_or(0) + (isStep ? Usual : 0);
        // Steps are clamped to the list: "+9" gives 12, which becomes 7 and "2em". Without a sign,
        // 0 or text that isn't a number leaves the font size unchanged, but the attribute still
        // counts as handled.
        if (size > 0 || isStep) box.SetFontSize(Sizes[size_t(std::clamp(size, 1.0, 7.0)) - 1]);
    } else {
        return false;
    }
    return true;
}

/// HTML elements that centre their content, such as <center>, also centre tables in it, but not the text in the tables.
/// The style text-align doesn't centre tables.
void CentreTable(CssBox& table, WorkLimit& limit) {
    const CssBox* origin = table.ParentBox();
    // Climbs through ancestors that are centred without a sign of their own in the HTML. The walk
    // ends at a <center> or an element with an align attribute, or at an ancestor that isn't
    // centred, which means that a style caused the centring.
    while (origin && origin->TextAlign() == "center" && origin->TagName() != "center" &&
           !origin->HtmlTag()->HasAttribute("align")) {
        limit.Spend(1);
        origin = origin->ParentBox();
    }
    if (!origin || origin->TextAlign() != "center") return;
    // Keeps the inherited centring away from the text in the table. StyleElement calls this before
    // it applies rules, so the page can still set other values.
    table.SetTextAlign({});
    table.SetMarginLeft("auto");
    table.SetMarginRight("auto");
}

/// The usual colour of links can't be read on dark backgrounds.
constexpr const char* LinkOnDark = "#8ab8ff";

/// Returns true if the box's background, or else the one behind it, is dark. A page without a background lies on white
/// paper if its text is dark, and otherwise on the game's own dark background.
bool IsOnDark(const CssBox& box, const CssParser& cssParser, WorkLimit& limit) {
    constexpr int Opaque = 255;
    const CssBox* at = &box;
    // Goes outwards from the box until a background is fully opaque; translucent ones are passed
    // over. If there is none up to the body or the root, the text colour of that last box decides:
    // bright text implies a dark page.
    for (; at && at->ParentBox(); at = at->ParentBox()) {
        limit.Spend(1);
        const RColor behind = cssParser.ParseColor(at->BackgroundColor());
        if (behind.A() == Opaque) return !behind.IsBright();
        if (at->TagName() == "body") break;
    }
    return at && cssParser.ParseColor(at->Color()).IsBright();
}

/// Applies all styles in the order of their priority: general rules, specific rules, attributes, and finally the style
/// attribute.
void StyleElement(CssBox& box, const CssData& data, const CssParser& cssParser, WorkLimit& limit) {
    const PageUse use = cssParser.Use();
    if (use == PageUse::Show && box.TagName() == "table" && box.TextAlign() == "center") CentreTable(box, limit);
    if (use == PageUse::Show) {
        // The adapter can't be null here, since Use returns Show only if there is one.
        const CssData& usual = *cssParser.ValueParser().Adapter()->DefaultCssData();
        AssignCssBlocks(box, usual, "*", use, limit);
        AssignCssBlocks(box, usual, box.TagName(), use, limit);
    }
    // Taken after the default styles and before those of the page, so that a later difference
    // shows that the page coloured the link itself.
    const std::string usualColor = box.Color();
    AssignCssBlocks(box, data, "*", use, limit);
    // Later calls override earlier ones, so the order of the calls is the priority: all elements,
    // tag name, classes, id. Swapping them would change which rule wins.
    AssignCssBlocks(box, data, box.TagName(), use, limit);
    AssignClassBlocks(box, data, use, limit);
    if (box.HtmlTag()->HasAttribute("id")) AssignCssBlocks(box, data, "#" + box.GetAttribute("id"), use, limit);
    // Attributes come after the rules of the sheets, so width="50" replaces a width from a rule,
    // but the style attribute below can replace it again.
    for (const auto& [name, value] : box.HtmlTag()->attributes) {
        if (use == PageUse::Read || !TranslateForShowing(box, name, value)) TranslateAttribute(box, name, value);
    }
    if (box.HtmlTag()->HasAttribute("style")) {
        // The page's data is passed along because the declarations may use its variables.
        auto block = cssParser.ParseCssBlock(box.TagName(), box.GetAttribute("style"), data);
        if (block) AssignCssBlock(box, *block, limit);
    }
    const bool isUsualLink = use == PageUse::Show && box.TagName() == "a" && box.Color() == usualColor;
    if (isUsualLink && IsOnDark(box, cssParser, limit)) box.SetColor(LinkOnDark);
    // Has to follow all the steps above, because rules, attributes and the style attribute can
    // each still change the font.
    box.SettleFontLengths();
}

void CascadeApplyStyles(CssBox& box, const CssData& data, const CssParser& cssParser, WorkLimit& limit) {
    // Inherited values are only a starting point, so they are copied before the element's own
    // styles. The children come last, because they copy the finished values of this box.
    if (box.ParentBox()) box.InheritStyle(*box.ParentBox());
    if (box.HtmlTag()) StyleElement(box, data, cssParser, limit);
    if (!box.TextDecoration().empty() && box.Text().IsEmpty()) {  // text decorations are drawn by the boxes with text
        // A box without text hands its decoration to its children and drops its own. This repeats
        // at each level until the decoration reaches boxes that have text.
        for (const auto& child : box.Boxes()) child->SetTextDecoration(box.TextDecoration());
        box.SetTextDecoration({});
    }
    for (const auto& child : box.Boxes()) CascadeApplyStyles(*child, data, cssParser, limit);
}

/// Returns false if white space between two boxes isn't visible and can be removed.
bool KeepsWhitespace(const CssBox& parent, const CssBox& text, const CssBox* before, const CssBox* after) {
    if (text.WhiteSpace() == "pre" || text.WhiteSpace() == "pre-wrap") return true;
    if (!before && !after) return true;
    // At the edge of the parent, the parent takes the place of the missing neighbour. A blank
    // between two <b> elements stays, one between two blocks goes, and one at the start of a block
    // goes too.
    return (before ? before->IsInline() : parent.IsInline()) && (after ? after->IsInline() : parent.IsInline());
}

// Works from the last child to the first. `before` is thus the original neighbour, not yet
// examined, while `after` is the next box that was kept, so blanks that were already removed don't
// influence the decision.
void CorrectTextBoxes(CssBox& box) {
    CssBox::BoxList boxes = box.DetachBoxes(), kept;
    while (!boxes.empty()) {
        std::unique_ptr<CssBox> child = std::move(boxes.back());
        boxes.pop_back();
        if (child->Text().IsEmpty()) {
            CorrectTextBoxes(*child);
        } else {
            const CssBox* before = boxes.empty() ? nullptr : boxes.back().get();
            const CssBox* after = kept.empty() ? nullptr : kept.back().get();
            // Skipping the rest of the loop destroys the box, because `child` is its only owner.
            if (child->Text().IsEmptyOrWhitespace() && !KeepsWhitespace(box, *child, before, after)) continue;
            child->ParseToWords();
        }
        kept.push_back(std::move(child));
    }
    // The kept boxes are in reverse order: a, b, c were stored as c, b, a. Taking them from the
    // back restores the order of the page.
    for (; !kept.empty(); kept.pop_back()) box.Append(std::move(kept.back()));
}

}  // namespace

std::unique_ptr<CssBox> DomParser::GenerateCssTree(std::string html, std::shared_ptr<const CssData>& cssData,
                                                   std::string_view media) const {
    std::unique_ptr<CssBox> root = HtmlParser::ParseDocument(std::move(html), cssParser.Use());
    // The root needs these values before the cascade, which converts lengths, reports hover rules
    // to the container and lets children inherit from the root.
    root->SetHtmlContainer(container);
    root->SetScreen(cssParser.ValueParser().Screen());
    root->SetFontFamily("default");
    WorkLimit limit;
    std::shared_ptr<CssData> own;
    CascadeParseStyles(*root, own, *cssData, media, limit);
    // `cssData` is also a result: if the page has style elements that apply, the caller's pointer
    // is switched to the extended copy. Otherwise it keeps pointing to the shared data.
    if (own) cssData = std::move(own);
    CascadeApplyStyles(*root, *cssData, cssParser, limit);
    CorrectTextBoxes(*root);
    return root;
}

void DomParser::CascadeParseStyles(const CssBox& box, std::shared_ptr<CssData>& own, const CssData& given,
                                   std::string_view media, WorkLimit& limit) const {
    const std::string& condition = box.GetAttribute("media");
    // The media attribute is tested only for shown pages, against the size of the view. Pages that
    // are just read use their sheets whatever the attribute says.
    const bool holds = cssParser.Use() == PageUse::Read || MediaQuery::Holds(condition, cssParser.View());
    if (box.TagName() == "style" && !box.Boxes().empty() && holds) {
        // The copy is made at the first style element that applies, and later ones add to it in
        // page order. The given data stays unchanged for others that share it, and pages without
        // such elements don't pay for a copy.
        if (!own) own = std::make_shared<CssData>(given.Clone());
        for (const auto& sheet : box.Boxes()) cssParser.ParseStyleSheet(*own, sheet->Text().Text(), media, limit);
    }
    for (const auto& child : box.Boxes()) CascadeParseStyles(*child, own, given, media, limit);
}

}  // namespace Html
