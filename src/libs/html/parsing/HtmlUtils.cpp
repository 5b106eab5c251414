/*
 * Turns character references in HTML text into characters, writes text back as HTML, and tells
 * which elements have no content. DecodeHtml copies plain text up to the next "&" and lets
 * DecodeReference take one reference from the front. That uses TakeCode for numbers and the table
 * of CharactersByName for names. DecodeReference and TakeCode shrink the view they are given, so
 * the view itself is the reading position.
 */
#include "libs/html/parsing/HtmlUtils.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "libs/html/parsing/Characters.h"

namespace Html {
namespace {

// No name in the table is longer. DecodeReference reads one character more, so that a longer word
// can't match by its beginning.
constexpr size_t LongestName = 8;

/// Names of consecutive characters, starting with `first`.
struct NamedCharacters {
    char32_t first;
    // Separated by exactly one space. A second space would count as an empty name and shift the
    // codes of the names after it.
    std::string_view names;
};

// Expands the runs to a map from name to character. Case matters: "Agrave" and "agrave" are
// different characters.
const std::unordered_map<std::string_view, char32_t>& CharactersByName() {
    static constexpr NamedCharacters Runs[] = {
        {0x20, "nbsp"},
        {0x21, "excl quot num dollar percnt amp apos lpar rpar ast plus comma"},
        {0x2E, "period sol"},
        {0x3A, "colon semi lt equals gt quest commat"},
        {0x5B, "lsqb bsol rsqb Hat lowbar grave"},
        {0x7B, "lbrace vert rbrace"},
        {0xA1,
         "iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr deg "
         "plusmn sup2 sup3 acute micro para middot cedil sup1 ordm raquo frac14 frac12 frac34 "
         "iquest Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave Eacute Ecirc Euml "
         "Igrave Iacute Icirc Iuml ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash "
         "Ugrave Uacute Ucirc Uuml Yacute THORN szlig agrave aacute acirc atilde auml aring "
         "aelig ccedil egrave eacute ecirc euml igrave iacute icirc iuml eth ntilde ograve "
         "oacute ocirc otilde ouml divide oslash ugrave uacute ucirc uuml yacute thorn yuml"},
        {0x152, "OElig oelig"},
        {0x160, "Scaron scaron"},
        {0x178, "Yuml"},
        {0x192, "fnof"},
        {0x2C6, "circ"},
        {0x2DC, "tilde"},
        {0x391, "Alpha Beta Gamma Delta Epsilon Zeta Eta Theta Iota Kappa Lambda Mu Nu Xi Omicron Pi Rho"},
        {0x3A3, "Sigma Tau Upsilon Phi Chi Psi Omega"},
        {0x3B1,
         "alpha beta gamma delta epsilon zeta eta theta iota kappa lambda mu nu xi omicron pi rho "
         "sigmaf sigma tau upsilon phi chi psi omega"},
        {0x3D1, "thetasym upsih"},
        {0x3D6, "piv"},
        {0x2002, "ensp emsp"},
        {0x2007, "numsp puncsp thinsp hairsp"},
        {0x200C, "zwnj zwj lrm rlm hyphen"},
        {0x2013, "ndash mdash"},
        {0x2018, "lsquo rsquo sbquo"},
        {0x201C, "ldquo rdquo bdquo"},
        {0x2020, "dagger Dagger bull"},
        {0x2026, "hellip"},
        {0x2030, "permil"},
        {0x2032, "prime Prime"},
        {0x2039, "lsaquo rsaquo"},
        {0x203E, "oline"},
        {0x2044, "frasl"},
        {0x20AC, "euro"},
        {0x2111, "image"},
        {0x2118, "weierp"},
        {0x211C, "real"},
        {0x2122, "trade"},
        {0x2135, "alefsym"},
        {0x2190, "larr uarr rarr darr harr"},
        {0x21B5, "crarr"},
        {0x21D0, "lArr uArr rArr dArr hArr"},
        {0x2200, "forall"},
        {0x2202, "part exist"},
        {0x2205, "empty"},
        {0x2207, "nabla isin notin"},
        {0x220B, "ni"},
        {0x220F, "prod"},
        {0x2211, "sum minus"},
        {0x2217, "lowast"},
        {0x221A, "radic"},
        {0x221D, "prop infin"},
        {0x2220, "ang"},
        {0x2227, "and or cap cup int"},
        {0x2234, "there4"},
        {0x223C, "sim"},
        {0x2245, "cong"},
        {0x2248, "asymp"},
        {0x2260, "ne equiv"},
        {0x2264, "le ge"},
        {0x2282, "sub sup nsub"},
        {0x2286, "sube supe"},
        {0x2295, "oplus"},
        {0x2297, "otimes"},
        {0x22A5, "perp"},
        {0x22C5, "sdot"},
        {0x2308, "lceil rceil lfloor rfloor"},
        {0x25CA, "loz"},
        {0x2605, "starf star"},
        {0x2660, "spades"},
        {0x2663, "clubs"},
        {0x2665, "hearts diams"},
        {0x2713, "check"},
        {0x2717, "cross"},
        {0x27E8, "lang rang"}};
    // Built once, at the first call. The keys are views of the string literals in Runs, which live
    // as long as the program.
    static const auto characters = [] {
        std::unordered_map<std::string_view, char32_t> result;
        for (auto [code, names] : Runs) {
            while (!names.empty()) {
                size_t end = std::min(names.find(' '), names.size());
                // Each name takes the next code: "OElig oelig" starting at 0x152 gives 0x152 and
                // 0x153. A name added in the middle of a run therefore moves all later ones.
                result.emplace(names.substr(0, end), code++);
                names.remove_prefix(std::min(end + 1, names.size()));
            }
        }
        return result;
    }();
    return characters;
}

/// Parses the digits of a numeric character reference and removes them from the text. Null if the character doesn't
/// exist.
std::optional<char32_t> TakeCode(std::string_view& text) {
    // An "x" at the very end of the text doesn't count as a prefix and stays in the text.
    bool hexadecimal = text.size() > 1 && (text[0] == 'x' || text[0] == 'X');
    std::string_view digits = hexadecimal ? "0123456789abcdefABCDEF" : "0123456789";
    text.remove_prefix(hexadecimal);
    char32_t code = 0;
    while (!text.empty()) {
        size_t digit = digits.find(text[0]);
        if (digit == digits.npos) break;
        // The capitals are at positions 16 to 21 of `digits`, so this maps "A" to 10 and "F" to
        // 15, like the small letters.
        if (digit > 15) digit -= 6;
        // "x41" gives 4, then 4 * 16 + 1 = 65. The limit is one above the last valid character:
        // longer numbers stay there instead of overflowing to a valid code, and are refused below.
        code = std::min<char32_t>(code * (hexadecimal ? 16 : 10) + char32_t(digit), 0x110000);
        text.remove_prefix(1);
    }
    // Zero also means that there were no digits. 0xD800 to 0xDFFF are surrogates, which aren't
    // characters.
    if (code == 0 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return std::nullopt;
    return code;
}

bool IsLetterOrDigit(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
}

/// Decodes the reference at the beginning of the text and removes it.
void DecodeReference(std::string_view& text, std::string& result) {
    if (text.starts_with("&#")) {
        text.remove_prefix(2);
        // A number without a character adds nothing, but its digits are gone from the text
        // already. The semicolon is optional for numbers.
        if (auto code = TakeCode(text)) AppendCharacter(result, *code);
        if (text.starts_with(';')) text.remove_prefix(1);
        return;
    }
    // The text must start with "&", which is skipped here. The name ends at the first character
    // that isn't a letter or digit, so "&copy 5" gives "copy", but "&copy5" gives "copy5", which
    // is unknown.
    std::string_view name = text.substr(1, LongestName + 1);
    name = name.substr(0, std::ranges::find_if_not(name, IsLetterOrDigit) - name.begin());
    const std::string_view rest = text.substr(1 + name.size());
    const auto found = CharactersByName().find(name);
    // The oldest names are valid without a semicolon, except in addresses such as "?a=1&copy=2".
    constexpr char32_t LastOfOldest = 0xFF;
    const bool isWhole = rest.starts_with(';');
    // Without a semicolon, "&eacute" is decoded, but "&euro" isn't, because 0x20AC is above the
    // limit. If the reference isn't valid, only the "&" is consumed and DecodeHtml copies the rest
    // as plain text. At least one character is removed in each case, which lets the loop there
    // end.
    if (found == CharactersByName().end() ||
        (!isWhole && (found->second > LastOfOldest || rest.starts_with('=') || name.size() > LongestName))) {
        result += '&';
        text.remove_prefix(1);
    } else {
        AppendCharacter(result, found->second);
        // Removes the name, and the semicolon if there is one.
        text = rest.substr(isWhole);
    }
}

}  // namespace

// HtmlParser doesn't make these elements the current box and ignores their end tags, so what
// follows them becomes a sibling instead of a child.
bool HtmlUtils::IsSingleTag(std::string_view name) {
    constexpr std::string_view Names[] = {"area", "base",  "basefont", "br",   "col",  "frame", "hr",
                                          "img",  "input", "isindex",  "link", "meta", "param"};
    return std::find(std::begin(Names), std::end(Names), name) != std::end(Names);
}

// Decodes in a single pass. Decoded characters go to the result and aren't read again, so
// "&amp;lt;" becomes "&lt;" and not "<".
std::string HtmlUtils::DecodeHtml(std::string_view text) {
    std::string result;
    while (true) {
        size_t begin = std::min(text.find('&'), text.size());
        result += text.substr(0, begin);
        text.remove_prefix(begin);
        if (text.empty()) return result;
        DecodeReference(text, result);
    }
}

// Single quotes stay as they are, so an attribute value written with this must be in double
// quotes. Going byte by byte doesn't harm UTF-8, because the bytes of longer characters never
// equal these four.
std::string HtmlUtils::EncodeHtml(std::string_view text) {
    std::string result;
    for (char c : text) {
        switch (c) {
            case '&':
                result += "&amp;";
                break;
            case '"':
                result += "&quot;";
                break;
            case '<':
                result += "&lt;";
                break;
            case '>':
                result += "&gt;";
                break;
            default:
                result += c;
        }
    }
    return result;
}

}  // namespace Html
