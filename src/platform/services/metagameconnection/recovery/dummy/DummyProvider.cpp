#include "platform/services/metagameconnection/recovery/dummy/DummyProvider.h"

namespace Harrowen::AccountRecovery {

const Engine::RegisterComponents<DummyProviderLoginPopup> registered;

Engine::Task<ProviderLogin> AskTester(std::string providerName) {
    const Engine::TaskSource<ProviderLogin> answered;
    auto& popup = Engine::Entity::Create("DummyProviderLoginPopup").Add<DummyProviderLoginPopup>();
    popup.Setup(
        std::move(providerName),
        [answered](const std::string& id, const std::string& token) {
            answered.Complete(ProviderLogin{{{id, token, {}}}, {}});
        },
        [answered] {
            answered.Complete(ProviderLogin{{}, "Canceled"});
        });
    return answered.GetTask();
}

static Engine::Task<ProviderLogin> AskAndKeep(FilePersistency file) {
    const auto asked = AskTester("dummy");
    ProviderLogin login = co_await asked;
    if (login.player) file.Write(*login.player);
    co_return login;
}

LoginProvider DummyProvider(FilePersistency file) {
    return {"dummy", [file] { return AskAndKeep(file); }, file.Read<PlayerInfoFromProvider>(),
            [file] { file.Delete(); }};
}

void DummyProviderLoginPopup::Setup(std::string name,
                                    std::function<void(const std::string&, const std::string&)> confirm,
                                    std::function<void()> cancel) {
    providerName = std::move(name);
    confirmAction = std::move(confirm);
    cancelAction = std::move(cancel);
}

void DummyProviderLoginPopup::OnPanel(Engine::DebugWidgets& gui) {
    const Engine::DebugLook centered{.fontSize = 36, .align = Engine::Side::Center, .bold = true, .wraps = true};
    const Engine::DebugLook label{.fontSize = 32, .wraps = true};
    const Engine::DebugLook note{.fontSize = 24, .align = Engine::Side::Center, .wraps = true};
    const Engine::DebugLook button{.fontSize = 36, .align = Engine::Side::Center};

    const Engine::Vector2 screen = gui.ScreenSize();
    gui.Box({0, 0, screen.x, screen.y}, {0, 0, 0, 0.3f});
    gui.BeginFitted({1024, 768});
    gui.Box({212, 184, 600, 300});
    gui.Label({222, 194, 580, 50}, "Login into " + providerName, centered);
    gui.Label({222, 260, 120, 50}, "ID:", label);
    gui.TextField({342, 260, 460, 50}, id);
    gui.Label({222, 320, 120, 50}, "Token:", label);
    gui.TextField({342, 320, 460, 50}, token);
    gui.Label({222, 380, 580, 94},
              "You can create any dummy ID that you can remember afterwards. The token isn't currently used.", note);
    const bool cancelled = gui.Button({212, 484, 298, 100}, "Cancel", button);
    const bool confirmed = gui.Button({514, 484, 298, 100}, "Log in", button);
    gui.End();
    if (!cancelled && !confirmed) return;
    Owner().Destroy();
    confirmed ? confirmAction(id, token) : cancelAction();
}

}  // namespace Harrowen::AccountRecovery
