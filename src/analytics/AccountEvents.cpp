/*
 * Sends the events about linked accounts, social media and the mailbox. Each function names its
 * event, chains the parameters and ends with Send, which hands them to LogEvent; without that last
 * call nothing would be sent.
 */
#include "analytics/AnalyticsEvent.h"

namespace Stratolance {

void AnalyticsManager::TapSyncButton(std::string_view provider, bool connected) {
    AnalyticsEvent("TapSyncButton")("Provider", provider)("ConnectedWithProvider", connected).Send();
}
void AnalyticsManager::AccountSyncError(std::string_view provider, const std::string& code,
                                        const std::string& message) {
    AnalyticsEvent("AccountSyncError")("Provider", provider)("ErrorCode", code)("ErrorMessage", message).Send();
}
void AnalyticsManager::AccountSynced(std::string_view provider) {
    AnalyticsEvent("AccountSynced")("Provider", provider).Send();
}
// LogEvent adds the current player's id as "PlayerId". Called before the switch, the event
// therefore holds both the old account and the recovered one.
void AnalyticsManager::AccountRecovered(std::string_view provider, const std::string& playerId) {
    AnalyticsEvent("AccountRecovered")("Provider", provider)("RecoveredPlayerId", playerId).Send();
}

void AnalyticsManager::SocialMediaAccess(const std::string& socialMedia) {
    AnalyticsEvent("SocialMediaAccess")("SocialMedia", socialMedia).Send();
}
void AnalyticsManager::MailboxMessageClicked(const std::string& messagePath) {
    AnalyticsEvent("MailboxMessageClicked")("MessagePath", messagePath).Send();
}

}  // namespace Stratolance
