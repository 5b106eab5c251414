#include "core/device/QVDeviceInfoRetriever.h"

#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"

namespace Stratolance {
namespace {
/// Returns the fallback if a fact is unknown, because the server requires a value for each.
std::string Or(std::string fact, const char* fallback) {
    return fact.empty() ? fallback : fact;
}
}  // namespace

std::string QVDeviceInfoRetriever::BundleId() const {
    return Dravo::BuildInfo::Data().bundleIdentifier;
}
std::string QVDeviceInfoRetriever::DeviceType() const {
    return Or(Dravo::DeviceInfo::Model(), "MacBook Pro");
}
std::string QVDeviceInfoRetriever::OSVersion() const {
    return Or(Dravo::DeviceInfo::SystemVersion(), "13.1");
}
std::string QVDeviceInfoRetriever::Region() const {
    return Or(Dravo::Region::Id(), "BR");
}
std::string QVDeviceInfoRetriever::Language() const {
    return Or(Dravo::Region::Locale(), "pt");
}

}  // namespace Stratolance
