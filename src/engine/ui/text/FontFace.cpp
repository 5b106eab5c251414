/*
 * Opens a font file at its first use, with HarfBuzz for shaping and FreeType for drawing. Draw
 * takes one of two ways: shapes are loaded as outlines, styled and rendered to white pixels with
 * coverage, while coloured pictures go through OriginalPicture and are scaled by DrawScaled.
 * FreeType loads each glyph into one slot of the face, which the next load overwrites, so results
 * are copied out before that. If the file can't be used, `face` and `shaper` stay null and the
 * methods return empty results or defaults.
 */
#include "engine/ui/text/FontFace.h"

#include <cmath>

#include <hb.h>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include "engine/base/Log.h"
#include "engine/ui/text/ScalePicture.h"

namespace Engine {
namespace {

// Fraction of the font size: at 30 pixels, letters are thickened by one pixel.
constexpr float BolderBy = 1 / 30.0f;
/// Limits for fonts that claim twice the height that their letters need.
constexpr float MostAscent = 1.1f, MostDescent = 0.4f;
// In 16.16 fixed point, 0x3333 is about 0.2. A point 10 pixels above the baseline moves 2 pixels
// to the right, and the baseline stays in place.
constexpr FT_Matrix Slant{0x10000, 0x3333, 0, 0x10000};

// FreeType counts in 64ths of a pixel: 1.5 pixels are 96 units.
FT_Pos ToUnits(float pixels) {
    return FT_Pos(std::lround(pixels * 64));
}

/// Replaces a letter with its outline, filled inside.
FT_Error Widen(FT_Library library, FT_Glyph& glyph, float width) {
    FT_Stroker stroker;
    if (FT_Error error = FT_Stroker_New(library, &stroker)) return error;
    FT_Stroker_Set(stroker, ToUnits(width), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes only the outer border. On success the old glyph is freed and replaced; on failure it
    // stays, so the caller has one glyph to free either way.
    FT_Error error = FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
    return error;
}

LetterPicture Copy(const FT_BitmapGlyph glyph) {
    const FT_Bitmap& bitmap = glyph->bitmap;
    LetterPicture picture;
    if (bitmap.width == 0 || bitmap.rows == 0) return picture;
    int width = int(bitmap.width), height = int(bitmap.rows);
    // The rim moves the corner by one pixel. A bitmap of 8 x 10 with left 1 and top 10 becomes 10
    // x 12 with left 0 and bottom -1.
    picture.left = glyph->left - 1;
    picture.bottom = glyph->top - height - 1;
    picture.width = width + 2;
    picture.height = height + 2;
    picture.rows.assign(size_t(picture.width) * size_t(picture.height), 0x00FFFFFF);
    for (int y = 0; y < height; ++y) {
        // FreeType's rows start at the top, so they are read from the last one. `pitch` is the
        // distance between rows in bytes and can exceed the width.
        const uint8_t* in = bitmap.buffer + ptrdiff_t(height - 1 - y) * bitmap.pitch;
        uint32_t* out = &picture.rows[size_t(y + 1) * size_t(picture.width) + 1];
        for (int x = 0; x < width; ++x) out[x] |= uint32_t(in[x]) << 24;
    }
    return picture;
}
}  // namespace

std::shared_ptr<FT_LibraryRec_> FontFace::OpenLibrary() {
    FT_Library library = nullptr;
    if (FT_Init_FreeType(&library) != 0) throw std::runtime_error("FreeType doesn't start");
    return {library, FT_Done_FreeType};
}

// The base class is initialized first and reads `file` before it is moved. `library` is declared
// before `face` and therefore outlives it, as FT_Done_Face needs.
FontFace::FontFace(std::shared_ptr<const FontFile> file, int id, std::shared_ptr<FT_LibraryRec_> library)
    : Font(file->name, file->path), file(std::move(file)), id(id), library(std::move(library)) {}

void FontFace::Open() {
    if (opened) return;
    // Set before anything can fail, so that a damaged file is read and logged only once.
    opened = true;
    FT_Face raw = nullptr;
    if (FT_New_Face(library.get(), Path().c_str(), 0, &raw) == 0) face.reset(raw, FT_Done_Face);
    // HarfBuzz returns empty objects instead of null if it can't read the file. The glyph count of
    // 0 below reveals that.
    std::shared_ptr<hb_blob_t> blob(hb_blob_create_from_file(Path().c_str()), hb_blob_destroy);
    std::shared_ptr<hb_face_t> shapes(hb_face_create(blob.get(), 0), hb_face_destroy);
    // Pictures exist only in fixed sizes, one of which must be selected before a glyph can be
    // loaded.
    const bool isUsable = face && (file->hasPictures ? FT_Select_Size(face.get(), 0) == 0 : FT_IS_SCALABLE(face));
    if (!isUsable || hb_face_get_glyph_count(shapes.get()) == 0) {
        face = nullptr;
        Log(LogLevel::Warning, "No font can be read from " + Path().string());
        return;
    }
    shaper.reset(hb_font_create(shapes.get()), hb_font_destroy);
    if (file->hasPictures) return;  // FreeType knows no measures of such fonts
    float unit = 1 / float(face->units_per_EM);
    measures.ascent = std::min(float(face->ascender) * unit, MostAscent);
    // FreeType gives depths below the baseline as negative numbers: -250 of 1000 units becomes
    // 0.25.
    measures.descent = std::min(-float(face->descender) * unit, MostDescent);
    measures.underline = float(face->underline_position) * unit;
    measures.stroke = float(face->underline_thickness) * unit;
    auto more = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face.get(), FT_SFNT_OS2));
    // The table has this field only from version 2 on. Otherwise the default height stays.
    if (more && more->version >= 2 && more->sCapHeight > 0) measures.capHeight = float(more->sCapHeight) * unit;
}

