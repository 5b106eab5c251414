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

/// A popup that a journey shows.
struct PopupAction {
    std::string PopupId, Id;
    bool Execute = false;

    friend bool operator==(const PopupAction& a, const PopupAction& b) {
        return a.Id == b.Id && a.PopupId == b.PopupId;
    }
    void Describe(Engine::Fields& f) { f("PopupId", PopupId)("Id", Id)("Execute", Execute); }
};

/// Actions that the service doesn't know yet to be carried out.
struct ConfirmActionFile {
    std::deque<PopupAction> ConfirmQueue;
    bool IsEmpty() const { return ConfirmQueue.empty(); }
    void Describe(Engine::Fields& f) { f("ConfirmQueue", ConfirmQueue); }
};

struct ActionExecutedDetails {
    Engine::DateTime DateExecution;
    void Describe(Engine::Fields& f) { f("DateExecution", DateExecution); }
};
/// By the action's id.
struct ActionExecutedList {
    Engine::OrderedMap<std::string, ActionExecutedDetails> ActionsExecuted;
    bool IsEmpty() const { return ActionsExecuted.empty(); }
    void Describe(Engine::Fields& f) { f("ActionsExecuted", ActionsExecuted); }
};

/// Shows the popups of journeys, each once, and tells the service when the player has seen them. What it still has to
/// tell survives a restart. Main thread only.
class PopupActionExecutor final : public IActionExecutor, public Engine::Object {
public:
    /// What it refers to outlives it.
    struct Services {
        const PlayerJourneyApi& Api;
        PopupOffers& Popups;
        const PlatformLogger& Logger;
        std::shared_ptr<IAnalytics> Analytics;
    };
    /// The folder is the player's own: others see the same actions anew.
    PopupActionExecutor(const Services& services, const PlayerJourneyOptions& options,
                        const std::filesystem::path& folder);

    void Execute(const PlayerJourneyAction& action) override;

private:
    std::optional<PopupAction> Convert(const PlayerJourneyAction& action) const;
    /// One after the other; those that the player hasn't seen yet don't hold up the next.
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

    /// Not asked for yet, and asked for but not seen.
    std::deque<PopupAction> showQueue;
    std::vector<PopupAction> acceptedActions;
    bool isShowing = false, isConfirming = false;
    const FileManager<ConfirmActionFile> confirmFile;
    const FileManager<ActionExecutedList> executedFile;
    ConfirmActionFile confirm;
    ActionExecutedList executed;
};

}  // namespace Harrowen::Platform::Journeys
