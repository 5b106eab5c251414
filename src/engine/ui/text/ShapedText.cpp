#include "engine/ui/text/ShapedText.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include "engine/ui/SpriteStore.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// Added to a direction level if the whole paragraph runs from right to left.
constexpr uint8_t ParagraphTurned = 0x80;
/// Limits of the word cache. Longer words aren't cached, and a full cache is cleared.
constexpr uint32_t LongestWord = 40;
constexpr size_t MostWords = 10000;
/// Size at which sprites are drawn to find out their proportions.
constexpr float SampleHeight = 32;

/// Returns true if a letter may run from right to left or change the direction of others.
bool MayTurn(char16_t letter) {
    return (letter >= 0x590 && letter < 0x900) || (letter >= 0xFB1D && letter < 0xFE00) ||
           (letter >= 0xFE70 && letter < 0xFF00) || letter == 0x200F || (letter >= 0x202A && letter <= 0x202E) ||
           (letter >= 0x2066 && letter <= 0x2069) || (letter >= 0xD802 && letter < 0xD83C);
}

/// Returns true if the text is already in display order: it contains joined letter forms, or no letters of
/// right-to-left scripts at all.
bool IsPrepared(const std::u16string& text) {
    bool plain = false;
    for (char16_t letter : text) {
        if (letter >= 0xFB50 && letter < 0xFEFF) return true;
        plain |= letter >= 0x590 && letter < 0x900 && u_charType(letter) == U_OTHER_LETTER;
    }
    return !plain;
}

bool IsCommon(uint32_t script) {
    return script == HB_SCRIPT_COMMON || script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN;
}

/// Signs that decide whether the letter before them is shown as a coloured picture.
constexpr char32_t AsLetter = 0xFE0E, AsPicture = 0xFE0F, Joiner = 0x200D, LightestSkin = 0x1F3FB,
                   DarkestSkin = 0x1F3FF;

/// Returns true if a letter is shown as a coloured picture, which may depend on the one after it.
bool IsPicture(char32_t letter, char32_t next) {
    if (letter < 0x80 && next < 0x80) return false;
    const auto is = [letter](UProperty property) { return u_hasBinaryProperty(UChar32(letter), property); };
    const bool makesPicture = next == AsPicture || next == Joiner || (next >= LightestSkin && next <= DarkestSkin);
    return makesPicture ? is(UCHAR_EMOJI) : next != AsLetter && is(UCHAR_EMOJI_PRESENTATION);
}

bool IsHangul(char16_t letter) {
    return letter >= 0xAC00 && letter < 0xD7A4;
}

/// Returns true for numbers, such as counters and clocks. Their digits get equal widths, so that they don't jitter
/// while they change.
bool IsNumber(std::u16string_view text) {
    bool digits = false;
    for (char16_t letter : text) {
        if (letter > 0x7F || (letter | 0x20) >= 'a') return false;
        digits |= letter >= '0' && letter <= '9';
    }
    return digits;
}

/// Returns true if a change from one format to the other doesn't require shaping the text again.
bool SameShapes(const TextFormat& a, const TextFormat& b) {
    return a.font == b.font && a.style == b.style && (a.letterSpacing == 0) == (b.letterSpacing == 0) &&
           a.upperCase == b.upperCase && a.tags == b.tags && a.rightToLeft == b.rightToLeft &&
           a.asWritten == b.asWritten;
}
}  // namespace

bool ShapedText::Set(std::string_view text, const TextFormat& newFormat) {
    FontStore& current = FontStore::Of(World::Current());
    bool sameText = store == &current && storeVersion == current.Version() && source == text;
    if (sameText && format == newFormat) return false;
    bool sameShapes = sameText && SameShapes(format, newFormat);
    store = &current;
    storeVersion = current.Version();
    source = text;
    format = newFormat;
    markup.Read(source, format, current.Language());
    if (!sameShapes) Shape();
    Resize();
    return true;
}

