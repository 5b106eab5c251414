/*
 * Takes the star tiers from the server's login message and loads them as the section's
 * configuration, which can also be described as JSON fields.
 */
#include "data/economy/StarTierData.h"

#include "protocol/economy/star_tier.pb.h"

namespace Stratolance {

void StarTierData::LoadFromProto(const protos::StarTierConfig* message) {
    // Without a message, the configuration loaded earlier stays in use.
    if (!message) return;
    Stratolance::StarTierConfig config;
    for (const protos::StarTierInfo& tier : message->tiers()) {
        // The order of the message must be kept, because a tier is found by its position.
        config.tiers.push_back({tier.fragments(), tier.currency_cost_to_unlock_next_tier(), tier.stat_increment()});
    }
    Load(std::move(config));
}

void StarTier::Describe(Engine::Fields& fields) {
    fields("Fragments", fragments)("CurrencyCostToUnlockNextTier", currencyCostToUnlockNextTier);
    fields("StatIncrement", statIncrement);
}
void StarTierConfig::Describe(Engine::Fields& fields) {
    fields("Tiers", tiers);
}

}  // namespace Stratolance
