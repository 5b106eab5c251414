#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct RatingConfig {
    /// Number of battles after which the player is first asked for a rating.
    int firstDisplayBattleAmount = 0;
    int maxDisplayAmount = 0;
    /// Number of further battles before the player is asked again.
    int battleAmountIncrement = 0;
    int minAndroidApiLevel = 0;

    void Describe(Engine::Fields& fields) {
        fields("firstDisplayBattleAmount", firstDisplayBattleAmount)("maxDisplayAmount", maxDisplayAmount);
        fields("battleAmountIncrement", battleAmountIncrement)("minAndroidApiLevel", minAndroidApiLevel);
    }
};

/// Configuration of when players are asked to rate the game.
class RatingData : public RemoteConfigurableData<RatingConfig> {
public:
    int FirstDisplayBattleAmount() const { return RemoteConfig().firstDisplayBattleAmount; }
    int MaxDisplayAmount() const { return RemoteConfig().maxDisplayAmount; }
    int BattleAmountIncrement() const { return RemoteConfig().battleAmountIncrement; }
    int MinAndroidApiLevel() const { return RemoteConfig().minAndroidApiLevel; }
};

}  // namespace Stratolance
