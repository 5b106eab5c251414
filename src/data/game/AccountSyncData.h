#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct AccountSyncConfig {
    void Describe(Engine::Fields&) {}
};

class AccountSyncData : public RemoteConfigurableData<AccountSyncConfig> {};

}  // namespace Stratolance