void ShapedText::FindDirections() {
    levels.clear();
    std::u16string& text = markup.letters;
    bool turned = format.rightToLeft && !format.asWritten;
    if (turned && IsPrepared(text)) {
        levels.assign(text.size(), 1 | ParagraphTurned);
        // Shaping mirrors brackets, but these already look right. Mirroring them here cancels that out.
        for (char16_t& letter : text) letter = char16_t(u_charMirror(letter));
        return;
    }
    if (format.asWritten || (!turned && std::none_of(text.begin(), text.end(), MayTurn))) return;
    // The main direction is that of the player's language, whichever word comes first. A text without any left-to-right
    // letters runs from right to left. Emojis, which take two units each, aren't letters.
    const bool fromRight = store->ReadsFromRight();
    const bool own = fromRight || std::any_of(text.begin(), text.end(), [](char16_t letter) {
                         return !U16_IS_SURROGATE(letter) && u_charDirection(letter) == U_LEFT_TO_RIGHT;
                     });
    const UBiDiLevel direction = turned || fromRight || !own ? UBIDI_RTL : UBIDI_LTR;
    UErrorCode status = U_ZERO_ERROR;
    UBiDi* directions = store->Directions();
    ubidi_setPara(directions, text.data(), int32_t(text.size()), direction, nullptr, &status);
    const UBiDiLevel* found = ubidi_getLevels(directions, &status);
    if (U_FAILURE(status)) return;
    levels.assign(found, found + text.size());
    for (int32_t i = 0; i < ubidi_countParagraphs(directions); ++i) {
        int32_t begin = 0, end = 0;
        UBiDiLevel level = 0;
        ubidi_getParagraphByIndex(directions, i, &begin, &end, &level, &status);
        if (level & 1) {
            for (int32_t j = begin; j < end; ++j) levels[size_t(j)] |= ParagraphTurned;
        }
    }
}

void ShapedText::Shape() {
    FindDirections();
    letters.clear();
    glyphs.clear();
    fonts.clear();
    heights.clear();
    breaksKnown = false;
    isNumber = IsNumber(markup.letters);
    const std::u16string& text = markup.letters;
    hb_unicode_funcs_t* unicode = hb_unicode_funcs_get_default();
    std::optional<Run> run;
    FontChoice own = store->Choose(format.font, markup.parts[0].look.style);
    uint32_t part = 0;
    for (size_t at = 0; at < text.size();) {
        uint32_t begin = uint32_t(at);
        char32_t letter;
        U16_NEXT(text.data(), at, text.size(), letter);
        char32_t following = 0;
        if (at < text.size()) U16_GET(text.data(), 0, at, text.size(), following);
        while (part + 1 < markup.parts.size() && markup.parts[part + 1].begin <= begin) {
            own = store->Choose(format.font, markup.parts[++part].look.style);
        }
        Run next{begin, part, hb_unicode_script(unicode, letter), own, levels.empty() ? uint8_t(0) : levels[begin]};
        if (letter == '\n' || markup.parts[part].sprite >= 0) {
            if (run) ShapeRun(*run, begin);
            run.reset();
            AddLetter(next, begin, uint32_t(glyphs.size()), 0);
            continue;
        }
        next.font = FontFor(letter, following, next, run ? run->font : own);
        bool common = IsCommon(next.script);
        if (run && run->font == next.font && run->level == next.level && run->part == part &&
            (common || run->script == next.script || IsCommon(run->script))) {
            if (!common) run->script = next.script;
            continue;
        }
        if (run) ShapeRun(*run, begin);
        run = next;
    }
    if (run) ShapeRun(*run, uint32_t(text.size()));
}

