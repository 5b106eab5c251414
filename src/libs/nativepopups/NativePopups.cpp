/*
 * Shows dialogs through the device and turns the number of the pressed button into an answer. Each
 * method lists its button texts and its answers in the same order, and Show hands the dialog to
 * the device together with a function that looks up the answer.
 */
#include "libs/nativepopups/NativePopups.h"

#include "engine/device/Device.h"

namespace Dravo {
namespace {

/// `answers` has the responses in the order of the buttons. Further buttons count as the last one.
template <class Response>
void Show(Engine::Device::Dialog dialog, std::vector<Response> answers, std::function<void(Response)> closeCallback) {
    // Owns its data, since the dialog can outlast this call. `answers` must not be empty, or
    // size() - 1 would wrap around.
    auto answer = [answers = std::move(answers), closeCallback = std::move(closeCallback)](int button) {
        if (!closeCallback) return;
        closeCallback(button < 0 ? Response::Back : answers[std::min(size_t(button), answers.size() - 1)]);
    };
    Engine::Device::Current().ShowDialog(std::move(dialog), std::move(answer));
}

}  // namespace

void NativePopups::ShowMessage(const std::string& title, const std::string& message, const std::string& okButton,
                               std::function<void(NativeMessageResponse)> closeCallback) {
    Show({title, message, {okButton}}, {NativeMessageResponse::Ok}, std::move(closeCallback));
}

void NativePopups::ShowDialog(const std::string& title, const std::string& message, const std::string& yesButton,
                              const std::string& noButton, std::function<void(NativeDialogResponse)> closeCallback) {
    using enum NativeDialogResponse;
    Show({title, message, {yesButton, noButton}}, {Yes, No}, std::move(closeCallback));
}

void NativePopups::ShowRate(const std::string& title, const std::string& message, const std::string& yesButton,
                            const std::string& noButton, const std::string& neutralButton,
                            std::function<void(NativeRateResponse)> closeCallback) {
    using enum NativeRateResponse;
    // The neutral button is in the middle, unlike in the parameters: button 1 means Neutral and 2
    // means No. Change both lists together.
    Show({title, message, {yesButton, neutralButton, noButton}}, {Yes, Neutral, No}, std::move(closeCallback));
}

}  // namespace Dravo
