/*
 * Queues the device's dialogs and shows the front one as a popup inside the game. Ask appends to
 * the queue, ShowNext presents the front entry unless one is shown or dialogs are held, and
 * OnClosed answers and removes it, then shows the next. An entry stays at the front while its
 * popup is open, so ShowNext and OnClosed work on the same one.
 */
#include "game/DeviceDialogs.h"

#include "ui/framework/SceneWireframe.h"
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {

DeviceDialogs::DeviceDialogs(SceneWireframe& wireframe) : wireframe(wireframe) {
    Engine::Device::Current().SetDialogs([this](const Dialog& dialog, const Answer& answer) { Ask(dialog, answer); });
}

DeviceDialogs::~DeviceDialogs() {
    closing = {};
    Engine::Device::Current().SetDialogs([](const Dialog&, const Answer& answer) { answer(-1); });
}

void DeviceDialogs::Ask(const Dialog& dialog, const Answer& answer) {
    // Don't show the same dialog twice. The repeated one is answered at once.
    const bool repeats =
        std::any_of(asked.begin(), asked.end(), [&](const Asked& one) { return one.dialog == dialog; });
    if (repeats) return answer(-1);
    asked.push_back({dialog, answer});
    ShowNext();
}

void DeviceDialogs::Hold(bool value) {
    // Set before the notice is dismissed, because OnClosed reads it to tell an interrupted dialog
    // from one that the player closed.
    holds = value;
    if (holds && isShown) wireframe.DismissNotice();
    ShowNext();
}

void DeviceDialogs::ShowNext() {
    if (holds || isShown || asked.empty()) return;
    const Dialog& dialog = asked.front().dialog;
    const GenericPopupStyle style{dialog.title, dialog.message};
    const auto button = [&](GenericPopupButtonColor color, int index) {
        return GenericPopupButtonData{color, dialog.buttons[index], [this, index] { pressed = index; }};
    };
    const auto close = [] {};
    auto popup = std::make_unique<GenericPopupViewController>();
    if (dialog.buttons.empty()) {
        popup->SetupNoButton(style, close);
    } else if (dialog.buttons.size() == 1) {
        popup->SetupSingleButton(style, button(GenericPopupButtonColor::Yellow, 0), close);
    } else {
        popup->SetupTwoButtons(style, button(GenericPopupButtonColor::White, 1),
                               button(GenericPopupButtonColor::Yellow, 0), close);
    }
    isShown = true;
    pressed = -1;
    closing = popup->AfterDismiss.Subscribe([this] { OnClosed(); });
    wireframe.PresentNotice(std::move(popup));
}

void DeviceDialogs::OnClosed() {
    isShown = false;
    if (holds && pressed < 0) return;  // the match interrupted the dialog, so keep it
    // Taken out of the queue before it is called, because the answer may ask for another dialog,
    // which changes the queue.
    const Answer answer = std::move(asked.front().answer);
    asked.pop_front();
    answer(pressed);
    ShowNext();
}

}  // namespace Stratolance
