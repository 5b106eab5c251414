#pragma once

#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// The price of improving one item; players choose the currency.
struct Cost {
    float hard = 0, soft = 0;
    void Describe(Engine::Fields& fields) { fields("Hard", hard)("Soft", soft); }
};

/// What a consumable can be improved into.
struct UpgradeInfo {
    std::string successorId;
    Stratolance::Cost cost;
    void Describe(Engine::Fields& fields) { fields("SuccessorId", successorId)("Cost", cost); }
};

}  // namespace Stratolance
