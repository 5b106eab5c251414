#pragma once

#include <string>

#include "libs/persistence/FilePersistency.h"

namespace Stratolance {

/// Where the player's identity is kept on this device. Whoever has the file is the player.
struct AuthFile {
    static std::string GetAuthFilePath();
    static Harrowen::FilePersistency GetAuthFilePersistency();
    static bool HasLocalAuthData();
    /// Whether there is a file, but no player in it.
    static bool IsDamaged();
    /// Empty when there is none. Throws Engine::JsonError for a damaged file.
    static std::string GetPlayerIdFromAuthFile();
    /// The next login creates an account. The file stays beside its place.
    static void ForgetPlayer();
    /// Before somebody else plays on this device: the login stays in a file beside its place.
    static void KeepCopy();
    /// Of a login of no use here: keeps all that were put aside.
    static void PutAside();
    /// The next login creates an account, in place of one that is of no use here.
    static void BeginAnew();

    /// The folder of the stored configurations, for named files.
    static Harrowen::FilePersistency GetConfigFilePersistency();
};

}  // namespace Stratolance
