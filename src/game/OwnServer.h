#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace Stratolance {

class GameServices;
class LocalBilling;
class LocalServer;
class LocalVideos;

/// The built-in server, used if no other server is chosen in the settings. Also runs the services that other game
/// servers run separately: the store for real-money purchases, videos, news and the help centre.
class OwnServer {
public:
    /// Throws if the server can't run, for example because the disk is full.
    OwnServer();
    ~OwnServer();

    const std::string& Address() const;
    uint16_t Port() const;
    /// Returns the password that the game has to send in the handshake. It is a new one for each server.
    const std::string& Password() const;

    /// Returns the file in which the server keeps its accounts. It exists if somebody has already played on this
    /// server.
    static std::filesystem::path AccountsFile();

private:
    void RestoreLogin();
    void ServeNewsAndHelp();

    std::unique_ptr<LocalServer> server;
    std::unique_ptr<LocalBilling> billing;
    std::unique_ptr<LocalVideos> videos;
    std::unique_ptr<GameServices> services;
};

}  // namespace Stratolance
