/*
 * Reads a message from the remote configuration when the component starts and after each change,
 * and shows it as a native popup. If it has an address, the popup is a dialog with two buttons,
 * and Yes opens the page. The text seen last lives outside the object, in the string given to
 * Initialize.
 */
#include "libs/emergency/PanicSystem.h"

#include "engine/device/Device.h"
#include "libs/dispatch/ThreadDispatcher.h"
#include "libs/localization/CapitalText.h"
#include "libs/nativepopups/NativePopups.h"
#include "libs/remoteconfig/RemoteConfig.h"

namespace Dravo {
namespace {

const Engine::RegisterComponents<PanicSystem> registered;

}  // namespace

void PanicSystemConfig::Describe(Engine::Fields& fields) {
    fields("Enabled", enabled)("Title", title)("Message", message)("RedirectToUrl", redirectToUrl);
    fields("PositiveButton", positiveButton)("NegativeButton", negativeButton);
}

void PanicSystem::Initialize(std::string& seen) {
    // Does nothing while there is no instance. To hold back a repeated first message, this must
    // come before OnStart.
    if (PanicSystem* system = Instance()) system->seen = &seen;
}

PanicSystemConfig PanicSystem::Config() {
    return RemoteConfig::Get<PanicSystemConfig>("DravoPanicMessage");
}

void PanicSystem::OnStart() {
    changes = RemoteConfig::Changed().Subscribe([this] { RemoteConfigChanged(); });
    RemoteConfigChanged();
}

void PanicSystem::RemoteConfigChanged() {
    PanicSystemConfig config = Config();
    if (!config.enabled) return;
    const std::string text = config.title + "\n" + config.message;
    const bool wasSeen = seen && std::exchange(*seen, text) == text;
    // Only the first message of a run can be skipped as already seen. A later change shows its
    // message again, even with the same text.
    if (!std::exchange(hadMessage, true) && wasSeen) return;
    if (config.positiveButton.empty()) config.positiveButton = CapitalText("ok");
    if (config.negativeButton.empty()) config.negativeButton = CapitalText("cancel");
    if (config.redirectToUrl.empty()) {
        return NativePopups::ShowMessage(config.title, config.message, config.positiveButton);
    }
    auto& dispatcher = Modules::Interface::ThreadDispatcher::DefaultDispatcher();
    auto redirectToUrl = [&dispatcher](NativeDialogResponse response) {
        if (response != NativeDialogResponse::Yes) return;
        // Reads the configuration again, so the address is the one that is valid when the player
        // answers.
        dispatcher.Dispatch([] { Engine::Device::Current().OpenUrl(Config().redirectToUrl); });
    };
    NativePopups::ShowDialog(config.title, config.message, config.positiveButton, config.negativeButton, redirectToUrl);
}

}  // namespace Dravo
