#include "protocol/account_match/base.pb.h"
#include "protocol/account_match/update_onboarding.pb.h"
#include "protocol/economy/new_economy.pb.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Routes.h"

namespace Stratolance::Local {
namespace {

/// Stores the steps of the introduction. The game sends all of them each time.
protos::Response UpdateOnboarding(Request& request, const protos::UpdateOnboardingArgs& args) {
    constexpr int MostSteps = 200;
    constexpr size_t LongestStep = 100;
    auto& known = *request.Player().player.mutable_player_onboarding();
    const bool isSensible =
        args.onboarding_size() <= MostSteps &&
        std::ranges::all_of(args.onboarding(), [](auto& one) { return one.key().size() <= LongestStep; });
    if (!isSensible) throw Refusal(Codes::BadRequest, "The introduction's steps are too many or too long");
    for (auto& step : args.onboarding()) {
        if (known.size() < MostSteps || Protocol::Contains(known, step.key()))
            Protocol::Set(known, step.key(), step.value());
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
