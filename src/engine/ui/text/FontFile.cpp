/*
 * Describes font files with the help of fontconfig. Installed fonts come from the system's list
 * and others are queried from the file itself, but both pass through Describe, which rejects
 * unsuitable formats. The lists are then sorted by path, with one entry per file. Each description
 * keeps its fontconfig pattern alive, because Has looks letters up in it.
 */
#include "engine/ui/text/FontFile.h"

#include <algorithm>

#include <fontconfig/fontconfig.h>

#include "engine/base/Text.h"

namespace Engine {
namespace {

std::string TextOf(FcPattern* pattern, const char* property, int index = 0) {
    FcChar8* text = nullptr;
    // The string belongs to the pattern, so a copy is returned. A missing property leaves null,
    // which gives an empty text.
    FcPatternGetString(pattern, property, index, &text);
    return text ? reinterpret_cast<const char*>(text) : std::string();
}

bool IsTrue(FcPattern* pattern, const char* property) {
    FcBool value = FcFalse;
    FcPatternGetBool(pattern, property, 0, &value);
    return value == FcTrue;
}

int NumberOf(FcPattern* pattern, const char* property, int otherwise) {
    double number = otherwise;
    FcPatternGetDouble(pattern, property, 0, &number);
    // Adding 0.5 rounds to the nearest whole number, as long as values aren't negative.
    return int(number + 0.5);
}

/// Returns null for old formats and web fonts. HarfBuzz can't read web fonts, although fontconfig lists them like
/// others.
std::shared_ptr<const FontFile> Describe(std::shared_ptr<FcPattern> pattern) {
    std::string format = TextOf(pattern.get(), FC_FONTFORMAT);
    FcCharSet* letters = nullptr;
    FcPatternGetCharSet(pattern.get(), FC_CHARSET, 0, &letters);
    if ((format != "TrueType" && format != "CFF") || !letters) return nullptr;
    auto file = std::make_shared<FontFile>();
    file->path = TextOf(pattern.get(), FC_FILE);
    const std::string extension = ToLower(file->path.extension().string());
    if (extension == ".woff" || extension == ".woff2") return nullptr;
    file->name = file->path.stem().string();
    file->family = TextOf(pattern.get(), FC_FAMILY);
    for (int i = 0;; ++i) {
        std::string name = TextOf(pattern.get(), FC_FAMILY, i);
        // An index past the last name gives an empty text, which ends the loop.
        if (name.empty()) break;
        file->familyNames.push_back(std::move(name));
    }
    // Fontconfig has its own scale for weights: its 80 is 400 here, and its 200 is 700.
    file->weight = int(FcWeightToOpenTypeDouble(NumberOf(pattern.get(), FC_WEIGHT, FC_WEIGHT_REGULAR)) + 0.5);
    file->width = NumberOf(pattern.get(), FC_WIDTH, FC_WIDTH_NORMAL);
    // Oblique fonts count as italic too.
    file->italic = NumberOf(pattern.get(), FC_SLANT, FC_SLANT_ROMAN) != FC_SLANT_ROMAN;
    // Coloured fonts that also have outlines are treated as shapes.
    file->hasPictures = IsTrue(pattern.get(), FC_COLOR) && !IsTrue(pattern.get(), FC_OUTLINE);
    // Points to the set of letters but owns the whole pattern, to which the set belongs. The
    // pattern is moved away here, so nothing may read it afterwards.
    file->letters = std::shared_ptr<const void>(std::move(pattern), letters);
    return file;
}

/// Sorts by path and keeps one font per file. If a file contains several, they differ little.
void Sort(FontFiles& files) {
    std::stable_sort(files.begin(), files.end(), [](auto& a, auto& b) { return a->path < b->path; });
    // Removes only neighbours and thus needs the sorted order. Of several entries with the same
    // path, the first one stays.
    files.erase(std::unique(files.begin(), files.end(), [](auto& a, auto& b) { return a->path == b->path; }),
                files.end());
}

FontFiles ReadInstalled() {
    FontFiles files;
    std::shared_ptr<FcConfig> config(FcInitLoadConfigAndFonts(), FcConfigDestroy);
    FcFontSet* fonts = config ? FcConfigGetFonts(config.get(), FcSetSystem) : nullptr;
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcPattern* pattern = fonts->fonts[i];
        // Keeps only the first font of a collection, the one that FontFace opens.
        if (NumberOf(pattern, FC_INDEX, 0) != 0) continue;
        // The list belongs to `config`, which is released on return. The description needs a
        // reference of its own, which FcPatternDestroy gives back.
        FcPatternReference(pattern);
        if (auto file = Describe({pattern, FcPatternDestroy})) files.push_back(std::move(file));
    }
    Sort(files);
    return files;
}
}  // namespace

bool FontFile::Has(char32_t letter) const {
    return FcCharSetHasChar(static_cast<const FcCharSet*>(letters.get()), letter);
}

const FontFiles& InstalledFonts() {
    // The first call fills the list. Calls from other threads wait for it, and fonts installed
    // later don't appear.
    static const FontFiles files = ReadInstalled();
    return files;
}

std::shared_ptr<const FontFile> ReadFontFile(const std::filesystem::path& path) {
    int count = 0;
    auto name = reinterpret_cast<const FcChar8*>(path.c_str());
    FcPattern* pattern = FcFreeTypeQuery(name, 0, nullptr, &count);
    // The query returns a new pattern that already belongs to the caller, so no reference is added
    // here.
    return pattern ? Describe({pattern, FcPatternDestroy}) : nullptr;
}

FontFiles FontsIn(const std::filesystem::path& folder) {
    FontFiles files;
    std::error_code error;
    // A folder that is missing or can't be read gives an empty list instead of an exception. If
    // moving on fails later, the fonts found so far are kept.
    for (std::filesystem::recursive_directory_iterator at(folder, error), end; !error && at != end;
         at.increment(error)) {
        if (!at->is_regular_file(error)) continue;
        if (auto file = ReadFontFile(at->path())) files.push_back(std::move(file));
    }
    Sort(files);
    return files;
}

}  // namespace Engine
