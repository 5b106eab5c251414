#pragma once

#include <stdexcept>

#include "platform/api/CrossPromo.h"
#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform {

/// A short link that opens the game and makes it perform an action.
struct DeepLink {
    std::string ActionId, ShortId, CreatorAccountId, Domain, ShortLink;
    /// JSON text. Its structure depends on the action.
    std::string PayloadString;
    int ExpirationTimestamp = 0;  // Unix seconds

    /// Throws Engine::JsonError if the payload can't be read as a T.
    template <class T>
    T Payload() const {
        return Engine::FromJson<T>(PayloadString);
    }
    void Describe(Engine::Fields& fields) {
        fields("action_id", ActionId)("short_id", ShortId)("creator_account_id", CreatorAccountId)("domain", Domain);
        fields("short_link", ShortLink)("payload", PayloadString)("expiration_timestamp", ExpirationTimestamp);
    }
};

struct CreateDeepLinkRequest {
    std::string Domain, ProjectId, Environment, AccountId, ActionId, Payload;
    int SecondsToExpire = 0;
    void Describe(Engine::Fields& f) {
        f("domain", Domain)("platform_project_id", ProjectId)("platform_environment", Environment);
        f("player_account_id", AccountId)("action_id", ActionId)("payload", Payload);
        f("seconds_to_expire", SecondsToExpire);
    }
};
struct CreateInstallEventRequest {
    std::string TenantId, AccountId;
    InstalledDevice Device;
    PublicInstallInfo InstallInfo;
    void Describe(Engine::Fields& f) {
        f("tenant_id", TenantId)("account_id", AccountId)("device", Device)("client_install_info", InstallInfo);
    }
};
struct CreateCrossPromoClickLinkRequest {
    std::string CampaignId;
    Engine::OrderedMap<std::string, std::string> Metadata;
    int64_t ExpiresInSeconds = 0;
    InstalledDevice SourceDevice;
    void Describe(Engine::Fields& f) {
        f("campaign_id", CampaignId)("metadata", Metadata)("expires_in_seconds", ExpiresInSeconds);
        f("source_device", SourceDevice);
    }
};
struct CreateCrossPromoCampaignRequest {
    std::string TargetTenantId, SourceTenantId, MMPClickUrl, MMPViewUrl;
    Engine::OrderedMap<std::string, std::string> Metadata;
    void Describe(Engine::Fields& f) {
        f("target_tenant_id", TargetTenantId)("source_tenant_id", SourceTenantId)("mmp_click_url", MMPClickUrl);
        f("mmp_view_url", MMPViewUrl)("metadata", Metadata);
    }
};

/// Returns the message of a failed result's exception.
std::string ReasonOf(const std::exception_ptr& failure);
/// Returns the same result. If it is a failure, puts `what` in front of its message.
template <class T>
Engine::Task<Result<T>> WithReason(std::string what, Engine::Task<Result<T>> asked) {
    const Result<T> result = co_await asked;
    if (result.IsSuccessful()) co_return result;
    co_return Result<T>::Error(std::make_exception_ptr(std::runtime_error(what + ReasonOf(result.Exception()))));
}

/// Client of the service for deep links. Every failure holds a std::runtime_error with the HTTP status in its message.
class DeepLinkApi {
public:
    explicit DeepLinkApi(PlatformNetworking networking) : networking(std::move(networking)) {}

    template <class T>
    using Answer = Engine::Task<Result<T>>;
    Answer<DeepLink> GetDeepLink(const std::string& shortId) const;
    Answer<DeepLink> CreateDeepLink(const CreateDeepLinkRequest& request) const;

    /// Succeeds whenever the service accepts the event. The result is empty if the answer doesn't contain it.
    Answer<InstallEvent> CreateInstallEvent(const CreateInstallEventRequest& request) const;
    Answer<std::vector<InstallEvent>> ListInstalls(const InstalledDevice& device) const;
    Answer<void> DeleteInstalls(const InstalledDevice& device) const;

    Answer<CrossPromoClickLink> CreateCrossPromoClickLink(const CreateCrossPromoClickLinkRequest& request) const;
    Answer<CrossPromoClickLink> GetClickLinkById(const std::string& clickLinkId) const;
    Answer<CrossPromoCampaign> CreateCrossPromoCampaign(const CreateCrossPromoCampaignRequest& request) const;

private:
    PlatformRequest To(std::initializer_list<std::string_view> path, const char* method = "GET") const;
    template <class Request>
    PlatformRequest Post(std::initializer_list<std::string_view> path, const Request& request) const {
        PlatformRequest post = To(path, "POST");
        post.Body = Engine::JsonText(Engine::ToJson(request));
        return post;
    }
    PlatformRequest Installs(const InstalledDevice& device, const char* method) const;
    /// Returns the error of a response. Null if it succeeded.
    static std::exception_ptr FailureOf(const PlatformResponse& response, const std::string& notReadable = {});
    /// What the body of a response must contain. Without it, the request counts as failed.
    enum class Required { Member, Object, Nothing };
    /// Reads one member of the response. If it is missing but not required, returns an empty one.
    template <class T>
    static Answer<T> Read(std::string member, Engine::Task<PlatformResponse> sent,
                          Required required = Required::Member);
    static Answer<void> Check(Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
};

}  // namespace Harrowen::Platform
