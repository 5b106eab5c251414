#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Harrowen::AgeAssurance {

enum class VerificationStatus {
    Unknown = -1,
    Verified,
    Supervised,
    SupervisedApprovalPending,
    SupervisedApprovalDenied
};
enum class ResolutionStatus { Unknown = -1, Pending, Resolved, Failed };

struct RequestAgeSignalsResponse {
    int AgeLower = 0, AgeUpper = 0;
    VerificationStatus Status = VerificationStatus::Unknown;
};
/// Code is the device's error code, or -1 if the error occurred in AgeAssuranceManager.
struct RequestAgeSignalsError {
    int Code = -1;
    std::string Message;
};

/// Requests the player's age range, and whether it was verified, from the device. Some devices don't support this; see
/// CheckAgeVerificationAvailability(). All callbacks may be empty. Main thread only.
class AgeAssuranceManager {
public:
    /// Returns false if the device has no such service, or if it was initialized already.
    bool Initialize();
    /// Calls one of the callbacks before it returns.
    void CheckAgeVerificationAvailability(const std::function<void(bool isAvailable)>& success,
                                          const std::function<void(const std::string& error)>& failure) const;
    /// Calls one of the callbacks later. A second request replaces the first one, whose callbacks are then never
    /// called.
    void RequestAgeSignals(std::function<void(const RequestAgeSignalsResponse&)> success,
                           std::function<void(const RequestAgeSignalsError&)> failure);

    AgeAssurance::VerificationStatus VerificationStatus() const;
    AgeAssurance::ResolutionStatus ResolutionStatus() const;

private:
    struct Request {
        std::function<void(const RequestAgeSignalsResponse&)> success;
        std::function<void(const RequestAgeSignalsError&)> failure;

        void Succeed(int ageLower, int ageUpper, int status);
        void Fail(const RequestAgeSignalsError& error);
    };
    int Status(const char* method) const;

    bool isInitialized = false;
    /// Shared with the device's callback, which may be called after this manager was destroyed.
    std::shared_ptr<Request> waiting = std::make_shared<Request>();
};

}  // namespace Harrowen::AgeAssurance
