/*
 * Stores a player's progress through the introduction, hands out the economy configuration,
 * disables accounts, and settles ranks. SettleRank is called from elsewhere: it finds the last
 * rank through LastRankIndex, lifts the experience to what that rank needs now, sends the rewards
 * of newly reached ranks to the inbox, and then has the account remember its rank. The steps
 * stored by UpdateOnboarding also drive the practice quest, which is why it ends by counting them.
 */
#include "data/progress/RankData.h"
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
    // Everything is checked before anything is stored, so a refused request leaves the known steps
    // as they were.
    const bool isSensible =
        args.onboarding_size() <= MostSteps &&
        std::ranges::all_of(args.onboarding(), [](auto& one) { return one.key().size() <= LongestStep; });
    if (!isSensible) throw Refusal(Codes::BadRequest, "The introduction's steps are too many or too long");
    for (auto& step : args.onboarding()) {
        // Steps add up over several requests, so the limit applies to the stored ones, too. Once
        // 200 are known, new keys are dropped silently while known ones can still change.
        if (known.size() < MostSteps || Protocol::Contains(known, step.key()))
            Protocol::Set(known, step.key(), step.value());
    }
    // Has to follow the loop, because the practice matches are counted from the stored steps.
    CountPracticeForQuests(request);
    return {};
}

protos::NewEconomyConfig GetNewEconomyConfig(Request& request, const protos::Response&) {
    return request.content.clientConfig.new_economy();
}

protos::Response DisableAccount(Request& request, const protos::Response&) {
    LeaveClanAndTell(request, request.Player());
    request.Player().record.set_disabled(true);
    return {};
}

struct FormerRank {
    std::string_view id;
    int64_t xpNeeded;
};
/// Experience that ranks needed before accounts stored their rank. Those below needed as much as today.
constexpr FormerRank FormerRanks[] = {{"captain5", 90'000},    {"ace", 130'000},        {"ace2", 180'000},
                                      {"ace3", 250'000},       {"colonel", 340'000},    {"colonel2", 450'000},
                                      {"colonel3", 600'000},   {"general", 800'000},    {"general2", 1'050'000},
                                      {"general3", 1'350'000}, {"general4", 1'700'000}, {"marshal", 2'100'000},
                                      {"marshal2", 2'600'000}, {"marshal3", 3'200'000}, {"marshal4", 4'000'000}};

/// Returns the index of the rank that the player had last.
int LastRankIndex(const RankData& ranks, const Account& player) {
    std::string_view id = player.record.rank();
    if (id.empty()) {
        // Needs FormerRanks in ascending order of experience. With 200'000 it finds ace3, and the
        // entry before that is ace2; exactly 90'000 already gives captain5.
        const auto above = std::ranges::upper_bound(FormerRanks, player.XP(), {}, &FormerRank::xpNeeded);
        if (above != std::begin(FormerRanks)) id = std::prev(above)->id;
    }
    const auto last = std::ranges::find(ranks.Ranks(), id, &Rank::id);
    // An id that today's ranks don't contain falls back to the rank for the current experience.
    return last == ranks.Ranks().end() ? ranks.GetIndexByXP(player.XP()) : int(last - ranks.Ranks().begin());
}

}  // namespace

void SettleRank(const ServerContent& content, Account& player) {
    const RankData& ranks = content.configs.Ranks();
    const int last = LastRankIndex(ranks, player);
    if (const Rank* rank = ranks.GetByIndex(last)) {
        // If a rank needs more than before, the player keeps it and gets the difference: 200'000
        // with a rank that now needs 220'000 adds 20'000. The maximum with 0 prevents a loss.
        player.AddExperience(std::max<int64_t>(rank->xpNeeded - player.XP(), 0));
    }
    protos::Rewards rewards;
    // Going from index 4 to 7 pays for 5, 6 and 7. If the rank is the same, nothing is added and
    // no message is sent.
    for (int i = last + 1; i <= ranks.GetIndexByXP(player.XP()); ++i) {
        rewards.set_hard(rewards.hard() + ranks.GetByIndex(i)->hardCurrencyReward);
    }
    if (rewards.hard() > 0) SendToInbox(player, "promoted", "promotedCongrats", rewards);
    // Comes last, because LastRankIndex has to see the earlier rank for the rewards to be found.
    player.RememberRank();
}

void AddPlayerRoutes(Routes& routes) {
    routes.Add("playerHandler.updateOnboarding", UpdateOnboarding);
    routes.Add("playerHandler.getNewEconomyConfig", GetNewEconomyConfig);
    routes.Add("playerHandler.disableAccount", DisableAccount);
}

}  // namespace Stratolance::Local
