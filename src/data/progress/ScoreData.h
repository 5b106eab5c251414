#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct Scores {
    void Describe(Engine::Fields&) {}
};

class ScoreData : public RemoteConfigurableData<Scores> {};

}  // namespace Stratolance
