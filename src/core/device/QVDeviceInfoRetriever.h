#pragma once

#include <string>

namespace Stratolance {

/// What the metagame server is told about the device when the game connects.
class QVDeviceInfoRetriever {
public:
    /// Both ids come from the analytics and may be empty.
    QVDeviceInfoRetriever(std::string firstInstallId, std::string adId)
        : firstInstallId(std::move(firstInstallId)), adId(std::move(adId)) {}

    std::string FIU() const { return firstInstallId; }
    std::string BundleId() const;
    std::string DeviceType() const;
    std::string OSVersion() const;
    std::string Region() const;
    std::string Language() const;
    std::string AdId() const { return adId; }

private:
    std::string firstInstallId, adId;
};

}  // namespace Stratolance
