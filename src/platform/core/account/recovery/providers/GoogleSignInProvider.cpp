#include "platform/core/account/recovery/providers/GoogleSignInProvider.h"

#include "engine/device/Device.h"
#include "platform/core/utilities/JWTHelper.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* BridgeClassName = "riz.ovivididazorada.zeruvavo_android.googlesignin.GoogleSignInAndroidEntry";

}  // namespace

void GoogleSignInEditorBridge::Refuse(const std::string& call) const {
    logger.LogWarning(call +
                      " called in Editor - this is a no-op implementation. Google Sign-In will not work in the "
                      "Editor.");
}

bool GoogleSignInEditorBridge::Initialize() {
    Refuse("Initialize");
    return true;
}

Engine::Task<ProviderLogin> GoogleSignInEditorBridge::SignIn() {
    Refuse("SignIn");
    co_return ProviderLogin{{}, "Google Sign-In is not available in the editor. Try it on a device or in a build."};
}

Engine::Task<std::string> GoogleSignInEditorBridge::SignOut() {
    Refuse("SignOut");
    co_return std::string();
}

bool GoogleSignInAndroidBridge::IsAvailable() const {
    Engine::Device& device = Engine::Device::Current();
    return device.HasClass(BridgeClassName) && (!isInitialized || device.Get<bool>(BridgeClassName, "isAvailable"));
}

bool GoogleSignInAndroidBridge::Initialize() {
    auto hear = [pending = pending, threading = threading](std::string_view method,
                                                           const std::vector<Engine::Json>& arguments) {
        auto text = [&arguments](size_t i) {
            return i < arguments.size() && arguments[i].is_string() ? arguments[i].get<std::string>() : std::string();
        };
        threading.Dispatch([pending, method = std::string(method), first = text(0), second = text(1)] {
            if (method == "OnSignInSuccess") pending->signIn.Complete(ProviderLogin{{{first, second, {}}}, {}});
            if (method == "OnSignInFailure") pending->signIn.Complete(ProviderLogin{{}, first});
            if (method == "OnSignOutSuccess") pending->signOut.Complete(std::string());
            if (method == "OnSignOutFailure") pending->signOut.Complete(first);
        });
        return Engine::Json();
    };
    const Engine::Json answer = Engine::Device::Current().Call(BridgeClassName, "initialize", {}, hear);
    isInitialized = answer.is_boolean() && answer.get<bool>();
    if (!isInitialized) logger.LogWarning("Native initialize() returned false");
    return isInitialized;
}

Engine::Task<ProviderLogin> GoogleSignInAndroidBridge::SignIn() {
    pending->signIn.Complete(ProviderLogin{{}, "Another sign-in has begun"});
    pending->signIn = {};
    const auto answer = pending->signIn.GetTask();
    if (isInitialized)
        Engine::Device::Current().Call(BridgeClassName, "signIn");
    else
        pending->signIn.Complete(ProviderLogin{{}, "Bridge not initialized"});
    return answer;
}

Engine::Task<std::string> GoogleSignInAndroidBridge::SignOut() {
    pending->signOut.Complete(std::string("Another sign-out has begun"));
    pending->signOut = {};
    const auto answer = pending->signOut.GetTask();
    if (isInitialized)
        Engine::Device::Current().Call(BridgeClassName, "signOut");
    else
        pending->signOut.Complete(std::string("Bridge not initialized"));
    return answer;
}

bool GoogleSignInAndroidBridge::IsSignedIn() const {
    return isInitialized && Engine::Device::Current().Get<bool>(BridgeClassName, "isSignedIn");
}

std::string GoogleSignInAndroidBridge::Get(std::string_view method) const {
    return isInitialized ? Engine::Device::Current().Get<std::string>(BridgeClassName, method) : std::string();
}

GoogleSignInProvider::GoogleSignInProvider(const PlatformLogger& parent,
                                           std::unique_ptr<IGoogleSignInNativeBridge> bridge)
    : ILoginProvider(ProviderType::SignInWithGoogle),
      logger(parent.Extend("[GoogleSignIn]")),
      nativeBridge(std::move(bridge)) {
    if (!nativeBridge || !nativeBridge->IsAvailable()) {
        logger.LogWarning("Google Sign-In native bridge is not available for this platform");
    } else if (nativeBridge->Initialize()) {
        isInitialized = true;
        logger.LogDebug("Google Sign-In native bridge initialized successfully");
    } else {
        logger.LogError("Failed to initialize Google Sign-In native bridge");
    }
}

Engine::Task<ProviderLogin> GoogleSignInProvider::Login() {
    const char* refusal = !IsEnabled()             ? "Google Sign-In is not available on this platform"
                          : isWaitingLoginResponse ? "Login already in progress"
                                                   : nullptr;
    if (refusal) {
        logger.LogWarning(refusal);
        co_return ProviderLogin{{}, refusal};
    }
    isWaitingLoginResponse = true;
    logger.LogDebug("Starting Google Sign-In process");
    ProviderLogin login = co_await nativeBridge->SignIn();
    isWaitingLoginResponse = false;
    if (!login.player) {
        logger.LogError("Google Sign-In failed: " + login.problem);
        co_return login;
    }
    if (!login.player->token.empty()) {
        // Use the id inside the token, because that is the one that the services read.
        const auto claims = DecodeTokenPayload(login.player->token, logger);
        if (claims && claims->contains("sub") && (*claims)["sub"].is_string()) login.player->id = (*claims)["sub"];
    }
    playerInfo = login.player;
    logger.LogDebug("Google Sign-In successful for user ID: " + playerInfo->id);
    co_return login;
}

bool GoogleSignInProvider::Logout() {
    if (!IsLogged()) {
        logger.LogWarning(IsEnabled() ? "Cannot logout: not signed in" : "Cannot logout: provider not available");
        return false;
    }
    logger.LogDebug("Signing out from Google Sign-In");
    FinishLogout(nativeBridge->SignOut());
    return true;
}

Engine::Task<> GoogleSignInProvider::FinishLogout(Engine::Task<std::string> signingOut) {
    const std::string problem = co_await signingOut;
    if (problem.empty()) {
        playerInfo.reset();
        logger.LogDebug("Google Sign-In logout successful");
    } else {
        logger.LogError("Google Sign-In logout failed: " + problem);
    }
}

}  // namespace Harrowen::Platform
