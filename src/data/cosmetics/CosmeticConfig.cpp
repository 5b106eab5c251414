/*
 * Maps the settings shared by decals and paint jobs to their configuration keys.
 */
#include "data/cosmetics/CosmeticConfig.h"

#include "data/economy/OnePrice.h"

namespace Stratolance {

void CosmeticConfig::Describe(Engine::Fields& fields) {
    fields("Id", id)("Name", name)("Rarity", rarity)("AvailableInLootboxes", availableInLootboxes);
    fields("AvailableOnlyByOffer", availableOnlyByOffer)("AvailableOnlyInBattlePass", availableOnlyInBattlePass);
    fields("TierToUnlock", tierToUnlock)("DisableForBots", disableForBots);
    // Reads the price with plain OnePrice. Aircraft prices use a reader that sets the tier
    // multiplier to 0, which doesn't happen here.
    fields("AttributesIncrement", attributesIncrement)
        .As<OnePrice>("PurchaseInfo", purchaseInfo)("LiveOpsInfo", liveOpsInfo);
    fields("RequiredStarFragmentsToEquip", requiredStarFragmentsToEquip);
}

}  // namespace Stratolance
