/*
 * Instantiates MakeSection for each economy section listed here. Explicit instantiation emits the
 * function in this translation unit, so code that sees only the template's declaration can link to
 * it. The section's header must be included above, because instantiation needs the complete class.
 */
#include "data/MakeSection.h"
#include "data/economy/EnergyData.h"
#include "data/economy/InstantRespawnData.h"
#include "data/economy/OfferImpressionData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RestorePurchasesData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/economy/StarTierData.h"

namespace Stratolance {

template SectionPointer MakeSection<EnergyData>();
template SectionPointer MakeSection<InstantRespawnData>();
template SectionPointer MakeSection<StarTierData>();
template SectionPointer MakeSection<OfferImpressionData>();
template SectionPointer MakeSection<PurchasableData>();
template SectionPointer MakeSection<RestorePurchasesData>();
template SectionPointer MakeSection<RewardsCalendarData>();
template SectionPointer MakeSection<SkipDeliveryCostData>();

}  // namespace Stratolance
