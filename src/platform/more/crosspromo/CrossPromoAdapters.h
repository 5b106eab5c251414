#pragma once

#include "platform/core/logging/PlatformLogger.h"
#include "platform/more/crosspromo/CrossPromoSources.h"

namespace Harrowen::Platform {

class PopupOffers;
namespace Journeys {
class PlayerJourneyManager;
struct PlayerJourneyAction;
}  // namespace Journeys

/// Raises an event when a journey of the player contains an advertisement for another game, or when a popup is shown or
/// tapped. Both services may be null and must outlive this object.
class CrossPromoEventAdapter final : public ICrossPromoEventSource {
public:
    CrossPromoEventAdapter(Journeys::PlayerJourneyManager* playerJourney, PopupOffers* popups,
                           const PlatformLogger& logger);

private:
    void HandlePlayerJourneyAction(const Journeys::PlayerJourneyAction& action) const;

    const PlatformLogger logger;
    Engine::Subscriptions subscriptions;
};

/// Shows popups that advertise other games, and confirms to the journey service that they were shown. Both services may
/// be null and must outlive this object.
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