const FontFace::Measures& FontFace::GetMeasures() {
    Open();
    return measures;
}

hb_font_t* FontFace::Shaper() {
    Open();
    return shaper.get();
}

float FontFace::UnitsPerSize() {
    Open();
    // A damaged font gives 1, so that callers can still divide by the result.
    return shaper ? float(hb_face_get_upem(hb_font_get_face(shaper.get()))) : 1;
}

LetterPicture FontFace::Draw(uint32_t letter, const LetterSize& size) {
    Open();
    if (!face) return {};
    if (file->hasPictures) return DrawScaled(letter, size.pixels);
    // Light hinting aligns edges vertically to whole pixels but doesn't change widths.
    FT_Int32 flags = FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT;
    // At 72 dpi a point is a pixel, so the size can be passed in pixels.
    if (FT_Set_Char_Size(face.get(), 0, ToUnits(size.pixels), 72, 72) != 0) return {};
    if (FT_Load_Glyph(face.get(), letter, flags) != 0 || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    FT_Outline& outline = face->glyph->outline;
    // These steps change the outline in the slot and must come before FT_Get_Glyph, which copies
    // it.
    if (size.bolder) FT_Outline_Embolden(&outline, ToUnits(size.pixels * BolderBy));
    if (size.slanted) FT_Outline_Transform(&outline, &Slant);
    FT_Outline_Translate(&outline, ToUnits(size.shift), 0);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0) return {};
    LetterPicture picture;
    bool drawn = size.outline <= 0 || Widen(library.get(), glyph, size.outline) == 0;
    if (drawn && FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        picture = Copy(reinterpret_cast<FT_BitmapGlyph>(glyph));
    }
    // Frees the bitmap if rendering replaced the outline, or else the outline itself.
    FT_Done_Glyph(glyph);
    return picture;
}

Picture FontFace::OriginalPicture(uint32_t glyph) {
    Open();
    if (!face || FT_Load_Glyph(face.get(), glyph, FT_LOAD_COLOR) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    Picture picture(int(bitmap.width), int(bitmap.rows));
    for (int y = 0; y < picture.height; ++y) {
        const uint8_t* in = bitmap.buffer + ptrdiff_t(picture.height - 1 - y) * bitmap.pitch;
        for (int x = 0; x < picture.width; ++x, in += 4) {
            // The lower limit of 1 avoids a division by zero at transparent pixels. A channel of
            // 64 with opacity 128 gives 0.5.
            const float opacity = std::max(float(in[3]), 1.0f);  // by which the colours are multiplied
            picture.At(x, y) =
                PackColor({float(in[2]) / opacity, float(in[1]) / opacity, float(in[0]) / opacity, float(in[3]) / 255});
        }
    }
    return picture;
}

LetterPicture FontFace::DrawScaled(uint32_t glyph, float pixels) {
    const Picture original = OriginalPicture(glyph);
    if (original.pixels.empty()) return {};
    const float scale = pixels / float(face->size->metrics.y_ppem);
    // The slot still holds the glyph that OriginalPicture has just loaded.
    const int x = face->glyph->bitmap_left, top = face->glyph->bitmap_top, y = top - original.height;
    LetterPicture picture;
    // Rounds outwards and adds the rim. With scale 0.25, x = 10 and a width of 110, the letter
    // covers 2.5 to 30, and the picture 1 to 31.
    picture.left = int(std::floor(float(x) * scale)) - 1;
    picture.bottom = int(std::floor(float(y) * scale)) - 1;
    picture.width = int(std::ceil(float(x + original.width) * scale)) + 1 - picture.left;
    picture.height = int(std::ceil(float(top) * scale)) + 1 - picture.bottom;
    // Converts the rounded frame back to pixels of the original, so that rounding doesn't shift
    // the letter. In the example above it starts at 1 / 0.25 - 10 = -6, left of the original's
    // edge.
    const Rect part{float(picture.left) / scale - float(x), float(picture.bottom) / scale - float(y),
                    float(picture.width) / scale, float(picture.height) / scale};
    picture.rows = ScalePicture(original, part, picture.width, picture.height).pixels;
    return picture;
}

}  // namespace Engine
