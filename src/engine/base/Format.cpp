#include "engine/base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>
#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>

#include "engine/base/IcuLocale.h"

namespace Engine {
namespace {

/// A number as 0.digits × 10^point, so that decimal rounding is exact.
struct Decimal {
    std::string digits;  // without zeros at the beginning or end
    int point = 0;
    bool negative = false;

    bool Zero() const { return digits.empty(); }

    void Trim() {
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        point = digits.empty() ? 0 : point - int(zeros);
    }

    void TimesPowerOfTen(int power) {
        if (!Zero()) point += power;
    }

    /// Rounds to a number of decimals, halves away from zero.
    void Round(int decimals) {
        int kept = point + decimals;
        if (kept >= int(digits.size())) return;
        bool up = kept >= 0 && digits[size_t(kept)] >= '5';
        digits.resize(size_t(std::max(kept, 0)));
        if (up) {
            int i = kept - 1;
            while (i >= 0 && digits[size_t(i)] == '9') digits[size_t(i--)] = '0';
            if (i >= 0) {
                ++digits[size_t(i)];
            } else {
                digits.insert(digits.begin(), '1');
                ++point;
            }
        }
        Trim();
    }

    char Digit(int place) const { return place >= 0 && place < int(digits.size()) ? digits[size_t(place)] : '0'; }
    std::string Whole() const {
        std::string whole;
        for (int i = 0; i < point; ++i) whole += Digit(i);
        return whole;
    }
    std::string Fraction(int decimals) const {
        std::string fraction;
        for (int i = 0; i < decimals; ++i) fraction += Digit(point + i);
        return fraction;
    }
};

Decimal ToDecimal(int64_t number) {
    Decimal decimal;
    decimal.digits = std::to_string(number < 0 ? uint64_t(0) - uint64_t(number) : uint64_t(number));
    decimal.negative = number < 0;
    decimal.point = int(decimal.digits.size());
    decimal.Trim();
    return decimal;
}
Decimal ToDecimal(uint64_t number) {
    Decimal decimal;
    decimal.digits = std::to_string(number);
    decimal.point = int(decimal.digits.size());
    decimal.Trim();
    return decimal;
}
/// Converts with a number of significant digits. If precision is 0, writes as few digits as are needed to read back the
/// same number.
template <class Real>
Decimal ToDecimal(Real number, int precision = 0) {
    char text[128];  // a form can request up to 99 digits
    auto end = precision ? std::to_chars(text, std::end(text), number, std::chars_format::scientific, precision - 1).ptr
                         : std::to_chars(text, std::end(text), number, std::chars_format::scientific).ptr;
    Decimal decimal;
    decimal.negative = text[0] == '-';
    char* exponent = std::find(text, end, 'e');
    for (char* c = text; c != exponent; ++c) {
        if (*c >= '0' && *c <= '9') decimal.digits += *c;
    }
    int power = 0;
    std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, power);
    decimal.point = power + 1;
    decimal.Trim();
    return decimal;
}

std::string Grouped(std::string whole, const std::string& separator) {
    for (int i = int(whole.size()) - 3; i > 0; i -= 3) whole.insert(size_t(i), separator);
    return whole;
}

/// Returns the number with fixed decimals, without its sign.
std::string FixedText(Decimal number, int decimals, bool grouped, const NumberCulture& culture) {
    number.Round(decimals);
    std::string whole = number.Whole();
    if (whole.empty()) whole = "0";
    if (grouped) whole = Grouped(std::move(whole), culture.groupSeparator);
    return decimals > 0 ? whole + culture.decimalSeparator + number.Fraction(decimals) : whole;
}

bool RoundsToZero(Decimal number, int decimals) {
    number.Round(decimals);
    return number.Zero();
}

/// Replaces n by the number and ¤ by the currency symbol.
std::string Placed(std::string_view form, const std::string& number, const NumberCulture& culture) {
    std::string text;
    for (size_t i = 0; i < form.size(); ++i) {
        if (form[i] == 'n') {
            text += number;
        } else if (form.substr(i).starts_with("¤")) {
            text += culture.currencySymbol;
            i += std::string_view("¤").size() - 1;
        } else {
            text += form[i];
        }
    }
    return text;
}

std::string ScientificText(const Decimal& number, const NumberCulture& culture) {
    std::string text(1, number.Digit(0));
    if (number.digits.size() > 1) text += culture.decimalSeparator + number.digits.substr(1);
    int power = number.Zero() ? 0 : number.point - 1;
    return text + (power < 0 ? "E-" : "E+") + fmt::format("{:02}", std::abs(power));
}

/// Writes the number as short as possible. Uses scientific notation for very small numbers, and for those with more
/// whole digits than the precision.
std::string GeneralText(const Decimal& number, int precision, const NumberCulture& culture) {
    std::string text = number.negative && !number.Zero() ? "-" : "";
    if (number.point > precision || number.point < -3) return text + ScientificText(number, culture);
    return text + FixedText(number, std::max(0, int(number.digits.size()) - number.point), false, culture);
}

/// A custom form has up to three sections, separated by ";": for positive numbers, negative ones and zero. Without the
/// others, the first section is used for all.
struct Section {
    std::string_view text;
    int wholePlaces = 0, decimals = 0;
    int firstZero = -1;  // index of the first "0" before the decimal point
    int lastZero = 0;    // number of decimals that are written even if they are zero
    int shift = 0;       // power of ten that the number is multiplied by
    bool grouped = false;
};

/// Walks through a custom form. Calls place for each character; if that returns false, and for quoted text, calls
/// literal.
template <class Literal, class Place>
void Walk(std::string_view form, Literal literal, Place place) {
    for (size_t i = 0; i < form.size(); ++i) {
        char c = form[i];
        if (c == '\\') {
            if (++i < form.size()) literal(form.substr(i, 1));
        } else if (c == '\'' || c == '"') {
            size_t end = std::min(form.find(c, i + 1), form.size());
            literal(form.substr(i + 1, end - i - 1));
            i = end;
        } else if (!place(c, i)) {
            literal(form.substr(i, 1));
        }
    }
}

std::vector<std::string_view> SplitSections(std::string_view form) {
    std::vector<std::string_view> sections;
    size_t begin = 0;
    Walk(
        form, [](std::string_view) {},
        [&](char c, size_t at) {
            if (c != ';') return false;
            sections.push_back(form.substr(begin, at - begin));
            begin = at + 1;
            return true;
        });
    sections.push_back(form.substr(begin));
    return sections;
}

Section ParseSection(std::string_view text) {
    Section section{text};
    bool afterPoint = false;
    int commas = 0;
    Walk(
        text, [](std::string_view) {},
        [&](char c, size_t) {
            if (c == '0' || c == '#') {
                if (commas) section.grouped = true;
                commas = 0;
                if (afterPoint) {
                    ++section.decimals;
                    if (c == '0') section.lastZero = section.decimals;
                } else {
                    if (c == '0' && section.firstZero < 0) section.firstZero = section.wholePlaces;
                    ++section.wholePlaces;
                }
            } else if (c == '.') {
                section.shift -= commas * 3;
                commas = 0;
                afterPoint = true;
            } else if (c == ',') {
                if (section.wholePlaces && !afterPoint) ++commas;
            } else if (c == '%') {
                section.shift += 2;
            }
            return true;
        });
    section.shift -= commas * 3;
    return section;
}

std::string WriteSection(const Section& section, const Decimal& number, const NumberCulture& culture) {
    std::string whole = number.Whole();
    size_t always = section.firstZero < 0 ? 0 : size_t(section.wholePlaces - section.firstZero);
    if (whole.size() < always) whole.insert(0, always - whole.size(), '0');
    std::string fraction = number.Fraction(section.decimals);
    while (int(fraction.size()) > section.lastZero && fraction.back() == '0') fraction.pop_back();

    std::string text;
    size_t wholeLeft = whole.size();
    // Writes the whole digits up to this place; left is the number of digits after it.
    auto writeWhole = [&](int left) {
        while (int(wholeLeft) > left) {
            text += whole[whole.size() - wholeLeft--];
            if (section.grouped && wholeLeft && wholeLeft % 3 == 0) text += culture.groupSeparator;
        }
    };
    int placesLeft = section.wholePlaces;
    bool afterPoint = false;
    size_t nextDecimal = 0;
    Walk(
        section.text, [&](std::string_view literal) { text += literal; },
        [&](char c, size_t) {
            if (c == '0' || c == '#') {
                if (!afterPoint) {
                    writeWhole(--placesLeft);
                } else if (nextDecimal < fraction.size()) {
                    text += fraction[nextDecimal++];
                }
            } else if (c == '.') {
                if (!afterPoint) {
                    writeWhole(0);
                    if (!fraction.empty()) text += culture.decimalSeparator;
                }
                afterPoint = true;
            } else if (c != ',') {
                return false;
            }
            return true;
        });
    return text;
}

std::string CustomText(const Decimal& number, std::string_view form, const NumberCulture& culture) {
    std::vector<std::string_view> sections = SplitSections(form);
    auto rounded = [&](const Section& section) {
        Decimal result = number;
        result.TimesPowerOfTen(section.shift);
        result.Round(section.decimals);
        return result;
    };
    bool ownNegative = number.negative && sections.size() > 1 && !sections[1].empty();
    Section section = ParseSection(sections[ownNegative ? 1 : 0]);
    Decimal result = rounded(section);
    if (result.Zero() && sections.size() > 2 && !sections[2].empty()) {
        section = ParseSection(sections[2]);
    }
    bool sign = number.negative && !ownNegative && !result.Zero();
    return (sign ? "-" : "") + WriteSection(section, result, culture);
}

struct StandardForm {
    char letter = 0;
    int precision = -1;
};

/// Parses a letter with up to two digits, such as "N0". Empty if the form is a custom one.
std::optional<StandardForm> ParseStandardForm(std::string_view form) {
    if (form.empty() || form.size() > 3) return std::nullopt;
    char letter = form[0] >= 'a' && form[0] <= 'z' ? char(form[0] - 32) : form[0];
    if (letter < 'A' || letter > 'Z') return std::nullopt;
    StandardForm result{letter};
    if (form.size() > 1) {
        auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), result.precision);
        if (error != std::errc() || end != form.data() + form.size() || result.precision < 0) return std::nullopt;
    }
    return result;
}

