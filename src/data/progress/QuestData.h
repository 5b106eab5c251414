#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct QuestConfig {
    void Describe(Engine::Fields&) {}
};

class QuestData : public RemoteConfigurableData<QuestConfig> {};

}  // namespace Stratolance
