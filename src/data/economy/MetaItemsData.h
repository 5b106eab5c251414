/*
 * Declares a remote configuration section that has no fields.
 */
#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct MetaItemConfigs {
    void Describe(Engine::Fields&) {}
};

class MetaItemsData : public RemoteConfigurableData<MetaItemConfigs> {};

}  // namespace Stratolance
