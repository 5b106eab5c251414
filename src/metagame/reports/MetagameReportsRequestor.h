#pragma once

#include "metagame/reports/ReportInfo.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

/// Brings reports to those who look into them: the game's server or the platform's service, as the configuration says.
class MetagameReportsRequestor final : public MetagameRequestor {
public:
    explicit MetagameReportsRequestor(const MetagameServices& services) : MetagameRequestor(services) {}

    /// The address goes only with a report of a message to the platform.
    void CreateReport(const ReportInfo& reportInfo, const std::string& reportMessage, const std::string& reporterEmail,
                      OnSuccess<> success, OnFailure failure);

private:
    void CreateReportWithMetagame(const ReportInfo& reportInfo, const std::string& reportMessage, OnSuccess<> success,
                                  OnFailure failure);
};

}  // namespace Stratolance
