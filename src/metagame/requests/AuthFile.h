#pragma once

#include <string>

#include "libs/persistence/FilePersistency.h"

namespace Stratolance {

/// Where the player's identity is kept on this device. Whoever has the file is the player.
struct AuthFile {
    static std::string GetAuthFilePath();
    static Harrowen::FilePersistency GetAuthFilePersistency();
    static bool HasLocalAuthData();
    /// Empty when there is none. Throws Engine::JsonError for a damaged file.
    static std::string GetPlayerIdFromAuthFile();
    /// The next login creates an account. The file stays beside its place.
    static void ForgetPlayer();
    /// The same for a login of no use here. Keeps all that were put aside.
    static void PutAside();

    /// The folder of the stored configurations, for named files.
    static Harrowen::FilePersistency GetConfigFilePersistency();
};

}  // namespace Stratolance
