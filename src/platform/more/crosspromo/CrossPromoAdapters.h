#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/crosspromo/CrossPromoSources.h"

namespace Harrowen::Platform {

class PopupOffers;
namespace Journeys {
class PlayerJourneyManager;
struct PlayerJourneyAction;
}  // namespace Journeys

/// Advertisements that are steps of the player's journeys. Either service may be null; both outlive it.
class CrossPromoEventAdapter final : public ICrossPromoEventSource {
public:
    CrossPromoEventAdapter(Journeys::PlayerJourneyManager* playerJourney, PopupOffers* popups,
                           const PlatformLogger& logger);

private:
    void HandlePlayerJourneyAction(const Journeys::PlayerJourneyAction& action) const;

    const PlatformLogger logger;
    Engine::Subscriptions subscriptions;
};

/// The same for what they need.
class CrossPromoActionDelegateAdapter final : public ICrossPromoActionDelegate, public Engine::Object {
public:
    CrossPromoActionDelegateAdapter(PopupOffers* popups, const Journeys::PlayerJourneyManager* playerJourney,
                                    const PlatformLogger& logger)
        : popups(popups), playerJourney(playerJourney), logger(logger.Extend("[CrossPromoActionDelegateAdapter]")) {}

    Engine::Task<bool> ShowPopup(std::string popupId) override;
    Engine::Task<bool> ConfirmAction(std::string actionId) override;

private:
    PopupOffers* const popups;
    const Journeys::PlayerJourneyManager* const playerJourney;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
