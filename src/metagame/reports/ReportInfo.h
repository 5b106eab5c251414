#pragma once

#include <optional>
#include <string>

#include "platform/services/userreport/UserReport.h"
#include "protocol/account_match/reports.pb.h"

namespace Stratolance {

struct MetagameClan;

/// What a player can complain of.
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

/// A player, a clan or a chat message that somebody reports, as he saw it.
struct ReportInfo {
    enum class ReportType { Chat, Player, Squadron };

    ReportType reportType = ReportType::Player;
    /// Of the message's sender in a report of a message.
    std::string playerId, playerName;
    std::string squadronId, squadronName, squadronDescription, squadronTag;
    std::string messageId, messageText;
    int64_t messageTimestamp = 0;
    ReportOption reportOption = ReportOption::None;

    static ReportInfo CreatePlayerReportInfo(const std::string& playerId, const std::string& playerName);
    static ReportInfo CreateSquadronReportInfo(const MetagameClan& clan);

    // In the words of the game's server

    protos::EntityType GetEntityType() const;
    const std::string& GetEntityId() const;
    /// A JSON object.
    std::string GetMetadata() const;
    protos::Reason GetReportReason() const;

    /// In those of the platform; none for a reason that it doesn't know.
    std::optional<Harrowen::Platform::ReportReason> GetPlatformReportReason() const;
};

}  // namespace Stratolance
