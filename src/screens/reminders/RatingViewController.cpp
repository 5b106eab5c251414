/*
 * Asks for a rating and, when the player accepts, runs the store's review prompt in two steps.
 * AskStore turns each call to the device into a task, and ShowReviewPrompt waits for one task
 * before it starts the next, because the second step needs the data from the first. The popup
 * closes after the last step, whether it succeeded or not.
 */
#include "screens/reminders/RatingViewController.h"

#include "engine/device/Device.h"
#include "engine/world/Task.h"
#include "libs/logging/Logger.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<RatingView> registered;

constexpr const char* ReviewManager = "ReviewManager";

struct ReviewStep {
    std::string error;  // empty if the step succeeded
    Engine::Json info;
};

/// Runs one step of the store's review prompt. Returns the name of an error, and the data that the next step needs.
Engine::Task<ReviewStep> AskStore(const char* step, const Engine::Json& info) {
    // The callback keeps its own copy of source, so it can complete the task after this function
    // has returned.
    Engine::TaskSource<ReviewStep> source;
    auto& device = Engine::Device::Current();
    if (!device.HasClass(ReviewManager)) {
        // Completes the task before it is returned, so the caller gets an error instead of waiting
        // forever.
        source.Complete(ReviewStep{"NoReviewService", {}});
        return source.GetTask();
    }
    device.Call(ReviewManager, step, {info}, [source](std::string_view, const std::vector<Engine::Json>& outcome) {
        source.Complete(ReviewStep{outcome.at(0).get<std::string>(), outcome.at(1)});
        return Engine::Json();
    });
    return source.GetTask();
}

}  // namespace

// RatingView

void RatingView::Describe(Engine::Fields& fields) {
    fields("okButton", okButton)("cancelButton", cancelButton)("closeButton", closeButton)("backdrop", backdrop);
}

// RatingViewController

bool RatingViewController::CanRate() {
    return Engine::Device::Current().HasClass(ReviewManager);
}

void RatingViewController::Present() {
    subscriptions += view->okButton->OnClick.Subscribe([this] { OnRatingAccepted(); });
    CloseOnClick({view->cancelButton, view->closeButton, view->backdrop});
}

void RatingViewController::OnRatingAccepted() {
    view->StartRoutine(ShowReviewPrompt());
}

Engine::Routine RatingViewController::ShowReviewPrompt() {
    ReviewStep last;
    for (const char* step : {"requestReviewFlow", "launchReviewFlow"}) {
        const auto asked = AskStore(step, last.info);
        co_await Engine::Until{[asked] { return asked.Done(); }};
        last = asked.Result();
        // After an error the second step is skipped, because there is no valid data to hand to it.
        if (last.error.empty()) continue;
        Logger::LogError("The store's review prompt failed: " + last.error);
        break;
    }
    Close();
}

}  // namespace Stratolance
