#pragma once

#include "engine/base/Curve.h"
#include "engine/world/EntityLoader.h"

namespace Stratolance::Match {

/// How the on-screen stick responds. Read from content/match/AnalogStick.json.
struct AnalogStickData {
    /// Maps how far the stick is pushed to the strength of the input, both from 0 to 1.
    Engine::Curve inputCurve = Engine::Curve::Line();

    AnalogStickData() { Engine::ReadJson(Engine::ContentJson("match/AnalogStick"), *this); }
    void Describe(Engine::Fields& fields) { fields("inputCurve", inputCurve); }
};

}  // namespace Stratolance::Match
