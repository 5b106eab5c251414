#pragma once

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct VoiceOverConfig {
    // Voice in the cockpit. Cooldowns are in seconds.
    float ammoWarningCooldown = 0, targetWarningCooldown = 0;
    int lowAltitudeTrigger = 0, warningSpeedTrigger = 0;

    // Voices from the control tower. All values are fractions from 0 to 1.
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

/// Configuration of the spoken messages in matches.
class VoiceOverData : public RemoteConfigurableData<VoiceOverConfig> {
public:
    // Seconds until the voice can repeat that there are no missiles left, or that an enemy has locked on to the jet.
    float AmmoWarning() const { return RemoteConfig().ammoWarningCooldown; }
    float TargetWarning() const { return RemoteConfig().targetWarningCooldown; }
    /// Altitude below which the voice warns of the ground.
    int LowAltitude() const { return RemoteConfig().lowAltitudeTrigger; }
    /// Speed in miles per hour below which the voice warns that the jet is too slow.
    int WarningSpeed() const { return RemoteConfig().warningSpeedTrigger; }

    /// Probability that the tower doesn't say a message.
    float TowerSilenceChance() const { return RemoteConfig().defaultSilenceChance; }
    /// Fraction of all ship parts that must be destroyed before the tower praises the attackers.
    float PercentageToTriggerSuccessfulAttack() const { return RemoteConfig().percentageToTriggerSuccessfulAttack; }
    /// Fraction of the match's duration after which the tower tells the defenders that the match is almost over.
    float PercentageToTriggerSuccessfulDefense() const { return RemoteConfig().percentageToTriggerSuccessfulDefense; }
    // Probabilities of the speakers. The third one speaks in the remaining cases.
    float CharacterTowerPercentage() const { return RemoteConfig().characterTowerPercentage; }
    float CharacterViperPercentage() const { return RemoteConfig().characterViperPercentage; }
};

}  // namespace Stratolance
