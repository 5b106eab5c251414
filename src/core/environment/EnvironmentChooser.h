#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "libs/settings/ModuleData.h"

namespace Stratolance {

enum class EnvironmentMode { Stag, Local, Prod };

/// The host names of the metagame servers; that of production may name a port, "127.0.0.1:9000". Without one for
/// production the game brings its own server.
struct MetagameServers : Dravo::ModuleData<MetagameServers> {
    std::string production, staging;
    /// A server on another machine must have one of the keys in the player's certificate file, not only a certificate
    /// that fits.
    bool keyPinning = true;

    void Describe(Engine::Fields& fields) {
        fields("production", production)("staging", staging)("keyPinning", keyPinning);
    }
};

/// How to reach one metagame server.
struct ServerEnvironment {
    std::string quenzaServerURL;
    int quenzaServerPort = 3250;
    /// Off only for a server on this machine.
    bool quenzaUseSSL = true;
};

/// Which metagame server the game plays on: always production. The other two can be set up for tools.
class EnvironmentChooser {
public:
    static EnvironmentMode CurrentEnvironmentMode() { return EnvironmentMode::Prod; }
    static ServerEnvironment Environment(EnvironmentMode mode);
    static ServerEnvironment CurrentEnvironment() { return Environment(CurrentEnvironmentMode()); }
    /// "Prod"
    static std::string GetCurrentEnvironmentIdentifier();
    static bool IsProdEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Prod; }
    static bool IsStagEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Stag; }
    static bool IsLocalEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Local; }

    /// By which servers on other machines are known: the one that a friend has given the player, or the game's own.
    static std::filesystem::path CertificateFile();

    /// For tools that read the stored choice; the game keeps to production.
    static void SetCurrentEnvironment(EnvironmentMode mode);
    /// Which of the staging servers' stacks is asked for: "00"
    static std::string CurrentStack();
    static void SetCurrentStack(int number);
    static void SetLocalServerURL(std::string_view url);
    static void SetLocalServerPort(int port);
};

}  // namespace Stratolance
