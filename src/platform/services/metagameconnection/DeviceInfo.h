#pragma once

#include <string>

namespace Harrowen::MetagameBase {

/// Information about the device that is sent to the metagame server when the game connects.
struct DeviceInfo {
    std::string fiu;  // id of the game's first installation
    std::string bundleId;
    std::string deviceType;
    std::string osVersion;
    std::string region;
    std::string language;
    std::string adId;  // not sent to the server
};

}  // namespace Harrowen::MetagameBase
