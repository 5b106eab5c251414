/*
 * Instantiates MakeSection for the data classes of consumables, enhancements, lootboxes and meta
 * items, so that other source files can link to it.
 */
#include "data/MakeSection.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/items/LootboxData.h"
#include "data/items/MetaItemsData.h"

namespace Stratolance {

template SectionPointer MakeSection<ConsumablesData>();
template SectionPointer MakeSection<EnhancementData>();
template SectionPointer MakeSection<LootboxData>();
template SectionPointer MakeSection<MetaItemsData>();

}  // namespace Stratolance
