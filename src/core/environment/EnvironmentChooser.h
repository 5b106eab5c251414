#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "libs/settings/ModuleData.h"

namespace Stratolance {

enum class EnvironmentMode { Stag, Local, Prod };

/// Addresses of the metagame servers. "production" may include a port, such as "127.0.0.1:9000"; if it is empty, the
/// game starts its built-in server.
struct MetagameServers : Dravo::ModuleData<MetagameServers> {
    std::string production, staging;
    /// True if the certificate of a remote server must contain a public key that is also in
    /// EnvironmentChooser::CertificateFile. False if any valid certificate will do. Ignored if that file also contains
    /// a key for players.
    bool keyPinning = true;

    void Describe(Engine::Fields& fields) {
        fields("production", production)("staging", staging)("keyPinning", keyPinning);
    }
};

/// Address of one metagame server.
struct ServerEnvironment {
    std::string quenzaServerURL;
    int quenzaServerPort = 3250;
    /// False only for a local server.
    bool quenzaUseSSL = true;

    /// True if the game plays on its built-in server, which nobody else can join.
    bool IsBuiltIn() const { return quenzaServerURL.empty(); }
};

/// Selects the metagame server that the game connects to. This is always the one of production.
class EnvironmentChooser {
public:
    static EnvironmentMode CurrentEnvironmentMode() { return EnvironmentMode::Prod; }
    static ServerEnvironment Environment(EnvironmentMode mode);
    static ServerEnvironment CurrentEnvironment() { return Environment(CurrentEnvironmentMode()); }
    /// Returns "Prod".
    static std::string GetCurrentEnvironmentIdentifier();
    static bool IsProdEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Prod; }
    static bool IsStagEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Stag; }
    static bool IsLocalEnvironment() { return CurrentEnvironmentMode() == EnvironmentMode::Local; }

    /// Returns the path of the certificate that identifies remote servers: the one in the player's data folder, or else
    /// the one that comes with the game.
    static std::filesystem::path CertificateFile();

    // The following functions store a choice, but the game uses production anyway.

    static void SetCurrentEnvironment(EnvironmentMode mode);
    /// Number of the staging server, such as "00".
    static std::string CurrentStack();
    static void SetCurrentStack(int number);
    static void SetLocalServerURL(std::string_view url);
    static void SetLocalServerPort(int port);
};

}  // namespace Stratolance
