#include "engine/device/MachineInfo.h"

#include <filesystem>
#include <fstream>
#include <thread>

#include <unistd.h>

#include "engine/base/Crypto.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"

namespace Engine {
namespace {

using Path = std::filesystem::path;

std::string FirstLine(const Path& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return Trim(line);
}

/// Returns the value of the first line with this name, without quotes.
std::string Entry(const Path& path, std::string_view name, char separator) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        size_t end = line.find(separator);
        if (end != line.npos && Trim(line.substr(0, end)) == name) return Trim(line.substr(end + 1), " \t\"");
    }
    return {};
}

std::string HostName(const Path& root) {
    return FirstLine(root / "proc/sys/kernel/hostname");
}

/// Returns a text that differs between machines and stays the same on each. Containers often have no id. Most have a
/// random host name instead.
std::string IdOfMachine(const Path& root) {
    for (const char* path : {"etc/machine-id", "var/lib/dbus/machine-id"}) {
        if (std::string id = FirstLine(root / path); !id.empty()) return id;
    }
    return HostName(root);
}

/// Returns the distribution's version, or the kernel's if the distribution has none, such as Debian testing.
std::string SystemVersion(const Path& root) {
    if (std::string version = Entry(root / "etc/os-release", "VERSION_ID", '='); !version.empty()) return version;
    const std::string kernel = FirstLine(root / "proc/sys/kernel/osrelease");
    const std::string version = kernel.substr(0, kernel.find_first_not_of("0123456789."));
    return version.substr(0, version.find_last_not_of('.') + 1);
}

/// Returns the processor's highest clock rate in megahertz, or its current one if the system doesn't tell more. The
/// current one is much lower while the processor rests.
int Megahertz(const Path& root) {
    const auto kilohertz = ParseNumber(FirstLine(root / "sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"));
    if (kilohertz) return int(*kilohertz / 1000);
    return int(ParseNumber(Entry(root / "proc/cpuinfo", "cpu MHz", ':')).value_or(0));
}

/// Returns the network devices with a default route, beginning with the one that is used.
std::vector<std::string> DefaultRoutes(const Path& root) {
    std::ifstream routes(root / "proc/net/route");
    std::vector<std::string> devices;
    std::string device, destination, gateway, flags, references, uses, metric, mask, rest;
    while (routes >> device >> destination >> gateway >> flags >> references >> uses >> metric >> mask &&
           std::getline(routes, rest)) {
        // Some VPNs have a route for each half of all addresses. The first one differs only in the mask.
        if (destination == "00000000" && mask == "00000000") devices.push_back(device);
    }
    return devices;
}

}  // namespace

MachineInfo MachineInfo::Read(const Path& root) {
    MachineInfo info;
    info.model = FirstLine(root / "sys/class/dmi/id/product_name");
    info.brand = FirstLine(root / "sys/class/dmi/id/sys_vendor");
    info.hostName = HostName(root);
    info.operatingSystem = Entry(root / "etc/os-release", "PRETTY_NAME", '=');
    info.systemVersion = SystemVersion(root);
    info.processorType = Entry(root / "proc/cpuinfo", "model name", ':');
    info.processorCount = int(std::thread::hardware_concurrency());
    info.processorMegahertz = Megahertz(root);
    info.memoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    // The machine's own id must stay secret, so only a hash is used.
    const std::string machine = IdOfMachine(root);
    if (!machine.empty()) info.uniqueId = Hex(Sha256("stratolance " + machine)).substr(0, 16);
    return info;
}

const MachineInfo& MachineInfo::Get() {
    static const MachineInfo info = Read();
    return info;
}

int MachineInfo::AvailableMegabytes() {
    const std::string kilobytes = Entry("/proc/meminfo", "MemAvailable", ':');
    return int(ParseNumber(kilobytes.substr(0, kilobytes.find(' '))).value_or(0) / 1024);
}

std::optional<float> MachineInfo::BatteryLevel(const Path& root) {
    std::error_code error;
    for (auto& supply : std::filesystem::directory_iterator(root / "sys/class/power_supply", error)) {
        if (FirstLine(supply.path() / "type") != "Battery") continue;
        if (FirstLine(supply.path() / "scope") == "Device") continue;  // belongs to a wireless mouse or the like
        if (const auto percent = ParseNumber(FirstLine(supply.path() / "capacity"))) return float(*percent) / 100;
    }
    return std::nullopt;
}

bool MachineInfo::HasNetwork(const Path& root) {
    const std::vector<std::string> routes = DefaultRoutes(root);
    std::error_code error;
    for (auto& network : std::filesystem::directory_iterator(root / "sys/class/net", error)) {
        const std::string state = FirstLine(network.path() / "operstate");
        if (state == "up") return true;
        // The state of working modems is unknown, but also that of VPNs and bridges without internet.
        if (state == "unknown" && !routes.empty() && network.path().filename() == routes.front()) return true;
    }
    return false;
}

NetworkKind MachineInfo::Network(const Path& root) {
    if (!HasNetwork(root)) return NetworkKind::None;
    for (const std::string& device : DefaultRoutes(root)) {
        const Path network = root / "sys/class/net" / device;
        const bool isMobile = Entry(network / "uevent", "DEVTYPE", '=') == "wwan";
        if (isMobile || device.starts_with("ppp")) return NetworkKind::Carrier;
        if (FirstLine(network / "operstate") == "up") break;  // otherwise it may be a VPN over one of the next devices
    }
    return NetworkKind::Local;
}

}  // namespace Engine
