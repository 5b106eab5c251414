#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PictureInPictureConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

/// Whether matches show a second view in a corner.
class PictureInPictureData : public RemoteConfigurableData<PictureInPictureConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
};

}  // namespace Stratolance
