#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Prevents a request from being sent twice. If the same request is made again while the first one is pending, for
/// example by a screen that was closed and reopened, both callers get the same answer, and nothing is paid or claimed
/// twice.
template <class... Result>
class SharedAnswers {
public:
    /// Registers the callbacks for the answer. Returns true if the caller must send the request, and false if it is
    /// already pending.
    bool Await(const std::string& id, OnSuccess<Result...> success, OnFailure failure) {
        std::vector<Asker>& askers = waiting[id];
        askers.push_back({std::move(success), std::move(failure)});
        return askers.size() == 1;
    }
    /// Calls all registered success callbacks. Call it when the answer has arrived.
    void Succeed(const std::string& id, const Result&... result) {
        for (const Asker& asker : Take(id)) asker.success(result...);
    }
    /// Returns the failure callback for the request. It calls all registered ones.
    OnFailure Failing(const std::string& id) {
        return [this, id](const MetagameError& error) {
            for (const Asker& asker : Take(id)) asker.failure(error);
        };
    }

private:
    struct Asker {
        OnSuccess<Result...> success;
        OnFailure failure;
    };
    /// Removes the callers before they are notified, because they may send the request again at once.
    std::vector<Asker> Take(const std::string& id) {
        auto askers = waiting.extract(id);
        return askers ? std::move(askers.mapped()) : std::vector<Asker>();
    }

    std::map<std::string, std::vector<Asker>> waiting;
};

}  // namespace Stratolance
