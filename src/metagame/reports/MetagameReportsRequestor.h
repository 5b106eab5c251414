#pragma once

#include "metagame/reports/ReportInfo.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Sends players' reports about abuse. The configuration decides whether the metagame server or the studio's platform
/// receives them.
class MetagameReportsRequestor final : public MetagameRequestor {
public:
    explicit MetagameReportsRequestor(const MetagameServices& services) : MetagameRequestor(services) {}

    /// The e-mail address is only sent if a chat message is reported to the platform.
    void CreateReport(const ReportInfo& reportInfo, const std::string& reportMessage, const std::string& reporterEmail,
                      OnSuccess<> success, OnFailure failure);

private:
    void CreateReportWithMetagame(const ReportInfo& reportInfo, const std::string& reportMessage, OnSuccess<> success,
                                  OnFailure failure);
};

}  // namespace Stratolance
