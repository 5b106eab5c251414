#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Time.h"
#include "engine/base/Uuid.h"

namespace Dravo::Modules::CustomerSupportModule {

enum class PlayerReportCategory { INAPPROPRIATE_NAME, INAPPROPRIATE_DESCRIPTION };
enum class ClanReportCategory { INAPPROPRIATE_NAME, INAPPROPRIATE_DESCRIPTION };
enum class ChatReportCategory {
    INAPPROPRIATE_NAME,
    HARASSMENT,
    HATE_SPEECH,
    SEXUAL_CONTENT,
    THREAT_OF_SELF_HARM,
    THREAT_TO_A_CHILD,
};

/// A report by a player about another player, a clan or a chat message. Its id stays the same when it is sent again.
class IReport {
public:
    virtual ~IReport() = default;

    const std::string Id = Engine::NewUuid();
    std::string ClaimantPlayerID, ClaimantName, ClaimantReportReason;
    /// Name of the reported player or clan.
    std::string DefendantName;
    Engine::DateTime ReportedAt;

    /// Returns "player", "clan" or "chat".
    virtual std::string Type() const = 0;
    std::string Endpoint() const { return "/" + Type(); }
    /// Returns the report in the format of the help desk.
    virtual Engine::Json GetModel() const = 0;

protected:
    Engine::Json Model(Engine::Json defendant, std::string_view category) const;
};

class PlayerReport final : public IReport {
public:
    std::string DefendantPlayerID;
    PlayerReportCategory ReportCategory{};

    std::string Type() const override { return "player"; }
    Engine::Json GetModel() const override;
};

class ClanReport final : public IReport {
public:
    std::string DefendantClanID, DefendantDescription;
    ClanReportCategory ReportCategory{};

    std::string Type() const override { return "clan"; }
    Engine::Json GetModel() const override;
};

class ChatReport final : public IReport {
public:
    std::string DefendantPlayerID, MessageID, MessageText;
    Engine::DateTime MessagePostedAt;
    ChatReportCategory ReportCategory{};

    std::string Type() const override { return "chat"; }
    Engine::Json GetModel() const override;
};

/// Client of the service that receives reports.
struct HelpdeskProxyAPI {
    /// Sends a report. The callback may be empty.
    static void SubmitReport(const IReport& report, std::function<void(bool accepted)> callback);
};

}  // namespace Dravo::Modules::CustomerSupportModule
