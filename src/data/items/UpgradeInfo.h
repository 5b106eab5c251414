#pragma once

#include <string>

#include "engine/base/Describe.h"

namespace Stratolance {

/// Price for upgrading a single item. Players can pay in either currency.
struct Cost {
    float hard = 0, soft = 0;
    void Describe(Engine::Fields& fields) { fields("Hard", hard)("Soft", soft); }
};

/// The item that a consumable can be upgraded to, and the price.
struct UpgradeInfo {
    std::string successorId;
    Stratolance::Cost cost;
    void Describe(Engine::Fields& fields) { fields("SuccessorId", successorId)("Cost", cost); }
};

}  // namespace Stratolance
