#pragma once

#include <string>
#include <vector>

#include <google/protobuf/repeated_field.h>

#include "data/KnownNames.h"
#include "engine/base/Describe.h"

namespace protos {
class SimpleReward;
}

namespace Stratolance {

enum class RewardType { INVALID, CURRENCY, CONSUMABLE, PAINTJOB, LOOTBOX };

/// One entry in a list of rewards.
struct SimpleReward {
    static constexpr const char* SoftCurrencyCategory = "soft";
    static constexpr const char* HardCurrencyCategory = "hard";

    RewardType type = RewardType::INVALID;
    /// "soft" or "hard" for a currency, otherwise the id of the item.
    std::string category;
    int amount = 0;

    void Describe(Engine::Fields& fields);
    bool IsSoftCurrency() const;
    bool IsHardCurrency() const;

    /// Converts the server's name of a type, such as "paintJob".
    static RewardType FromProto(std::string_view type);
    /// Returns the names of all types.
    static KnownNames TypeNames();
    static std::vector<SimpleReward> FromProto(
        const google::protobuf::RepeatedPtrField<protos::SimpleReward>& messages);
};

}  // namespace Stratolance
