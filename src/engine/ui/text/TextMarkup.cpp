/*
 * Turns a text with tags into UTF-16 units, parts that share a look, and sprites. Read walks
 * through the bytes; ParseTag checks what stands between angle brackets, and Obey applies a valid
 * tag, while anything else is read as letters. Open tags stay in a list, because closing one
 * rebuilds the look from the format and the tags that remain. `places` records the byte each unit
 * came from, which lets TextLines convert between carets and offsets.
 */
#include "engine/ui/text/TextMarkup.h"

#include <array>
#include <charconv>

#include <unicode/ustring.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include "engine/base/Format.h"
#include "engine/ui/Style.h"

namespace Engine {

struct MarkupTag {
    // The order matters: ParseTag treats the kinds from Size to Rise as those that take a length.
    enum Kind : uint8_t {
        Bold,
        Italic,
        Underline,
        Strikethrough,
        Color,
        Alpha,
        Size,
        Spacing,
        LineHeight,
        Rise,
        Sprite,
        Break
    };
    enum Unit : uint8_t { Units, Share, Em };

    Kind kind;
    bool closes = false;
    Unit unit = Units;
    float value = 0;
    std::optional<Engine::Color> color;
    LineSprite sprite;

    // For a size of 30, 80% gives 24 and 0.3em gives 9. Plain units ignore the size.
    float In(float size) const { return unit == Units ? value : value * size; }
};

namespace {

constexpr std::pair<std::string_view, MarkupTag::Kind> Names[] = {
    {"b", MarkupTag::Bold},          {"i", MarkupTag::Italic},       {"u", MarkupTag::Underline},
    {"s", MarkupTag::Strikethrough}, {"color", MarkupTag::Color},    {"alpha", MarkupTag::Alpha},
    {"size", MarkupTag::Size},       {"cspace", MarkupTag::Spacing}, {"line-height", MarkupTag::LineHeight},
    {"voffset", MarkupTag::Rise},    {"sprite", MarkupTag::Sprite},  {"br", MarkupTag::Break}};
// Limits the search for ">", in bytes from the "<". Without it, a long text full of "<" would be
// scanned to its end again and again.
constexpr size_t LongestTag = 160;
/// Limit for lengths in tags. Larger values are mistakes or malicious.
constexpr float LargestLength = 2000;

std::optional<uint32_t> ParseHex(std::string_view text) {
    uint32_t bits = 0;
    if (!text.starts_with('#')) return std::nullopt;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // All characters must be digits. A lone "#" or a number beyond 32 bits gives nothing.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(bits) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view text) {
    if (auto bits = ParseHex(text)) {
        uint32_t b = *bits;
        // The lengths include the "#": six digits, eight with alpha at the end, or three.
        if (text.size() == 7) return Color::Rgb(b);
        if (text.size() == 9) return Color::Rgb(b >> 8, float(b & 255) / 255);
        // Doubles each digit, so #F80 becomes #FF8800.
        if (text.size() == 4) return Color::Rgb((b >> 8 & 15) * 0x110000 | (b >> 4 & 15) * 0x1100 | (b & 15) * 0x11);
        return std::nullopt;
    }
    const Color* named = Style::Current().colors.Find(text);
    return named ? std::optional(*named) : std::nullopt;
}

/// Parses a length, such as "30", "30px", "80%" or "0.3em".
bool ParseLength(std::string_view text, MarkupTag& tag) {
    if (text.ends_with("px")) {
        text.remove_suffix(2);
    } else if (text.ends_with("em")) {
        text.remove_suffix(2);
        tag.unit = MarkupTag::Em;
    } else if (text.ends_with('%')) {
        text.remove_suffix(1);
        tag.unit = MarkupTag::Share;
    }
    std::optional<double> number = ParseNumber(text);
    if (!number) return false;
    // The limit applies before the percent sign does, so a share can reach 20 times the size.
    tag.value = Clamp(float(*number), -LargestLength, LargestLength) * (tag.unit == MarkupTag::Share ? 0.01f : 1);
    return true;
}

/// Removes the next attribute, name=value or name="value", from the text and returns its name and value.
std::pair<std::string_view, std::string_view> TakeAttribute(std::string_view& text) {
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
    size_t nameEnd = std::min(text.find_first_of(" ="), text.size());
    std::string_view name = text.substr(0, nameEnd), value;
    // Each call shortens a text that isn't empty, even if the name is missing, because at least
    // the "=" goes. ParseSprite's loop relies on this to end.
    text.remove_prefix(nameEnd);
    if (!text.starts_with('=')) return {name, value};
    text.remove_prefix(1);
    bool quoted = text.starts_with('"');
    if (quoted) text.remove_prefix(1);
    size_t valueEnd = std::min(text.find(quoted ? '"' : ' '), text.size());
    value = text.substr(0, valueEnd);
    // Also skips the closing quote. If that is missing, the value extends to the end of the text.
    text.remove_prefix(std::min(valueEnd + quoted, text.size()));
    return {name, value};
}

// Attributes can come in any order, and unknown ones are ignored, but without a name the tag is
// invalid and appears as text.
bool ParseSprite(std::string_view attributes, MarkupTag& tag) {
    bool named = false;
    while (!attributes.empty()) {
        auto [name, value] = TakeAttribute(attributes);
        if (name == "name") {
            tag.sprite.name = value;
            named = true;
        } else if (name == "tint") {
            tag.sprite.tinted = value == "1";
        } else if (name == "color") {
            tag.sprite.color = ParseColor(value);
        }
    }
    return named;
}

/// Parses the text between two angle brackets. Empty if it isn't a valid tag.
std::optional<MarkupTag> ParseTag(std::string_view text) {
    MarkupTag tag{};
    tag.closes = text.starts_with('/');
    if (tag.closes) text.remove_prefix(1);
    std::string_view rest = text;
    // TakeAttribute skips leading spaces, so without this check "a < b > c" would switch to bold.
    if (text.starts_with(' ')) return std::nullopt;
    auto [name, value] = TakeAttribute(rest);
    auto known =
        std::find_if(std::begin(Names), std::end(Names), [&, name = name](auto& entry) { return entry.first == name; });
    if (known == std::end(Names)) return std::nullopt;
    tag.kind = known->second;
    bool valid = true;
    if (tag.closes) {
        // A closing tag consists of its name alone; "</b >" stays text.
        valid = rest.empty() && value.empty();
    } else if (tag.kind == MarkupTag::Sprite) {
        valid = ParseSprite(rest, tag);
    } else if (tag.kind == MarkupTag::Color) {
        tag.color = ParseColor(value);
        valid = tag.color.has_value();
    } else if (tag.kind == MarkupTag::Alpha) {
        auto bits = ParseHex(value);
        // Exactly two digits: #80 gives 128/255, about 0.5.
        valid = bits && value.size() == 3;
        tag.value = float(bits.value_or(0)) / 255;
    } else if (tag.kind >= MarkupTag::Size && tag.kind <= MarkupTag::Rise) {
        valid = ParseLength(value, tag);
    } else {
        valid = value.empty();
    }
    return valid ? std::optional(std::move(tag)) : std::nullopt;
}

void Apply(const MarkupTag& tag, LetterLook& look) {
    switch (tag.kind) {
        case MarkupTag::Bold:
            look.style = look.style | FontStyle::Bold;
            break;
        case MarkupTag::Italic:
            look.style = look.style | FontStyle::Italic;
            break;
        case MarkupTag::Underline:
            look.style = look.style | FontStyle::Underline;
            break;
        case MarkupTag::Strikethrough:
            look.style = look.style | FontStyle::Strikethrough;
            break;
        case MarkupTag::Color:
            look.color = tag.color;
            // A colour resets the alpha, so an alpha tag only has an effect inside or after the
            // colour tag, not before it.
            look.alpha = 1;
            break;
        case MarkupTag::Alpha:
            look.alpha = tag.value;
            break;
        case MarkupTag::Size:
            // Relative sizes build on the current one: 80% inside 50% turns 30 into 15 and then
            // 12. Negative results become 0.
            look.size = std::max(tag.In(look.size), 0.0f);
            break;
        case MarkupTag::Spacing:
            look.spacing = tag.In(look.size);
            break;
        case MarkupTag::LineHeight:
            look.lineShare = tag.unit == MarkupTag::Share ? tag.value : 1;
            // Share and units exclude each other. 0 units tells TextLines to use the share.
            look.lineUnits = tag.unit == MarkupTag::Share ? 0 : tag.In(look.size);
            break;
        case MarkupTag::Rise:
            look.rise = tag.In(look.size);
            break;
        case MarkupTag::Sprite:
        // Obey inserts these as letters and doesn't add them to the open tags.
        case MarkupTag::Break:
            break;
    }
}

LetterLook PlainLook(const TextFormat& format) {
    LetterLook look;
    look.size = format.size;
    look.style = format.style;
    // Converts from hundredths of the font size: 5 at size 28 is 1.4 units.
    look.spacing = format.letterSpacing * format.size / 100;
    return look;
}
}  // namespace

Markup::Markup() = default;
Markup::~Markup() = default;

void Markup::BeginPart(int sprite) {
    uint32_t begin = uint32_t(letters.size());
    // Replaces a part that got no letters, so a row of tags leaves a single part and no two parts
    // begin at the same letter.
    if (!parts.empty() && parts.back().begin == begin) parts.pop_back();
    parts.push_back({begin, look, sprite});
}

void Markup::Obey(const MarkupTag& tag, const TextFormat& format, size_t place) {
    if (tag.kind == MarkupTag::Break || tag.kind == MarkupTag::Sprite) {
        if (tag.closes || (tag.kind == MarkupTag::Sprite && tag.sprite.name.empty())) return;
        if (tag.kind == MarkupTag::Sprite) {
            // The index must be taken before the sprite is added. The BeginPart at the end then
            // closes this part, which leaves the sprite alone in it.
            BeginPart(int(sprites.size()));
            sprites.push_back(tag.sprite);
        }
        letters.push_back(tag.kind == MarkupTag::Sprite ? SpriteLetter : u'\n');
        places.push_back(uint32_t(place));
    } else if (!tag.closes) {
        open.push_back(tag);
        Apply(tag, look);
    } else {
        // Searches backwards, so that the innermost open tag of this kind is closed.
        auto opened = std::find_if(open.rbegin(), open.rend(), [&](auto& other) { return other.kind == tag.kind; });
        if (opened == open.rend()) return;
        // base() points one element further than its reverse iterator, so next() is needed to
        // erase the tag that was found.
        open.erase(std::next(opened).base());
        look = PlainLook(format);
        // Tags may overlap: after <b><i></b>, italic still applies. Undoing only the closed tag
        // wouldn't work, because the others may build on its size.
        for (const MarkupTag& other : open) Apply(other, look);
    }
    BeginPart();
}

void Markup::Read(std::string_view source, const TextFormat& format, const std::string& language) {
    letters.clear();
    places.clear();
    parts.clear();
    sprites.clear();
    open.clear();
    look = PlainLook(format);
    // Gives even an empty text one part, which line heights are read from.
    BeginPart();
    size_t at = 0;
    while (at < source.size()) {
        size_t place = at;
        if (source[at] == '<' && format.tags) {
            size_t end = source.substr(0, at + LongestTag).find('>', at);
            auto tag = end == source.npos ? std::nullopt : ParseTag(source.substr(at + 1, end - at - 1));
            if (tag) {
                at = end + 1;
                Obey(*tag, format, place);
                continue;
            }
        }
        UChar32 letter;
        // Advances `at` past the letter. Invalid bytes become U+FFFD, so broken input still moves
        // the loop forward.
        U8_NEXT_OR_FFFD(source.data(), at, source.size(), letter);
        if (letter == '\r') {
            // Of a CR LF pair only the LF counts; a single CR becomes a newline.
            if (at < source.size() && source[at] == '\n') continue;
            letter = '\n';
        }
        if (letter == '\t') letter = ' ';
        // Drops the other control characters, which leaves their bytes without an entry in
        // `places`.
        if (letter < ' ' && letter != '\n') continue;
        std::array<char16_t, 4> units{};
        int count = 0;
        U16_APPEND_UNSAFE(units.data(), count, letter);
        if (format.upperCase) {
            UErrorCode status = U_ZERO_ERROR;
            std::array<char16_t, 4> upper{};
            // The language matters, for example for the Turkish i. A letter can grow, such as "ß"
            // to "SS"; if the conversion fails, it stays as it was.
            int length = u_strToUpper(upper.data(), 4, units.data(), count, language.c_str(), &status);
            if (U_SUCCESS(status)) units = upper, count = length;
        }
        letters.append(units.data(), size_t(count));
        // All units of a letter point to its first byte, so an offset taken from them doesn't
        // split a UTF-8 sequence.
        places.insert(places.end(), size_t(count), uint32_t(place));
    }
    // The extra entry makes `places` one longer than `letters` and stands for the caret behind the
    // text.
    places.push_back(uint32_t(source.size()));
}

}  // namespace Engine
