#pragma once

#include "platform/api/Result.h"
#include "platform/core/account/PlatformAccountManager.h"

namespace Harrowen::Platform {

enum class ReportReason {
    Spam,
    Cheating,
    Doxxing,
    InappropriateName,
    SelfHarm,
    SexualContent,
    ViolenceOrHarassment,
    HateSpeech,
    ChildSafety,
};

struct UserReportResult {
    /// Empty when the service gave the report none.
    std::string ReportId;
};

/// What the player says of any report.
struct ReportComplaint {
    std::vector<ReportReason> Reasons;
    std::string Message;
    std::optional<std::string> Email;
};

/// Tells the maker's trust-and-safety service of players, clans and messages that break the rules.
class UserReport {
public:
    struct Reporter {
        std::string TenantId;
        /// Of the current player.
        std::function<std::string()> AccountId;
        /// Where he lives, such as "DE".
        std::string Country;
        /// The service takes reports of players only who are logged in; without this everybody counts as such.
        PlatformAccountManager* Accounts = nullptr;
    };
    UserReport(const PlatformNetworking& networking, const PlatformLogger& logger, Reporter reporter);

    using Report = Engine::Task<Result<UserReportResult>>;
    /// The timestamp is the chat's own.
    Report SendChatMessageReport(const ReportComplaint& complaint, const std::string& reportedAccountId,
                                 const std::string& chatMessageId, const std::string& chatMessage,
                                 int64_t chatMessageTimestamp) const;
    Report SendClanReport(const ReportComplaint& complaint, const std::string& reportedClanId,
                          const std::string& clanName, const std::string& clanDescription,
                          const std::string& clanTag) const;
    Report SendPlayerReport(const ReportComplaint& complaint, const std::string& reportedAccountId,
                            const std::string& reportedAccountName) const;

private:
    struct CreateUserReportResponse {
        std::string ReportId;
        void Describe(Engine::Fields& fields);
    };
    /// The kind is that of the log, the route that of the service.
    Report Send(const std::string& kind, const char* route, const ReportComplaint& complaint,
                const Engine::Json& reported) const;
    using Response = PlatformNetworkResponse<CreateUserReportResponse>;
    static Engine::Task<Response> SendAfterLogin(Engine::Task<std::optional<PlayerAccount>> login,
                                                 PlatformNetworking networking, PlatformRequest request);
    static Report Receive(PlatformLogger logger, std::string kind, Engine::Task<Response> sent);

    const PlatformNetworking& networking;
    const PlatformLogger logger;
    const Reporter reporter;
};

}  // namespace Harrowen::Platform
