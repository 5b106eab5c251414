#pragma once

#include <unordered_map>

#include "engine/base/OrderedMap.h"
#include "engine/ui/text/FontFace.h"
#include "engine/ui/text/TextLayout.h"

struct hb_buffer_t;
struct hb_language_impl_t;
struct UBiDi;
struct UBreakIterator;

namespace Engine {

class World;

/// A shape from a font: a letter, a part of one, or several joined letters. Lengths are relative to the font size.
struct Glyph {
    uint32_t id;
    /// Index of its letter in Markup::letters.
    uint32_t place;
    float advance, x, y;
};

/// The font used for a piece of text: the member of a font family that is closest to the requested style.
struct FontChoice {
    /// Null if no font is available at all.
    FontFace* face = nullptr;
    /// The requested font or fallback, whose Spacing() applies.
    const Font* listed = nullptr;
    /// Styles that the family lacks and that are therefore simulated.
    bool bolder = false, slanted = false;

    friend bool operator==(const FontChoice&, const FontChoice&) = default;
};

/// The implementation of Fonts. Also contains the caches and tools with which all texts of a world are shaped and
/// drawn.
class FontStore final : public Fonts {
public:
    explicit FontStore(World& world);
    ~FontStore() override;
    static FontStore& Of(World& world);

    const std::vector<std::filesystem::path>& InstalledPaths() const override;
    std::vector<std::string> InstalledNames() const override;
    std::shared_ptr<Font> Find(std::string_view name) override;
    std::shared_ptr<Font> Load(const std::filesystem::path& path) override;
    const std::vector<std::shared_ptr<Font>>& Fallbacks() const override { return fallbacks; }
    void SetFallbacks(std::vector<std::shared_ptr<Font>> fonts) override;
    const std::string& Language() const override { return language; }
    void SetLanguage(std::string_view culture) override;
    bool ReadsFromRight() const { return readsFromRight; }

    /// Changes when the same text may look different, for example after a change of the language.
    int Version() const { return version; }

    /// Returns the font for a style. If `font` is null, uses the default font.
    FontChoice Choose(const std::shared_ptr<Font>& font, FontStyle style);
    /// Returns a font for a letter that the font `own` lacks, or `own` if no font has the letter.
    FontChoice ChooseFor(char32_t letter, const FontChoice& own);
    /// Returns a font that has a coloured picture of the letter. If there is none, the result has no face.
    FontChoice ChoosePictures(char32_t letter);

    /// Position of a letter's picture, relative to the letter's position on the baseline, and its size.
    struct Drawn {
        int16_t left = 0, bottom = 0, width = 0, height = 0;
    };
    /// Drawn letters by their key in the atlas. Letters without a visible shape have a width of 0.
    std::unordered_map<uint64_t, Drawn> drawn;

    struct WordHash {
        using is_transparent = void;
        size_t operator()(std::u16string_view text) const { return std::hash<std::u16string_view>()(text); }
    };
    /// Cache of shaped words. The keys begin with the font, the script and whether letters are joined.
    std::unordered_map<std::u16string, std::vector<Glyph>, WordHash, std::equal_to<>> words;

    // Objects that all texts reuse.
    hb_buffer_t* Buffer();
    const hb_language_impl_t* ShapingLanguage() const { return shapingLanguage; }
    UBiDi* Directions();
    /// Returns null if the data for finding line breaks isn't installed.
    UBreakIterator* LineBreaks();

private:
    std::shared_ptr<FontFace> Open(const std::shared_ptr<const FontFile>& file);
    template <class Test>
    std::shared_ptr<const FontFile> FindFile(Test test) const;
    /// Returns the member of a font's family that is closest to the given weight and slant.
    FontChoice Member(const std::shared_ptr<const FontFile>& of, int weight, bool italic);
    /// Returns any font that has the letter, preferably one that suits a UI. Null if there is none.
    std::shared_ptr<const FontFile> AnyWith(char32_t letter) const;
    void Changed();

    /// Fonts from the content folder. They take precedence over installed fonts.
    FontFiles own;
    std::shared_ptr<FT_LibraryRec_> library;
    std::unordered_map<std::string, std::shared_ptr<FontFace>> open;
    OrderedMap<std::string, std::shared_ptr<Font>> found;
    std::vector<std::shared_ptr<Font>> fallbacks;
    std::string language;
    bool readsFromRight = false;
    const hb_language_impl_t* shapingLanguage = nullptr;
    int version = 1;

    /// A cached result of Choose.
    struct Styled {
        std::shared_ptr<Font> font;
        FontStyle style;
        FontChoice choice;
    };
    std::vector<Styled> styled;
    /// Cached results of ChooseFor and, without the number of a font in their key, of ChoosePictures.
    std::unordered_map<uint64_t, FontChoice> standIns;

    std::shared_ptr<hb_buffer_t> buffer;
    std::shared_ptr<UBiDi> directions;
    std::shared_ptr<UBreakIterator> lineBreaks;
};

}  // namespace Engine
