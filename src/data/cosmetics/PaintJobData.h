#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

class NewEconomyConfiguration;
struct PaintJobs {
    void Describe(Engine::Fields&) {}
};

class PaintJobData : public RemoteConfigurableData<PaintJobs> {
public:
    void SetupNewEconomyParameters(const NewEconomyConfiguration&) {}
};

}  // namespace Stratolance
