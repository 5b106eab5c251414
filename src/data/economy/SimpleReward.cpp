#include "data/economy/SimpleReward.h"

#include "protocol/economy/rewards.pb.h"

namespace Stratolance {
namespace {

RewardType TypeOf(std::string_view name) {
    if (name == "currency") return RewardType::CURRENCY;
    if (name == "consumable") return RewardType::CONSUMABLE;
    if (name == "paintJob") return RewardType::PAINTJOB;
    if (name == "lootbox") return RewardType::LOOTBOX;
    return RewardType::INVALID;
}

}  // namespace

std::vector<SimpleReward> SimpleReward::FromProto(
    const google::protobuf::RepeatedPtrField<protos::SimpleReward>& messages) {
    std::vector<SimpleReward> rewards;
    for (const protos::SimpleReward& message : messages) {
        rewards.push_back({TypeOf(message.type()), message.category(), Engine::Saturate<int>(double(message.amount()))});
    }
    return rewards;
}

}  // namespace Stratolance
