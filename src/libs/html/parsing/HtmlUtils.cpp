#include "libs/html/parsing/HtmlUtils.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "libs/html/parsing/Characters.h"

namespace Html {
namespace {

constexpr size_t LongestName = 6;

/// The names of consecutive characters.
struct NamedCharacters {
    char32_t first;
    std::string_view names;
};

const std::unordered_map<std::string_view, char32_t>& CharactersByName() {
    static constexpr NamedCharacters Runs[] = {
        {0x20, "nbsp"},
        {0x22, "quot"},
        {0x26, "amp apos"},
        {0x3C, "lt"},
        {0x3E, "gt"},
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
        {0x391, "Alpha Beta Gamma Delta"},
        {0x396, "Zeta Eta Theta Iota Kappa Lambda Mu Nu Xi"},
        {0x3A0, "Pi Rho"},
        {0x3A3, "Sigma Tau"},
        {0x3A6, "Phi Chi Psi Omega"},
        {0x3B1, "alpha beta gamma delta"},
        {0x3B6, "zeta eta theta iota kappa lambda mu nu xi"},
        {0x3C0, "pi rho sigmaf sigma tau"},
        {0x3C6, "phi chi psi omega"},
        {0x3D2, "upsih"},
        {0x3D6, "piv"},
        {0x2013, "ndash mdash"},
        {0x2018, "lsquo rsquo sbquo"},
        {0x201C, "ldquo rdquo bdquo"},
        {0x2020, "dagger Dagger bull"},
        {0x2026, "hellip"},
        {0x2030, "permil"},
        {0x2032, "prime Prime"},
        {0x2039, "lsaquo rsaquo"},
        {0x203E, "oline"},
        {0x20AC, "euro"},
        {0x2122, "trade"},
        {0x2190, "larr uarr rarr darr harr"},
        {0x21B5, "crarr"},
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
        {0x2660, "spades"},
        {0x2663, "clubs"},
        {0x2665, "hearts diams"}};
    static const auto characters = [] {
        std::unordered_map<std::string_view, char32_t> result;
        for (auto [code, names] : Runs) {
            while (!names.empty()) {
                size_t end = std::min(names.find(' '), names.size());
                result.emplace(names.substr(0, end), code++);
                names.remove_prefix(std::min(end + 1, names.size()));
            }
        }
        return result;
    }();
    return characters;
}

/// Takes the digits of a number; characters that don't exist give none.
std::optional<char32_t> TakeCode(std::string_view& text) {
    bool hexadecimal = text.size() > 1 && (text[0] == 'x' || text[0] == 'X');
    std::string_view digits = hexadecimal ? "0123456789abcdefABCDEF" : "0123456789";
    text.remove_prefix(hexadecimal);
    char32_t code = 0;
    while (!text.empty()) {
        size_t digit = digits.find(text[0]);
        if (digit == digits.npos) break;
        if (digit > 15) digit -= 6;
        code = std::min<char32_t>(code * (hexadecimal ? 16 : 10) + char32_t(digit), 0x110000);
        text.remove_prefix(1);
    }
    if (code == 0 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return std::nullopt;
    return code;
}

/// Takes a reference, whose "&" comes first, and writes what it stands for.
void DecodeReference(std::string_view& text, std::string& result) {
    if (text.starts_with("&#")) {
        text.remove_prefix(2);
        if (auto code = TakeCode(text)) AppendCharacter(result, *code);
        if (text.starts_with(';')) text.remove_prefix(1);
        return;
    }
    std::string_view name = text.substr(1, LongestName + 1);
    size_t end = name.find(';');
    auto found = end == name.npos ? CharactersByName().end() : CharactersByName().find(name.substr(0, end));
    if (found == CharactersByName().end()) {
        result += '&';
        text.remove_prefix(1);
    } else {
        AppendCharacter(result, found->second);
        text.remove_prefix(end + 2);
    }
}

}  // namespace

bool HtmlUtils::IsSingleTag(std::string_view name) {
    constexpr std::string_view Names[] = {"area", "base",  "basefont", "br",   "col",  "frame", "hr",
                                          "img",  "input", "isindex",  "link", "meta", "param"};
    return std::find(std::begin(Names), std::end(Names), name) != std::end(Names);
}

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