/// Writes the general ("G") and the round-trip form ("R"), which keep fewer digits of a real number than the other
/// forms.
template <class Number>
std::string GeneralText(Number number, const StandardForm& form, const NumberCulture& culture) {
    if constexpr (std::is_integral_v<Number>) {
        Decimal decimal = ToDecimal(number);
        if (form.precision <= 0) return GeneralText(decimal, 20, culture);
        decimal.Round(form.precision - decimal.point);
        return GeneralText(decimal, form.precision, culture);
    } else {
        // 7 for float, 15 for double
        constexpr int Digits = std::numeric_limits<Number>::digits10 + (sizeof(Number) == 4);
        int precision = form.precision > 0 ? form.precision : Digits;
        if (form.letter == 'R') {
            char text[64];
            auto end = std::to_chars(text, std::end(text), number, std::chars_format::scientific, Digits - 1).ptr;
            Number back = 0;
            std::from_chars(text, end, back);
            precision = back == number ? Digits : Digits + 2;
        }
        return GeneralText(ToDecimal(number, precision), precision, culture);
    }
}

template <class Number>
std::string NumberText(Number number, std::string_view form, const NumberCulture& culture) {
    if constexpr (std::is_floating_point_v<Number>) {
        if (std::isnan(number)) return "NaN";
        if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
    }
    std::optional<StandardForm> standard = form.empty() ? StandardForm{'G'} : ParseStandardForm(form);
    Decimal decimal = ToDecimal(number);
    if (!standard) return CustomText(decimal, form, culture);

    char letter = standard->letter;
    int decimals = letter == 'D' ? 0 : standard->precision < 0 ? 2 : standard->precision;
    if (letter == 'P') decimal.TimesPowerOfTen(2);
    bool negative = decimal.negative && !RoundsToZero(decimal, decimals);
    std::string sign = negative ? "-" : "";
    switch (letter) {
        case 'N':
        case 'F':
            return sign + FixedText(decimal, decimals, letter == 'N', culture);
        case 'D': {
            std::string whole = FixedText(decimal, 0, false, culture);
            size_t digits = size_t(std::max(standard->precision, 1));
            return sign + std::string(digits > whole.size() ? digits - whole.size() : 0, '0') + whole;
        }
        case 'P':
            return sign + Placed(culture.percentForm, FixedText(decimal, decimals, true, culture), culture);
        case 'C':
            return Placed(negative ? culture.negativeCurrencyForm : culture.currencyForm,
                          FixedText(decimal, decimals, true, culture), culture);
        default:
            return GeneralText(number, *standard, culture);
    }
}

