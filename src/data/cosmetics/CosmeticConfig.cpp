#include "data/cosmetics/CosmeticConfig.h"

namespace Stratolance {

void CosmeticConfig::Describe(Engine::Fields& fields) {
    fields("Id", id)("Name", name)("Rarity", rarity)("AvailableInLootboxes", availableInLootboxes);
    fields("AvailableOnlyByOffer", availableOnlyByOffer)("AvailableOnlyInBattlePass", availableOnlyInBattlePass);
    fields("TierToUnlock", tierToUnlock)("DisableForBots", disableForBots);
    fields("AttributesIncrement", attributesIncrement)("PurchaseInfo", purchaseInfo)("LiveOpsInfo", liveOpsInfo);
    fields("RequiredStarFragmentsToEquip", requiredStarFragmentsToEquip);
}

}  // namespace Stratolance
