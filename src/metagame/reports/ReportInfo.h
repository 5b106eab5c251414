#pragma once

#include <optional>
#include <string>

#include "platform/services/userreport/UserReport.h"
#include "protocol/account_match/reports.pb.h"

namespace Stratolance {

struct MetagameClan;

/// Reasons that a player can choose for a report.
enum class ReportOption {
    InappropriateUserName,
    InappropriateSquadronName,
    Harassment,
    HateSpeech,
    ThreatToLifeOrWellbeing,
    ThreatToAMinor,
    SexualContent,
    CheatsOrHacks,
    Spam,
    Other,
    None,
    ChildSexualExploitationOrGrooming,
    SuicideAndSelfInjury,
    AccountSharing,
    Doxxing,
};

/// The player, clan or chat message that is reported, with its texts as the reporting player saw them.
struct ReportInfo {
    enum class ReportType { Chat, Player, Squadron };

    ReportType reportType = ReportType::Player;
    /// The reported player. For a chat message, its author.
    std::string playerId, playerName;
    std::string squadronId, squadronName, squadronDescription, squadronTag;
    std::string messageId, messageText;
    int64_t messageTimestamp = 0;
    ReportOption reportOption = ReportOption::None;

    static ReportInfo CreatePlayerReportInfo(const std::string& playerId, const std::string& playerName);
    static ReportInfo CreateSquadronReportInfo(const MetagameClan& clan);

    // The following functions convert the report for the metagame server.

    protos::EntityType GetEntityType() const;
    const std::string& GetEntityId() const;
    /// Returns the reported texts as a JSON object.
    std::string GetMetadata() const;
    protos::Reason GetReportReason() const;

    /// Returns the reason for a report to the studio's platform. Empty if the platform has no such reason.
    std::optional<Harrowen::Platform::ReportReason> GetPlatformReportReason() const;
};

}  // namespace Stratolance
