#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct PictureInPictureConfig {
    bool enabled = false;
    void Describe(Engine::Fields& fields) { fields("Enabled", enabled); }
};

/// Configuration of the second view in a corner of the screen during matches.
class PictureInPictureData : public RemoteConfigurableData<PictureInPictureConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
};

}  // namespace Stratolance
