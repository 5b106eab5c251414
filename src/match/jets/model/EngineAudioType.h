#pragma once

namespace Stratolance::Match {

/// Sound of the engines of an aircraft or a ship.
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
