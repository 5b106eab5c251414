#include "engine/ui/text/Font.h"

#include <algorithm>
#include <set>

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uloc.h>

#include "engine/base/IcuLocale.h"
#include "engine/ui/text/FontStore.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const WorldLocal<FontStore> fontStores;

constexpr int UsualWeight = 500, BoldWeight = 700;

/// Ranks fonts that are chosen automatically; 0 suits a UI best.
constexpr int WorstRank = 3;
int Rank(const FontFile& file) {
    if (file.hasPictures) return WorstRank;
    // Tested before "Noto Sans", so that "Noto Sans Mono" gets 2 and not 0.
    if (file.family.find("Serif") != std::string::npos || file.family.find("Mono") != std::string::npos) return 2;
    return file.family.starts_with("Noto Sans") ? 0 : 1;
}

/// Returns how much a font differs from the requested one.
int Distance(const FontFile& file, const FontFile& family, int weight, bool italic) {
    // The steps make width count more than slant, and slant more than weight. For bold italic, a
    // regular italic (400) differs by 300 and an upright bold by 1000, so the italic wins.
    return std::abs(file.weight - weight) + (file.italic == italic ? 0 : 1000) +
           (file.width == family.width ? 0 : 10000);
}
}  // namespace

Fonts& Fonts::Current() {
    return fontStores.Get();
}

FontStore& FontStore::Of(World& world) {
    return fontStores.Get(world);
}

FontStore::FontStore(World& world) : library(FontFace::OpenLibrary()) {
    if (!world.Options().content.empty()) own = FontsIn(world.Options().content / "ui" / "fonts");
}

FontStore::~FontStore() = default;

// Files

const std::vector<std::filesystem::path>& FontStore::InstalledPaths() const {
    static const std::vector<std::filesystem::path> paths = [] {
        std::vector<std::filesystem::path> list;
        for (auto& file : InstalledFonts()) list.push_back(file->path);
        return list;
    }();
    return paths;
}

std::vector<std::string> FontStore::InstalledNames() const {
    std::set<std::string> names;
    for (auto& file : InstalledFonts()) names.insert(file->familyNames.begin(), file->familyNames.end());
    return {names.begin(), names.end()};
}

template <class Test>
std::shared_ptr<const FontFile> FontStore::FindFile(Test test) const {
    // The world's own fonts come first and so hide installed ones that pass the same test.
    for (const FontFiles* files : {&own, &InstalledFonts()}) {
        auto found = std::find_if(files->begin(), files->end(), [&](auto& file) { return test(*file); });
        if (found != files->end()) return *found;
    }
    return nullptr;
}

std::shared_ptr<FontFace> FontStore::Open(const std::shared_ptr<const FontFile>& file) {
    auto& face = open[file->path.string()];
    // operator[] has already added the entry, so ids begin at 1. ChoosePictures relies on this for
    // its keys.
    if (!face) face = std::make_shared<FontFace>(file, int(open.size()), library);
    return face;
}

std::shared_ptr<Font> FontStore::Find(std::string_view name) {
    if (auto known = found.Find(name)) return *known;
    auto file = FindFile([&](const FontFile& file) { return file.name == name; });
    // A failed search is stored as null too, so it isn't repeated for the same name.
    return found[std::string(name)] = file ? Open(file) : nullptr;
}

std::shared_ptr<Font> FontStore::Load(const std::filesystem::path& path) {
    auto file = FindFile([&](const FontFile& file) { return file.path == path; });
    if (!file) file = ReadFontFile(path);
    return file ? Open(file) : nullptr;
}

// Choice

void FontStore::Changed() {
    // `styled` can stay, because Choose depends neither on the fallbacks nor on the language.
    ++version;
    standIns.clear();
    words.clear();
}

void FontStore::SetFallbacks(std::vector<std::shared_ptr<Font>> fonts) {
    fallbacks = std::move(fonts);
    Changed();
}

void FontStore::SetLanguage(std::string_view culture) {
    if (language == culture) return;
    language = culture;
    readsFromRight = uloc_isRightToLeft(language.c_str());
    shapingLanguage = hb_language_from_string(language.data(), int(language.size()));
    // The iterator was opened for the old language; LineBreaks opens a new one when it is next
    // needed.
    lineBreaks = nullptr;
    Changed();
}

// Finds the file of the same family that is closest to the wish. The search starts with `of` and
// replaces it only by a strictly better file, so there is always a result and ties keep the
// earlier one.
FontChoice FontStore::Member(const std::shared_ptr<const FontFile>& of, int weight, bool italic) {
    std::shared_ptr<const FontFile> best = of;
    for (const FontFiles* files : {&std::as_const(own), &InstalledFonts()}) {
        for (auto& file : *files) {
            if (file->family != of->family) continue;
            if (Distance(*file, *of, weight, italic) < Distance(*best, *of, weight, italic)) best = file;
        }
    }
    FontFace* face = Open(best).get();
    // What the file lacks is imitated. If 700 is wished, a file of 500 is drawn bolder, but one of
    // 600 is left as it is.
    return {face, face, weight - best->weight >= 200, italic && !best->italic};
}

