#include "metagame/requests/MetagameRequestor.h"

#include "data/RemoteConfigCollection.h"
#include "data/game/ConstantsData.h"
#include "protocol/account_match/base.pb.h"

namespace Stratolance {

void MetagameRequestor::Request(const std::string& route, const Quenza::Body& argument, OnSuccess<> success,
                                OnFailure failure, Options options) {
    std::function<void(const protos::Response&)> done;
    if (success) done = [success = std::move(success)](const protos::Response&) { success(); };
    Request<protos::Response>(route, argument, std::move(done), std::move(failure), options);
}

bool MetagameRequestor::DisableRequestQueuing() const {
    return configs.Constants().DisableRequestQueuing();
}

OnFailure MetagameRequestor::AbortingFailure(OnFailure failure) {
    return [&handler = requestHandler, failure = std::move(failure)](const MetagameError& error) {
        handler.AbortAfter(error);
        if (failure) failure(error);
    };
}

}  // namespace Stratolance
