/*
 * Switches between the help centre and the ticket page, of which at most one is open. The open
 * page is in shown, and the one that Back() returns to is in before; changes of page go through
 * Open(), which also moves the key focus and raises OnShown. Initialize() has to run first,
 * because the other methods use the pages that it creates.
 */
#include "platform/services/support/desk/HelpDeskWindow.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/MakeView.h"
#include "engine/world/World.h"

namespace Dravo::Modules::CustomerSupportModule {
namespace {

const Engine::RegisterComponents<HelpDeskWindow> registered;

/// Above the game's screens, but below the dropdown lists of the window's own pages.
constexpr int SortingOrder = 20000;

template <class View>
View& MakePage(Engine::Entity& window) {
    View& view = Engine::MakeView<View>(&window);
    view.Owner().template GetInChildren<Engine::Canvas>(true)->SetSortingOrder(SortingOrder);
    return view;
}

}  // namespace

void HelpDeskWindow::Initialize(HelpDesk& desk, bool userCanResetIdentity) {
    helpCenter = &MakePage<HelpCenterView>(Owner());
    support = &MakePage<SupportView>(Owner());
    support->Initialize(desk, userCanResetIdentity);
    subscriptions += helpCenter->OnBack.Subscribe([this] { Back(); });
    subscriptions += support->OnBack.Subscribe([this] { Back(); });
    subscriptions += helpCenter->OnContact.Subscribe([this] { OnContact(); });
}

void HelpDeskWindow::ShowHelpCenter(int64_t sectionOrArticle) {
    before = Page::None;
    Open(Page::HelpCenter);
    helpCenter->ShowArticle(sectionOrArticle);
}

void HelpDeskWindow::ShowNewTicket(std::vector<ZendeskForm> forms, std::vector<std::string> tags) {
    // Has to be read before Open() changes shown. From the help centre, the first Back() leads
    // there again, and the second closes the window.
    before = shown == Page::HelpCenter ? shown : Page::None;
    support->BeginTicket(std::move(forms), std::move(tags));
    Open(Page::Ticket);
}

void HelpDeskWindow::Back() {
    // Back first closes a message on the ticket page. If the ticket was sent, CloseAnswer() raises
    // OnBack, which calls this method again and leaves the page; returning here keeps the outer
    // call from going back a second time.
    if (shown == Page::Ticket && support->CloseAnswer()) return;
    Open(shown == Page::Ticket ? std::exchange(before, Page::None) : Page::None);
}

void HelpDeskWindow::Close() {
    before = Page::None;
    Open(Page::None);
}

void HelpDeskWindow::Open(Page page) {
    if (page == shown) return;
    // The new page is recorded before the pages and listeners are told, so a handler that calls
    // Open() or Back() already sees it.
    const Page hidden = std::exchange(shown, page);
    helpCenter->Owner().SetActive(page == Page::HelpCenter);
    support->Owner().SetActive(page == Page::Ticket);
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (page != Page::None) input.LetSettle(Owner());
    input.Select(page == Page::None ? nullptr : &Owner());
    if (hidden != Page::None) OnShown(hidden, false);
    if (page != Page::None) OnShown(page, true);
}

void HelpDeskWindow::OnFrame() {
    // Keep the focus, so that the window receives the back key. Don't take it from a text field.
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (shown != Page::None && !input.WantsText()) input.Select(&Owner());
}

bool HelpDeskWindow::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    Back();
    return true;
}

}  // namespace Dravo::Modules::CustomerSupportModule
