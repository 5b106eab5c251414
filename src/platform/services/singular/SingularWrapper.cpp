/*
 * Forwards calls to classes of the platform's device layer, which are addressed by name, and turns
 * what the library reports back into typed events. Commands go out with their arguments as JSON,
 * and queries convert the reply to the type the caller needs. Initialization also hands over a
 * callback, through which later reports reach the shared LibraryEvents object and from there the
 * subscribers. The Facebook and Firebase ids come from bridge classes of their own, so they don't
 * pass through these events.
 */
#include "platform/services/singular/SingularWrapper.h"

#include "engine/base/TypeName.h"
#include "engine/device/Device.h"

namespace Harrowen::Platform {
namespace {

constexpr const char* SingularClass = "SingularSDK";
constexpr const char* AppInstanceIdClass = "SingularFirebaseBridge";

// Drops nothing but the class name from the call: the raw JSON reply is returned, and the commands
// below ignore it. Methods whose result matters use Get with a type instead.
Engine::Json CallSingular(const char* method, const std::vector<Engine::Json>& arguments = {}) {
    return Engine::Device::Current().Call(SingularClass, method, arguments);
}

}  // namespace

SingularWrapper::Properties SingularWrapper::GetGlobalProperties() const {
    return Engine::Device::Current().Get<Properties>(SingularClass, "GetGlobalProperties");
}
bool SingularWrapper::SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) const {
    return Engine::Device::Current().Get<bool>(SingularClass, "SetGlobalProperty", {key, value, overrideExisting});
}
void SingularWrapper::UnsetGlobalProperty(const std::string& key) const {
    CallSingular("UnsetGlobalProperty", {key});
}
void SingularWrapper::ClearGlobalProperties() const {
    CallSingular("ClearGlobalProperties");
}
void SingularWrapper::SetCustomUserId(const std::string& userId) const {
    CallSingular("SetCustomUserId", {userId});
}
void SingularWrapper::UnsetCustomUserId() const {
    CallSingular("UnsetCustomUserId");
}
void SingularWrapper::Event(const std::string& name) const {
    CallSingular("Event", {name});
}
void SingularWrapper::CustomRevenue(const std::string& eventName, const std::string& currency, double amount) const {
    CallSingular("CustomRevenue", {eventName, currency, amount});
}

void SingularWrapper::InitializeSingularSDK(const SingularSettings& settings) const {
    // The callback outlives this call, so it captures a weak pointer to the events and a copy of
    // the threading object, not the wrapper itself. Reports that arrive after the wrapper is gone
    // are then dropped.
    Engine::Device::Current().Call(
        SingularClass, "InitializeSingularSDK", {Engine::ToJson(settings)},
        [weak = std::weak_ptr(libraryEvents), threading = threading](std::string_view method,
                                                                     const std::vector<Engine::Json>& arguments) {
            // The method name arrives as a view and the arguments as a reference, so both are
            // copied before the work is handed on. Only the first argument is kept; a report
            // without arguments passes on a null JSON value.
            threading.Dispatch(
                [weak, method = std::string(method), argument = arguments.empty() ? Engine::Json() : arguments[0]] {
                    // The locked pointer keeps the events alive until the listeners have returned.
                    if (const auto alive = weak.lock()) alive->Raise(method, argument);
                });
            return Engine::Json();
        });
}

void SingularWrapper::LibraryEvents::Raise(const std::string& method, const Engine::Json& argument) {
    // Anything but a JSON string becomes an empty text. For example, "OnDeferredDeepLink" without
    // arguments still raises deferredLink, with "".
    const std::string text = argument.is_string() ? argument.get<std::string>() : std::string();
    if (method == "OnSingularLinkResolved") link.Raise(Engine::FromJson<SingularLinkParams>(argument));
    if (method == "OnDeferredDeepLink") deferredLink.Raise(text);
    if (method == "OnSingularDeviceAttributionCallback") attribution.Raise(argument);
    // Two report names lead to the same event, so listeners must cope with being told the id more
    // than once. Names that match none of these lines are ignored.
    if (method == "DidSetSdid" || method == "SdidReceived") deviceId.Raise(text);
}

std::string SingularWrapper::GetAnonymousID() const {
    try {
        return Engine::Device::Current().Get<std::string>("SingularFacebookBridge", "getAnonymousID");
    } catch (const std::exception& error) {
        logger.LogWarning("Failed to get Facebook anonymous ID on Android: " + Engine::ExceptionText(error));
        return {};
    }
}

Engine::Task<std::string> SingularWrapper::GetFirebaseAppInstanceID() const {
    const Engine::TaskSource<std::string> answered;
    Engine::Device& device = Engine::Device::Current();
    if (!device.HasClass(AppInstanceIdClass)) answered.Complete(std::string());
    try {
        device.Call(AppInstanceIdClass, "getAppInstanceId", {},
                    [answered](std::string_view, const std::vector<Engine::Json>& arguments) {
                        // A missing or non-text argument counts as no id, so the task gives an
                        // empty text.
                        const bool isText = !arguments.empty() && arguments[0].is_string();
                        answered.Complete(isText ? arguments[0].get<std::string>() : std::string());
                        return Engine::Json();
                    });
    } catch (const std::exception& error) {
        logger.LogWarning("Failed to start Firebase App Instance ID retrieval: " + Engine::ExceptionText(error));
        answered.Complete(std::string());
    }
    return answered.GetTask();
}

}  // namespace Harrowen::Platform
