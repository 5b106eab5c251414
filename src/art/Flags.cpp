/*
 * Draws country flags from a table of short texts. DrawFlag finds the row of a country and cuts
 * its text at each semicolon; DrawLayer then reads one layer word by word through Words and turns
 * it into calls to the painter. Layers are painted over each other, so their order in the text
 * matters, and each one sets its own colour. Coordinates start at the lower left corner, with y
 * pointing up. Adding a flag takes only a new row, while a new shape needs a case in DrawLayer and
 * a line in the description of the format.
 */
#include "art/Flags.h"

#include <charconv>
#include <string>

namespace Art {

namespace {

/// A flag as a list of layers, from back to front. Each layer has a letter for its shape, followed by colours and
/// numbers in the painter's units (150 × 100):
///     h, v   stripes from the top or from the left; "*3" after a colour makes its stripe three times as wide
///     b      box: colour, centre x and y, width, height
///     c      disc: colour, centre x and y, radius
///     r      ring: colour, centre x and y, radius, width
///     s, t   star with 5 or 12 points: colour, centre x and y, radius
///     u      star made of two triangles: colour, centre x and y, radius
///     m      crescent open to the right: colour, background colour, centre x and y, radius
///     l      triangle at the left edge: colour, x of its tip
///     p      polygon: colour, x and y of each corner
///     q      diamond: colour, centre x and y, half its width, half its height
///     x      cross: colour, x of its upright, width
///     d      diagonal cross: colour, width
///     e      meridians of a globe: colour, centre x and y, radius
///     g      rows of small stars: colour, centre x and y, width and height of the area
///     y      disc with a wave through its middle: colour, centre x and y, radius
///     k      the three crosses of the union flag, in the upper left quarter
struct FlagRow {
    // Both refer to string literals, so the names returned by FlagCountries stay valid as long as
    // the program runs.
    std::string_view country, layers;
};
// Words are separated by exactly one space and layers by one semicolon, without spaces around it,
// because a second separator would produce an empty word or layer. Numbers are whole. The first
// row with a matching name is used, so names must be unique. The last row isn't a country but a
// globe, which is drawn only when asked for by the name "default".
constexpr FlagRow Rows[] = {
    {"AD", "v 10069F FEDD00 D50032;c C7B37F 75 50 13"},
    {"AE", "h 00732F FFFFFF 000000;b FF0000 19 50 38 100"},
    {"AF", "v 000000 D32011 007A36;r FFFFFF 75 50 15 4"},
    {"AL", "h E41E20;s 000000 75 50 26"},
    {"AM", "h D90012 0033A0 F2A800"},
    {"AO", "h CC092F 000000;s FFCB00 75 50 16"},
    {"AR", "h 74ACDF FFFFFF 74ACDF;t F6B40E 75 50 12"},
    {"AT", "h ED2939 FFFFFF ED2939"},
    {"AU", "h 00247D;k;t FFFFFF 37 22 11;t FFFFFF 112 82 6;t FFFFFF 112 18 6;t FFFFFF 94 52 6;t FFFFFF 129 58 6"},
    {"AZ", "h 00B5E2 EF3340 509E2F;m FFFFFF EF3340 72 50 12;t FFFFFF 84 50 6"},
    {"BA", "h 002395;l FECB00 110;b 002395 20 50 40 100;s FFFFFF 46 76 7;s FFFFFF 60 52 7;s FFFFFF 74 28 7"},
    {"BB", "v 00267F FFC726 00267F;b 000000 75 50 4 44;b 000000 75 56 26 4"},
    {"BD", "h 006A4E;c F42A41 68 50 30"},
    {"BE", "v 000000 FAE042 ED2939"},
    {"BF", "h EF2B2D 009E49;s FCD116 75 50 17"},
    {"BG", "h FFFFFF 00966E D62612"},
    {"BH", "h CE1126;l FFFFFF 62;b FFFFFF 18 50 36 100"},
    {"BJ", "h FCD116 E8112D;b 008751 30 50 60 100"},
    {"BO", "h D52B1E F9E300 007934"},
    {"BR", "h 009C3B;q FFDF00 75 50 60 38;c 002776 75 50 22;b FFFFFF 75 52 42 5"},
    {"BS", "h 00778B FFC72C 00778B;l 000000 65"},
    {"BW", "h 75AADB*9 FFFFFF*1 000000*4 FFFFFF*1 75AADB*9"},
    {"BY", "h C8313E*2 4AA657;b FFFFFF 8 50 16 100;b C8313E 8 50 6 100"},
    {"CA", "v FF0000 FFFFFF*2 FF0000;t FF0000 75 54 24;b FF0000 75 24 3 24"},
    {"CD", "h 007FFF;d F7D618 34;d CE1021 22;s F7D618 25 78 17"},
    {"CG", "h 009543;d FBDE4A 0;p FBDE4A 0 0 60 0 150 100 90 100;p DC241F 60 0 150 0 150 100"},
    {"CH", "h FF0000;b FFFFFF 75 50 60 20;b FFFFFF 75 50 20 60"},
    {"CI", "v F77F00 FFFFFF 009E60"},
    {"CL", "h FFFFFF D52B1E;b 0039A6 25 75 50 50;s FFFFFF 25 75 14"},
    {"CM", "v 007A5E CE1126 FCD116;s FCD116 75 50 15"},
    {"CN", "h DE2910;s FFDE00 26 74 17;s FFDE00 50 90 5;s FFDE00 60 78 5;s FFDE00 60 62 5;s FFDE00 50 50 5"},
    {"CO", "h FCD116*2 003893 CE1126"},
    {"CR", "h 002B7F FFFFFF CE1126*2 FFFFFF 002B7F"},
    {"CU", "h 002A8F FFFFFF 002A8F FFFFFF 002A8F;l CF142B 68;s FFFFFF 24 50 14"},
    {"CV", "h 003893*6 FFFFFF CF2027 FFFFFF 003893*3;r F7D116 56 38 22 4"},
    {"CY", "h FFFFFF;q D57800 75 58 32 15;b 4E5B31 75 28 40 4"},
    {"CZ", "h FFFFFF D7141A;l 11457E 75"},
    {"DE", "h 000000 DD0000 FFCE00"},
    {"DK", "h C60C30;x FFFFFF 54 14"},
    {"DO", "h 002D62 CE1126;b CE1126 37 25 75 50;b 002D62 112 25 75 50;x FFFFFF 75 18"},
    {"DZ", "v 006233 FFFFFF;m D21034 FFFFFF 72 50 22;s D21034 84 50 10"},
    {"EC", "h FFDD00*2 034EA2 ED1C24;c 8B5A2B 75 52 14"},
    {"EE", "h 0072CE 000000 FFFFFF"},
    {"EG", "h CE1126 FFFFFF 000000;s C09300 75 50 12"},
    {"ES", "h AA151B F1BF00*2 AA151B;b AA151B 45 50 14 20"},
    {"ET", "h 078930 FCDD09 DA121A;c 0F47AF 75 50 24;s FCDD09 75 50 18"},
    {"FI", "h FFFFFF;x 003580 54 22"},
    {"FR", "v 0055A4 FFFFFF EF4135"},
    {"GA", "h 009E60 FCD116 3A75C4"},
    {"GB", "h 012169;d FFFFFF 20;d C8102E 7;x FFFFFF 75 34;x C8102E 75 20"},
    {"GE",
     "h FFFFFF;x FF0000 75 18;b FF0000 37 78 14 5;b FF0000 37 78 5 14;b FF0000 113 78 14 5;b FF0000 113 78 5 14;b "
     "FF0000 37 22 14 5;b FF0000 37 22 5 14;b FF0000 113 22 14 5;b FF0000 113 22 5 14"},
    {"GH", "h CE1126 FCD116 006B3F;s 000000 75 50 16"},
    {"GM", "h CE1126*6 FFFFFF 0C1C8C*4 FFFFFF 3A7728*6"},
    {"GN", "v CE1126 FCD116 009460"},
    {"GR",
     "h 0D5EAF FFFFFF 0D5EAF FFFFFF 0D5EAF FFFFFF 0D5EAF FFFFFF 0D5EAF;b 0D5EAF 28 72 56 56;b FFFFFF 28 72 56 11;b "
     "FFFFFF 28 72 11 56"},
    {"GT", "v 4997D0 FFFFFF 4997D0;r 6AA84F 75 50 11 4"},
    {"HK", "h DE2910;t FFFFFF 75 50 26;c DE2910 75 50 5"},
    {"HN",
     "h 0073CF FFFFFF 0073CF;s 0073CF 75 50 6;s 0073CF 56 58 6;s 0073CF 94 58 6;s 0073CF 56 42 6;s 0073CF 94 42 6"},
    {"HR", "h FF0000 FFFFFF 171796;b FF0000 75 54 28 32;b FFFFFF 70 60 9 10;b FFFFFF 84 50 9 10;b FFFFFF 66 46 9 10"},
    {"HT", "h 00209F D21034;b FFFFFF 75 50 42 32;c 00209F 75 50 8"},
    {"HU", "h CE2939 FFFFFF 477050"},
    {"ID", "h CE1126 FFFFFF"},
    {"IE", "v 169B62 FFFFFF FF883E"},
    {"IL", "h FFFFFF*3 0038B8*3 FFFFFF*10 0038B8*3 FFFFFF*3;u 0038B8 75 50 16"},
    {"IN", "h FF9933 FFFFFF 138808;r 000080 75 50 12 3;t 000080 75 50 11"},
    {"IQ", "h CE1126 FFFFFF 000000;b 007A3D 75 50 50 9"},
    {"IR", "h 239F40 FFFFFF DA0000;r DA0000 75 50 9 4;b DA0000 75 50 3 22"},
    {"IS", "h 02529C;x FFFFFF 54 22;x DC1E35 54 11"},
    {"IT", "v 009246 FFFFFF CE2B37"},
    {"JM", "h 009B3A;p 000000 0 0 0 100 75 50;p 000000 150 0 150 100 75 50;d FED100 16"},
    {"JO", "h 000000 FFFFFF 007A3D;l CE1126 75;s FFFFFF 25 50 8"},
    {"JP", "h FFFFFF;c BC002D 75 50 30"},
    {"KE", "h 000000*6 FFFFFF BB0000*6 FFFFFF 006600*6;q BB0000 75 50 12 30;b FFFFFF 75 50 4 40"},
    {"KH", "h 032EA1 E00025*2 032EA1;b FFFFFF 75 46 44 22;p FFFFFF 55 56 75 74 95 56"},
    {"KR",
     "h FFFFFF;c CD2E3A 75 50 25;y 0047A0 75 50 25;b 000000 30 79 20 14;b 000000 120 79 20 14;b 000000 30 21 20 14;b "
     "000000 120 21 20 14"},
    {"KW", "h 007A3D FFFFFF CE1126;p 000000 0 0 0 100 38 67 38 33"},
    {"KZ", "h 00AFCA;c FEC50C 78 54 20;b FEC50C 12 50 6 90;p FEC50C 44 32 78 22 112 32 78 28"},
    {"LA", "h CE1126 002868*2 CE1126;c FFFFFF 75 50 21"},
    {"LB", "h ED1C24 FFFFFF*2 ED1C24;p 00A651 75 74 98 34 52 34;b 8B5A2B 75 31 5 8"},
    {"LK", "h FFBE29;b 00534E 20 50 18 88;b EB7400 40 50 18 88;b 8D153A 98 50 92 88;s FFBE29 98 50 24"},
    {"LR",
     "h BF0A30 FFFFFF BF0A30 FFFFFF BF0A30 FFFFFF BF0A30 FFFFFF BF0A30 FFFFFF BF0A30;b 002868 24 77 48 46;s FFFFFF 24 "
     "77 15"},
    {"LT", "h FDB913 006A44 C1272D"},
    {"LU", "h ED2939 FFFFFF 00A1DE"},
    {"LV", "h 9E3039*2 FFFFFF 9E3039*2"},
    {"LY", "h E70013 000000*2 239E46;m FFFFFF 000000 70 50 13;s FFFFFF 84 50 7"},
    {"MA", "h C1272D;u 006233 75 50 20"},
    {"MC", "h CE1126 FFFFFF"},
    {"MD", "v 0046AE FFD200 CC092F;b A77B3B 75 50 18 26"},
    {"ME", "h D3AE3B;b C40308 75 50 140 90;s D3AE3B 75 50 24"},
    {"MG", "h FC3D32 007E3A;b FFFFFF 25 50 50 100"},
    {"MK", "h D20000;d FFE600 14;b FFE600 75 50 150 12;b FFE600 75 50 12 100;c D20000 75 50 20;c FFE600 75 50 15"},
    {"ML", "v 14B53A FCD116 CE1126"},
    {"MM", "h FECB00 34B233 EA2839;s FFFFFF 75 48 36"},
    {"MN", "v C4272F 015197 C4272F;c F9CF02 25 62 9;b F9CF02 25 40 18 22"},
    {"MT", "v FFFFFF CF142B;b 96A0A8 22 78 20 6;b 96A0A8 22 78 6 20"},
    {"MU", "h EA2839 1A206D FFD500 00A551"},
    {"MX", "v 006847 FFFFFF CE1126;r 8B5A2B 75 50 12 5"},
    {"MY",
     "h CC0001 FFFFFF CC0001 FFFFFF CC0001 FFFFFF CC0001 FFFFFF;b 010066 38 72 76 56;m FFCC00 010066 30 72 18;t FFCC00 "
     "50 72 13"},
    {"NA",
     "p 003580 0 100 150 100 0 0;p 009543 150 0 150 100 0 0;p FFFFFF 0 0 0 24 114 100 150 100 150 76 36 0;p D21034 0 0 "
     "0 14 129 100 150 100 150 86 21 0;t FFCE00 30 76 16"},
    {"NE", "h E05206 FFFFFF 0DB02B;c E05206 75 50 12"},
    {"NG", "v 008751 FFFFFF 008751"},
    {"NI", "h 0067C6 FFFFFF 0067C6;p F6D84C 75 62 88 40 62 40"},
    {"NL", "h AE1C28 FFFFFF 21468B"},
    {"NO", "h EF2B2D;x FFFFFF 54 24;x 002868 54 12"},
    {"NP",
     "h FFFFFF;p 003893 36 98 114 52 78 52 112 2 36 2;p DC143C 41 88 100 56 66 56 100 7 41 7;t FFFFFF 58 26 10;c "
     "FFFFFF 57 66 6"},
    {"NZ", "h 00247D;k;s CC142B 112 80 8;s CC142B 112 20 8;s CC142B 94 54 8;s CC142B 130 58 8"},
    {"OM", "h FFFFFF DB161B 008000;b DB161B 20 50 40 100;s FFFFFF 20 82 10"},
    {"PA", "h FFFFFF;b DA121A 112 75 75 50;b 072357 37 25 75 50;s 072357 37 75 14;s DA121A 112 25 14"},
    {"PE", "v D91023 FFFFFF D91023"},
    {"PH", "h 0038A8 CE1126;l FFFFFF 80;t FCD116 27 50 14"},
    {"PK", "h 01411C;b FFFFFF 19 50 38 100;m FFFFFF 01411C 92 50 25;s FFFFFF 108 62 10"},
    {"PL", "h FFFFFF DC143C"},
    {"PR", "h ED0000 FFFFFF ED0000 FFFFFF ED0000;l 0050F0 68;s FFFFFF 24 50 14"},
    {"PS", "h 000000 FFFFFF 007A3D;l CE1126 50"},
    {"PT", "h FF0000;b 006600 30 50 60 100;c FFE000 60 50 18;b FFFFFF 60 50 16 20;b FF0000 60 50 8 12"},
    {"PY", "h D52B1E FFFFFF 0038A8;r 6AA84F 75 50 10 3;s FEDF00 75 50 6"},
    {"QA", "h 8A1538;b FFFFFF 22 50 44 100;p FFFFFF 44 100 56 89 44 78 56 67 44 56 56 45 44 34 56 23 44 12 56 1 44 0"},
    {"RO", "v 002B7F FCD116 CE1126"},
    {"RS", "h C6363C 0C4076 FFFFFF;b C6363C 54 54 22 30;b FFFFFF 54 54 5 24;b FFFFFF 54 54 16 5"},
    {"RU", "h FFFFFF 0039A6 D52B1E"},
    {"RW", "h 00A1DE*2 FAD201 20603D;t FAD201 120 76 14"},
    {"SA", "h 006C35;b FFFFFF 75 60 80 14;b FFFFFF 75 36 70 4"},
    {"SD", "h D21034 FFFFFF 000000;l 007229 50"},
    {"SE", "h 006AA7;x FECC00 54 20"},
    {"SG", "h ED2939 FFFFFF;m FFFFFF ED2939 28 75 17;s FFFFFF 48 75 10"},
    {"SI", "h FFFFFF 005DA4 ED1C24;b 005DA4 40 68 20 26;p FFFFFF 32 60 40 72 48 60"},
    {"SK",
     "h FFFFFF 0B4EA2 EE1C25;b FFFFFF 47 50 36 46;b EE1C25 47 50 30 40;b FFFFFF 47 52 5 30;b FFFFFF 47 56 18 5;b "
     "FFFFFF 47 47 22 5"},
    {"SN", "v 00853F FDEF42 E31B23;s 00853F 75 50 13"},
    {"SO", "h 4189DD;s FFFFFF 75 50 24"},
    {"SV", "h 0F47AF FFFFFF 0F47AF;r 6AA84F 75 50 11 4"},
    {"SY", "h 007A3D FFFFFF 000000;s CE1126 45 50 10;s CE1126 75 50 10;s CE1126 105 50 10"},
    {"TG", "h 006A4E FFCE00 006A4E FFCE00 006A4E;b D21034 30 70 60 60;s FFFFFF 30 70 20"},
    {"TH", "h A51931 F4F5F8 2D2A4A*2 F4F5F8 A51931"},
    {"TN", "h E70013;c FFFFFF 75 50 25;m E70013 FFFFFF 73 50 18;s E70013 82 50 11"},
    {"TR", "h E30A17;m FFFFFF E30A17 54 50 25;s FFFFFF 86 50 12"},
    {"TT", "h CE1126;p FFFFFF 0 100 52 100 150 0 98 0;p 000000 8 100 44 100 142 0 106 0"},
    {"TW", "h FE0000;b 000095 37 75 75 50;t FFFFFF 37 75 19"},
    {"TZ",
     "p 1EB53A 0 100 150 100 0 0;p 00A3DD 150 0 150 100 0 0;p FCD116 0 0 0 28 108 100 150 100 150 72 42 0;p 000000 0 0 "
     "0 19 121 100 150 100 150 81 29 0"},
    {"UA", "h 005BBB FFD500"},
    {"UG", "h 000000 FCDC04 D90000 000000 FCDC04 D90000;c FFFFFF 75 50 16;s D90000 75 50 9"},
    {"US",
     "h B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234 FFFFFF B22234;b 3C3B6E 30 73 60 "
     "54;g FFFFFF 30 73 60 54"},
    {"UY", "h FFFFFF 0038A8 FFFFFF 0038A8 FFFFFF 0038A8 FFFFFF 0038A8 FFFFFF;b FFFFFF 27 72 54 56;t FCD116 27 74 20"},
    {"UZ",
     "h 0099B5*10 CE1126 FFFFFF*10 CE1126 1EB53A*10;m FFFFFF 0099B5 26 84 11;s FFFFFF 46 84 6;s FFFFFF 60 84 6;s "
     "FFFFFF 74 84 6"},
    {"VE", "h FFCC00 00247D CF142B;s FFFFFF 54 47 5;s FFFFFF 67 54 5;s FFFFFF 83 54 5;s FFFFFF 96 47 5"},
    {"VN", "h DA251D;s FFFF00 75 48 31"},
    {"YE", "h CE1126 FFFFFF 000000"},
    {"ZA",
     "h E03C31 FFFFFF 001489;b FFFFFF 75 50 150 42;p FFFFFF 0 100 24 100 90 50 24 0 0 0;b 007749 75 50 150 24;p 007749 "
     "0 100 12 100 78 50 12 0 0 0;p FFB81C 0 84 46 50 0 16;p 000000 0 76 36 50 0 24"},
    {"ZM", "h 198A00;b DE2010 110 32 14 64;b 000000 124 32 14 64;b EF7D00 138 32 14 64;s EF7D00 124 80 13"},
    {"ZW", "h 319208 FFD200 DE2010 000000 DE2010 FFD200 319208;l FFFFFF 60;s DE2010 20 50 14"},
    {"default",
     "h 3A5A86;c 5E86BC 75 50 34;r FFFFFF 75 50 34 4;b FFFFFF 75 50 66 4;b FFFFFF 75 50 4 66;e FFFFFF 75 50 34"},
};

/// Removes the text up to the next `end`, together with `end`, and returns it.
std::string_view TakeUntil(std::string_view& text, char end) {
    // Without another `end`, the whole text is returned and nothing remains. "c BC002D 75" cut at
    // a space gives "c" and leaves "BC002D 75".
    size_t at = text.find(end);
    std::string_view part = text.substr(0, at);
    text = at == text.npos ? std::string_view() : text.substr(at + 1);
    return part;
}

/// Parses the words of a layer one after another.
class Words {
public:
    explicit Words(std::string_view text) : rest(text) {}

