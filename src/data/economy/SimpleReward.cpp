/*
 * Converts the server's simple reward entries to SimpleReward and tells soft from hard currency.
 * One table links type names to RewardType, and both the conversion and the list of known names
 * use it, so a new type needs only an enum value and a row there.
 */
#include "data/economy/SimpleReward.h"

#include "engine/base/Text.h"
#include "protocol/economy/rewards.pb.h"

namespace Stratolance {

static constexpr std::pair<std::string_view, RewardType> SimpleRewardTypes[]{{"currency", RewardType::CURRENCY},
                                                                             {"consumable", RewardType::CONSUMABLE},
                                                                             {"paintJob", RewardType::PAINTJOB},
                                                                             {"lootbox", RewardType::LOOTBOX}};

RewardType SimpleReward::FromProto(std::string_view type) {
    // An unknown name isn't an error but gives INVALID. The list overload keeps such entries, so
    // its users have to handle that type.
    return FindIn(SimpleRewardTypes, type).value_or(RewardType::INVALID);
}
KnownNames SimpleReward::TypeNames() {
    return NamesIn(SimpleRewardTypes);
}

bool SimpleReward::IsSoftCurrency() const {
    // Ignores case, so "Soft" matches as well, and the constant itself must stay in lower case.
    // The type isn't checked: any entry with this category counts as soft currency.
    return Engine::ToLower(category) == SoftCurrencyCategory;
}
bool SimpleReward::IsHardCurrency() const {
    return Engine::ToLower(category) == HardCurrencyCategory;
}

std::vector<SimpleReward> SimpleReward::FromProto(
    const google::protobuf::RepeatedPtrField<protos::SimpleReward>& messages) {
    std::vector<SimpleReward> rewards;
    for (const protos::SimpleReward& message : messages) {
        // Results keep the order and number of the messages.
        rewards.push_back(
            {FromProto(message.type()), message.category(), Engine::Saturate<int>(double(message.amount()))});
    }
    return rewards;
}

void SimpleReward::Describe(Engine::Fields& fields) {
    fields("Type", type)("Category", category)("Amount", amount);
}

}  // namespace Stratolance
