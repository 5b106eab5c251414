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

/// A shape of a letter, or a part of one. Lengths are in shares of the font size.
struct Glyph {
    uint32_t id;
    /// The letter it belongs to.
    uint32_t place;
    float advance, x, y;
};

/// A font as used for a piece of text: the member of a family that comes next to what was wished for.
struct FontChoice {
    /// Null where no font is installed at all.
    FontFace* face = nullptr;
    /// The font that was asked for or listed, whose spacing counts.
    const Font* listed = nullptr;
    /// What the family lacks is made up.
    bool bolder = false, slanted = false;

    friend bool operator==(const FontChoice&, const FontChoice&) = default;
};

/// The fonts of a world, and what its texts share to shape and draw letters.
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

    /// Changes when the same text might look different from before.
    int Version() const { return version; }

    /// Null stands for the usual font.
    FontChoice Choose(const std::shared_ptr<Font>& font, FontStyle style);
    /// For a letter that the chosen font lacks; the same choice when no font has it.
    FontChoice ChooseFor(char32_t letter, const FontChoice& own);

    /// Where the picture of a letter lies around its place.
    struct Drawn {
        int16_t left = 0, bottom = 0, width = 0, height = 0;
    };
    /// By their keys in the atlas, also those without a shape.
    std::unordered_map<uint64_t, Drawn> drawn;

    struct WordHash {
        using is_transparent = void;
        size_t operator()(std::u16string_view text) const { return std::hash<std::u16string_view>()(text); }
    };
    /// Words that were shaped before, behind a few marks for how.
    std::unordered_map<std::u16string, std::vector<Glyph>, WordHash, std::equal_to<>> words;

    // Kept for the next text.
    hb_buffer_t* Buffer();
    const hb_language_impl_t* ShapingLanguage() const { return shapingLanguage; }
    UBiDi* Directions();
    /// Null where the library lacks its data.
    UBreakIterator* LineBreaks();

private:
    std::shared_ptr<FontFace> Open(const std::shared_ptr<const FontFile>& file);
    template <class Test>
    std::shared_ptr<const FontFile> FindFile(Test test) const;
    FontChoice Member(const std::shared_ptr<const FontFile>& of, int weight, bool italic);
    std::shared_ptr<const FontFile> AnyWith(char32_t letter) const;
    void Changed();

    /// Of the content folder; they come before the installed ones.
    FontFiles own;
    std::shared_ptr<FT_LibraryRec_> library;
    std::unordered_map<std::string, std::shared_ptr<FontFace>> open;
    OrderedMap<std::string, std::shared_ptr<Font>> found;
    std::vector<std::shared_ptr<Font>> fallbacks;
    std::string language;
    bool readsFromRight = false;
    const hb_language_impl_t* shapingLanguage = nullptr;
    int version = 1;

    struct Styled {
        std::shared_ptr<Font> font;
        FontStyle style;
        FontChoice choice;
    };
    std::vector<Styled> styled;
    std::unordered_map<uint64_t, FontChoice> standIns;

    std::shared_ptr<hb_buffer_t> buffer;
    std::shared_ptr<UBiDi> directions;
    std::shared_ptr<UBreakIterator> lineBreaks;
};

}  // namespace Engine
