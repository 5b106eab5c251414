#pragma once

#include "engine/ui/DebugPanel.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/recovery/LoginProvider.h"

namespace Harrowen::AccountRecovery {

/// Texts of a form in which testers enter an identity.
struct TesterForm {
    std::string providerName, idLabel, hint;
    /// Empty if the form has no field for a token.
    std::string tokenLabel;
    /// Initial value of the token.
    std::string token;
};
/// Shows the form until the tester presses a button.
Engine::Task<ProviderLogin> AskTester(TesterForm form);
/// Asks only for an e-mail address. For the test login of the platform's account.
Engine::Task<ProviderLogin> AskTesterForEmail();

/// Login for testers, who type in an identity. It is stored in the file until they log out.
LoginProvider DummyProvider(FilePersistency file);

/// Displays a TesterForm. Destroys itself when a button is pressed.
class DummyProviderLoginPopup : public Engine::DebugPanel {
public:
    void Setup(TesterForm form, std::function<void(const std::string& id, const std::string& token)> confirm,
               std::function<void()> cancel);
    void OnPanel(Engine::DebugWidgets& gui) override;

private:
    TesterForm form;
    std::function<void(const std::string& id, const std::string& token)> confirmAction;
    std::function<void()> cancelAction;
    std::string id;
};

}  // namespace Harrowen::AccountRecovery
