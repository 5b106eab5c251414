#pragma once

#include <deque>

#include "platform/api/ServiceOptions.h"
#include "platform/core/threading/PlatformThreading.h"
#include "platform/more/playerjourney/FileManager.h"
#include "platform/more/playerjourney/IActionExecutor.h"
#include "platform/more/playerjourney/PlayerJourneyApi.h"

namespace Harrowen::Platform {
class PopupOffers;
}

namespace Harrowen::Platform::Journeys {

/// A popup that is part of a journey.
struct PopupAction {
    std::string PopupId, Id;
    bool Execute = false;

    friend bool operator==(const PopupAction& a, const PopupAction& b) {
        return a.Id == b.Id && a.PopupId == b.PopupId;
    }
    void Describe(Engine::Fields& f) { f("PopupId", PopupId)("Id", Id)("Execute", Execute); }
};

/// Actions that were executed but not yet confirmed to the service.
struct ConfirmActionFile {
    std::deque<PopupAction> ConfirmQueue;
    bool IsEmpty() const { return ConfirmQueue.empty(); }
    void Describe(Engine::Fields& f) { f("ConfirmQueue", ConfirmQueue); }
};

struct ActionExecutedDetails {
    Engine::DateTime DateExecution;
    void Describe(Engine::Fields& f) { f("DateExecution", DateExecution); }
};
/// Times at which actions were executed, by action id.
struct ActionExecutedList {
    Engine::OrderedMap<std::string, ActionExecutedDetails> ActionsExecuted;
    bool IsEmpty() const { return ActionsExecuted.empty(); }
    void Describe(Engine::Fields& f) { f("ActionsExecuted", ActionsExecuted); }
};

/// Shows each popup of the journeys once and confirms to the service that it was shown. Unsent confirmations are saved
/// and sent after a restart. Use it only on the main thread.
class PopupActionExecutor final : public IActionExecutor, public Engine::Object {
public:
    /// All referenced objects must outlive this one.
    struct Services {
        const PlayerJourneyApi& Api;
        PopupOffers& Popups;
        const PlatformLogger& Logger;
        std::shared_ptr<IAnalytics> Analytics;
    };
    /// folder must belong to the current player, because the same actions may be new for another player.
    PopupActionExecutor(const Services& services, const PlayerJourneyOptions& options,
                        const std::filesystem::path& folder);

    void Execute(const PlayerJourneyAction& action) override;

private:
    std::optional<PopupAction> Convert(const PlayerJourneyAction& action) const;
    /// Requests the popups one after another, one per frame, without waiting until the player has seen the previous
    /// one.
    Engine::Task<> ShowAll();
    Engine::Task<> Show(PopupAction action);
    void OnShown(const PopupAction& action);
    void OnFailed(const PopupAction& action, const std::string& error) const;
    void EnqueueToConfirm(const PopupAction& action);
    Engine::Task<> ConfirmAll();
    void ReportConfirmation(const PopupAction& action, const std::optional<ApiError>& error) const;
    void SendEvent(const char* name, const AnalyticsParameters& parameters = {}) const;

    const PlayerJourneyApi& api;
    PopupOffers& popups;
    const PlatformLogger logger;
    const std::shared_ptr<IAnalytics> analytics;
    const Engine::TimeSpan retryTimeout;

    /// Popups still to be requested, and popups that were requested but haven't appeared yet.
    std::deque<PopupAction> showQueue;
    std::vector<PopupAction> acceptedActions;
    bool isShowing = false, isConfirming = false;
    const FileManager<ConfirmActionFile> confirmFile;
    const FileManager<ActionExecutedList> executedFile;
    ConfirmActionFile confirm;
    ActionExecutedList executed;
};

}  // namespace Harrowen::Platform::Journeys
