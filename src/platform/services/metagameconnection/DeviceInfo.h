#pragma once

#include <string>

namespace Harrowen::MetagameBase {

/// What the metagame server is told of the device when the game connects.
struct DeviceInfo {
    std::string fiu;  // of the game's first installation
    std::string bundleId;
    std::string deviceType;
    std::string osVersion;
    std::string region;
    std::string language;
    std::string adId;  // not told to the server
};

}  // namespace Harrowen::MetagameBase
