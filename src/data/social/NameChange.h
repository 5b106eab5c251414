#pragma once

namespace Stratolance {

/// Rules for changing a player's name.
struct NameChange {
    /// Number of changes that are free of charge.
    static constexpr int FreeChanges = 2;
    /// Id of the product that players buy for any further change.
    static constexpr const char* ProductId = "name.change";
};

}  // namespace Stratolance
