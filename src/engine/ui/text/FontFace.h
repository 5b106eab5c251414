#pragma once

#include <cstdint>

#include "engine/base/Picture.h"
#include "engine/ui/text/Font.h"
#include "engine/ui/text/FontFile.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

namespace Engine {

/// The size and style in which a letter is drawn. Lengths are in pixels.
struct LetterSize {
    float pixels = 0;
    /// Offset to the right, by less than a pixel.
    float shift = 0;
    /// Width of the outline to draw; 0 draws the letter itself.
    float outline = 0;
    bool bolder = false, slanted = false;
};

/// The picture of a letter, with a transparent rim of one pixel. Its pixels are white, and their opacity is the
/// coverage, unless the font consists of coloured pictures. Rows start at the bottom. `left` and `bottom` are relative
/// to the letter's position on the baseline.
struct LetterPicture {
    int left = 0, bottom = 0, width = 0, height = 0;
    std::vector<uint32_t> rows;
};

/// The implementation of Font, which shapes and draws letters.
class FontFace final : public Font {
public:
    /// Lengths as fractions of the font size.
    struct Measures {
        float ascent = 0.95f, descent = 0.25f, capHeight = 0.72f;
        float underline = -0.15f, stroke = 0.06f;
    };

    /// Starts FreeType. Fonts on different threads can't share a library.
    static std::shared_ptr<FT_LibraryRec_> OpenLibrary();

    FontFace(std::shared_ptr<const FontFile> file, int id, std::shared_ptr<FT_LibraryRec_> library);

    const std::shared_ptr<const FontFile>& File() const { return file; }
    /// Number of the font, unique within its world.
    int Id() const { return id; }
    const Measures& GetMeasures();
    /// Returns the font for text shaping, or null if the file is damaged. To convert its lengths to pixels, divide them
    /// by UnitsPerSize() and multiply them by the font size.
    hb_font_t* Shaper();
    float UnitsPerSize();
    /// Returns an empty picture for glyphs without a visible shape. Coloured pictures only follow the size in pixels.
    LetterPicture Draw(uint32_t glyph, const LetterSize& size);
    /// Returns the picture of a glyph as the font contains it. Empty if the font has only shapes.
    Picture OriginalPicture(uint32_t glyph);

private:
    void Open();
    LetterPicture DrawScaled(uint32_t glyph, float pixels);

    std::shared_ptr<const FontFile> file;
    int id;
    std::shared_ptr<FT_LibraryRec_> library;
    std::shared_ptr<FT_FaceRec_> face;
    std::shared_ptr<hb_font_t> shaper;
    Measures measures;
    bool opened = false;
};

}  // namespace Engine
