/*
 * Links cross-promotion to two optional services, player journeys and popups. One adapter turns
 * their notifications into the events of ICrossPromoEventSource, and the other carries out the
 * steps that follow such an event: it shows a popup and then confirms the action. The two share no
 * state. If a service is null, the event adapter doesn't subscribe to it, while the delegate logs
 * an error and returns false.
 */
#include "platform/more/crosspromo/CrossPromoAdapters.h"

#include "platform/more/playerjourney/PlayerJourneyManager.h"
#include "platform/services/popups/PopupOffers.h"

namespace Harrowen::Platform {
namespace {

/// The part of a journey's action that is needed to advertise another game.
struct CrossPromoActionData {
    std::string CampaignId, PopupId, ClickLinkId;
    // These strings are the keys of the payload's JSON, so renaming one changes what is read from
    // a journey's action.
    void Describe(Engine::Fields& f) { f("campaignId", CampaignId)("popupId", PopupId)("clickLinkId", ClickLinkId); }
};

}  // namespace

CrossPromoEventAdapter::CrossPromoEventAdapter(Journeys::PlayerJourneyManager* playerJourney, PopupOffers* popups,
                                               const PlatformLogger& logger)
    : logger(logger.Extend("[CrossPromoEventAdapter]")) {
    if (playerJourney) {
        // The handlers capture this, so none of them may run after this object is destroyed.
        subscriptions += playerJourney->OnActionTriggered.Subscribe(
            [this](const Journeys::PlayerJourneyAction& action) { HandlePlayerJourneyAction(action); });
    }
    if (popups) {
        // Popup events are passed on for each popup, including those that advertise nothing. The
        // listener has to sort them out by id.
        subscriptions +=
            popups->Tool().OnPopupDelivered.Subscribe([this](auto& popupId) { OnPopupDelivered(popupId); });
        subscriptions += popups->Tool().OnPopupClicked.Subscribe([this](auto& popupId) { OnPopupClicked(popupId); });
    }
}

void CrossPromoEventAdapter::HandlePlayerJourneyAction(const Journeys::PlayerJourneyAction& action) const {
    // Actions of other types are normal here, so they are skipped without a log record.
    if (action.ActionType != Journeys::ActionsType::CrossPromoReward || action.Payload.empty()) return;
    try {
        const auto payload = Engine::FromJson<CrossPromoActionData>(action.Payload);
        // CampaignId isn't required, because the trigger doesn't carry it. The action id comes
        // from the action itself, not from its payload.
        if (payload.PopupId.empty() || payload.ClickLinkId.empty()) return;
        OnCrossPromoTriggered({payload.ClickLinkId, payload.PopupId, action.ActionId});
    } catch (const Engine::JsonError& error) {
        // A payload that can't be parsed costs only this one action. Exceptions of other types are
        // not caught here.
        logger.LogError(std::string("Error deserializing cross-promo action payload: ") + error.what());
    }
}

Engine::Task<bool> CrossPromoActionDelegateAdapter::ShowPopup(std::string popupId) {
    if (!popups) {
        logger.LogError("Cannot show CrossPromo popup '" + popupId + "': PopupOffers service is not enabled");
        co_return false;
    }
    logger.LogDebug("Attempting to show CrossPromo popup: " + popupId);
    // An empty optional means success, hence the negated result at the end.
    const std::optional<Popups::PopupOffersError> error = co_await popups->TryShowingPopupById(popupId);
    if (error) {
        logger.LogError("Failed to show CrossPromo popup: " + popupId + ", Error: " + error->ErrorMessage);
    } else {
        logger.LogDebug("CrossPromo popup shown successfully: " + popupId);
    }
    co_return !error;
}

Engine::Task<bool> CrossPromoActionDelegateAdapter::ConfirmAction(std::string actionId) {
    if (!playerJourney) {
        logger.LogError("Cannot confirm action '" + actionId + "': PlayerJourney service is not available");
        co_return false;
    }
    logger.LogDebug("Confirming CrossPromo action in PlayerJourney: " + actionId);
    const std::optional<Journeys::ApiError> error = co_await playerJourney->ConfirmActionById(actionId);
    if (error) {
        logger.LogError("Failed to confirm CrossPromo action: " + actionId + ", Error: " + error->ErrorMessage);
    } else {
        logger.LogDebug("CrossPromo action confirmed successfully: " + actionId);
    }
    co_return !error;
}

}  // namespace Harrowen::Platform
