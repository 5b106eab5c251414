#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

/// Configuration of how ships are displayed in matches. Their health depends on the game mode.
struct ShipsConfig {
    int partCount = 0;
    /// Seconds that the ships need to reach their destination.
    float startingEta = 0;
    bool showShipsInScreen = false, showShipsWithDifferentIcons = false;

    void Describe(Engine::Fields& fields) {
        fields("PartCount", partCount)("StartingEta", startingEta);
        fields("ShowShipsInScreen", showShipsInScreen)("ShowShipsWithDifferentIcons", showShipsWithDifferentIcons);
    }
};

class ShipData : public RemoteConfigurableData<ShipsConfig> {};

}  // namespace Stratolance