FontChoice ShapedText::FontFor(char32_t letter, char32_t next, const Run& run, const FontChoice& before) const {
    const FontChoice& own = run.font;
    if (!own.face) return own;
    // Spaces, accents and invisible characters use the font of the letter before them.
    bool hidden = letter > 0x7F && u_hasBinaryProperty(UChar32(letter), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    bool follows = (letter == ' ' && !before.face->File()->hasPictures) || run.script == HB_SCRIPT_INHERITED;
    if (hidden || (follows && before.face->File()->Has(letter))) return before;
    // Signs that are joined to a picture belong to it. Some phones write them without U+FE0F.
    const bool joined = run.begin > 0 && markup.letters[run.begin - 1] == Joiner && before.face->File()->hasPictures;
    if (IsPicture(letter, joined ? AsPicture : next)) {
        if (FontChoice pictures = store->ChoosePictures(letter); pictures.face) return pictures;
    }
    return own.face->File()->Has(letter) ? own : store->ChooseFor(letter, own);
}

void ShapedText::AddLetter(const Run& run, uint32_t begin, uint32_t firstGlyph, uint32_t glyphCount) {
    if (fonts.empty() || fonts.back() != run.font) {
        fonts.push_back(run.font);
        FontFace::Measures font = run.font.face ? run.font.face->GetMeasures() : FontFace::Measures();
        heights.push_back(font.ascent + font.descent);
    }
    Letter letter{};
    letter.begin = begin;
    letter.firstGlyph = firstGlyph;
    letter.glyphCount = uint16_t(glyphCount);
    letter.font = uint16_t(fonts.size() - 1);
    letter.part = run.part;
    char16_t unit = markup.letters[begin];
    letter.kind = markup.parts[run.part].sprite >= 0     ? Letter::Sprite
                  : unit == '\n'                         ? Letter::LineEnd
                  : unit == ' ' || u_isUWhiteSpace(unit) ? Letter::Space
                                                         : Letter::Ink;
    letter.level = run.level & uint8_t(~ParagraphTurned);
    letter.paragraphTurned = run.level & ParagraphTurned;
    letters.push_back(letter);
}

void ShapedText::ShapeRun(const Run& run, uint32_t end) {
    if (!run.font.face || !run.font.face->Shaper()) {
        for (uint32_t i = run.begin; i < end; ++i) AddLetter(run, i, uint32_t(glyphs.size()), 0);
        return;
    }
    if (run.level & 1) return ShapePiece(run, run.begin, end);
    for (uint32_t begin = run.begin; begin < end;) {
        // Searches only this run. There may be as many runs as letters, so searching the whole text each time would be
        // slow.
        const size_t space = std::u16string_view(markup.letters).substr(begin, end - begin).find(u' ');
        const uint32_t wordEnd = space == std::u16string_view::npos ? end : begin + uint32_t(space) + 1;
        ShapeWord(run, begin, wordEnd);
        begin = wordEnd;
    }
}

/// Shapes a word with the help of the cache. Most words of a UI appear repeatedly; numbers don't, so they aren't
/// cached.
void ShapedText::ShapeWord(const Run& run, uint32_t begin, uint32_t end) {
    std::u16string_view word = std::u16string_view(markup.letters).substr(begin, end - begin);
    if (word.size() > LongestWord || isNumber) return ShapePiece(run, begin, end);
    key = {char16_t(run.font.face->Id()), char16_t(run.script), char16_t(run.script >> 16), IsLoose(run)};
    key += word;
    uint32_t first = uint32_t(glyphs.size());
    auto known = store->words.find(key);
    if (known == store->words.end()) {
        ShapePiece(run, begin, end);
        if (store->words.size() >= MostWords) store->words.clear();
        std::vector<Glyph>& kept = store->words[key];
        kept.assign(glyphs.begin() + first, glyphs.end());
        for (Glyph& glyph : kept) glyph.place -= begin;
        return;
    }
    glyphs.insert(glyphs.end(), known->second.begin(), known->second.end());
    for (uint32_t i = first; i < glyphs.size(); ++i) glyphs[i].place += begin;
    AddLetters(run, first);
}

void ShapedText::ShapePiece(const Run& run, uint32_t begin, uint32_t end) {
    const std::u16string& text = markup.letters;
    hb_buffer_t* buffer = store->Buffer();
    hb_buffer_clear_contents(buffer);
    // Passes the surrounding text as context, so that letters join even where the colour changes.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()), begin,
                        int(end - begin));
    hb_buffer_set_direction(buffer, run.level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, IsCommon(run.script) ? HB_SCRIPT_LATIN : hb_script_t(run.script));
    hb_buffer_set_language(buffer, store->ShapingLanguage());
    constexpr unsigned All = HB_FEATURE_GLOBAL_END;
    hb_feature_t features[3];
    unsigned count = 0;
    if (IsLoose(run)) {
        features[count++] = {HB_TAG('l', 'i', 'g', 'a'), 0, 0, All};
        features[count++] = {HB_TAG('c', 'l', 'i', 'g'), 0, 0, All};
    }
    if (isNumber) features[count++] = {HB_TAG('t', 'n', 'u', 'm'), 1, 0, All};
    hb_shape(run.font.face->Shaper(), buffer, features, count);

    unsigned length = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &length);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, nullptr);
    float unit = 1 / run.font.face->UnitsPerSize();
    uint32_t first = uint32_t(glyphs.size());
    for (unsigned i = 0; i < length; ++i) {
        glyphs.push_back({infos[i].codepoint, infos[i].cluster, float(positions[i].x_advance) * unit,
                          float(positions[i].x_offset) * unit, float(positions[i].y_offset) * unit});
    }
    AddLetters(run, first);
}

