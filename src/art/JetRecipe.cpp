/*
 * Holds the aircraft shapes as plain data and finds one by its name. Each builder starts from a
 * default JetRecipe and sets just what differs, so a value it leaves out follows the defaults of
 * the type. The recipes are gathered once into one shared list, and lookups return references into
 * it. JetWing, JetFin, JetTail and JetCanard turn the numbers into geometry: wing and canard
 * places are shares of the length counted from the nose, spans go from tip to tip, and angles are
 * in degrees.
 */
#include "art/JetModel.h"

namespace Art {

// Passes the members to `fields` under their own names. Each call has to return something that can
// be called again, because the lines are chains. The method isn't const, so the members are passed
// as modifiable values. A member added to the type stays unknown to `fields` until it gets an
// entry here, and changing a string changes the name under which the value is known.
void JetRecipe::Describe(Fields& fields) {
    fields("seed", seed)("length", length)("bodyWidth", bodyWidth)("bodyHeight", bodyHeight)("chine", chine);
    fields("canopyPlace", canopyPlace)("canopyLength", canopyLength)("canopyHeight", canopyHeight);
    fields("engines", engines)("engineSize", engineSize)("engineSpacing", engineSpacing);
    fields("intakePlace", intakePlace)("intakeDrop", intakeDrop)("intakeRake", intakeRake);
    fields("nozzleHeight", nozzleHeight)("wingPlace", wingPlace)("wingSpan", wingSpan)("wingChord", wingChord);
    fields("wingTip", wingTip)("wingSweep", wingSweep)("wingDihedral", wingDihedral)("strake", strake)("swing", swing);
    fields("tailSpan", tailSpan)("tailChord", tailChord)("tailHeight", tailHeight);
    fields("canardSpan", canardSpan)("canardPlace", canardPlace);
    fields("fins", fins)("finHeight", finHeight)("finChord", finChord)("finCant", finCant)("finSpacing", finSpacing);
    fields("stores", stores);
    fields("scheme", scheme)("primary", primary)("secondary", secondary)("accent", accent);
}

namespace {

// Comes first in Presets, so For also returns it for names that it doesn't know.
JetRecipe Shadow() {
    JetRecipe r;
    r.length = 18.6f;
    r.bodyWidth = 2.3f;
    r.chine = 1;
    r.engineSpacing = 1.5f;
    r.nozzleHeight = 0.6f;
    r.wingPlace = 0.38f;
    r.wingSpan = 13.2f;
    r.wingChord = 8.6f;
    r.wingTip = 1.3f;
    r.strake = 0.08f;
    // In JetFin, a cant of 28 degrees moves the tip of the right fin outwards by about 0.47 of
    // finHeight and up by 0.88 of it.
    r.finCant = 28;
    r.stores = 0;
    r.scheme = JetRecipe::Scheme::Splinters;
    r.primary = Color::Rgb(0x69727B);
    r.secondary = Color::Rgb(0x545C66);
    r.accent = Color::Rgb(0x3B4149);
    return r;
}

// Has canards instead of a tail: tailSpan is 0, and the canard roots lie 15.6 * (0.5 - 0.24) =
// 4.06 ahead of the middle. With a single fin, JetFin puts the root at x = 0 and ignores finCant
// and finSpacing.
JetRecipe Delta() {
    JetRecipe r;
    r.length = 15.6f;
    r.chine = 0.15f;
    r.engineSize = 1.05f;
    r.engineSpacing = 1.05f;
    r.intakeDrop = 0.55f;
    r.wingPlace = 0.4f;
    r.wingSpan = 10.8f;
    r.wingChord = 8.2f;
    r.wingTip = 0.7f;
    r.wingSweep = 52;
    r.strake = 0;
    r.tailSpan = 0;
    r.canardSpan = 5.4f;
    r.canardPlace = 0.24f;
    r.fins = 1;
    r.finHeight = 2.9f;
    r.finChord = 3.9f;
    r.primary = Color::Rgb(0x9FA9B0);
    r.secondary = Color::Rgb(0x7C8790);
    r.accent = Color::Rgb(0x2C6FC4);
    return r;
}

JetRecipe Titan() {
    JetRecipe r;
    r.length = 21.5f;
    r.bodyWidth = 1.9f;
    r.bodyHeight = 2;
    r.chine = 0.3f;
    r.engineSize = 1.35f;
    r.engineSpacing = 2.6f;
    r.intakePlace = 0.42f;
    r.intakeDrop = 0.75f;
    r.intakeRake = 0.7f;
    r.wingSpan = 14.7f;
    r.wingPlace = 0.45f;
    r.wingChord = 6;
    r.strake = 0.2f;
    r.tailSpan = 9.8f;
    r.tailChord = 3;
    r.finCant = 0;
    // JetFin halves this, so the right fin of a pair stands at x = 2. The cant of 0 keeps it
    // upright.
    r.finSpacing = 4;
    r.finHeight = 3;
    r.finChord = 3.3f;
    r.stores = 3;
    r.scheme = JetRecipe::Scheme::Blotches;
    r.primary = Color::Rgb(0x8FB0C4);
    r.secondary = Color::Rgb(0x4E7A9A);
    r.accent = Color::Rgb(0xD23B2E);
    return r;
}

JetRecipe Dart() {
    JetRecipe r;
    r.length = 14.6f;
    r.bodyWidth = 1.5f;
    r.bodyHeight = 1.6f;
    r.chine = 0.1f;
    r.canopyHeight = 0.7f;
    // JetTail ignores engineSpacing for one engine. A tail on the body then starts at the larger
    // of 1.3 * 0.4 = 0.52 and 1.5 * 0.3 = 0.45.
    r.engines = 1;
    r.engineSize = 1.3f;
    r.intakePlace = 0.3f;
    r.intakeDrop = 0.1f;
    r.wingPlace = 0.44f;
    r.wingSpan = 9.6f;
    r.wingChord = 5;
    r.wingTip = 1.2f;
    r.wingSweep = 40;
    r.wingDihedral = 0;
    r.strake = 0.16f;
    r.tailSpan = 5.6f;
    r.tailChord = 2.3f;
    r.fins = 1;
    r.finHeight = 2.7f;
    r.finChord = 3.2f;
    r.stores = 3;
    r.scheme = JetRecipe::Scheme::Stripes;
    r.primary = Color::Rgb(0xA8ADA6);
    r.secondary = Color::Rgb(0x6F7B74);
    r.accent = Color::Rgb(0xF0B429);
    return r;
}

JetRecipe Swallow() {
    JetRecipe r;
    r.length = 19;
    r.chine = 0.25f;
    r.engineSize = 1.25f;
    r.engineSpacing = 2.4f;
    r.intakePlace = 0.33f;
    r.intakeDrop = 0.35f;
    r.intakeRake = 0.8f;
    r.wingPlace = 0.45f;
    r.wingSpan = 17.4f;
    r.wingChord = 3.6f;
    r.wingTip = 1.4f;
    r.wingSweep = 22;
    r.strake = 0.16f;
    // The other presets keep the default of this field. JetWing doesn't read it and builds the
    // blade from wingSweep alone.
    r.swing = 42;
    r.stores = 1;
    r.tailSpan = 9;
    r.finCant = 4;
    r.finSpacing = 3.2f;
    r.primary = Color::Rgb(0xC9CDCB);
    r.secondary = Color::Rgb(0x9AA09E);
    r.accent = Color::Rgb(0x1D2024);
    return r;
}

JetRecipe Sickle() {
    JetRecipe r;
    r.length = 17.8f;
    r.engineSpacing = 1.6f;
    r.intakeDrop = 0.3f;
    r.wingPlace = 0.62f;
    r.wingSpan = 13.8f;
    r.wingChord = 4.6f;
    r.wingTip = 1.5f;
    // A negative sweep puts the wing tips ahead of the roots: JetWing subtracts span * tan(-26°),
    // which adds about 0.49 of the span to z.
    r.wingSweep = -26;
    r.strake = 0.26f;
    r.tailSpan = 0;
    r.canardSpan = 7;
    r.canardPlace = 0.33f;
    r.stores = 1;
    r.finCant = 12;
    r.finSpacing = 2.7f;
    r.scheme = JetRecipe::Scheme::Splinters;
    r.primary = Color::Rgb(0x2E3338);
    r.secondary = Color::Rgb(0x454C52);
    r.accent = Color::Rgb(0xD8352A);
    return r;
}

JetRecipe Manta() {
    JetRecipe r;
    r.length = 13.6f;
    r.bodyWidth = 3.1f;
    r.bodyHeight = 1.5f;
    r.chine = 1.3f;
    r.canopyPlace = 0.12f;
    r.canopyLength = 0.26f;
    r.engineSize = 1.05f;
    r.engineSpacing = 1.3f;
    r.nozzleHeight = 0.5f;
    r.intakePlace = 0.3f;
    r.wingPlace = 0.3f;
    r.wingSpan = 15.4f;
    r.wingChord = 8.4f;
    r.wingTip = 1.8f;
    r.wingSweep = 44;
    r.strake = 0.12f;
    r.tailSpan = 0;
    // JetFin still returns a blade when this is 0, so whether there is a fin can be told from this
    // field but not from the blade.
    r.fins = 0;
    r.stores = 0;
    r.scheme = JetRecipe::Scheme::Plain;
    r.primary = Color::Rgb(0x3C434B);
    r.secondary = Color::Rgb(0x2C3138);
    r.accent = Color::Rgb(0x36C2CE);
    return r;
}

JetRecipe Ram() {
    JetRecipe r;
    r.length = 16.4f;
    r.bodyWidth = 1.7f;
    r.bodyHeight = 2;
    r.chine = 0;
    r.canopyPlace = 0.12f;
    r.canopyHeight = 0.75f;
    r.engineSize = 1.4f;
    r.engineSpacing = 2.9f;
    r.intakePlace = 0.52f;
    // A negative drop lifts the lower edge of the side views in JetSkin: -1 - 1.4 + 0.35 - 0.25 =
    // -2.3.
    r.intakeDrop = -0.35f;
    r.intakeRake = 0;
    r.wingPlace = 0.4f;
    r.wingSpan = 16.8f;
    r.wingChord = 3.3f;
    r.wingTip = 1.9f;
    r.wingSweep = 9;
    r.wingDihedral = 4;
    r.strake = 0;
    r.tailSpan = 6.6f;
    r.tailChord = 2.1f;
    r.finCant = 0;
    r.finSpacing = 5.6f;
    r.finHeight = 2.2f;
    r.finChord = 2.3f;
    r.scheme = JetRecipe::Scheme::Blotches;
    r.primary = Color::Rgb(0x7B7F5E);
    r.secondary = Color::Rgb(0x4F5640);
    r.accent = Color::Rgb(0xE9E3CF);
    return r;
}

JetRecipe Lance() {
    JetRecipe r;
    r.length = 20.2f;
    r.bodyWidth = 1.5f;
    r.bodyHeight = 1.55f;
    r.chine = 0;
    r.canopyPlace = 0.2f;
    r.canopyLength = 0.16f;
    r.canopyHeight = 0.5f;
    r.engineSize = 1.15f;
    r.engineSpacing = 1.15f;
    r.intakePlace = 0.44f;
    r.intakeDrop = -0.05f;
    r.intakeRake = 0.6f;
    r.wingPlace = 0.56f;
    r.wingSpan = 8.4f;
    r.wingChord = 3.8f;
    r.wingTip = 1.8f;
    r.wingSweep = 20;
    // Lowers the wing tips by about 0.12 per unit of span, since tan(-7°) is about -0.12.
    r.wingDihedral = -7;
    r.strake = 0;
    r.tailSpan = 5.2f;
    r.tailChord = 2.3f;
    // A value above 0 makes JetTail mount the tail on the fin, here 93% of the way from its root
    // to its tip.
    r.tailHeight = 0.93f;
    r.fins = 1;
    r.finHeight = 3;
    r.finChord = 4.6f;
    r.stores = 3;
    r.primary = Color::Rgb(0xC6CCD0);
    r.secondary = Color::Rgb(0x98A3AB);
    r.accent = Color::Rgb(0xD8352A);
    return r;
}

JetRecipe Dragonfly() {
    JetRecipe r;
    r.length = 16.5f;
    r.bodyWidth = 1.6f;
    r.bodyHeight = 1.6f;
    r.chine = 0.2f;
    r.canopyPlace = 0.1f;
    r.canopyLength = 0.24f;
    r.canopyHeight = 0.75f;
    r.engines = 1;
    r.engineSize = 1.4f;
    r.intakeDrop = 0.05f;
    r.wingSpan = 14.6f;
    r.wingChord = 3;
    r.wingTip = 1.2f;
    // The wing is swept forwards, but Elevator uses at least 30 degrees, so the tail, which is as
    // wide as the wing, is still swept back.
    r.wingSweep = -20;
    r.wingDihedral = 3;
    r.strake = 0.1f;
    r.tailSpan = 14.6f;
    r.tailChord = 2.9f;
    r.fins = 1;
    r.finHeight = 2.6f;
    r.finChord = 3.2f;
    r.stores = 1;
    r.scheme = JetRecipe::Scheme::Stripes;
    r.primary = Color::Rgb(0x2B5B57);
    r.secondary = Color::Rgb(0x1D3F40);
    r.accent = Color::Rgb(0xF0B429);
    return r;
}

JetRecipe Hammerhead() {
    JetRecipe r;
    r.length = 18.5f;
    r.bodyWidth = 2.5f;
    r.bodyHeight = 2.2f;
    r.canopyPlace = 0.2f;
    r.canopyLength = 0.18f;
    r.canopyHeight = 0.6f;
    r.engineSize = 1.55f;
    r.engineSpacing = 2.3f;
    r.intakePlace = 0.44f;
    r.intakeDrop = 0.6f;
    r.intakeRake = 0.4f;
    r.wingPlace = 0.5f;
    r.wingSpan = 16.4f;
    r.wingChord = 7.2f;
    r.wingTip = 3.2f;
    r.wingSweep = 27;
    r.wingDihedral = 2.2f;
    r.strake = 0.06f;
    r.tailSpan = 0;
    r.canardSpan = 9.4f;
    r.canardPlace = 0.15f;
    r.finHeight = 3.4f;
    r.finChord = 3.6f;
    r.finCant = 6;
    // Puts the right fin of a pair at x = 8.05, just inside the wing tip at 16.4 / 2 = 8.2. A
    // value above wingSpan would place the fins beyond the wing.
    r.finSpacing = 16.1f;
    r.scheme = JetRecipe::Scheme::Blotches;
    r.primary = Color::Rgb(0x5A6B78);
    r.secondary = Color::Rgb(0x3C4954);
    r.accent = Color::Rgb(0xF2A51D);
    return r;
}

JetRecipe Raven() {
    JetRecipe r;
    r.length = 21.8f;
    r.bodyWidth = 2;
    r.bodyHeight = 1.5f;
    r.chine = 1.2f;
    r.canopyPlace = 0.12f;
    r.canopyLength = 0.14f;
    r.canopyHeight = 0.4f;
    r.engineSize = 1.7f;
    r.engineSpacing = 6.4f;
    r.intakePlace = 0.5f;
    r.intakeDrop = 0;
    r.intakeRake = 0;
    r.wingPlace = 0.5f;
    r.wingSpan = 13.4f;
    r.wingChord = 8.6f;
    r.wingTip = 2.2f;
    r.wingSweep = 52;
    r.wingDihedral = 0;
    r.strake = 0.36f;
    r.tailSpan = 0;
    r.finHeight = 2.5f;
    r.finChord = 3.6f;
    // A negative cant leans a pair of fins towards each other: the right tip is at 3.2 + 2.5 *
    // sin(-16°), about 2.5.
    r.finCant = -16;
    // Equal to engineSpacing, so that a pair of fins stands above the middles of the engines.
    r.finSpacing = 6.4f;
    r.stores = 0;
    r.primary = Color::Rgb(0x2E343D);
    r.secondary = Color::Rgb(0x22272E);
    r.accent = Color::Rgb(0xC9A14A);
    return r;
}

}  // namespace

// Builds the list on the first call and keeps it until the program ends, so references to its
// recipes stay valid. C++ runs this initialization once, even if several threads arrive together.
// The names are views of string literals and need no other storage. The first entry is the
// fallback of For, so moving another one to the front changes what unknown names look like.
const std::vector<std::pair<std::string_view, JetRecipe>>& JetRecipe::Presets() {
    static const std::vector<std::pair<std::string_view, JetRecipe>> presets{
        {"shadow", Shadow()},   {"delta", Delta()},         {"titan", Titan()},           {"dart", Dart()},
        {"swallow", Swallow()}, {"sickle", Sickle()},       {"manta", Manta()},           {"ram", Ram()},
        {"lance", Lance()},     {"dragonfly", Dragonfly()}, {"hammerhead", Hammerhead()}, {"raven", Raven()},
    };
    return presets;
}

// Compares names exactly, including case. An unknown or empty name gives the first preset, so a
// caller that has to detect a missing recipe must search Presets itself. The result refers to the
// shared recipe; copy it before changing anything.
const JetRecipe& JetRecipe::For(std::string_view aircraftId) {
    for (auto& [name, recipe] : Presets()) {
        if (name == aircraftId) return recipe;
    }
    return Presets().front().second;
}

}  // namespace Art
