#include "metagame/requests/AuthFile.h"

#include "core/environment/EnvironmentChooser.h"
#include "core/preferences/EnvPlayerPrefs.h"
#include "core/preferences/Settings.h"
#include "engine/base/Crypto.h"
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
/// Returns the player's id from a file with a login. Empty if the file is missing or damaged.
static std::string PlayerIn(const std::string& file) {
    try {
        const auto player = Harrowen::FilePersistency(file).Read<Harrowen::Authentication::Player>();
        return player ? player->id : "";
    } catch (const std::exception&) {
        return {};
    }
}
bool AuthFile::IsDamaged() {
    return HasLocalAuthData() && PlayerIn(GetAuthFilePath()).empty();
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
    Logger::LogError("This server has no account for the login in {0}. The file was renamed to {1}", file, aside);
}

std::string AuthFile::HashOfCertificate() {
    const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    const std::filesystem::path file = EnvironmentChooser::CertificateFile();
    const bool isFromOwner = file == Engine::World::Current().Options().data / file.filename();
    if (server.IsBuiltIn() || !server.quenzaUseSSL || !isFromOwner) return {};
    const auto certificate = Engine::ReadFile(file);
    return certificate ? Engine::Hex(Engine::Sha256(*certificate)) : "";
}
/// Returns the key of a preference: the hash of the certificate with which the player last logged in or began anew at
/// this address.
static std::string KeyOfLastHash() {
    const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    return "certificateAt." + server.quenzaServerURL + ":" + std::to_string(server.quenzaServerPort);
}
/// Returns whether the player last logged in on a server with another certificate.
static bool BelongsElsewhere(const std::string& playerId) {
    const std::string last = EnvPlayerPrefs::ServerOfLogin, hash = AuthFile::HashOfCertificate();
    return !hash.empty() && last.starts_with(playerId + " ") && last != playerId + " " + hash;
}

/// Returns the file with the copy of the login for the current server. Empty for the built-in server.
static std::string CopyForServer() {
    const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    if (server.IsBuiltIn()) return {};
    // The address may contain any characters, and names of files are limited to 255 bytes.
    constexpr size_t LongestHost = 100;
    const std::string host = Engine::EscapeUrl(server.quenzaServerURL).substr(0, LongestHost);
    const std::string copies = AuthFile::GetAuthFilePath() + ".server-", hash = AuthFile::HashOfCertificate();
    const std::string byAddress = copies + host + "-" + std::to_string(server.quenzaServerPort);
    if (hash.empty()) return byAddress;
    // Earlier versions named all copies by the address. Servers in different homes may have the same one.
    std::error_code ignored;
    if (!std::filesystem::exists(copies + hash) && !BelongsElsewhere(PlayerIn(byAddress))) {
        std::filesystem::rename(byAddress, copies + hash, ignored);
    }
    return copies + hash;
}
/// Deletes the current server's copy of the login in use, so that RestoreForServer doesn't bring it back. Also stores
/// the server's certificate, so that the player isn't asked again whether they know the server by an older one.
static void ForgetForServer() {
    const std::string copy = CopyForServer();
    EnvPlayerPrefs::SetString(KeyOfLastHash(), AuthFile::HashOfCertificate());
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
    const std::string copy = CopyForServer(), hash = HashOfCertificate();
    if (copy.empty()) return;
    if (!hash.empty()) {
        EnvPlayerPrefs::ServerOfLogin = player.id + " " + hash;
        EnvPlayerPrefs::SetString(KeyOfLastHash(), hash);
    }
    try {
        Harrowen::FilePersistency(copy).Write(player);
    } catch (const std::exception& error) {
        Logger::LogError(error, "Can't keep a copy of the login for this server");
    }
}
bool AuthFile::IsForOtherServer() {
    const std::string file = GetAuthFilePath();
    // Servers with different certificates may share their accounts, for example if friends take turns at hosting.
    return BelongsElsewhere(PlayerIn(file)) && Engine::ReadFile(CopyForServer()) != Engine::ReadFile(file);
}
void AuthFile::TakeToServer() {
    // If the player closes the game before the login and then plays elsewhere, RestoreForServer needs the copy.
    if (!PlayerIn(GetAuthFilePath()).empty()) {
        KeepForServer(*GetAuthFilePersistency().Read<Harrowen::Authentication::Player>());
    }
}
/// Returns the hash by which the player may know the current server if its certificate is new: the last one at this
/// address or, if the address is new, too, that of the last friend's server. The player may have played elsewhere
/// since. IsForOtherServer returns true for the login with this hash, so that the player is asked.
static std::string EarlierHash() {
    const std::string last = EnvPlayerPrefs::ServerOfLogin;
    return EnvPlayerPrefs::GetString(KeyOfLastHash(), last.substr(last.rfind(' ') + 1));
}
bool AuthFile::RestoreForServer() {
    const std::string file = GetAuthFilePath();
    std::string copy = CopyForServer(), hash = HashOfCertificate();
    if (!hash.empty() && !std::filesystem::exists(copy)) {
        hash = EarlierHash();
        copy = file + ".server-" + hash;
    }
    const auto accepted = copy.empty() ? std::nullopt : Engine::ReadFile(copy);
    if (!accepted || accepted == Engine::ReadFile(file)) return false;
    Engine::FileReplacement login(file, Engine::PrivateFile);
    login.Write(*accepted);
    KeepCopy();
    login.Commit();
    if (!hash.empty()) EnvPlayerPrefs::ServerOfLogin = PlayerIn(file) + " " + hash;
    UnlinkNextPlayer();
    Engine::Log(Engine::LogLevel::Info, "[AuthFile] The player returns to the login in " + copy);
    return true;
}

}  // namespace Stratolance
