/*
 * Fetches a list of news messages, decides which of them are new and remembers for each message
 * type how far the player has read. LoadMails sends the request, HandleAnswer either passes the
 * body to HandleNews or schedules another LoadMails, and HandleNews replaces the list and raises
 * OnMailUpdate. The read state is one epoch per type in the world's preferences, which HandleNews
 * and ReadMails both get through SavedEpochs. A handler has to be subscribed to OnMailUpdate
 * before LoadMails is called, or no request is sent.
 */
#include "libs/mailbox/Mailbox.h"

#include <charconv>

#include "libs/dispatch/ThreadDispatcher.h"
#include "libs/installation/BuildInfo.h"
#include "libs/installation/DeviceInfo.h"
#include "libs/installation/PlayerProfile.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {
namespace {

using Harrowen::SecureNetworking;

constexpr int DefaultRetryWait = 1;
constexpr const char* LastSeenPlayerPrefs = "Dravo.Mailbox.lastSeen";

struct MailboxData : ModuleData<MailboxData> {
    std::string productionUrl;
    void Describe(Engine::Fields& fields) { fields("productionUrl", productionUrl); }
};

const Engine::WorldLocal<std::string> otherService;

const std::string& ServiceUrl() {
    const std::string& configured = MailboxData::Data().productionUrl;
    return configured.empty() ? *otherService : configured;
}

}  // namespace

void Mailbox::SetService(std::string url) {
    *otherService = std::move(url);
}
bool Mailbox::HasService() {
    return !ServiceUrl().empty();
}

std::string Mailbox::GetMainHtmlUri() const {
    std::string address = ServiceUrl();
    size_t host = address.find("://");
    // Cuts path, query and fragment off, so only scheme and host (with a port, if given) remain.
    // An address without "://" is kept whole.
    if (host != address.npos) address = address.substr(0, address.find_first_of("/?#", host + 3));
    return address + "/public/" + mailboxPath + "/html";
}

Mailbox::Parameters Mailbox::GetParams() const {
    Parameters parameters{{"player", PlayerProfile::PlayerId()},
                          {"platform", "android"},
                          {"region", Region::Id()},
                          {"language", Region::Locale()},
                          {"build_number", BuildInfo::BuildNumber()}};
    // Custom parameters are assigned last, so they replace a built-in one of the same name.
    for (auto& [name, value] : customQueryParameters) parameters[name] = value;
    return parameters;
}

void Mailbox::LoadMails() {
    if (!OnMailUpdate.HasHandlers()) {
        Engine::Log(Engine::LogLevel::Warning, "Trying to Mailbox.LoadMail but no Mailbox.OnMailAvailable was set");
        return;
    }
    if (!HasService()) return;
    // Sets and tests the flag in one step. A call during a running request only resets the pause,
    // so if that request fails, the retry comes after one second.
    if (std::exchange(isLoading, true)) {
        secondsToRetry = DefaultRetryWait;
        return;
    }
    Parameters parameters = GetParams();
    auto answer = [mailbox = std::weak_ptr(self)](const SecureNetworking::Response* response) {
        if (auto alive = mailbox.lock()) (*alive)->HandleAnswer(response);
    };
    SecureNetworking::Get(ServiceUrl(), "public/" + mailboxPath + "/news", {}, {}, answer,
                          SecureNetworking::Values(parameters.begin(), parameters.end()));
}

void Mailbox::HandleAnswer(const SecureNetworking::Response* response) {
    isLoading = false;
    if (response && response->IsSuccess()) {
        secondsToRetry = DefaultRetryWait;
        HandleNews(response->DataAsText());
    } else if (!response || response->statusCode >= 500) {
        // A missing response or a 5xx status leads to a retry. Other failures, such as 404, end
        // here without a retry or an event.
        auto retry = [mailbox = std::weak_ptr(self)] {
            if (auto alive = mailbox.lock()) (*alive)->LoadMails();
        };
        Modules::Interface::MainThreadDispatcher::DispatchAfter(float(secondsToRetry), std::move(retry));
        // Failures in a row wait 1, 2, 4 and 8 seconds.
        secondsToRetry *= 2;
    }
}

void Mailbox::HandleNews(const std::string& body) {
    std::vector<std::optional<Mail>> received;
    try {
        Engine::Json list = Engine::ParseJson(body);
        // A JSON null keeps the old list and raises no event, whereas an empty array clears the
        // list and raises it.
        if (list.is_null()) return;
        Engine::ReadJson(list, received);
    } catch (const Engine::JsonError&) {
        Engine::Log(Engine::LogLevel::Error, "[DravoMailbox] Failed to deserialize mail JSON: " + body);
        return;
    }
    mails.clear();
    for (auto& mail : received) {
        if (mail && mail->IsValid()) mails.push_back(std::move(*mail));
    }
    Epochs epochs = SavedEpochs(mails);
    for (Mail& mail : mails) mail.isNew = epochs[mail.type] < mail.releaseEpoch;
    OnMailUpdate(mails);
}

Mailbox::Epochs Mailbox::SavedEpochs(const std::vector<Mail>& mails) {
    Epochs epochs;
    for (const Mail& mail : mails) {
        std::string saved =
            Engine::World::Current().GetPreferences().GetString(LastSeenPlayerPrefs + ("." + mail.type));
        int64_t& epoch = epochs[mail.type];
        // Missing, non-numeric or overflowing text counts as 0, which means that nothing of this
        // type has been read.
        if (std::from_chars(saved.data(), saved.data() + saved.size(), epoch).ec != std::errc()) epoch = 0;
    }
    return epochs;
}

void Mailbox::ReadMails(const std::vector<Mail>& readMails) {
    Epochs epochs = SavedEpochs(readMails);
    for (const Mail& mail : readMails) {
        // The maximum keeps the epoch from moving back: with 500 saved, reading a mail of 300
        // leaves 500, and one of 700 raises it to 700.
        if (mail.IsValid()) epochs[mail.type] = std::max(epochs[mail.type], mail.releaseEpoch);
    }
    for (Mail& mail : mails) {
        // Without the check, operator[] would insert 0 for types that weren't read. Their mails
        // would become new again and the loop below would overwrite their saved epochs.
        if (epochs.contains(mail.type)) mail.isNew = epochs[mail.type] < mail.releaseEpoch;
    }
    Engine::Preferences& store = Engine::World::Current().GetPreferences();
    for (auto& [type, epoch] : epochs) store.SetString(LastSeenPlayerPrefs + ("." + type), std::to_string(epoch));
}

}  // namespace Dravo
