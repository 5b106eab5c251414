#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct IAPPiggyBankDataConfig {
    void Describe(Engine::Fields&) {}
};

class IAPPiggyBankData : public RemoteConfigurableData<IAPPiggyBankDataConfig> {};

}  // namespace Stratolance
