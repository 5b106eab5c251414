#pragma once

#include <string>
#include <vector>

#include <google/protobuf/repeated_field.h>

#include "engine/base/Describe.h"

namespace protos {
class SimpleReward;
}

namespace Stratolance {

enum class RewardType { INVALID, CURRENCY, CONSUMABLE, PAINTJOB, LOOTBOX };

/// One entry of a list of rewards.
struct SimpleReward {
    RewardType type = RewardType::INVALID;
    /// Which one of that type: "soft", "hard" or an id.
    std::string category;
    int amount = 0;

    void Describe(Engine::Fields& fields) { fields("Type", type)("Category", category)("Amount", amount); }
    static std::vector<SimpleReward> FromProto(
        const google::protobuf::RepeatedPtrField<protos::SimpleReward>& messages);
};

}  // namespace Stratolance
