#pragma once

#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Lets all water leave out what the level of quality doesn't pay for.
class WaterQuality : public Engine::Component {
public:
    void UdpateWaterQuality();
    void OnStart() override { UdpateWaterQuality(); }
    void OnFrame() override { UdpateWaterQuality(); }

private:
    int currentQuality = -1;
};

/// The same for the water of the renderer beside it alone.
class WaterQualityGraph : public Engine::Component {
public:
    void UdpateWaterQuality();
    void OnStart() override { UdpateWaterQuality(); }
    void OnFrame() override { UdpateWaterQuality(); }

private:
    int currentQuality = -1;
};

}  // namespace Stratolance::Match
