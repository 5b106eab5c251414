#pragma once

#include "engine/ui/DebugPanel.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/recovery/LoginProvider.h"

namespace Harrowen::AccountRecovery {

/// What a form says in which a tester types who he is.
struct TesterForm {
    std::string providerName, idLabel, hint;
    /// Empty: the form has no field for it.
    std::string tokenLabel;
    /// What it is as long as the tester types no other one.
    std::string token;
};
/// Shows it until a button is pressed.
Engine::Task<ProviderLogin> AskTester(TesterForm form);
/// For the platform's account: by the e-mail address alone.
Engine::Task<ProviderLogin> AskTesterForEmail();

/// For testers: an identity that they type in, kept in the file until they log out.
LoginProvider DummyProvider(FilePersistency file);

/// Asks for the identity. It goes when a button is pressed.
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
