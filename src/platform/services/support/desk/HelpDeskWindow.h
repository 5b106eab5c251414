#pragma once

#include "platform/services/support/desk/HelpCenterView.h"
#include "platform/services/support/desk/SupportView.h"

namespace Dravo::Modules::CustomerSupportModule {

/// Shows the help centre and the ticket page above all screens of the game. Receives the back key while one of them is
/// open.
class HelpDeskWindow final : public Engine::Component, public Engine::IKeyFocus {
public:
    enum class Page : uint8_t { None, HelpCenter, Ticket };

    /// Creates the pages.
    void Initialize(HelpDesk& desk, bool userCanResetIdentity);
    void ShowHelpCenter(int64_t sectionOrArticle = 0);
    void ShowNewTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags);
    /// Returns to the previous page, or closes the window if there was none.
    void Back();
    /// Closes the window. The player's unsent message is kept for the next time.
    void Close();
    SupportView& Support() { return *support; }

    /// Raised with true when a page was opened, and with false when it was closed.
    Engine::Event<Page, bool> OnShown;
    /// Raised when the articles didn't help and the player wants to write a ticket.
    Engine::Event<> OnContact;

    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    void Open(Page page);

    Engine::Ref<HelpCenterView> helpCenter;
    Engine::Ref<SupportView> support;
    Page shown = Page::None;
    /// The page that Back() opens after the ticket page.
    Page before = Page::None;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
