#pragma once

#include <optional>
#include <string>

namespace Engine {

enum class NetworkKind { None, Carrier, Local };

/// Facts about the computer's hardware and system. Texts are empty and numbers 0 if the system doesn't report them.
struct MachineInfo {
    std::string model, brand;
    /// The computer's name in its network.
    std::string hostName;
    /// For example "Debian GNU/Linux 12 (bookworm)" and "12".
    std::string operatingSystem, systemVersion;
    std::string processorType;
    int processorCount = 0;
    int processorMegahertz = 0;
    int memoryMegabytes = 0;
    /// Identifies this computer in all games built on this engine. It is a hash, so it doesn't reveal the machine's own
    /// id. Empty if the system has none.
    std::string uniqueId;

    /// Returns the facts, which are read once. The following functions return current values instead.
    static const MachineInfo& Get();
    /// Returns how much memory programs can still allocate.
    static int AvailableMegabytes();
    /// Returns the battery's charge from 0 to 1. Empty if there is no battery.
    static std::optional<float> BatteryLevel();
    /// Returns true if the computer is connected to any network.
    static bool HasNetwork();
    /// Returns the kind of the current connection. Carrier is a mobile network, which may cost the player money.
    static NetworkKind Network();
};

}  // namespace Engine
