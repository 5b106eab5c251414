#pragma once

#include <map>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "libs/networking/SecureNetworking.h"

namespace Dravo {

/// The list of one of the news service's mailboxes, with what the player has not read yet. The service's address is the
/// "productionUrl" of settings/MailboxData.json.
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

    /// The service of the current world for which the settings name none.
    static void SetService(std::string url);
    static bool HasService();

    explicit Mailbox(std::string mailboxPath, Parameters customQueryParameters = {})
        : mailboxPath(std::move(mailboxPath)), customQueryParameters(std::move(customQueryParameters)) {}

    /// The page that shows the news; it wants GetParams as its query.
    std::string GetMainHtmlUri() const;
    /// Who and where the player is.
    Parameters GetParams() const;

    /// Ends with OnMailUpdate. While the service is out of reach it tries again, with growing pauses.
    void LoadMails();
    const std::vector<Mail>& GetMails() const { return mails; }
    /// They and all older ones of their types are no longer new.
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
    /// Answers and retries that come after its end find it expired.
    std::shared_ptr<Mailbox*> self = std::make_shared<Mailbox*>(this);
};

}  // namespace Dravo
