#include "data/MakeSection.h"
#include "data/items/ConsumablesData.h"
#include "data/items/LootboxData.h"

namespace Stratolance {

template SectionPointer MakeSection<ConsumablesData>();
template SectionPointer MakeSection<LootboxData>();

}  // namespace Stratolance
