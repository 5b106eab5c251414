#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Adapts all water to the quality level.
class WaterQuality : public Engine::Component {
public:
    void UdpateWaterQuality();
    void OnStart() override { UdpateWaterQuality(); }
    void OnFrame() override { UdpateWaterQuality(); }

private:
    int currentQuality = -1;
};

/// Like WaterQuality, but only for the water on its own entity, which must have a MeshRenderer.
class WaterQualityGraph : public Engine::Component {
public:
    void UdpateWaterQuality();
    void OnStart() override { UdpateWaterQuality(); }
    void OnFrame() override { UdpateWaterQuality(); }

private:
    int currentQuality = -1;
};

}  // namespace Stratolance::Match
