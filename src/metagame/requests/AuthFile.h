#pragma once

#include <string>

#include "libs/persistence/FilePersistency.h"

namespace Harrowen::Authentication {
struct Player;
}

namespace Stratolance {

/// The file with the player's login on this device. Anybody who has a copy of it can log in as the player.
struct AuthFile {
    static std::string GetAuthFilePath();
    static Harrowen::FilePersistency GetAuthFilePersistency();
    static bool HasLocalAuthData();
    /// Returns whether the file exists but contains no valid login.
    static bool IsDamaged();
    /// Returns an empty text if there is no file. Throws Engine::JsonError if the file is damaged.
    static std::string GetPlayerIdFromAuthFile();
    /// Renames the file and disconnects the sign-in providers, so that the next login creates a new account. Call it if
    /// the account was deleted.
    static void ForgetPlayer();
    /// Saves a copy of the login beside the file. Call it before another account is used on this device.
    static void KeepCopy();
    /// Renames the file and keeps older renamed files. Call it if the server doesn't accept the login.
    static void PutAside();
    /// Like PutAside, and also disconnects the sign-in providers, so that the next login creates a new account.
    static void BeginAnew();

    // Players may use several servers in turns, which have different accounts. The built-in server isn't among them,
    // because it finds the player's login by itself. The others are recognised by the certificate that their owners
    // give to the players, or by the address if they need none.

    /// Returns the hash of the certificate that the player got from the owner of the current server. Empty if the
    /// server needs none. The whole file counts, because owners could add the certificate of another server to theirs.
    static std::string HashOfCertificate();
    /// Keeps a copy of the login for the current server. Call it after each login. Logs an error if that fails.
    static void KeepForServer(const Harrowen::Authentication::Player& player);
    /// Returns true if the login belongs to a server with another certificate. Don't send it in that case: the owner of
    /// the current server could use it there.
    static bool IsForOtherServer();
    /// Makes IsForOtherServer return false, and keeps a copy of the login for the current server. Call it if the player
    /// says that the server only has a new certificate.
    static void TakeToServer();
    /// Calls KeepCopy, and then replaces the login by the one that the current server has accepted last. If the
    /// server's certificate is new, takes the last login at its address, or the one for the last friend's server if the
    /// address is new, too. IsForOtherServer returns true for these. Call it if the login is missing, is for another
    /// server or isn't accepted. Returns false if there is no other. If it throws, for example because the disk is
    /// full, the login is unchanged.
    static bool RestoreForServer();

    /// Storage for named files in the data folder, such as the downloaded configuration.
    static Harrowen::FilePersistency GetConfigFilePersistency();
};

}  // namespace Stratolance