std::string HexText(uint64_t number, int bytes, std::string_view form) {
    if (bytes < 8) number &= (uint64_t(1) << bytes * 8) - 1;
    int digits = std::max(ParseStandardForm(form)->precision, 1);
    return form[0] == 'x' ? fmt::format("{:0{}x}", number, digits) : fmt::format("{:0{}X}", number, digits);
}

bool IsHex(std::string_view form) {
    return !form.empty() && (form[0] == 'x' || form[0] == 'X') && ParseStandardForm(form);
}

size_t CharacterCount(std::string_view text) {
    return size_t(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

constexpr int WidestPlace = 1000;  // limits the memory that formats from outside sources can request

/// The content of a placeholder's braces: index[,width][:form]
struct Place {
    int index = 0, width = 0;
    std::string_view form;
};

bool ParsePlace(std::string_view text, Place& place) {
    auto skipBlanks = [&] { text.remove_prefix(std::min(text.find_first_not_of(' '), text.size())); };
    auto takeNumber = [&](int& number) {
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        text.remove_prefix(size_t(end - text.data()));
        skipBlanks();
        return error == std::errc();
    };
    if (text.empty() || text[0] == '-' || !takeNumber(place.index)) return false;
    if (text.starts_with(',')) {
        text.remove_prefix(1);
        skipBlanks();
        if (!takeNumber(place.width) || place.width < -WidestPlace || place.width > WidestPlace) return false;
    }
    if (text.starts_with(':')) {
        place.form = text.substr(1);
        return true;
    }
    return text.empty();
}

}  // namespace

const NumberCulture& NumberCulture::Invariant() {
    static const NumberCulture invariant;
    return invariant;
}

const NumberCulture& NumberCulture::Of(std::string_view name) {
    thread_local std::map<std::string, NumberCulture, std::less<>> cultures;
    if (name.empty()) return Invariant();
    if (auto known = cultures.find(name); known != cultures.end()) return known->second;

    UErrorCode status = U_ZERO_ERROR;
    icu::Locale locale = LocaleOf(name);
    locale.addLikelySubtags(status);  // adds the country, which decides the currency
    locale.setKeywordValue("numbers", "latn", status);
    auto utf8 = [](const icu::UnicodeString& text) {
        std::string result;
        return text.toUTF8String(result);
    };
    // Turns ICU's pattern "#,##0.00 ¤" into "n ¤".
    auto form = [&](UNumberFormatStyle style) {
        std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createInstance(locale, style, status));
        auto decimal = dynamic_cast<icu::DecimalFormat*>(format.get());
        icu::UnicodeString pattern;
        if (decimal) decimal->toPattern(pattern);
        std::string text = utf8(pattern);
        size_t begin = text.find_first_of("#0"), end = text.find_last_of("#0");
        return begin == text.npos ? std::string("n") : text.replace(begin, end + 1 - begin, "n");
    };
    icu::DecimalFormatSymbols symbols(locale, status);
    NumberCulture culture;
    culture.decimalSeparator = utf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
    culture.groupSeparator = utf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
    culture.currencySymbol = utf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kCurrencySymbol));
    culture.currencyForm = form(UNUM_CURRENCY);
    culture.negativeCurrencyForm = "-" + culture.currencyForm;
    culture.percentForm = form(UNUM_PERCENT);
    if (U_FAILURE(status)) culture = Invariant();
    return cultures.emplace(name, std::move(culture)).first->second;
}

