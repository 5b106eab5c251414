#pragma once

namespace Stratolance {

/// What players pay for another name.
struct NameChange {
    /// The first changes cost nothing.
    static constexpr int FreeChanges = 2;
    /// What the others are bought as.
    static constexpr const char* ProductId = "name.change";
};

}  // namespace Stratolance
