#pragma once

#include <functional>
#include <string>

#include "analytics/connection/SampleLists.h"
#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Dravo {

/// The kind of server whose connection is measured.
enum class NetMetricsGameRoom { Gameplay, Metagame };

/// Raised for each sample. The arguments are the ping and jitter in milliseconds, the packet loss in percent, and the
/// number of rollbacks so far. -1 means unknown.
using PingerStepEvent = Engine::Event<double, double, double, int>;

/// Collects the samples of one connection until they are reported.
class NetMetricsCollector : public Engine::Component {
public:
    static constexpr int SizeLimit = 8640;

    /// Starts to collect samples from the event. Calls sendData when there are more than SizeLimit pings. Despite its
    /// name, disconnectionTime returns the number of disconnections since the last report.
    void Initiate(PingerStepEvent& pingerStepEvent, std::function<void()> sendData,
                  std::function<float()> disconnectionTime);
    float DisconnectionTime() const { return disconnectionTime ? disconnectionTime() : -1; }
    void ClearData();

    NetMetricsSortedList pings, jitters, packetLosses;
    NetMetricsGameRoom room = NetMetricsGameRoom::Gameplay;
    std::string serverRegion = "default";
    std::string tag = "default";
    int rollBacks = -1;

private:
    void HandleStep(double ping, double jitter, double packetLoss, int rollbacks);

    std::function<void()> sendData;
    std::function<float()> disconnectionTime;
    Engine::Subscription steps;
};

}  // namespace Dravo
