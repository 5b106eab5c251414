/*
 * Ties the offer types to the content files they are read from and to the protocol's messages. The
 * Describe methods bind each key to a field, and KnownName links some strings to a list of names.
 * Of brings a configured reward into the uniform form of type, category and amount, from which
 * AsRewards and AsSimpleReward build messages.
 */
#include "standins/metagame/Offers.h"

#include <algorithm>

#include "data/economy/Price.h"
#include "data/economy/SimpleReward.h"
#include "data/progress/BattlePassRules.h"
#include "protocol/Message.h"
#include "protocol/social/arms_race.pb.h"
#include "standins/metagame/MatchGoals.h"

namespace Stratolance::Local {

// KnownName takes a function as its template argument, so the array is wrapped in one.
static KnownNames PassTypes() {
    return {std::begin(BattlePassTypes), std::end(BattlePassTypes)};
}

void SimpleRewardOffer::Describe(Engine::Fields& fields) {
    fields.As<KnownName<SimpleReward::TypeNames>>("type", type)("category", category)("amount", amount);
}
void QuestOffer::Kind::Describe(Engine::Fields& fields) {
    fields.As<KnownName<QuestKinds>>("template", templateId)("targets", targets);
}
void MissionOffer::Describe(Engine::Fields& fields) {
    fields.As<KnownName<MissionTypes>>("type", type)("target", target);
}
void BattlePassOffer::Describe(Engine::Fields& fields) {
    fields.As<KnownName<PassTypes>>("type", type)("theme", theme)("localizationKey", localizationKey);
    fields("premiumProductId", premiumProductId)("days", days)("milestones", milestones);
    fields("pointsPerMilestone", pointsPerMilestone)("free", free)("premium", premium)("missions", missions);
}

// Soft, hard and generic currencies share the type "currency" and differ in their category: 50 of
// "softCurrency" become {"currency", CurrencyType::Soft, 50}. The config's id counts only for the
// other types.
SimpleRewardOffer SimpleRewardOffer::Of(const protos::RewardConfig& config) {
    const std::string& type = config.type();
    if (type == "softCurrency") return {"currency", CurrencyType::Soft, config.amount()};
    if (type == "hardCurrency") return {"currency", CurrencyType::Hard, config.amount()};
    if (type == "genericCurrency") return {"currency", config.id(), config.amount()};
    return {type, config.id(), config.amount()};
}

// Fills at most one part of the message. A type without a branch here gives an empty message, not
// an error.
protos::Rewards SimpleRewardOffer::AsRewards() const {
    protos::Rewards rewards;
    if (type == "currency" && category == "soft") {
        rewards.set_soft(amount);
    } else if (type == "currency" && category == "hard") {
        rewards.set_hard(amount);
    } else if (type == "currency") {
        Protocol::Set(*rewards.mutable_new_currencies(), category, amount);
    } else if (type == "consumable") {
        Protocol::Set(*rewards.mutable_consumables(), category, amount);
    } else if (type == "paintJob") {
        // A paint job is added once, whatever the amount.
        rewards.add_paint_jobs()->set_id(category);
    }
    return rewards;
}

// Copies the fields unchanged, so lootboxes keep their type and id here, unlike in AsRewards.
protos::SimpleReward SimpleRewardOffer::AsSimpleReward() const {
    protos::SimpleReward reward;
    reward.set_type(type);
    reward.set_category(category);
    reward.set_amount(amount);
    return reward;
}

}  // namespace Stratolance::Local
