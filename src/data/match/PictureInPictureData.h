#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PictureInPictureConfig {
    void Describe(Engine::Fields&) {}
};

class PictureInPictureData : public RemoteConfigurableData<PictureInPictureConfig> {};

}  // namespace Stratolance
