#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Engine {

enum class NetworkKind { None, Carrier, Local };

/// Facts about the computer's hardware and system. Texts are empty and numbers 0 if the system doesn't report them.
struct MachineInfo {
    std::string model, brand;
    /// The computer's name in its network.
    std::string hostName;
    /// For example "Debian GNU/Linux 12 (bookworm)" and "12". If the distribution has no version, systemVersion is the
    /// kernel's, such as "6.17.13".
    std::string operatingSystem, systemVersion;
    std::string processorType;
    int processorCount = 0;
    int processorMegahertz = 0;
    int memoryMegabytes = 0;
    /// Identifies this computer in all games built on this engine. It is a hash, so it doesn't reveal the machine's own
    /// id. Empty if the system has none.
    std::string uniqueId;

    /// Returns the facts, which are read once. The following functions return current values instead. Their argument is
    /// the folder that contains the system's files, so that tests can pass files of their own.
    static const MachineInfo& Get();
    static MachineInfo Read(const std::filesystem::path& root = "/");
    /// Returns how much memory programs can still allocate.
    static int AvailableMegabytes();
    /// Returns the charge of the computer's own battery from 0 to 1. Empty if there is no battery.
    static std::optional<float> BatteryLevel(const std::filesystem::path& root = "/");
    /// Returns true if the computer is connected to any network.
    static bool HasNetwork(const std::filesystem::path& root = "/");
    /// Returns the kind of the current connection. Carrier is a mobile network, which may cost the player money.
    static NetworkKind Network(const std::filesystem::path& root = "/");
};

}  // namespace Engine
