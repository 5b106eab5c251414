#pragma once

#include <string>

namespace Stratolance {

/// Facts about the device that the game sends to the metagame server when it connects.
class QVDeviceInfoRetriever {
public:
    /// Both ids come from the analytics service and may be empty.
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