std::string FormatValue::ToString(std::string_view form, const NumberCulture& culture) const {
    switch (kind) {
        case Kind::Boolean:
            return whole ? "True" : "False";
        case Kind::Integer:
            return IsHex(form) ? HexText(uint64_t(whole), bytes, form) : NumberText(whole, form, culture);
        case Kind::Unsigned:
            return IsHex(form) ? HexText(uint64_t(whole), bytes, form) : NumberText(uint64_t(whole), form, culture);
        case Kind::Float:
            return NumberText(float(real), form, culture);
        case Kind::Double:
            return NumberText(real, form, culture);
        case Kind::Text:
            return std::string(text);
        case Kind::Date:
            return DateTime(whole).ToString(form);
        case Kind::Duration:
            return TimeSpan(whole).ToString(form);
    }
    return {};
}

namespace {
/// Removes white space around the number and a plus sign.
std::string_view BareNumber(std::string_view text) {
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(Blanks) + 1);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

template <class Number>
std::optional<Number> WholeTextAsNumber(std::string_view text) {
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}
}  // namespace

std::optional<double> ParseNumber(std::string_view text) {
    std::string number(BareNumber(text));
    size_t digits = number.find_first_of("0123456789.");
    if (digits > size_t(number.starts_with('-'))) return std::nullopt;  // rejects "inf" and "nan" too
    auto wholeEnd = std::find_if(number.begin(), number.end(), [](char c) { return c == '.' || c == 'e' || c == 'E'; });
    if (digits != number.npos && number[digits] != '.') {
        number.erase(std::remove(number.begin() + ptrdiff_t(digits), wholeEnd, ','), wholeEnd);
    }
    return WholeTextAsNumber<double>(number);
}

