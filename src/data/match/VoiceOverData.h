#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct VoiceOverConfig {
    void Describe(Engine::Fields&) {}
};

class VoiceOverData : public RemoteConfigurableData<VoiceOverConfig> {};

}  // namespace Stratolance
