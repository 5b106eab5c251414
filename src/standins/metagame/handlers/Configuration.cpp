#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Returns the documents of which the client has no copy, or an old one.
protos::v1::GetConfigsResponse GetConfigs(Request& request, const protos::v1::GetConfigsArgs& args) {
    const Account& player = CheckIdentity(request, args.id(), args.security_token());
    protos::v1::GetConfigsResponse reply;
    for (auto& document : request.content.documents) {
        // Each document is sent once, even if the client requests it several times.
        const auto wanted = std::ranges::find(args.configs(), document.name, [](auto& one) { return one.name(); });
        if (wanted == args.configs().end()) continue;
        ConfigDocument current = document.For(request.host);
        if (current.hash == wanted->hash()) continue;
        if (!request.budget.Allows(&ServerLimits::configurations, player.Id())) {
            throw Refusal(Codes::BadRequest, "The player has downloaded the configuration too often");
        }
        auto& config = *reply.add_updated_configs();
        config.set_name(current.name);
        config.set_data(std::move(current.data));
        config.set_hash(current.hash);
    }
    return reply;
}

}  // namespace

void AddConfigurationRoutes(Routes& routes) {
    routes.AddForStrangers("configurationHandler.getConfigs", GetConfigs);
}

}  // namespace Stratolance::Local
