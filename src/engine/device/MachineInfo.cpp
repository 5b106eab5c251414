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

std::string FirstLine(const char* path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return Trim(line);
}

/// Returns the value of the first line with this name, without quotes.
std::string Entry(const char* path, std::string_view name, char separator) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        size_t end = line.find(separator);
        if (end != line.npos && Trim(line.substr(0, end)) == name) return Trim(line.substr(end + 1), " \t\"");
    }
    return {};
}

std::string HostName() {
    return FirstLine("/proc/sys/kernel/hostname");
}

/// Returns a text that differs between machines and stays the same on each. Containers often have no id. Most have a
/// random host name instead.
std::string IdOfMachine() {
    for (const char* path : {"/etc/machine-id", "/var/lib/dbus/machine-id"}) {
        if (std::string id = FirstLine(path); !id.empty()) return id;
    }
    return HostName();
}

/// Returns the processor's highest clock rate in megahertz, or its current one if the system doesn't tell more. The
/// current one is much lower while the processor rests.
int Megahertz() {
    const auto kilohertz = ParseNumber(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"));
    if (kilohertz) return int(*kilohertz / 1000);
    return int(ParseNumber(Entry("/proc/cpuinfo", "cpu MHz", ':')).value_or(0));
}

MachineInfo Read() {
    MachineInfo info;
    info.model = FirstLine("/sys/class/dmi/id/product_name");
    info.brand = FirstLine("/sys/class/dmi/id/sys_vendor");
    info.hostName = HostName();
    info.operatingSystem = Entry("/etc/os-release", "PRETTY_NAME", '=');
    info.systemVersion = Entry("/etc/os-release", "VERSION_ID", '=');
    info.processorType = Entry("/proc/cpuinfo", "model name", ':');
    info.processorCount = int(std::thread::hardware_concurrency());
    info.processorMegahertz = Megahertz();
    info.memoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    // The machine's own id must stay secret, so only a hash is used.
    const std::string machine = IdOfMachine();
    if (!machine.empty()) info.uniqueId = Hex(Sha256("stratolance " + machine)).substr(0, 16);
    return info;
}

}  // namespace

const MachineInfo& MachineInfo::Get() {
    static const MachineInfo info = Read();
    return info;
}

int MachineInfo::AvailableMegabytes() {
    const std::string kilobytes = Entry("/proc/meminfo", "MemAvailable", ':');
    return int(ParseNumber(kilobytes.substr(0, kilobytes.find(' '))).value_or(0) / 1024);
}

std::optional<float> MachineInfo::BatteryLevel() {
    std::error_code error;
    for (auto& supply : std::filesystem::directory_iterator("/sys/class/power_supply", error)) {
        if (FirstLine((supply.path() / "type").c_str()) != "Battery") continue;
        if (const auto percent = ParseNumber(FirstLine((supply.path() / "capacity").c_str())))
            return float(*percent) / 100;
    }
    return std::nullopt;
}

bool MachineInfo::HasNetwork() {
    std::error_code error;
    for (auto& network : std::filesystem::directory_iterator("/sys/class/net", error)) {
        if (FirstLine((network.path() / "operstate").c_str()) == "up") return true;
    }
    return false;
}

NetworkKind MachineInfo::Network() {
    if (!HasNetwork()) return NetworkKind::None;
    std::ifstream routes("/proc/net/route");
    std::string name, destination, rest;
    while (routes >> name >> destination && std::getline(routes, rest)) {
        if (destination != "00000000") continue;
        const bool isMobile = Entry(("/sys/class/net/" + name + "/uevent").c_str(), "DEVTYPE", '=') == "wwan";
        return isMobile || name.starts_with("ppp") ? NetworkKind::Carrier : NetworkKind::Local;
    }
    return NetworkKind::Local;
}

}  // namespace Engine
