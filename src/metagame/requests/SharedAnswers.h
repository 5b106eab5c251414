#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// What a requestor has asked for once only, by id, and has no answer to yet. Whoever wants the same meanwhile, such as
/// a screen that was left and opened again, gets that answer: nothing is paid or claimed twice.
template <class... Result>
class SharedAnswers {
public:
    /// False when it is on its way already.
    bool Await(const std::string& id, OnSuccess<Result...> success, OnFailure failure) {
        std::vector<Asker>& askers = waiting[id];
        askers.push_back({std::move(success), std::move(failure)});
        return askers.size() == 1;
    }
    void Succeed(const std::string& id, const Result&... result) {
        for (const Asker& asker : Take(id)) {
            if (asker.success) asker.success(result...);
        }
    }
    /// As the failure of the request.
    OnFailure Failing(const std::string& id) {
        return [this, id](const MetagameError& error) {
            for (const Asker& asker : Take(id)) {
                if (asker.failure) asker.failure(error);
            }
        };
    }

private:
    struct Asker {
        OnSuccess<Result...> success;
        OnFailure failure;
    };
    /// They may ask again.
    std::vector<Asker> Take(const std::string& id) {
        auto askers = waiting.extract(id);
        return askers ? std::move(askers.mapped()) : std::vector<Asker>();
    }

    std::map<std::string, std::vector<Asker>> waiting;
};

}  // namespace Stratolance