    explicit operator bool() const { return !rest.empty(); }
    std::string_view Next() { return TakeUntil(rest, ' '); }
    float Number() {
        int value = 0;
        std::string_view word = Next();
        // An empty or unreadable word leaves the value at 0. Parsing stops at the first character
        // that isn't a digit, so a fraction would be cut off.
        std::from_chars(word.data(), word.data() + word.size(), value);
        return float(value);
    }
    Color Tint() { return ColorOf(Next()); }
    Vector2 Point() {
        // Each call to Number() moves on by one word, so x has to be read before y.
        float x = Number();
        return {x, Number()};
    }
    // Static, because Stripes has to parse a colour that is only a part of a word. The digits are
    // hexadecimal, without a prefix.
    static Color ColorOf(std::string_view word) {
        uint32_t value = 0;
        std::from_chars(word.data(), word.data() + word.size(), value, 16);
        return Color::Rgb(value);
    }

private:
    std::string_view rest;
};

// Takes all remaining words as stripes. The weights are added up first, because the place of each
// stripe depends on the total. `words` is a copy, so the caller's position doesn't change.
void Stripes(Painter& c, Words words, bool upright) {
    struct Stripe {
        Color color;
        float weight;
    };
    std::vector<Stripe> stripes;
    float total = 0, at = 0;
    while (words) {
        std::string_view word = words.Next();
        size_t star = word.find('*');
        // "FCD116*2" has the weight 2, while a colour without a star has 1.
        float weight = star == word.npos ? 1 : Words(word.substr(star + 1)).Number();
        stripes.push_back({Words::ColorOf(word.substr(0, star)), weight});
        total += weight;
    }
    // For "FCD116*2 003893 CE1126" the total is 4. The second stripe starts at 0.5, so its middle
    // is 0.75: a box around y = 25 with a height of 51. The third starts at 0.75 and covers the
    // lower half of the second. The extra unit reaches half a unit past both ends, and the order
    // must stay from first to last, or earlier stripes would hide later ones.
    for (const Stripe& stripe : stripes) {
        // each stripe reaches to the far edge, so that no seams are visible
        float from = at / total, middle = (from + 1) / 2;
        c.Paint(stripe.color);
        if (upright)
            c.Box({150 * middle, 50}, {150 * (1 - from) + 1, 102});
        else
            c.Box({75, 100 * (1 - middle)}, {152, 100 * (1 - from) + 1});
        at += stripe.weight;
    }
}

// Both lines pass through the centre at 75, 50 and run on beyond the corners, so that their ends
// lie outside the flag even when they are wide.
void Diagonals(Painter& c, float width) {
    c.Line({-10, -7}, {160, 107}, width);
    c.Line({-10, 107}, {160, -7}, width);
}

// The bar is always at half the height, and only the upright moves, as in "x FFFFFF 54 14" with
// its upright left of the centre. Both are 2 units longer than the flag, to cover its edges.
void Cross(Painter& c, float x, float width) {
    c.Box({75, 50}, {152, width});
    c.Box({x, 50}, {width, 102});
}

void UnionCorner(Painter& c) {
    c.Within({25, 75}, 0.5f, 0, [](Painter& in) {
        // This painter is 100 units wide but draws a flag with a width of 150.
        auto shifted = [](float x) { return x - 25; };
        // Subtracting 25 moves the flag's centre from 75 to 50, the middle of this painter. The
        // two white bands end at the corners of the flag instead of running past them. Cutting 18
        // off the width and 12 off the height keeps their sides parallel to the diagonal, as both
        // pairs have the ratio of 150 to 100.
        in.Paint(Color::White)
            .Polygon({{shifted(0), 100},
                      {shifted(18), 100},
                      {shifted(150), 12},
                      {shifted(150), 0},
                      {shifted(132), 0},
                      {shifted(0), 88}});
        in.Polygon({{shifted(150), 100},
                    {shifted(132), 100},
                    {shifted(0), 12},
                    {shifted(0), 0},
                    {shifted(18), 0},
                    {shifted(150), 88}});
        // The white cross has to come before the red one: arms of 34 under arms of 20 leave a
        // white border of 7 on each side.
        in.Box({50, 50}, {150, 34});
        in.Box({50, 50}, {34, 100});
        in.Paint(Color::Rgb(0xC8102E)).Box({50, 50}, {150, 20});
        in.Box({50, 50}, {20, 100});
    });
}

// Reads the words in the order given by the description of the format. Shapes with an unusual list
// of values are handled first and return; the rest share the pattern of colour, centre and up to
// two numbers.
void DrawLayer(Painter& c, std::string_view layer) {
    Words words(layer);
    // Every layer must start with its letter, because the first character is read without looking
    // at the length.
    char kind = words.Next()[0];
    // These come before the colour is read: stripes need all of their colours themselves, and the
    // union flag's corner has none.
    if (kind == 'h' || kind == 'v') return Stripes(c, words, kind == 'v');
    if (kind == 'k') return UnionCorner(c);
    Color color = words.Tint();
    c.Paint(color);
    switch (kind) {
        case 'x': {
            // Read into a variable first, because C++ doesn't fix the order in which the arguments
            // of a call are evaluated. The same goes for the other calls that take several values.
            float x = words.Number();
            return Cross(c, x, words.Number());
        }
        case 'd':
            return Diagonals(c, words.Number());
        case 'l': {
            float tip = words.Number();
            // The base covers the whole left edge, and the tip is at half the height.
            return c.Polygon({{0, 0}, {0, 100}, {tip, 50}});
        }
        case 'p': {
            // Uses up the rest of the layer, so a polygon can have any number of corners, but each
            // needs both x and y.
            std::vector<Vector2> points;
            while (words) points.push_back(words.Point());
            return c.Polygon(points);
        }
        case 'm': {
            Color behind = words.Tint();
            Vector2 center = words.Point();
            float radius = words.Number();
            c.Circle(center, radius);
            // Covers the right part of the disc with a smaller one instead of cutting it out, so
            // the second colour must be the one beneath. For a radius of 25 at x = 54, the cover
            // has a radius of 20 at x = 61. It reaches from 41 to 81 and the disc from 29 to 79,
            // which leaves 12 units on the left and an opening on the right.
            return c.Paint(behind).Circle(center + Vector2{radius * 0.28f, 0}, radius * 0.8f);
        }
        default:
            break;
    }
    Vector2 center = words.Point();
    // Shapes with a single number, such as discs and stars, have no word left for `more`, which
    // becomes 0 and isn't used. For boxes the two are width and height, for rings radius and
    // width.
    float size = words.Number(), more = words.Number();
    switch (kind) {
        case 'b':
            return c.Box(center, {size, more});
        case 'c':
            return c.Circle(center, size);
        case 'r':
            return c.Ring(center, size, more);
        case 's':
            return c.Star(center, size, size * 0.4f, 5);
        case 't':
            return c.Star(center, size, size * 0.55f, 12);
        case 'u':  // a star made of two triangles
            // The corners lie on a circle of radius `size`, 120 degrees apart, as 0.87 and 0.5 are
            // about the cosine and sine of 30 degrees. The second triangle is the first one turned
            // upside down, by subtracting the same offsets.
            c.Polygon({center + Vector2{0, size}, center + Vector2{0.87f, -0.5f} * size,
                       center + Vector2{-0.87f, -0.5f} * size});
            return c.Polygon({center - Vector2{0, size}, center - Vector2{0.87f, -0.5f} * size,
                              center - Vector2{-0.87f, -0.5f} * size});
        case 'q':
            // The corners go around from the top to the right, bottom and left; in another order
            // the outline would cross itself. Unlike for a box, the numbers are half the width and
            // height.
            return c.Polygon({center + Vector2{0, more}, center + Vector2{size, 0}, center - Vector2{0, more},
                              center - Vector2{size, 0}});
        case 'y':  // the lower half of a disc, with a wavy edge
            // An arc at half the radius, as wide as the full radius, fills everything from the
            // centre to the edge. Angles start at the top and run clockwise, so 90 to 270 is the
            // lower half.
            c.Arc(center, size / 2, size, 90, 270);
            c.Circle(center + Vector2{size / 2, 0}, size / 2);
            // The disc on the right has raised the wave above the middle, and this one lowers it
            // on the left. Its red is fixed and has to match the disc beneath, which the row for
            // "KR" draws in the layer before.
            return c.Paint(Color::Rgb(0xCD2E3A)).Circle(center - Vector2{size / 2, 0}, size / 2);
        case 'e':  // the meridians of a globe
            // Each arc is part of a larger circle whose centre is shifted sideways. At 37 degrees,
            // 1.25 times the sine is about 0.75 and 1.25 times the cosine about 1, so the arcs
            // meet at the top and bottom of the globe. In between they bulge to half its radius,
            // since 1.25 - 0.75 = 0.5.
            c.Arc(center - Vector2{size * 0.75f, 0}, size * 1.25f, 4, 37, 143);
            return c.Arc(center + Vector2{size * 0.75f, 0}, size * 1.25f, 4, 217, 323);
        case 'g':  // rows of small stars over a box
            // Five rows of six stars around the centre. For an area of 60 × 54 the stars are about
            // 9.4 apart across and 10 apart in height, so the outer ones are at 23.4 and 20 from
            // the centre, inside the box. The size of the stars is fixed and doesn't follow the
            // area.
            for (int row = 0; row < 5; ++row) {
                for (int column = 0; column < 6; ++column) {
                    c.Star(center + Vector2{(float(column) - 2.5f) * size / 6.4f, (float(row) - 2) * more / 5.4f}, 3.4f,
                           1.5f, 5);
                }
            }
            return;
        // Letters without a case draw nothing, and the remaining layers of the flag still appear.
        default:
            return;
    }
}

}  // namespace

// Returns false without painting anything if no row has this name; the fallback isn't chosen here,
// so the caller has to ask for "default" itself. The comparison is exact, so "de" doesn't find
// "DE".
bool DrawFlag(Painter& painter, std::string_view country) {
    for (const FlagRow& row : Rows) {
        if (row.country != country) continue;
        // A copy of the view is used up layer by layer, while the table stays as it is. The first
        // layer is the background.
        std::string_view rest = row.layers;
        while (!rest.empty()) DrawLayer(painter, TakeUntil(rest, ';'));
        return true;
    }
    return false;
}

// Lists the names in the order of the table, including "default" at the end, so a caller that
// wants only countries has to leave that one out.
std::vector<std::string_view> FlagCountries() {
    std::vector<std::string_view> countries;
    for (const FlagRow& row : Rows) countries.push_back(row.country);
    return countries;
}

}  // namespace Art
