#pragma once

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"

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
    /// Empty if the service has sent no id.
    std::string ReportId;
};

/// The player's complaint, which is part of every kind of report.
struct ReportComplaint {
    std::vector<ReportReason> Reasons;
    std::string Message;
    std::optional<std::string> Email;
};

/// Reports players, clans and chat messages that break the rules to the studio's trust-and-safety service. May outlive
/// the platform.
class UserReport {
public:
    struct Reporter {
        std::string TenantId;
        /// Code of the player's country, such as "DE".
        std::string Country;
    };
    UserReport(const PlatformNetworking& networking, const PlatformLogger& logger, Reporter reporter);

    using Report = Engine::Task<Result<UserReportResult>>;
    /// chatMessageTimestamp is the time of the message as the chat service reports it.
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
    /// `kind` appears in the log, `route` in the URL.
    Report Send(const std::string& kind, const char* route, const ReportComplaint& complaint,
                const Engine::Json& reported) const;
    using Response = PlatformNetworkResponse<CreateUserReportResponse>;
    static Report Receive(PlatformLogger logger, std::string kind, Engine::Task<Response> sent);

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const Reporter reporter;
};

}  // namespace Harrowen::Platform
