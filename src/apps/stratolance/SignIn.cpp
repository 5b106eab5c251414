#include "apps/stratolance/SignIn.h"

#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/world/ProgramFolders.h"
#include "engine/world/World.h"

using Engine::Json;

namespace {

/// Returns a secret of this user, made on first use. It proves the identity to servers; the name alone would let
/// anybody sign in as somebody else.
std::string SecretOfThisUser() {
    const std::filesystem::path file = Engine::UserDataFolder("stratolance") / "sign-in.key";
    if (auto known = Engine::ReadFile(file)) return *known;
    const std::string secret = Engine::Hex(Engine::RandomBytes(32));
    Engine::ReplaceFile(file, secret, Engine::PrivateFile);
    return secret;
}

}  // namespace

void SignInAs(Engine::World& world, const std::string& identity) {
    const std::string proof = Engine::Hex(Engine::Sha256(SecretOfThisUser() + identity));
    const Json token{{"userId", identity}, {"tokenString", proof}};
    // Key in the preferences. The player stays signed in until they sign out, even if the game restarts.
    constexpr const char* SignedIn = "SignIn.Identity";
    auto answer = [&kept = world.GetPreferences(), token, identity](std::string_view method, auto&,
                                                                    const Engine::DeviceListener& listener) {
        if (method == "isInitialized") return Json(true);
        if (method == "init") listener("onInitComplete", {});
        if (method == "logInWithReadPermissions") {
            kept.SetString(SignedIn, identity);
            listener("onResult", {Json::object({{"accessToken", token}})});
        }
        if (method == "logOut") kept.Delete(SignedIn);
        const bool isSignedIn = kept.GetString(SignedIn) == identity;
        if (method == "isLoggedIn") return Json(isSignedIn);
        return method == "getCurrentAccessToken" && isSignedIn ? token : Json();
    };
    Engine::Device::Of(world).SetClass("FacebookSdk", answer);
}
