#include "metagame/requests/AuthFile.h"

#include "core/environment/EnvironmentChooser.h"
#include "engine/world/World.h"
#include "platform/Runtime/Services/MetagameConnection/authentication/MetagameAuthenticationClient.h"

namespace Stratolance {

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
std::string AuthFile::GetPlayerIdFromAuthFile() {
    auto player = GetAuthFilePersistency().Read<Harrowen::Authentication::Player>();
    return player ? player->id : "";
}

}  // namespace Stratolance
