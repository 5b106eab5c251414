#pragma once

#include <optional>
#include <string>

namespace Engine {

enum class NetworkKind { None, Carrier, Local };

/// What the machine is made of. Texts are empty and numbers 0 where the system doesn't tell.
struct MachineInfo {
    std::string model, brand;
    /// "Debian GNU/Linux 12 (bookworm)", and the "12" of it.
    std::string operatingSystem, systemVersion;
    std::string processorType;
    int processorCount = 0;
    int processorMegahertz = 0;
    int memoryMegabytes = 0;
    /// The same for every run of this program on this machine; tells nothing to other programs.
    std::string uniqueId;

    /// Read once.
    static const MachineInfo& Get();
    /// What programs can still have of the memory, now.
    static int AvailableMegabytes();
    /// From 0 to 1, now; none for a machine without a battery.
    static std::optional<float> BatteryLevel();
    /// Whether the machine is connected to any network, now.
    static bool HasNetwork();
    /// By which it reaches others: a phone company's network may cost money.
    static NetworkKind Network();
};

}  // namespace Engine
