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
/// Code is the device's, or -1 for what failed here.
struct RequestAgeSignalsError {
    int Code = -1;
    std::string Message;
};

/// What the device knows of the player's age. A device without such a service answers that there is none. Callbacks may
/// be empty. Main thread only.
class AgeAssuranceManager {
public:
    /// False when the device can't, and the second time.
    bool Initialize();
    /// Answers at once.
    void CheckAgeVerificationAvailability(const std::function<void(bool isAvailable)>& success,
                                          const std::function<void(const std::string& error)>& failure) const;
    /// Answers later. A second request takes the first one's place.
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
    /// The device may answer when this manager is gone.
    std::shared_ptr<Request> waiting = std::make_shared<Request>();
};

}  // namespace Harrowen::AgeAssurance
