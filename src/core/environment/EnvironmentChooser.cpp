/*
 * Works out which metagame server to connect to, and with which port and encryption. Environment
 * builds the address for a mode: production and staging come from the module's data, the local one
 * from the stored preferences. The setters only write preferences and save them at once; of these,
 * Environment reads just the local address and port.
 */
#include "core/environment/EnvironmentChooser.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/net/TcpConnection.h"

namespace Stratolance {
namespace {

// Stored values are found by these exact texts. Changing even the spelling of one would lose what
// players have saved under it.
constexpr const char* ModeKey = "environmenthooser::currentenvironmentkey";
constexpr const char* StackKey = "stagenvironment::currentstackkey";
constexpr const char* LocalUrlKey = "localenvironment::serverurlkey";
constexpr const char* LocalPortKey = "localenvironment::serverportkey";

Engine::Preferences& Store() {
    return Engine::World::Current().GetPreferences();
}

/// Returns the host and port of an address that the player may have copied, such as "http://example.com:3250/".
std::string WithoutDecoration(std::string_view address) {
    // The example becomes "example.com:3250": first the scheme goes, then leading slashes, then
    // everything from the next slash on. A text of slashes alone becomes empty.
    std::string server = Engine::Trim(address);
    if (const size_t scheme = server.find("://"); scheme != std::string::npos) server.erase(0, scheme + 3);
    server.erase(0, server.find_first_not_of('/'));
    return server.substr(0, server.find('/'));
}

}  // namespace

ServerEnvironment EnvironmentChooser::Environment(EnvironmentMode mode) {
    ServerEnvironment environment;
    if (mode == EnvironmentMode::Prod) {
        const std::string server = WithoutDecoration(MetagameServers::Data().production);
        // The last colon separates the port: "Example.com:9000" gives the host "example.com" and
        // port 9000. Without a colon, substr takes the whole text and the default port 3250 stays.
        const size_t colon = server.rfind(':');
        // The server names its other services in lower case, and they are only trusted if the host is the same.
        environment.quenzaServerURL = Engine::ToLower(server.substr(0, colon));
        if (colon != std::string::npos) environment.quenzaServerPort = std::atoi(server.c_str() + colon + 1);
    } else if (mode == EnvironmentMode::Stag) {
        environment.quenzaServerURL = MetagameServers::Data().staging;
    } else {
        environment.quenzaServerURL = Store().GetString(LocalUrlKey, "localhost");
        environment.quenzaServerPort = Store().GetInt(LocalPortKey, environment.quenzaServerPort);
    }
    environment.quenzaUseSSL = !Engine::IsThisMachine(environment.quenzaServerURL);
    return environment;
}

std::filesystem::path EnvironmentChooser::CertificateFile() {
    constexpr const char* Name = "zorv-cert.crt";
    const Engine::WorldOptions& options = Engine::World::Current().Options();
    const std::filesystem::path own = options.data / Name;
    // The player's own file wins if it exists. Otherwise the other path is returned without a
    // check, so callers may get the path of a file that doesn't exist.
    return std::filesystem::exists(own) ? own : options.content / Name;
}

std::string EnvironmentChooser::GetCurrentEnvironmentIdentifier() {
    return std::string(Engine::EnumName(CurrentEnvironmentMode()));
}

void EnvironmentChooser::SetCurrentEnvironment(EnvironmentMode mode) {
    Store().SetInt(ModeKey, int(mode));
    Store().Save();
}

std::string EnvironmentChooser::CurrentStack() {
    return Store().GetString(StackKey, "00");
}
void EnvironmentChooser::SetCurrentStack(int number) {
    // Pads to two digits, so 7 is stored as "07", in the same form as the default "00".
    Store().SetString(StackKey, Engine::Format("{0:00}", number));
    Store().Save();
}
void EnvironmentChooser::SetLocalServerURL(std::string_view url) {
    Store().SetString(LocalUrlKey, url);
    Store().Save();
}
void EnvironmentChooser::SetLocalServerPort(int port) {
    Store().SetInt(LocalPortKey, port);
    Store().Save();
}

}  // namespace Stratolance
