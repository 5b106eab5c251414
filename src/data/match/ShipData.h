#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// How the interface shows the ships of a match. How strong they are depends on the game mode.
struct ShipsConfig {
    int partCount = 0;
    /// Seconds to their destination when they set out.
    float startingEta = 0;
    bool showShipsInScreen = false, showShipsWithDifferentIcons = false;

    void Describe(Engine::Fields& fields) {
        fields("PartCount", partCount)("StartingEta", startingEta);
        fields("ShowShipsInScreen", showShipsInScreen)("ShowShipsWithDifferentIcons", showShipsWithDifferentIcons);
    }
};

class ShipData : public RemoteConfigurableData<ShipsConfig> {};

}  // namespace Stratolance
