/*
 * Turns style sheet text into CssBlock objects and stores them in a CssData. Comments are removed
 * first, then the rules outside @media are fed, then those inside. FeedStyleBlock splits a rule
 * into selectors and declarations, and stores a block for each selector that ParseSelector
 * accepts. Declarations go through AddProperty, which expands shorthands into single properties.
 * Many helpers return views of the text they get, so that text must outlive the results.
 * PageUse::Show turns on further syntax, and one WorkLimit is charged for the whole sheet.
 */
#include "libs/html/parsing/CssParser.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Text.h"
#include "libs/html/adapters/RAdapter.h"
#include "libs/html/parsing/Characters.h"
#include "libs/html/parsing/CssNumbers.h"
#include "libs/html/parsing/MediaQuery.h"
#include "libs/html/parsing/ModernValues.h"

namespace Html {
namespace {

using PropertyMap = CssBlock::PropertyMap;

/// Splits the text at the separators, except inside parentheses. Skips empty parts.
std::vector<std::string_view> Pieces(std::string_view text, std::string_view separators) {
    // The pieces are views of `text`, not copies. ParseFontProperty relies on this to compute a
    // word's position.
    std::vector<std::string_view> pieces;
    size_t begin = 0;
    int depth = 0;
    // Runs one step past the end, so that the last piece is stored too.
    for (size_t i = 0; i <= text.size(); ++i) {
        if (i < text.size()) {
            depth += text[i] == '(';
            // A ")" without a "(" is ignored; a negative depth would let later parentheses be
            // split. "1px rgb(1, 2, 3)" split at blanks gives "1px" and "rgb(1, 2, 3)".
            depth -= text[i] == ')' && depth > 0;
            if (depth > 0 || separators.find(text[i]) == separators.npos) continue;
        }
        if (i > begin) pieces.push_back(text.substr(begin, i - begin));
        begin = i + 1;
    }
    return pieces;
}

/// If a comment isn't closed, the rest of the style sheet is removed.
std::string WithoutComments(std::string_view stylesheet) {
    std::string result;
    while (true) {
        size_t begin = stylesheet.find("/*");
        result += stylesheet.substr(0, begin);
        if (begin == stylesheet.npos) return result;
        size_t end = stylesheet.find("*/", begin + 2);
        if (end == stylesheet.npos) return result;
        stylesheet.remove_prefix(end + 2);
    }
}

/// Returns the position of the "}" that closes the first "{" at or after `from`.
size_t ClosingBrace(std::string_view text, size_t from) {
    size_t depth = 0;
    for (size_t i = text.find_first_of("{}", from); i != text.npos; i = text.find_first_of("{}", i + 1)) {
        if (text[i] == '{') {
            // Counts nested blocks, so for "@media print{p{}}" the first "}" lowers the depth from
            // 2 to 1 and the second is returned. A "}" that comes before any "{" is returned at
            // once.
            ++depth;
        } else if (depth <= 1) {
            return i;
        } else {
            --depth;
        }
    }
    return text.npos;
}

// Looks at each "@" in turn, because other at-rules may come first. Returns npos if there is no
// media rule.
size_t FindMediaRule(std::string_view text, size_t from) {
    size_t at = text.find('@', from);
    while (at != text.npos && !Engine::StartsWithIgnoringCase(text.substr(at), "@media")) at = text.find('@', at + 1);
    return at;
}

std::string WithoutMediaRules(std::string_view stylesheet) {
    std::string result;
    size_t at = 0;
    while (true) {
        size_t begin = FindMediaRule(stylesheet, at);
        // Keeps the text between the previous media rule and this one, or the whole rest if none
        // follows. "a{}@media print{b{}}c{}" becomes "a{}c{}".
        result += stylesheet.substr(at, begin == stylesheet.npos ? begin : begin - at);
        if (begin == stylesheet.npos) return result;
        size_t end = ClosingBrace(stylesheet, begin);
        if (end == stylesheet.npos) end = stylesheet.rfind('}');  // a rule without an end hides all rules after it
        // If the last "}" lies before this rule, nothing usable follows. Going on from there would
        // find the same rule again without end.
        if (end == stylesheet.npos || end < begin) return result;
        at = end + 1;
    }
}

/// Calls `visit` for each rule in the form "selectors { declarations }", including those inside at-rules.
void ForEachRule(std::string_view text, const std::function<void(std::string_view)>& visit) {
    // `begin` is where the current rule's selectors start, `open` its "{", or npos outside a rule.
    size_t begin = 0, open = text.npos;
    for (size_t i = text.find_first_of("{}"); i != text.npos; i = text.find_first_of("{}", i + 1)) {
        if (text[i] == '{') {
            // A second "{" shows that the first belonged to an at-rule, so the rule starts behind
            // it. "@supports (x){a{c:d}b{e:f}}" visits "a{c:d}" and "b{e:f}".
            if (open != text.npos) begin = open + 1;
            open = i;
        } else {
            // The "}" of the enclosing at-rule arrives with no open rule. It isn't visited and
            // just moves the start of the next rule.
            if (open != text.npos) visit(text.substr(begin, i + 1 - begin));
            begin = i + 1;
            open = text.npos;
        }
    }
}

/// Returns the media types in the text after "@media".
std::vector<std::string_view> MediaOf(std::string_view head) {
    head = Trimmed(head);
    if (head == "(orientation: landscape)") return {"landscape"};
    if (head == "(orientation: portrait)") return {"portrait"};
    std::vector<std::string_view> media = Pieces(head, " ");
    // The split was at spaces, so line breaks and tabs can still cling to a word. A word made of
    // nothing else becomes empty, which ParseMediaRules skips.
    for (auto& word : media) word = Trimmed(word);
    return media;
}

// A parsed selector. `key` is its rightmost part, which names the element itself; `ancestors`
// holds the parts to the left of it, nearest first. An empty key means that nothing was found.
struct Selector {
    std::string key;
    std::vector<CssBlockSelectorItem> ancestors;
    bool hover = false;
};

/// Parses the selector from right to left. "Direct parent" is supported only for the nearest ancestor.
void ParseCssBlockSelector(std::string_view text, Selector& selector) {
    constexpr std::string_view Between = " \t\r\n\f\v>";
    bool directParent = false;
    while (true) {
        // If just separators are left, npos + 1 wraps to 0 and ends the loop.
        size_t end = text.find_last_not_of(Between) + 1;
        if (end == 0) return;
        // Looks for ">" between this part and the one taken before. In "div > p", the first round
        // takes "p" as key, and the second finds ">" behind "div" and marks it as direct parent.
        // Further ancestors get false.
        if (selector.ancestors.empty()) directParent = text.find('>', end) != text.npos;
        // The leftmost part has no separator before it, and npos + 1 makes it start at 0.
        size_t begin = text.find_last_of(Between, end - 1) + 1;
        std::string token(text.substr(begin, end - begin));
        if (selector.key.empty()) {
            selector.key = std::move(token);
        } else {
            selector.ancestors.push_back({std::move(token), directParent});
            directParent = false;
        }
        text = text.substr(0, begin);
    }
}

/// Null for selectors with other states than "hover" or for parts of elements, which aren't supported.
std::optional<Selector> ParseSelector(std::string_view text) {
    Selector selector;
    // Keys and ancestors are stored in lower case, so lookups must use lower case too.
    std::string lower = Engine::ToLower(text);
    std::string_view element = lower;
    size_t colon = element.find(':');
    // A selector that begins with "::" is kept whole as the key. In "p::before", the first colon
    // is found after "p", the state is ":before", and the selector is refused.
    if (colon != element.npos && !element.starts_with("::")) {
        std::string_view state = Trimmed(element.substr(colon + 1));
        element = element.substr(0, colon);
        // The state reaches to the end of the selector, so "a:hover" is accepted but "a:hover
        // span" isn't. "a:link" is treated like "a".
        if (!state.empty() && state != "link" && state != "hover") return std::nullopt;
        selector.hover = state == "hover";
    }
    ParseCssBlockSelector(element, selector);
    // Happens for empty text and for a state without an element, such as ":hover".
    if (selector.key.empty()) return std::nullopt;
    return selector;
}

/// Expands one to four values to the four sides, clockwise from the top, or to the corners, clockwise from the top
/// left. Empty if there are no values or more than four.
std::vector<std::string_view> AllAround(std::string_view value) {
    std::vector<std::string_view> values = Pieces(value, Blanks);
    if (values.empty() || values.size() > 4) return {};
    // Each line relies on the one before. "1px" becomes four times 1px, "1px 2px" becomes 1px 2px
    // 1px 2px, and "1px 2px 3px" gets 2px again as its fourth value, the left side.
    if (values.size() < 2) values.push_back(values[0]);
    if (values.size() < 3) values.push_back(values[0]);
    if (values.size() < 4) values.push_back(values[1]);
    return values;
}

/// Ignores the vertical radii of elliptical corners.
void SetCorners(std::string_view value, PropertyMap& properties) {
    const auto radii = AllAround(value.substr(0, value.find('/')));
    if (radii.empty()) return;
    properties["corner-nw-radius"] = radii[0];
    properties["corner-ne-radius"] = radii[1];
    properties["corner-se-radius"] = radii[2];
    properties["corner-sw-radius"] = radii[3];
}

// Puts the side before the first dash of the name: "border-width" gives "border-left-width", while
// "margin" has no dash and gives "margin-left". If AllAround finds no one to four values, the
// properties stay as they are.
void SetSides(std::string_view name, std::string_view value, PropertyMap& properties) {
    const auto values = AllAround(value);
    if (values.empty()) return;
    size_t dash = std::min(name.find('-'), name.size());
    auto set = [&](std::string_view side, std::string_view part) {
        std::string full(name.substr(0, dash));
        full.append(side).append(name.substr(dash));
        properties[full] = part;
    };
    set("-left", values[3]);
    set("-top", values[0]);
    set("-right", values[1]);
    set("-bottom", values[2]);
}

template <size_t Count>
bool IsOneOf(std::string_view token, const std::string_view (&words)[Count]) {
    return std::find(std::begin(words), std::end(words), token) != std::end(words);
}

/// Numbers with a sign aren't accepted.
bool IsNumber(std::string_view token) {
    return !token.empty() && token != "." && token.find_first_not_of("0123456789.") == token.npos &&
           std::count(token.begin(), token.end(), '.') <= 1;
}
/// True for a number with a unit, except vw and vh.
bool IsLength(std::string_view token) {
    std::string_view unit = CssValueParser::GetUnit(token);
    // The unit is cut from the end, and the rest must be a number without a sign, so "12px" is a
    // length and "-12px" isn't.
    return !unit.empty() && !unit.starts_with('v') && IsNumber(token.substr(0, token.size() - unit.size()));
}
// Takes "50%", but neither "%" nor "-50%", as IsNumber refuses an empty text and a sign.
bool IsPercentage(std::string_view token) {
    return token.ends_with('%') && IsNumber(token.substr(0, token.size() - 1));
}

bool IsBorderWidth(std::string_view token) {
    return token == "thin" || token == "medium" || token == "thick" || IsLength(token);
}

bool IsBorderStyle(std::string_view token) {
    constexpr std::string_view Styles[] = {"none",   "solid",  "hidden", "dotted", "dashed",
                                           "double", "groove", "ridge",  "inset",  "outset"};
    return IsOneOf(token, Styles);
}

bool IsFontSize(std::string_view token) {
    constexpr std::string_view Sizes[] = {"xx-small", "x-small",  "small",   "medium", "large",
                                          "x-large",  "xx-large", "smaller", "larger"};
    return IsOneOf(token, Sizes) || IsLength(token) || IsPercentage(token);
}
/// Popups don't accept a number without a unit.
bool IsLineHeight(std::string_view token, PageUse use) {
    return token == "normal" || IsLength(token) || IsPercentage(token) || (use == PageUse::Show && IsNumber(token));
}

/// Returns the word that appears first in the text. Empty if none does.
std::string_view FirstOf(std::string_view text, std::initializer_list<std::string_view> words) {
    size_t best = text.npos;
    std::string_view found;
    for (std::string_view word : words) {
        size_t at = text.find(word);
        // Compares strictly, so for words found at the same position the first in the list wins. A
        // list must therefore name "bolder" before "bold". Parts of longer words are found as
        // well.
        if (at < best) {
            best = at;
            found = word;
        }
    }
    return found;
}

void SetUnlessEmpty(PropertyMap& properties, const char* name, std::string_view value) {
    if (!value.empty()) properties[name] = value;
}

/// Returns "normal" for the numbers that browsers don't show in bold letters.
std::string_view WeightOf(std::string_view value) {
    constexpr double Bold = 600;
    const auto number = ReadNumber(value);
    // 500 becomes "normal" and 600 stays. Words such as "bold" aren't numbers and pass unchanged.
    return number && *number < Bold ? "normal" : value;
}

/// Does nothing if the value contains no font size.
void ParseFontProperty(std::string_view value, PageUse use, PropertyMap& properties) {
    // Looks for the first word that is a font size, since the other parts are placed around it:
    // style, variant and weight before it, families behind it. "italic 12px/14px Arial" gives size
    // 12px, line height 14px and family Arial.
    for (std::string_view word : Pieces(value, Blanks)) {
        std::string_view size = word.substr(0, word.find('/'));
        // Without a slash, the start is limited to the word's end and the line height is empty.
        // With one, the part behind it must be a valid line height, or the word is passed over.
        std::string_view lineHeight = word.substr(std::min(size.size() + 1, word.size()));
        if (!IsFontSize(size) || (size != word && !IsLineHeight(lineHeight, use))) continue;
        // The word is a view of `value`, so the distance between the pointers is its offset.
        std::string_view before = value.substr(0, size_t(word.data() - value.data()));
        std::string_view families = Trimmed(value.substr(before.size() + word.size()));
        if (!families.empty()) SetUnlessEmpty(properties, "font-family", CssParser::ParseFontFamily(families));
        SetUnlessEmpty(properties, "font-style", FirstOf(before, {"normal", "italic", "oblique"}));
        SetUnlessEmpty(properties, "font-variant", FirstOf(before, {"normal", "small-caps"}));
        SetUnlessEmpty(properties, "font-weight",
                       FirstOf(before, {"normal", "bolder", "bold", "lighter", "100", "200", "300", "400", "500", "600",
                                        "700", "800", "900"}));
        SetUnlessEmpty(properties, "font-size", size);
        // Ends at the first size, so later words that look like sizes remain part of the families.
        return SetUnlessEmpty(properties, "line-height", lineHeight);
    }
}

/// Returns the address in url(), or the unchanged value if it has another form.
std::string_view ParseImageProperty(std::string_view value) {
    size_t begin = Engine::FindIgnoringCase(value, "url(");
    // A missing "url(" or ")" both lead to npos here, and the value is returned as it is.
    // "url('a.png')" gives "a.png", while an empty "url()" stays unchanged.
    size_t end = begin == value.npos ? begin : value.find(')', begin);
    if (end == value.npos) return value;
    std::string_view address = Trimmed(value.substr(begin + 4, end - begin - 4), " '\"");
    return address.empty() ? value : address;
}

/// Parses up to four shadows, each with a horizontal offset, a vertical offset and a colour. They are stored as those
/// of the four sides.
void ParseTextShadowProperty(std::string_view value, PropertyMap& properties) {
    constexpr std::string_view Sides[] = {"top", "right", "bottom", "left"};
    size_t side = 0;
    for (std::string_view part : Pieces(value, ",")) {
        if (side == std::size(Sides)) return;
        // The side is used up before the words are counted, so a shadow with too few words leaves
        // its side unset and doesn't shift the ones after it.
        std::string name = "text-shadow-" + std::string(Sides[side++]);
        std::vector<std::string_view> words = Pieces(part, Blanks);
        if (words.size() < 3) continue;
        properties[name + "-x"] = words[0];
        properties[name + "-y"] = words[1];
        properties[name + "-color"] = words[2];
    }
}

}  // namespace

CssData CssParser::ParseStyleSheet(std::string_view stylesheet, bool combineWithDefault) const {
    RAdapter* adapter = valueParser.Adapter();
    // Works on a clone, so that the adapter's default data stays unchanged. Without an adapter,
    // the data starts empty.
    CssData data = combineWithDefault && adapter ? adapter->DefaultCssData()->Clone() : CssData();
    WorkLimit limit;
    ParseStyleSheet(data, stylesheet, "all", limit);
    return data;
}

void CssParser::ParseStyleSheet(CssData& data, std::string_view stylesheet, std::string_view media,
                                WorkLimit& limit) const {
    std::string bare = WithoutComments(stylesheet);
    // The plain rules go first, so rules inside @media are added after them even if they come
    // earlier in the sheet.
    ForEachRule(WithoutMediaRules(bare), [&](std::string_view rule) { FeedStyleBlock(data, rule, "all", limit); });
    ParseMediaRules(data, bare, media, limit);
}

void CssParser::ParseMediaRules(CssData& data, std::string_view stylesheet, std::string_view media,
                                WorkLimit& limit) const {
    // The place where the next search starts. It is set before any `continue` in the loop, so a
    // skipped rule is passed as a whole and can't be found again.
    size_t end = 0;
    for (size_t begin = FindMediaRule(stylesheet, 0); begin != stylesheet.npos;
         begin = FindMediaRule(stylesheet, end)) {
        size_t open = stylesheet.find('{', begin);
        end = open == stylesheet.npos ? open : ClosingBrace(stylesheet, open);
        // A media rule without a closing brace ends the work here, and nothing of it is stored.
        if (end == stylesheet.npos) return;
        std::string_view head = stylesheet.substr(begin, open - begin);
        std::string_view body = stylesheet.substr(open + 1, end - open - 1);
        bool nested = FindMediaRule(body, 0) != body.npos;
        // A "}" in the head means that the "{" belongs to a later rule. A media rule with another
        // one inside is skipped together with it.
        if (head.find('}') != head.npos || nested) continue;
        if (Use() == PageUse::Show) {
            // The 6 is the length of "@media". The query is decided now against `view`, so rules
            // that hold are stored like plain ones under "all".
            if (!MediaQuery::Holds(head.substr(6), view)) continue;
            ForEachRule(body, [&](std::string_view rule) { FeedStyleBlock(data, rule, "all", limit); });
            continue;
        }
        // Here the medium is kept instead of tested: the rules are stored under each of its words,
        // and FeedStyleBlock adds them to "all" too. If `media` isn't "all", other words are
        // skipped.
        for (std::string_view word : MediaOf(head.substr(6))) {
            if (word.empty() || (media != "all" && word != media)) continue;
            ForEachRule(body, [&](std::string_view rule) { FeedStyleBlock(data, rule, word, limit); });
        }
    }
}

// Expects a rule as ForEachRule passes it, with a "{" and a "}" as its last character. The same
// properties are given to each selector in the list, and an unsupported selector doesn't affect
// the others.
void CssParser::FeedStyleBlock(CssData& data, std::string_view rule, std::string_view media, WorkLimit& limit) const {
    constexpr size_t ReadingOne = 20, CopyingOne = 20;
    limit.Spend(ReadingOne);
    limit.SpendOnText(rule.size());
    size_t open = rule.find('{');
    // The 2 stands for the braces. "p{color:red}" has 12 characters with "{" at 1, which leaves 12
    // - 1 - 2 = 9 for "color:red".
    PropertyMap properties = ParseCssBlockProperties(rule.substr(open + 1, rule.size() - open - 2), data);
    std::string_view selectors = rule.substr(0, open);
    // A statement without braces, such as @import, ends before the selectors. In a popup, it hides the rule behind it.
    if (Use() == PageUse::Show) selectors.remove_prefix(selectors.rfind(';') + 1);
    // Needs the parsed properties, so it comes after them. It gets the same root values that
    // ParseCssBlockProperties uses to resolve declarations.
    if (Use() == PageUse::Show) ModernValues::ReadRoot(selectors, properties, data.RootValues());
    while (!selectors.empty()) {
        size_t comma = std::min(selectors.find(','), selectors.size());
        // Also removes HTML comment marks, which often enclose the whole style sheet.
        auto selector = ParseSelector(Trimmed(selectors.substr(0, comma), "\r\n\t -!<>"));
        // The last selector has no comma, so the step is limited to the size and empties the text.
        selectors.remove_prefix(std::min(comma + 1, selectors.size()));
        if (!selector) continue;
        // Charged for each selector, because each gets its own copy of the properties. Three
        // selectors with 10 properties cost 3 * 10 * 20 = 600 here, so a long list can't multiply
        // the work for free.
        limit.Spend(properties.size() * CopyingOne);
        limit.SpendOnText(rule.size() - open);
        // Must be computed before the ancestors are moved into the block. The price grows with
        // their number: 16 ancestors give 1 + 16 / 8 = 3.
        const size_t comparingOne = 1 + selector->ancestors.size() / 8;
        auto block = std::make_shared<CssBlock>(std::move(selector->key), properties, std::move(selector->ancestors),
                                                selector->hover);
        limit.Spend(data.AddCssBlock(media, block) * comparingOne);
        // Both media share this one block, so a change to it would show in both.
        if (media != "all") limit.Spend(data.AddCssBlock("all", block) * comparingOne);
    }
}

// Takes a single selector, as commas aren't split here, and declarations without braces. Returns
// null if ParseSelector refuses the selector. The block isn't added to `data`, which just supplies
// the root values.
std::unique_ptr<CssBlock> CssParser::ParseCssBlock(std::string_view selector, std::string_view declarations,
                                                   const CssData& data) const {
    auto parsed = ParseSelector(selector);
    if (!parsed) return nullptr;
    return std::make_unique<CssBlock>(std::move(parsed->key), ParseCssBlockProperties(declarations, data),
                                      std::move(parsed->ancestors), parsed->hover);
}

CssBlock::PropertyMap CssParser::ParseCssBlockProperties(std::string_view declarations, const CssData& data) const {
    PropertyMap properties;
    // Owns the resolved text that `declarations` then views, so it has to live as long as the
    // loop.
    std::string resolved;
    if (Use() == PageUse::Show &&
        (declarations.find("var(") != declarations.npos || declarations.find("rem") != declarations.npos)) {
        declarations = resolved = ModernValues::Resolve(declarations, data.RootValues());
    }
    while (!declarations.empty()) {
        size_t end = declarations.find_first_of("};");
        // The address of an embedded image contains a ";" that doesn't end the declaration.
        if (end != declarations.npos && declarations.substr(0, end).find("data:image") != declarations.npos) {
            end = declarations.find_first_of("};", end + 1);
        }
        std::string_view declaration = declarations.substr(0, end);
        // Also skips the separator. The last declaration may have none, hence the limit.
        declarations.remove_prefix(std::min(declaration.size() + 1, declarations.size()));
        size_t colon = declaration.find(':');
        if (colon == declaration.npos) continue;
        std::string_view value = Trimmed(declaration.substr(colon + 1));
        if (value.empty()) continue;
        const std::string name = Engine::ToLower(Trimmed(declaration.substr(0, colon)));
        // Addresses can depend on upper and lower case, so they are kept as written. A background
        // may have its address in the middle, so it is kept too and ParseBackgroundProperty lowers
        // the other words. Other values reach AddProperty in lower case, which its comparisons
        // need.
        bool address = Engine::StartsWithIgnoringCase(value, "url") || (Use() == PageUse::Show && name == "background");
        AddProperty(name, address ? std::string(value) : Engine::ToLower(value), properties);
    }
    return properties;
}

// Stores one declaration under the names that the rest of the code reads. A later declaration
// replaces an earlier one, but a value that is refused leaves the earlier one in place. Names
// without a branch of their own are stored unchecked.
void CssParser::AddProperty(std::string_view name, std::string value, PropertyMap& properties) const {
    // The mark is dropped and gives no priority: "red !important" is stored as "red".
    if (value.find("!important") != value.npos) value = Trimmed(Engine::Replace(value, "!important", ""));
    auto set = [&](std::string_view kept) { properties[std::string(name)] = kept; };
    if (name == "width" || name == "height") {
        if (value == "auto" || CssValueParser::IsValidLength(value)) set(value);
        if (value == "0" && name == "height" && Use() == PageUse::Show) set("0px");
    } else if (name == "color") {
        if (valueParser.IsColorValid(value)) set(value);
    } else if (name == "font") {
        ParseFontProperty(value, Use(), properties);
        // ParseFontProperty stores the weight as written, so numbers are mapped afterwards, as the
        // font-weight branch does. The weight is missing if no declaration has set one.
        if (const auto weight = properties.find("font-weight"); Use() == PageUse::Show && weight != properties.end()) {
            weight->second = WeightOf(weight->second);
        }
    } else if (name == "border") {
        // The empty side stands for all four.
        ParseBorderProperty(value, {}, properties);
    } else if (name == "border-left" || name == "border-top" || name == "border-right" || name == "border-bottom") {
        ParseBorderProperty(value, name, properties);
    } else if (name == "margin" || name == "padding" || name == "border-style" || name == "border-width" ||
               name == "border-color") {
        SetSides(name, value, properties);
    } else if (name.starts_with("background-image") || name == "content") {
        set(ParseImageProperty(value));
    } else if (name == "font-family") {
        std::string_view family = ParseFontFamily(value);
        // Empty if the value has just quotes, commas and blanks. An earlier family then stays.
        if (!family.empty()) set(family);
    } else if (name == "text-shadow") {
        ParseTextShadowProperty(value, properties);
    } else if (Use() == PageUse::Show && name == "font-weight") {
        set(WeightOf(value));
    } else if (Use() == PageUse::Show && name == "border-radius") {
        SetCorners(value, properties);
    } else if (Use() == PageUse::Show && name == "background") {
        ParseBackgroundProperty(value, properties);
    } else if (Use() == PageUse::Show && name == "text-decoration") {
        // Drops the colour and style of the line: "underline dotted red" becomes "underline". A
        // value without a known line turns the decoration off.
        const std::string_view line = FirstOf(value, {"underline", "line-through", "overline"});
        set(line.empty() ? "none" : line);
    } else if (Use() == PageUse::Show && name == "list-style") {
        SetUnlessEmpty(
            properties, "list-style-type",
            FirstOf(value, {"none", "disc", "circle", "square", "decimal-leading-zero", "decimal", "lower-alpha",
                            "upper-alpha", "lower-roman", "upper-roman", "lower-latin", "upper-latin", "lower-greek"}));
    } else {
        set(value);
    }
}

// Recognises the parts by their form, so their order doesn't matter, and the first match for a
// part wins. Parts that aren't found are left as they were, except the style under PageUse::Show.
void CssParser::ParseBorderProperty(std::string_view value, std::string_view side, PropertyMap& properties) const {
    std::string_view width, style, color;
    for (std::string_view token : Pieces(value, Blanks)) {
        if (width.empty() && IsBorderWidth(token)) width = token;
        if (style.empty() && IsBorderStyle(token)) style = token;
        if (color.empty() && valueParser.IsColorValid(token)) color = token;
    }
    auto set = [&](std::string_view part, std::string_view found) {
        if (found.empty()) return;
        if (side.empty()) {
            // SetSides puts the side in the middle, so "border-width" is stored as
            // "border-left-width" and so on. The branch below gets the same form by appending
            // "-width" to "border-left".
            SetSides("border" + std::string(part), found, properties);
        } else {
            properties[std::string(side).append(part)] = found;
        }
    };
    // A border without a style isn't drawn in CSS, so "1px red" must also replace a style from an
    // earlier declaration.
    if (style.empty() && Use() == PageUse::Show) style = "none";
    set("-width", width);
    set("-style", style);
    set("-color", color);
}

/// Uses only the colour, the image, its repetition and the names of its position. A gradient is replaced by its first
/// colour, so that the text on it stays readable.
void CssParser::ParseBackgroundProperty(std::string_view value, PropertyMap& properties) const {
    std::string position;
    for (std::string_view token : Pieces(value, Blanks)) {
        const std::string word = Engine::ToLower(token.substr(0, token.find('/')));  // a size may follow the slash
        // Comes first, because an address may contain slashes or words that the later branches
        // would take for something else. It uses the token, whose case is unchanged.
        if (Engine::StartsWithIgnoringCase(token, "url(")) {
            properties["background-image"] = ParseImageProperty(token);
        } else if (token == "none" || token == "transparent") {
            // Sets both, so that a colour or image from an earlier declaration doesn't show
            // through.
            properties["background-color"] = "transparent";
            properties["background-image"] = "none";
        } else if (Engine::FindIgnoringCase(token, "gradient(") != token.npos) {
            const size_t open = token.find('(');
            // Cuts off the name and the last ")". "linear-gradient(to right, red, blue)" is split
            // into "to", "right", "red" and "blue", and the first valid colour is red. A colour
            // such as "rgb(1, 2, 3)" stays in one piece.
            for (std::string_view stop : Pieces(token.substr(open + 1, token.size() - open - 2), " \t\r\n\f\v,")) {
                if (!valueParser.IsColorValid(stop)) continue;
                properties["background-color"] = Engine::ToLower(stop);
                break;
            }
        } else if (word == "no-repeat" || word == "repeat" || word == "repeat-x" || word == "repeat-y") {
            properties["background-repeat"] = word;
        } else if (word == "center" || word == "left" || word == "right" || word == "top" || word == "bottom") {
            // Position words come as separate tokens, so they are joined and stored after the
            // loop: "center top" becomes one value.
            position += (position.empty() ? "" : " ") + word;
        } else if (valueParser.IsColorValid(Engine::ToLower(token))) {
            properties["background-color"] = Engine::ToLower(token);
        }
    }
    if (!position.empty()) properties["background-position"] = position;
}

// Reduces a list to its first family: "'Open Sans', Arial" gives "Open Sans". Returns "inherit"
// for an empty list, but an empty view if it has just quotes, commas and blanks, so callers must
// check for that. Otherwise the result is a view of the argument.
std::string_view CssParser::ParseFontFamily(std::string_view families) {
    constexpr std::string_view Around = " \t\r\n\f\v'\"";
    if (families.empty()) return "inherit";
    size_t begin = families.find_first_not_of(" \t\r\n\f\v'\",");
    if (begin == families.npos) return {};
    return Trimmed(families.substr(begin, families.find(',', begin) - begin), Around);
}

}  // namespace Html
