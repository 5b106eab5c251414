#pragma once

#include "platform/services/support/desk/HelpCenterView.h"
#include "platform/services/support/desk/SupportView.h"

namespace Dravo::Modules::CustomerSupportModule {

/// The help desk over all screens of the game: the help centre, and the page for a ticket. While one is open, the back
/// key belongs to it.
class HelpDeskWindow final : public Engine::Component, public Engine::IKeyFocus {
public:
    enum class Page : uint8_t { None, HelpCenter, Ticket };

    /// Makes the pages.
    void Initialize(HelpDesk& desk, bool userCanResetIdentity);
    void ShowHelpCenter(int64_t sectionOrArticle = 0);
    void ShowNewTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags);
    /// To where the player came from.
    void Back();
    /// What he has written stays for the next time.
    void Close();
    SupportView& Support() { return *support; }

    /// A page came up, or went.
    Engine::Event<Page, bool> OnShown;
    /// The articles didn't help: the player wants to write a ticket.
    Engine::Event<> OnContact;

    void OnFrame() override;
    bool OnKey(const Engine::KeyEvent& key) override;

private:
    void Open(Page page);

    Engine::Ref<HelpCenterView> helpCenter;
    Engine::Ref<SupportView> support;
    Page shown = Page::None;
    /// Where Back leads from a ticket.
    Page before = Page::None;
    Engine::Subscriptions subscriptions;
};

}  // namespace Dravo::Modules::CustomerSupportModule
