#pragma once

#include "platform/api/IAnalytics.h"
#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/playerjourney/IActionExecutor.h"

namespace Harrowen::Platform::Journeys {

/// Data of an action that rewards the player for trying another of the studio's games.
struct CrossPromoPayload {
    std::string PopupId, CampaignId, ClickLinkId, RewardMetadata;
    void Describe(Engine::Fields& f) {
        f("popupId", PopupId)("campaignId", CampaignId)("clickLinkId", ClickLinkId)("rewardMetadata", RewardMetadata);
    }
};

/// Only logs the action and sends an analytics event about it. CrossPromoService executes it when it receives
/// PlayerJourneyManager::OnActionTriggered.
class CrossPromoActionExecutor final : public IActionExecutor {
public:
    CrossPromoActionExecutor(const PlatformLogger& logger, std::shared_ptr<IAnalytics> analytics)
        : logger(logger.Extend("[CrossPromoActionExecutor]")), analytics(std::move(analytics)) {}
    void Execute(const PlayerJourneyAction& action) override;

private:
    std::optional<CrossPromoPayload> Convert(const PlayerJourneyAction& action) const;

    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
};

}  // namespace Harrowen::Platform::Journeys
