#pragma once

#include <map>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "libs/networking/SecureNetworking.h"

namespace Dravo {

/// The news messages for the player. Remembers which of them have been read. The address of the news service is
/// "productionUrl" in settings/MailboxData.json.
class Mailbox {
public:
    struct Mail {
        std::string id, type;
        int64_t releaseEpoch = 0;
        bool isNew = false;

        bool IsValid() const { return !id.empty() && !type.empty() && releaseEpoch != 0; }
        void Describe(Engine::Fields& fields) { fields("id", id)("type", type)("releaseEpoch", releaseEpoch); }
        friend bool operator==(const Mail& a, const Mail& b) {
            return a.id == b.id && a.type == b.type && a.releaseEpoch == b.releaseEpoch;
        }
    };
    using Parameters = Engine::OrderedMap<std::string, std::string>;

    /// Sets the news service's address for the current world. It is used only if the settings don't contain one.
    static void SetService(std::string url);
    static bool HasService();

    explicit Mailbox(std::string mailboxPath, Parameters customQueryParameters = {})
        : mailboxPath(std::move(mailboxPath)), customQueryParameters(std::move(customQueryParameters)) {}

    /// Address of the page that shows the news. Pass GetParams as its query parameters.
    std::string GetMainHtmlUri() const;
    /// Returns the player's id, platform, region, language and build number.
    Parameters GetParams() const;

    /// Requests the list and raises OnMailUpdate when it has arrived. If the service can't be reached, retries with
    /// increasing pauses.
    void LoadMails();
    const std::vector<Mail>& GetMails() const { return mails; }
    /// Marks these messages and all older ones of the same types as read.
    void ReadMails(const std::vector<Mail>& readMails);

    Engine::Event<const std::vector<Mail>&> OnMailUpdate;

private:
    using Epochs = std::map<std::string, int64_t>;

    static Epochs SavedEpochs(const std::vector<Mail>& mails);
    void HandleAnswer(const Harrowen::SecureNetworking::Response* response);
    void HandleNews(const std::string& body);

    std::string mailboxPath;
    Parameters customQueryParameters;
    std::vector<Mail> mails;
    bool isLoading = false;
    int secondsToRetry = 1;
    /// Answers and retries hold weak references to this, so that they notice if the mailbox has been destroyed.
    std::shared_ptr<Mailbox*> self = std::make_shared<Mailbox*>(this);
};

}  // namespace Dravo
