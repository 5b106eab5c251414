#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/update_onboarding.pb.h"
#include "protocol/economy/new_economy.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

protos::Response UpdateOnboarding(Request& request, const protos::UpdateOnboardingArgs& args) {
    for (auto& step : args.onboarding()) {
        Protocol::Set(*request.Player().player.mutable_player_onboarding(), step.key(), step.value());
    }
    CountPracticeForQuests(request);
    return {};
}

protos::NewEconomyConfig GetNewEconomyConfig(Request& request, const protos::Response&) {
    return request.content.clientConfig.new_economy();
}

protos::Response DisableAccount(Request& request, const protos::Response&) {
    request.Player().record.set_disabled(true);
    return {};
}

}  // namespace

void AddPlayerRoutes(Routes& routes) {
    routes.Add("playerHandler.updateOnboarding", UpdateOnboarding);
    routes.Add("playerHandler.getNewEconomyConfig", GetNewEconomyConfig);
    routes.Add("playerHandler.disableAccount", DisableAccount);
}

}  // namespace Stratolance::Local
