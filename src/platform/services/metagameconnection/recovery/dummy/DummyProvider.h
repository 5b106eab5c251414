#pragma once

#include "engine/ui/DebugPanel.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/recovery/LoginProvider.h"

namespace Harrowen::AccountRecovery {

/// Shows a form in which a tester types who he is.
Engine::Task<ProviderLogin> AskTester(std::string providerName);

/// For testers: an identity that they type in, kept in the file until they log out.
LoginProvider DummyProvider(FilePersistency file);

/// Asks for the identity. It goes when a button is pressed.
class DummyProviderLoginPopup : public Engine::DebugPanel {
public:
    void Setup(std::string providerName, std::function<void(const std::string& id, const std::string& token)> confirm,
               std::function<void()> cancel);
    void OnPanel(Engine::DebugWidgets& gui) override;

private:
    std::string providerName;
    std::function<void(const std::string& id, const std::string& token)> confirmAction;
    std::function<void()> cancelAction;
    std::string id, token;
};

}  // namespace Harrowen::AccountRecovery
