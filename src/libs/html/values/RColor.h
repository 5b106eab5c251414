/*
 * A colour packed into one integer, with accessors that shift and mask its bytes. Comparison and
 * hash use only that integer, so equal colours have equal hashes and colours can be keys of
 * ordered and unordered containers.
 */
#pragma once

#include <algorithm>
#include <compare>
#include <cstdint>
#include <functional>

namespace Html {

/// A colour with eight bits each for alpha, red, green and blue, from the highest byte to the lowest.
class RColor {
public:
    static const RColor Empty, Transparent, Black, White, WhiteSmoke, LightGray;

    constexpr RColor() = default;
    // Takes the value as it is, without a range check.
    constexpr explicit RColor(int64_t value) : value(value) {}
    /// Throws std::invalid_argument if a component isn't between 0 and 255.
    static RColor FromArgb(int alpha, int red, int green, int blue);
    static RColor FromArgb(int red, int green, int blue) { return FromArgb(255, red, green, blue); }

    constexpr int A() const { return int(value >> 24 & 255); }
    constexpr int R() const { return int(value >> 16 & 255); }
    constexpr int G() const { return int(value >> 8 & 255); }
    constexpr int B() const { return int(value & 255); }
    constexpr int64_t Value() const { return value; }
    // Bright if the strongest component is at least 128; alpha doesn't matter. Pure blue is
    // therefore bright.
    constexpr bool IsBright() const { return std::max({R(), G(), B()}) >= 128; }
    // Empty and Transparent are the same value, so a transparent black counts as empty as well.
    constexpr bool IsEmpty() const { return value == 0; }

    friend constexpr auto operator<=>(const RColor&, const RColor&) = default;

private:
    int64_t value = 0;
};

// Defined after the class, because a constexpr object needs the complete type.
inline constexpr RColor RColor::Empty{};
inline constexpr RColor RColor::Transparent{};
inline constexpr RColor RColor::Black{0xFF000000};
inline constexpr RColor RColor::White{0xFFFFFFFF};
inline constexpr RColor RColor::WhiteSmoke{0xFFF5F5F5};
inline constexpr RColor RColor::LightGray{0xFFD3D3D3};

}  // namespace Html

template <>
struct std::hash<Html::RColor> {
    size_t operator()(Html::RColor color) const { return std::hash<int64_t>()(color.Value()); }
};
