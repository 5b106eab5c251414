/*
 * Puts back the default clamp of each gyro axis, roll and pitch, whose configured clamp is zero or
 * negative.
 */
#include "data/match/GyroData.h"

#include "libs/logging/Logger.h"

namespace Stratolance {

void GyroData::Repair(GyroConfig& config) const {
    for (GyroAxisConfig* axis : {&config.roll, &config.pitch}) {
        if (axis->clamp > 0) continue;
        Logger::LogError("The configuration section Gyro has a clamp that is not above 0");
        axis->clamp = GyroAxisConfig{}.clamp;
    }
}

}  // namespace Stratolance