/// Groups glyphs into letters. Glyphs are in display order, letters in reading order.
void ShapedText::AddLetters(const Run& run, uint32_t first) {
    uint32_t count = uint32_t(glyphs.size()) - first;
    bool turned = run.level & 1;
    auto placeAt = [&](uint32_t i) { return glyphs[first + (turned ? count - 1 - i : i)].place; };
    for (uint32_t done = 0; done < count;) {
        uint32_t from = done, place = placeAt(from);
        while (done < count && placeAt(done) == place) ++done;
        AddLetter(run, place, first + (turned ? count - done : from), done - from);
    }
}

void ShapedText::Resize() {
    measures.clear();
    for (const Markup::Part& part : markup.parts) {
        FontFace* face = store->Choose(format.font, part.look.style).face;
        FontFace::Measures font = face ? face->GetMeasures() : FontFace::Measures();
        float size = part.look.size;
        measures.push_back({font.ascent * size + part.look.rise, font.descent * size - part.look.rise});
    }
    for (Letter& letter : letters) {
        const Markup::Part& part = PartOf(letter);
        const FontChoice& font = FontOf(letter);
        float size = part.look.size;
        letter.width = 0;
        if (letter.kind == Letter::LineEnd) continue;
        if (letter.kind == Letter::Sprite) {
            const LineSprite& sprite = markup.sprites[size_t(part.sprite)];
            const Picture& picture = SpriteStore::Of(World::Current()).Get(sprite.name, SampleHeight).drawn.picture;
            float proportions = picture.height > 0 ? float(picture.width) / float(picture.height) : 1;
            letter.width = size * SpriteHeight * proportions + GapAfter(letter);
            continue;
        }
        if (letter.glyphCount == 0) {
            letter.width = font.face ? 0 : size / 2;
        }
        for (uint32_t i = 0; i < letter.glyphCount; ++i) letter.width += glyphs[letter.firstGlyph + i].advance * size;
        if (letter.width > 0) {
            float spacing = font.listed ? font.listed->Spacing() * size / 100 : 0;
            letter.width = std::max(letter.width + part.look.spacing + spacing, 0.0f);
        }
    }
}

float ShapedText::GapAfter(const Letter& sprite) const {
    constexpr float Gap = 0.14f;
    const bool touches = &sprite != &letters.back() && (&sprite + 1)->kind == Letter::Ink;
    return touches ? Gap * PartOf(sprite).look.size : 0;
}

void ShapedText::FindBreaks() {
    if (breaksKnown) return;
    breaksKnown = true;
    const std::u16string& text = markup.letters;
    UBreakIterator* breaks = store->LineBreaks();
    if (!breaks) {
        for (size_t i = 1; i < letters.size(); ++i) letters[i].mayBreakBefore = letters[i - 1].kind == Letter::Space;
        return;
    }
    UErrorCode status = U_ZERO_ERROR;
    ubrk_setText(breaks, text.data(), int32_t(text.size()), &status);
    size_t letter = 0;
    for (int32_t at = ubrk_next(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) {
        while (letter < letters.size() && letters[letter].begin < uint32_t(at)) ++letter;
        if (letter == letters.size()) break;
        if (letter == 0 || letters[letter].begin != uint32_t(at)) continue;
        // Korean lines break only between words, and pictures stay with adjacent letters.
        char16_t before = text[size_t(at) - 1], after = text[size_t(at)];
        bool together = (IsHangul(before) && IsHangul(after)) || before == SpriteLetter ||
                        (after == SpriteLetter && letters[letter - 1].kind != Letter::Space);
        letters[letter].mayBreakBefore = !together;
    }
}

}  // namespace Engine
