#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Pictures and colours that clans can choose for their badge.
class ClanBadgeCollection {
public:
    void Describe(Engine::Fields& fields);

    // Names of the pictures.
    const std::vector<std::string>& ShapesArray() const { return shapes; }
    const std::vector<std::string>& SymbolsArray() const { return symbols; }
    /// Colours as RRGGBB in hexadecimal digits. Never empty.
    const std::vector<std::string>& Colors() const;
    /// Return the name, or the first picture's name if the given one is unknown.
    std::string GetShape(std::string_view name) const { return Known(shapes, name); }
    std::string GetSymbol(std::string_view name) const { return Known(symbols, name); }

private:
    static std::string Known(const std::vector<std::string>& pictures, std::string_view name);

    std::vector<std::string> shapes, symbols, colors;
};

}  // namespace Stratolance
