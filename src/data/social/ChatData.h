#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ChatConfig {
    void Describe(Engine::Fields&) {}
};

class ChatData : public RemoteConfigurableData<ChatConfig> {};

}  // namespace Stratolance
