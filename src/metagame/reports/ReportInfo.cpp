/*
 * Describes what a player reports and translates it for the two possible receivers. The create
 * functions fill in the fields of one kind of report, and the getters then choose by reportType
 * which of them to pass on. The reasons come from a table that the chosen option indexes.
 */
#include "metagame/reports/ReportInfo.h"

#include "engine/base/Json.h"
#include "metagame/clans/MetagameClan.h"

namespace Stratolance {
namespace {

using PlatformReason = Harrowen::Platform::ReportReason;

// The rows of the table must keep the order of ReportOption, and a new option needs a row at the
// same position. CheatsOrHacks has the value 7 and so takes the eighth row, Cheats and Cheating.
// The platform's reason is empty where it has no match.
struct ReportReasons {
    protos::Reason metagame;
    std::optional<PlatformReason> platform;
};

/// Reasons for both receivers, indexed by ReportOption.
const ReportReasons ReasonsOfOptions[] = {
    {protos::Reason::InappropriateName, PlatformReason::InappropriateName},
    {protos::Reason::InappropriateName, PlatformReason::InappropriateName},
    {protos::Reason::Harassment, PlatformReason::ViolenceOrHarassment},
    {protos::Reason::HateSpeech, PlatformReason::HateSpeech},
    {protos::Reason::ThreatToLifeOrWellbeing, PlatformReason::ViolenceOrHarassment},
    {protos::Reason::ThreatToMinor, PlatformReason::ChildSafety},
    {protos::Reason::SexualContent, PlatformReason::SexualContent},
    {protos::Reason::Cheats, PlatformReason::Cheating},
    {protos::Reason::Spam, PlatformReason::Spam},
    {protos::Reason::Other, {}},
    {protos::Reason::Other, {}},
    {protos::Reason::ChildSexualExploitationOrGrooming, PlatformReason::ChildSafety},
    {protos::Reason::SuicideAndSelfInjury, PlatformReason::SelfHarm},
    {protos::Reason::AccountSharing, PlatformReason::Cheating},
    {protos::Reason::Other, PlatformReason::Doxxing},
};

}  // namespace

ReportInfo ReportInfo::CreatePlayerReportInfo(const std::string& playerId, const std::string& playerName) {
    ReportInfo report;
    report.playerId = playerId;
    report.playerName = playerName;
    return report;
}

ReportInfo ReportInfo::CreateSquadronReportInfo(const MetagameClan& clan) {
    ReportInfo report;
    // Needed because the default type is Player, for which the getters would return the empty
    // player fields.
    report.reportType = ReportType::Squadron;
    report.squadronId = clan.id;
    report.squadronName = clan.name;
    report.squadronDescription = clan.description;
    report.squadronTag = clan.tag;
    return report;
}

protos::EntityType ReportInfo::GetEntityType() const {
    if (reportType == ReportType::Chat) return protos::EntityType::ChatMessageEntity;
    return reportType == ReportType::Squadron ? protos::EntityType::ClanEntity : protos::EntityType::PlayerEntity;
}

// Returns a reference to a field of this report, so the report must outlive its use.
const std::string& ReportInfo::GetEntityId() const {
    if (reportType == ReportType::Chat) return messageId;
    return reportType == ReportType::Squadron ? squadronId : playerId;
}

std::string ReportInfo::GetMetadata() const {
    Engine::Json metadata = Engine::Json::object();
    if (reportType == ReportType::Squadron) {
        metadata["SquadronName"] = squadronName;
        metadata["SquadronDescription"] = squadronDescription;
        metadata["SquadronTag"] = squadronTag;
    } else {
        // For a chat message, this is the name of the author.
        metadata["PlayerName"] = playerName;
    }
    if (reportType == ReportType::Chat) {
        metadata["PlayerId"] = playerId;
        metadata["MessageText"] = messageText;
        metadata["MessageTimestamp"] = messageTimestamp;
    }
    // Writes compact JSON and keeps characters outside ASCII as UTF-8. Invalid bytes in players'
    // texts are replaced, where the default setting would throw an exception.
    return metadata.dump(-1, ' ', false, Engine::Json::error_handler_t::replace);
}

protos::Reason ReportInfo::GetReportReason() const {
    // The index isn't checked, so reportOption must be one of the declared options. The default,
    // None, gives Other.
    return ReasonsOfOptions[size_t(reportOption)].metagame;
}

std::optional<PlatformReason> ReportInfo::GetPlatformReportReason() const {
    // Doxxing has a reason of its own here, while GetReportReason returns Other for it.
    return ReasonsOfOptions[size_t(reportOption)].platform;
}

}  // namespace Stratolance