FontChoice FontStore::Choose(const std::shared_ptr<Font>& font, FontStyle style) {
    // Other style flags don't affect the choice of a file and would only add duplicate entries to
    // `styled`.
    style = FontStyle(uint8_t(style) & uint8_t(FontStyle::Bold | FontStyle::Italic));
    for (const Styled& known : styled) {
        if (known.font == font && known.style == style) return known.choice;
    }
    FontChoice choice;
    auto own = static_cast<FontFace*>(font.get());
    if (own && style == FontStyle::Normal) {
        // A font asked for without a style is used exactly as given, even if it is itself bold or
        // italic.
        choice = {own, own};
    } else if (auto file = own ? own->File() : AnyWith('a')) {
        int weight = own ? file->weight : UsualWeight;
        // Bold only ever raises the weight: a font of 900 stays at 900.
        if (Has(style, FontStyle::Bold)) weight = std::max(weight, BoldWeight);
        choice = Member(file, weight, (own && file->italic) || Has(style, FontStyle::Italic));
        // `listed` remains the requested font, although `face` may be another file of its family.
        if (own) choice.listed = own;
    }
    styled.push_back({font, style, choice});
    return choice;
}

std::shared_ptr<const FontFile> FontStore::AnyWith(char32_t letter) const {
    for (int rank = 0; rank <= WorstRank; ++rank) {
        auto found = FindFile([&](const FontFile& file) { return Rank(file) == rank && file.Has(letter); });
        if (found) return found;
    }
    return nullptr;
}

// Doesn't check whether `own` has the letter itself; that is up to the caller.
FontChoice FontStore::ChooseFor(char32_t letter, const FontChoice& own) {
    if (!own.face) return own;
    // Letters need 21 bits, so bits 30 and 31 are free for the style, and the id fills the upper
    // half. Id 2, bolder, with the letter "A" gives 0x280000041.
    uint64_t key = uint64_t(own.face->Id()) << 32 | uint64_t(own.bolder) << 31 | uint64_t(own.slanted) << 30 | letter;
    auto known = standIns.find(key);
    if (known != standIns.end()) return known->second;

    auto listed = std::find_if(fallbacks.begin(), fallbacks.end(),
                               [&](auto& font) { return font && static_cast<FontFace&>(*font).File()->Has(letter); });
    bool isListed = listed != fallbacks.end();
    FontChoice choice = own;
    if (auto file = isListed ? static_cast<FontFace&>(**listed).File() : AnyWith(letter)) {
        const FontFile& wished = *own.face->File();
        // `bolder` means that the face is lighter than the text wished, so its own weight alone
        // would lose the bold style.
        int weight = own.bolder ? std::max(wished.weight, BoldWeight) : wished.weight;
        choice = Member(file, weight, wished.italic || own.slanted);
        // Files of one family can contain different letters. If the closest one lacks this letter,
        // the file that was found to have it is used in its own weight and slant.
        if (!choice.face->File()->Has(letter)) choice = Member(file, file->weight, file->italic);
        if (isListed) choice.listed = listed->get();
    }
    // If no font has the letter, `own` itself is stored, and the search isn't repeated until
    // Changed.
    return standIns[key] = choice;
}

FontChoice FontStore::ChoosePictures(char32_t letter) {
    // The bare letter is a key with id 0, which no opened font has, so it can't collide with the
    // keys of ChooseFor.
    const auto [known, isNew] = standIns.try_emplace(letter);
    if (!isNew) return known->second;
    const auto file = FindFile([&](const FontFile& file) { return file.hasPictures && file.Has(letter); });
    FontFace* face = file ? Open(file).get() : nullptr;
    return known->second = {face, face};
}

// Tools

hb_buffer_t* FontStore::Buffer() {
    // One buffer serves all callers and is handed out as the last one left it.
    if (!buffer) buffer.reset(hb_buffer_create(), hb_buffer_destroy);
    return buffer.get();
}

UBiDi* FontStore::Directions() {
    if (!directions) directions.reset(ubidi_open(), ubidi_close);
    return directions.get();
}

UBreakIterator* FontStore::LineBreaks() {
    if (!lineBreaks) {
        UErrorCode status = U_ZERO_ERROR;
        icu::Locale locale = LocaleOf(language);
        locale.setKeywordValue("lb", "strict", status);  // Japanese lines never begin with a small letter
        // Opened without a text; the caller has to set one before asking for breaks.
        lineBreaks.reset(ubrk_open(UBRK_LINE, locale.getName(), nullptr, 0, &status), ubrk_close);
    }
    return lineBreaks.get();
}

}  // namespace Engine
