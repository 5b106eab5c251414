#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Those of which the client has no copy or an old one.
protos::v1::GetConfigsResponse GetConfigs(Request& request, const protos::v1::GetConfigsArgs& args) {
    CheckIdentity(request, args.id(), args.security_token());
    protos::v1::GetConfigsResponse reply;
    for (auto& wanted : args.configs()) {
        for (auto& document : request.content.documents) {
            if (document.name != wanted.name() || document.hash == wanted.hash()) continue;
            auto& config = *reply.add_updated_configs();
            config.set_name(document.name);
            config.set_data(document.data);
            config.set_hash(document.hash);
        }
    }
    return reply;
}

}  // namespace

void AddConfigurationRoutes(Routes& routes) {
    routes.AddForStrangers("configurationHandler.getConfigs", GetConfigs);
}

}  // namespace Stratolance::Local
