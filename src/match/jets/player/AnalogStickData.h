#pragma once

#include "engine/base/Curve.h"
#include "engine/world/EntityLoader.h"

namespace Stratolance::Match {

/// How the stick on the screen answers, from content/match/AnalogStick.json.
struct AnalogStickData {
    /// The stick's length by how far it is pushed, both from 0 to 1.
    Engine::Curve inputCurve = Engine::Curve::Line();

    AnalogStickData() { Engine::ReadJson(Engine::ContentJson("match/AnalogStick"), *this); }
    void Describe(Engine::Fields& fields) { fields("inputCurve", inputCurve); }
};

}  // namespace Stratolance::Match
