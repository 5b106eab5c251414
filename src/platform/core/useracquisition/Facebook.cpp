/*
 * Turns calls on a C++ object into calls of a class on the device, addressed by name, and its JSON
 * replies into typed results. Queries and simple commands go straight to the device. Init() and
 * the logins pass it a callback, which hands its outcome to `threading` before the shared state or
 * the caller's handler is touched. The state tracks the start of the library and the callers
 * waiting for it.
 */
#include "platform/core/useracquisition/Facebook.h"

#include "engine/base/EnumNames.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform::UserAcquisition {
namespace {

constexpr const char* FacebookClass = "FacebookSdk";

template <class T>
T AskFacebook(const char* method) {
    return Engine::Device::Current().Get<T>(FacebookClass, method);
}

}  // namespace

void FacebookAccessToken::Describe(Engine::Fields& fields) {
    fields("tokenString", TokenString)("userId", UserId)("graphDomain", GraphDomain)("permissions", Permissions);
    fields("expirationTime", ExpirationTime)("lastRefresh", LastRefresh);
}

void FacebookAuthenticationToken::Describe(Engine::Fields& fields) {
    fields("tokenString", TokenString)("nonce", Nonce);
}

void FacebookProfile::Describe(Engine::Fields& fields) {
    fields("userId", UserID)("firstName", FirstName)("middleName", MiddleName)("lastName", LastName)("name", Name);
    fields("email", Email)("imageUrl", ImageURL)("linkUrl", LinkURL)("friendIds", FriendIDs)("birthday", Birthday);
    fields("ageRange", AgeRange)("hometown", Hometown)("location", Location)("gender", Gender);
}

void FacebookLoginResult::Describe(Engine::Fields& fields) {
    fields("accessToken", AccessToken)("authenticationToken", AuthenticationToken);
    fields("cancelled", Cancelled)("error", Error);
}

Facebook::Facebook(const PlatformLogger& logger) : logger(logger.Extend("[UA.Facebook]")) {}

void Facebook::Init(std::function<void()> completed) {
    // Remembered because the state is overwritten below; it tells the first call, which starts the
    // library, from later ones, which only wait.
    const InitState before = state->initState;
    if (before == InitState::InitFinished) {
        if (completed) completed();
        return;
    }
    state->initState = InitState::InitCalled;
    // Queue the caller before the library is started, so that even a very quick reply finds it in
    // the list.
    if (completed) state->waiting.push_back(std::move(completed));
    if (before == InitState::InitCalled) return;
    logger.LogDebug("Starting Facebook's library");
    // The device may hold this callback longer than the game holds the object. The weak pointer
    // doesn't prolong the state's life, so a late reply simply does nothing.
    auto hear = [weak = std::weak_ptr(state)](bool isReady, bool isGameShown) {
        const auto alive = weak.lock();
        if (!alive) return;
        // Messages other than "onInitComplete" end here and are treated as a change of the game's
        // visibility.
        if (!isReady) return alive->gameHidden.Raise(isGameShown);
        // Set this before running the callers: one that calls Init() again is then answered at
        // once instead of being queued.
        alive->initState = InitState::InitFinished;
        // The list is emptied before the loop, so a caller can't change it during the iteration,
        // and a repeated ready message calls nobody twice.
        for (auto& next : std::exchange(alive->waiting, {})) next();
    };
    Engine::Device::Current().Call(
        FacebookClass, "init", {},
        [hear, threading = threading](std::string_view method, const std::vector<Engine::Json>& arguments) {
            // A missing argument or one that isn't a boolean counts as false, which means hidden.
            const bool isGameShown = !arguments.empty() && arguments[0].is_boolean() && arguments[0].get<bool>();
            // The comparison is made here, because `method` is only a view and may not outlive
            // this callback.
            threading.Dispatch(
                [hear, isReady = method == "onInitComplete", isGameShown] { hear(isReady, isGameShown); });
            return Engine::Json();
        });
}

bool Facebook::IsAvailable() const {
    return Engine::Device::Current().HasClass(FacebookClass);
}
// Asks the library and not initState, which covers only starts through this object and its copies.
bool Facebook::IsInitialized() const {
    return AskFacebook<bool>("isInitialized");
}
bool Facebook::IsLoggedIn() const {
    return AskFacebook<bool>("isLoggedIn");
}
std::optional<std::string> Facebook::AppId() const {
    const auto id = AskFacebook<std::string>("getAppId");
    return id.empty() ? std::nullopt : std::optional(id);
}
std::optional<FacebookAccessToken> Facebook::GetCurrentAccessToken() const {
    return AskFacebook<std::optional<FacebookAccessToken>>("getCurrentAccessToken");
}
std::optional<FacebookAuthenticationToken> Facebook::GetMobileCurrentAuthenticationToken() const {
    return AskFacebook<std::optional<FacebookAuthenticationToken>>("getCurrentAuthenticationToken");
}
std::optional<FacebookProfile> Facebook::GetMobileCurrentProfile() const {
    return AskFacebook<std::optional<FacebookProfile>>("getCurrentProfile");
}

void Facebook::ActivateApp() const {
    Engine::Device::Current().Call(FacebookClass, "activateApp");
}
void Facebook::SetAdvertiserTrackingEnabled(bool enabled) const {
    Engine::Device::Current().Call(FacebookClass, "setAdvertiserTrackingEnabled", {enabled});
}
void Facebook::LogOut() const {
    Engine::Device::Current().Call(FacebookClass, "logOut");
}

void Facebook::LogInWithReadPermissions(const std::vector<std::string>& permissions, LoginHandler answer) const {
    LogIn("logInWithReadPermissions", {permissions}, std::move(answer));
}
void Facebook::LoginWithTrackingPreference(FacebookLoginTracking tracking, const std::vector<std::string>& permissions,
                                           LoginHandler answer) const {
    const std::string_view name = Engine::EnumName(tracking);
    // A number cast to the enum without being one of its values, such as 7, has no name. It throws
    // here, before the device is called, and `answer` isn't called.
    if (name.empty()) {
        throw std::invalid_argument("Unsupported FacebookLoginTracking value: " + std::to_string(int(tracking)));
    }
    LogIn("loginWithTrackingPreference", {name, permissions}, std::move(answer));
}

void Facebook::LogIn(const char* method, const std::vector<Engine::Json>& arguments, LoginHandler answer) const {
    Engine::Device& device = Engine::Device::Current();
    // Without the library, `answer` runs before this method returns; otherwise it runs later,
    // through `threading`.
    if (!device.HasClass(FacebookClass)) return answer({.Error = "Facebook isn't available on this device"});
    device.Call(FacebookClass, method, arguments,
                [answer, threading = threading](std::string_view, const std::vector<Engine::Json>& arguments) {
                    FacebookLoginResult result;
                    try {
                        if (!arguments.empty()) Engine::ReadJson(arguments[0], result);
                        // A limited login brings only an authentication token, so either token
                        // counts as success.
                        const bool isIn = result.AccessToken || result.AuthenticationToken;
                        // Gives a reply without any outcome an error: an empty reply becomes "No
                        // login", while a cancelled one keeps its error empty.
                        if (!isIn && !result.Cancelled && result.Error.empty()) result.Error = "No login";
                    } catch (const Engine::JsonError& error) {
                        // Replaces the whole result, so that tokens read before the failure aren't
                        // delivered together with an error.
                        result = {.Error = error.what()};
                    }
                    threading.Dispatch([answer, result] { answer(result); });
                    return Engine::Json();
                });
}

}  // namespace Harrowen::Platform::UserAcquisition
