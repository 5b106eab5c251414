#pragma once

#include <array>
#include <string_view>

#include "libs/mailbox/Mailbox.h"

namespace Stratolance {

/// The game's news, and the number of unread mails in each category. Owned by GameInitializer.
class MailboxWrapper {
public:
    static constexpr const char* KeyMailboxPath = "stratolance";
    static constexpr std::array<std::string_view, 2> PersonalMailTypes{"claim:resource", "claim:message"};
    static constexpr std::array<std::string_view, 2> CommunityMailTypes{"community:resource", "community:message"};
    static constexpr std::array<std::string_view, 2> VideosMailTypes{"video:resource", "video:message"};

    MailboxWrapper();

    /// Loads the news. Call it once the player is logged in.
    void Initialize();
    void LoadMail() { mailbox.LoadMails(); }

    /// Raised after the numbers of unread mails were updated.
    Engine::Event<> OnMailboxUpdated;

    const Dravo::Mailbox& MainMailbox() const { return mailbox; }
    const std::vector<Dravo::Mailbox::Mail>& Mails() const { return mailbox.GetMails(); }

    // Numbers of unread mails. UnreadNewsCount includes community and video mails, so UnreadCount counts these twice.
    int UnreadNewsCount() const { return unreadNewsCount; }
    int UnreadPersonalCount() const { return unreadPersonalCount; }
    int UnreadCommunityCount() const { return unreadCommunityCount; }
    int UnreadVideosCount() const { return unreadVideosCount; }
    int UnreadCount() const { return unreadNewsCount + unreadPersonalCount + unreadCommunityCount + unreadVideosCount; }

    void ReadAll();

private:
    void MailUpdate();

    Dravo::Mailbox mailbox;
    bool initialized = false;
    int unreadNewsCount = 0, unreadPersonalCount = 0, unreadCommunityCount = 0, unreadVideosCount = 0;
    Engine::Subscription updates;
};

}  // namespace Stratolance