template <std::integral T>
std::optional<T> ParseInteger(std::string_view text) {
    return WholeTextAsNumber<T>(BareNumber(text));
}
template std::optional<int> ParseInteger(std::string_view);
template std::optional<int64_t> ParseInteger(std::string_view);
template std::optional<uint32_t> ParseInteger(std::string_view);
template std::optional<uint64_t> ParseInteger(std::string_view);

std::string FormatList(std::string_view format, std::span<const FormatValue> arguments, const NumberCulture& culture,
                       std::string* problem) {
    std::string text;
    auto keep = [&](std::string_view asWritten, const char* why) {
        text += asWritten;
        if (problem && problem->empty()) *problem = why;
    };
    for (size_t i = 0; i < format.size();) {
        size_t brace = std::min(format.find_first_of("{}", i), format.size());
        text += format.substr(i, brace - i);
        i = brace;
        if (i == format.size()) break;
        if (format.substr(i + 1).starts_with(format[i])) {
            text += format[i];
            i += 2;
            continue;
        }
        size_t end = format[i] == '{' ? format.find('}', i) : format.npos;
        if (end == format.npos) {
            keep(format.substr(i, 1), "a brace without its counterpart");
            ++i;
            continue;
        }
        Place place;
        if (!ParsePlace(format.substr(i + 1, end - i - 1), place)) {
            keep(format.substr(i, 1), "braces without a number");
            ++i;
            continue;
        }
        if (size_t(place.index) >= arguments.size()) {
            keep(format.substr(i, end + 1 - i), "a place without an argument");
        } else {
            std::string value = arguments[size_t(place.index)].ToString(place.form, culture);
            size_t width = size_t(std::abs(place.width)), length = CharacterCount(value);
            std::string blanks(width > length ? width - length : 0, ' ');
            text += place.width < 0 ? value + blanks : blanks + value;
        }
        i = end + 1;
    }
    return text;
}

}  // namespace Engine
