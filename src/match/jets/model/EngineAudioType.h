#pragma once

namespace Stratolance::Match {

/// How an aircraft's or a ship's engines sound.
enum class EngineAudioType {
    OneEngineLarge = 1,
    OneEngineSmall = 2,
    TwoEngineLarge = 3,
    TwoEngineSmall = 4,
    AirplaneA = 5,
    AirplaneB = 6,
    AirShipA = 7,
    UFO = 8,
};

}  // namespace Stratolance::Match
