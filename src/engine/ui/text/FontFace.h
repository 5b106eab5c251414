#pragma once

#include <cstdint>

#include "engine/ui/text/Font.h"
#include "engine/ui/text/FontFile.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

namespace Engine {

/// How one letter is to be drawn, in pixels.
struct LetterSize {
    float pixels = 0;
    /// Moved to the right by a part of a pixel.
    float shift = 0;
    /// Width of the line around it; 0 draws the letter itself.
    float outline = 0;
    bool bolder = false, slanted = false;
};

/// The coverage of one letter as the opacity of white pixels; rows start at the bottom. left and bottom count from the
/// letter's place on the base line. Around it is a clear rim of one pixel.
struct LetterPicture {
    int left = 0, bottom = 0, width = 0, height = 0;
    std::vector<uint32_t> rows;
};

/// The inside of a Font: shapes and draws its letters.
class FontFace final : public Font {
public:
    /// In shares of the font size.
    struct Measures {
        float ascent = 0.95f, descent = 0.25f, capHeight = 0.72f;
        float underline = -0.15f, stroke = 0.06f;
    };

    FontFace(std::shared_ptr<const FontFile> file, int id, std::shared_ptr<FT_LibraryRec_> library);

    const std::shared_ptr<const FontFile>& File() const { return file; }
    /// Counts the fonts of its world.
    int Id() const { return id; }
    const Measures& GetMeasures();
    /// Its lengths are in units, of which there are UnitsPerSize in the font size. Null when the file is damaged.
    hb_font_t* Shaper();
    float UnitsPerSize();
    /// Empty for a letter without a shape.
    LetterPicture Draw(uint32_t glyph, const LetterSize& size);

private:
    void Open();

    std::shared_ptr<const FontFile> file;
    int id;
    std::shared_ptr<FT_LibraryRec_> library;
    std::shared_ptr<FT_FaceRec_> face;
    std::shared_ptr<hb_font_t> shaper;
    Measures measures;
    bool opened = false;
};

}  // namespace Engine
