#include "metagame/requests/AuthFile.h"

#include "core/environment/EnvironmentChooser.h"
#include "core/preferences/Settings.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/net/WebRequest.h"
#include "engine/world/World.h"
#include "libs/logging/Logger.h"
#include "platform/services/metagameconnection/authentication/MetagameAuthenticationClient.h"

namespace Stratolance {

/// Marks all sign-in providers as disconnected, since they belong to the old account.
static void UnlinkNextPlayer() {
    for (auto* linked : {&Settings::AppleIsConnected, &Settings::GoogleIsConnected, &Settings::FacebookIsConnected}) {
        *linked = false;
    }
    Settings::Save();
}

std::string AuthFile::GetAuthFilePath() {
    std::string suffix =
        EnvironmentChooser::IsProdEnvironment() ? "" : EnvironmentChooser::GetCurrentEnvironmentIdentifier();
    return Engine::World::Current().Options().data / ("auth" + suffix + ".json");
}

Harrowen::FilePersistency AuthFile::GetAuthFilePersistency() {
    return Harrowen::FilePersistency(GetAuthFilePath());
}
Harrowen::FilePersistency AuthFile::GetConfigFilePersistency() {
    return Harrowen::FilePersistency(Engine::World::Current().Options().data);
}

bool AuthFile::HasLocalAuthData() {
    return std::filesystem::exists(GetAuthFilePath());
}
bool AuthFile::IsDamaged() {
    try {
        return HasLocalAuthData() && GetPlayerIdFromAuthFile().empty();
    } catch (const std::exception&) {
        return true;
    }
}
std::string AuthFile::GetPlayerIdFromAuthFile() {
    auto player = GetAuthFilePersistency().Read<Harrowen::Authentication::Player>();
    return player ? player->id : "";
}
/// Returns a file name that isn't taken yet, for a login that was in use.
static std::string PlaceAside(const std::string& file) {
    int number = 1;
    const auto aside = [&] { return file + ".other-" + std::to_string(number); };
    while (std::filesystem::exists(aside())) ++number;
    return aside();
}
void AuthFile::KeepCopy() {
    if (!HasLocalAuthData()) return;
    const std::string file = GetAuthFilePath();
    std::filesystem::copy_file(file, PlaceAside(file));
}
void AuthFile::PutAside() {
    if (!HasLocalAuthData()) return;
    const std::string file = GetAuthFilePath(), aside = PlaceAside(file);
    std::filesystem::rename(file, aside);
    Logger::LogError("This server doesn't accept the login in {0}. The file was renamed to {1}", file, aside);
}

/// Returns the file with the copy of the login for the current server. Empty for the built-in server.
static std::string CopyForServer() {
    const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    if (server.IsBuiltIn()) return {};
    // The address may contain any characters, and names of files are limited to 255 bytes.
    constexpr size_t LongestHost = 100;
    const std::string host = Engine::EscapeUrl(server.quenzaServerURL).substr(0, LongestHost);
    return AuthFile::GetAuthFilePath() + ".server-" + host + "-" + std::to_string(server.quenzaServerPort);
}
/// Deletes the current server's copy of the login in use. Otherwise RestoreForServer would bring the login back.
static void ForgetForServer() {
    const std::string copy = CopyForServer();
    std::error_code ignored;
    if (!copy.empty() && Engine::ReadFile(copy) == Engine::ReadFile(AuthFile::GetAuthFilePath())) {
        std::filesystem::remove(copy, ignored);
    }
}
void AuthFile::ForgetPlayer() {
    const std::filesystem::path file = GetAuthFilePath();
    ForgetForServer();
    std::error_code error;
    std::filesystem::rename(file, file.string() + ".deleted", error);
    if (error) Logger::LogError("Can't rename the login file {0}: {1}", file.string(), error.message());
    UnlinkNextPlayer();
}
void AuthFile::BeginAnew() {
    ForgetForServer();
    PutAside();
    UnlinkNextPlayer();
}

void AuthFile::KeepForServer(const Harrowen::Authentication::Player& player) {
    const std::string copy = CopyForServer();
    if (copy.empty()) return;
    try {
        Harrowen::FilePersistency(copy).Write(player);
    } catch (const std::exception& error) {
        Logger::LogError(error, "Can't keep a copy of the login for this server");
    }
}
bool AuthFile::RestoreForServer() {
    const std::string file = GetAuthFilePath(), copy = CopyForServer();
    const auto accepted = copy.empty() ? std::nullopt : Engine::ReadFile(copy);
    if (!accepted || accepted == Engine::ReadFile(file)) return false;
    Engine::FileReplacement login(file, Engine::PrivateFile);
    login.Write(*accepted);
    KeepCopy();
    login.Commit();
    UnlinkNextPlayer();
    Engine::Log(Engine::LogLevel::Info, "[AuthFile] The player returns to the login in " + copy);
    return true;
}

}  // namespace Stratolance
