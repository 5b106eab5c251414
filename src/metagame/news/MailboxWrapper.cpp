/*
 * Keeps the unread counters in step with the mailbox. Initialize subscribes to mail updates and
 * then loads the mails; each update recounts everything and raises OnMailboxUpdated.
 */
#include "metagame/news/MailboxWrapper.h"

#include <algorithm>

#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

MailboxWrapper::MailboxWrapper()
    : mailbox(KeyMailboxPath, {{"language", Dravo::LocalizationManager::Instance()
                                                ? Dravo::LocalizationManager::Instance()->SelectedLanguage()
                                                : "en"}}) {}

void MailboxWrapper::Initialize() {
    if (std::exchange(initialized, true)) return;
    // Subscribe before loading, so that the first update can't be missed.
    updates = mailbox.OnMailUpdate.Subscribe([this](auto&) { MailUpdate(); });
    LoadMail();
}

void MailboxWrapper::MailUpdate() {
    const auto unread = [&](const auto& types) {
        return int(std::ranges::count_if(Mails(), [&](const Dravo::Mailbox::Mail& mail) {
            return mail.isNew && std::ranges::find(types, mail.type) != types.end();
        }));
    };
    unreadPersonalCount = unread(PersonalMailTypes);
    unreadCommunityCount = unread(CommunityMailTypes);
    unreadVideosCount = unread(VideosMailTypes);
    // All unread mails that aren't personal count as news. With 10 unread, 2 of them personal and
    // 3 videos, this gives 8.
    unreadNewsCount = int(std::ranges::count_if(Mails(), &Dravo::Mailbox::Mail::isNew)) - unreadPersonalCount;
    OnMailboxUpdated();
}

void MailboxWrapper::ReadAll() {
    mailbox.ReadMails(Mails());
    MailUpdate();
}

}  // namespace Stratolance
