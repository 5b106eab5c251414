/*
 * Asks an Android class for the player's age range and its verification, and hands the answers to
 * the game's callbacks. Until Initialize() has succeeded, requests fail at once and both statuses
 * are Unknown. RequestAgeSignals() keeps the callbacks in `waiting` and gives the device a
 * listener, which posts the answer to the world; there Succeed() or Fail() takes the callbacks out
 * and calls the matching one. Exceptions from the device calls are caught and logged here, and end
 * as a failure callback, false or Unknown.
 */
#include "platform/ageassurance/AgeAssuranceManager.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/base/TypeName.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace Harrowen::AgeAssurance {
namespace {

constexpr const char* AgeSignalsClass = "com.harrowenstudios.ageassurance_android.AgeAssuranceAndroidEntry";
constexpr const char* NotInitialized = "Bridge not initialized";

void LogAge(Engine::LogLevel level, const std::string& text) {
    Engine::Log(level, "[AgeAssurance] " + text);
}

template <class Status>
Status ToAgeStatus(int code, const char* kind) {
    // A number without an enumerator has an empty name: 7 becomes Unknown with a warning, whereas
    // -1 is Unknown itself and passes silently.
    if (!Engine::EnumName(Status(code)).empty()) return Status(code);
    LogAge(Engine::LogLevel::Warning,
           "Received unknown " + std::string(kind) + " status code: " + std::to_string(code));
    return Status::Unknown;
}

int NumberAt(const std::vector<Engine::Json>& arguments, size_t index) {
    // A missing or non-numeric argument gives -1, which as a status means Unknown.
    return index < arguments.size() && arguments[index].is_number() ? arguments[index].get<int>() : -1;
}

std::string TextAt(const std::vector<Engine::Json>& arguments, size_t index) {
    return index < arguments.size() && arguments[index].is_string() ? arguments[index].get<std::string>() : "";
}

}  // namespace

bool AgeAssuranceManager::Initialize() {
    if (isInitialized) {
        LogAge(Engine::LogLevel::Warning, "Age Assurance already initialized, skipping second initialization attempt");
        return false;
    }
    try {
        // Stays false if the device says no or the call throws, so a later call may try again.
        isInitialized = Engine::Device::Current().Get<bool>(AgeSignalsClass, "initialize");
        LogAge(Engine::LogLevel::Info, isInitialized ? "Age Assurance Manager initialized successfully"
                                                     : "This device has no information about the player's age");
    } catch (const std::exception& error) {
        LogAge(Engine::LogLevel::Error,
               "Failed to initialize Age Assurance binding due to exception: " + Engine::ExceptionText(error));
    }
    return isInitialized;
}

void AgeAssuranceManager::CheckAgeVerificationAvailability(
    const std::function<void(bool)>& success, const std::function<void(const std::string&)>& failure) const {
    if (!isInitialized) {
        if (failure) failure(NotInitialized);
        return;
    }
    bool isAvailable = false;
    try {
        isAvailable = Engine::Device::Current().Get<bool>(AgeSignalsClass, "isAgeVerificationAvailable");
    } catch (const std::exception& error) {
        const std::string text = "Failed to check age verification availability: " + Engine::ExceptionText(error);
        LogAge(Engine::LogLevel::Error, text);
        if (failure) failure(text);
        return;
    }
    // Called outside the try block, so that an exception from the game's own callback isn't
    // reported as a failed check.
    if (success) success(isAvailable);
}

void AgeAssuranceManager::RequestAgeSignals(std::function<void(const RequestAgeSignalsResponse&)> success,
                                            std::function<void(const RequestAgeSignalsError&)> failure) {
    if (!isInitialized) {
        if (failure) failure({-1, NotInitialized});
        return;
    }
    *waiting = {std::move(success), std::move(failure)};
    // Holds the request weakly and doesn't capture `this`, since the answer may come after the
    // manager is gone.
    auto hear = [request = std::weak_ptr(waiting), &world = Engine::World::Current()](
                    std::string_view method, const std::vector<Engine::Json>& arguments) {
        // The method name is compared now because a string_view needn't outlive this call; the
        // arguments are copied for the same reason. Every name but the success one counts as a
        // failure.
        world.Post([request, isSuccess = method == "OnRequestAgeSignalsSuccess", arguments] {
            const auto alive = request.lock();
            if (!alive) return;
            if (isSuccess)
                alive->Succeed(NumberAt(arguments, 0), NumberAt(arguments, 1), NumberAt(arguments, 2));
            else
                alive->Fail({NumberAt(arguments, 0), TextAt(arguments, 1)});
        });
        return Engine::Json();
    };
    try {
        Engine::Device::Current().Call(AgeSignalsClass, "requestAgeSignals", {}, hear);
    } catch (const std::exception& error) {
        // Reaches the failure callback before RequestAgeSignals() returns, unlike the device's
        // answers, which are posted.
        waiting->Fail({-1, "Exception when retrieving age signals: " + Engine::ExceptionText(error)});
    }
}

/// Doesn't log the player's age.
void AgeAssuranceManager::Request::Succeed(int ageLower, int ageUpper, int status) {
    const auto known = ToAgeStatus<AgeAssurance::VerificationStatus>(status, "verification");
    LogAge(Engine::LogLevel::Info, "Age signals request succeeded.");
    // Empties the request before calling back: the callback may start a new request, whose
    // callbacks would be lost if the clearing came afterwards. A repeated answer then finds no
    // callback and is only logged. Arguments 13, 15 and 0 arrive as {13, 15, Verified}.
    const Request answered = std::exchange(*this, {});
    if (answered.success) answered.success({ageLower, ageUpper, known});
}

void AgeAssuranceManager::Request::Fail(const RequestAgeSignalsError& error) {
    LogAge(Engine::LogLevel::Error,
           Engine::Format("Failed to request age signals. Error code={0}, message=\"{1}\"", error.Code, error.Message));
    const Request answered = std::exchange(*this, {});
    if (answered.failure) answered.failure(error);
}

// Returns -1 when there is no usable answer. Both enums define it as Unknown, so ToAgeStatus()
// adds no warning.
int AgeAssuranceManager::Status(const char* method) const {
    if (!isInitialized) return -1;
    try {
        const Engine::Json code = Engine::Device::Current().Call(AgeSignalsClass, method);
        return code.is_number() ? code.get<int>() : -1;
    } catch (const std::exception& error) {
        LogAge(Engine::LogLevel::Error, "Failed to get current status: " + Engine::ExceptionText(error));
        return -1;
    }
}

VerificationStatus AgeAssuranceManager::VerificationStatus() const {
    // The enum needs its namespace here, because the method of the same name hides it within the
    // class.
    return ToAgeStatus<AgeAssurance::VerificationStatus>(Status("getVerificationStatus"), "verification");
}
ResolutionStatus AgeAssuranceManager::ResolutionStatus() const {
    return ToAgeStatus<AgeAssurance::ResolutionStatus>(Status("getResolutionStatus"), "resolution");
}

}  // namespace Harrowen::AgeAssurance
