#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct VoiceOverConfig {
    // The aircraft's voice. Cooldowns are seconds
    float ammoWarningCooldown = 0, targetWarningCooldown = 0;
    int lowAltitudeTrigger = 0, warningSpeedTrigger = 0;

    // The control tower. All are shares from 0 to 1
    float defaultSilenceChance = 0;
    float percentageToTriggerSuccessfulAttack = 0, percentageToTriggerSuccessfulDefense = 0;
    float characterTowerPercentage = 0, characterViperPercentage = 0;

    void Describe(Engine::Fields& fields) {
        fields("AmmoWarningCooldown", ammoWarningCooldown)("TargetWarningCooldown", targetWarningCooldown);
        fields("LowAltitudeTrigger", lowAltitudeTrigger)("WarningSpeedTrigger", warningSpeedTrigger);
        fields("DefaultSilenceChance", defaultSilenceChance);
        fields("PercentageToTriggerSuccessfulAttack", percentageToTriggerSuccessfulAttack);
        fields("PercentageToTriggerSuccessfulDefense", percentageToTriggerSuccessfulDefense);
        fields("CharacterTowerPercentage", characterTowerPercentage);
        fields("CharacterViperPercentage", characterViperPercentage);
    }
};

/// When voices speak in a match, and which.
class VoiceOverData : public RemoteConfigurableData<VoiceOverConfig> {
public:
    // Seconds until the out-of-missiles and the locked-on line may come again
    float AmmoWarning() const { return RemoteConfig().ammoWarningCooldown; }
    float TargetWarning() const { return RemoteConfig().targetWarningCooldown; }
    /// The height at which the voice warns of the ground.
    int LowAltitude() const { return RemoteConfig().lowAltitudeTrigger; }
    /// The speed below which the voice warns of the engine, as the speedometer shows it.
    int WarningSpeed() const { return RemoteConfig().warningSpeedTrigger; }

    /// How often the tower keeps a line to itself.
    float TowerSilenceChance() const { return RemoteConfig().defaultSilenceChance; }
    /// The share of all ship parts destroyed at which the attackers are praised.
    float PercentageToTriggerSuccessfulAttack() const { return RemoteConfig().percentageToTriggerSuccessfulAttack; }
    /// The share of the match at which the defenders are told that it is almost over.
    float PercentageToTriggerSuccessfulDefense() const { return RemoteConfig().percentageToTriggerSuccessfulDefense; }
    // Who speaks; a third character has the rest
    float CharacterTowerPercentage() const { return RemoteConfig().characterTowerPercentage; }
    float CharacterViperPercentage() const { return RemoteConfig().characterViperPercentage; }
};

}  // namespace Stratolance
