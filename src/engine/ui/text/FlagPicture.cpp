/*
 * Gets flags out of the installed fonts that consist of coloured pictures. The country code
 * becomes two regional letters, which text shaping joins into one glyph if the font has that flag.
 * The glyph's picture is then cut to its visible part, widened to 3:2 and scaled. Fonts are tried
 * in order until one gives a visible flag.
 */
#include "engine/ui/text/FlagPicture.h"

#include <algorithm>

#include <hb.h>

#include "engine/ui/text/FontFace.h"
#include "engine/ui/text/ScalePicture.h"

namespace Engine {
namespace {

/// Returns the two letters with which texts show a flag. Empty if the name isn't that of a country's flag.
std::u32string LettersOf(std::string_view name) {
    constexpr std::string_view Folder = "Flags/";
    constexpr char32_t RegionalA = 0x1F1E6;
    if (!name.starts_with(Folder) || name.size() != Folder.size() + 2) return {};
    std::u32string letters;
    for (const char letter : name.substr(Folder.size())) {
        if (letter < 'A' || letter > 'Z') return {};
        // "Flags/FR" gives 0x1F1E6 + 5 and 0x1F1E6 + 17.
        letters.push_back(RegionalA + char32_t(letter - 'A'));
    }
    return letters;
}

/// Returns the picture into which a font joins the letters. Empty if the font has none.
Picture Join(const std::u32string& letters, FontFace& face) {
    if (!face.Shaper()) return {};
    const std::shared_ptr<hb_buffer_t> buffer(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_add_utf32(buffer.get(), reinterpret_cast<const uint32_t*>(letters.data()), int(letters.size()), 0, -1);
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(face.Shaper(), buffer.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer.get(), &count);
    // After shaping, `codepoint` holds a glyph index, not a letter. Two glyphs mean that the font
    // has both letters but no flag for the pair.
    return count == 1 ? face.OriginalPicture(glyphs->codepoint) : Picture();
}

/// Returns the part of the picture that isn't transparent.
Rect VisiblePart(const Picture& picture) {
    constexpr uint32_t Opaque = 0x80;
    int left = picture.width, right = 0, bottom = picture.height, top = 0;
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (picture.At(x, y) >> 24 < Opaque) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            bottom = std::min(bottom, y), top = std::max(top, y + 1);
        }
    }
    // `right` and `top` lie one past the last visible pixel. Without such a pixel, width and
    // height are zero or negative, which the caller checks.
    return {float(left), float(bottom), float(right - left), float(top - bottom)};
}

}  // namespace

std::optional<Picture> FlagPicture(std::string_view name, int height) {
    const std::u32string letters = LettersOf(name);
    if (letters.empty()) return {};
    for (auto& file : InstalledFonts()) {
        if (!file->hasPictures || !file->Has(letters[0]) || !file->Has(letters[1])) continue;
        // The font gets a FreeType library of its own, so that calls on different threads share
        // none.
        FontFace face(file, 0, FontFace::OpenLibrary());
        const Picture flag = Join(letters, face);
        const Rect part = VisiblePart(flag);
        if (part.width <= 0 || part.height <= 0) continue;
        // Only the side that is too short grows: a part of 120 x 90 becomes 135 x 90, centred on
        // the flag.
        const Vector2 size{std::max(part.width, part.height * 1.5f), std::max(part.height, part.width / 1.5f)};
        const Vector2 corner = part.Center() - size / 2;
        return ScalePicture(flag, {corner.x, corner.y, size.x, size.y}, height * 3 / 2, height);
    }
    return {};
}

}  // namespace Engine
