#pragma once

#include <functional>
#include <string>

#include "analytics/connection/SampleLists.h"
#include "engine/base/Event.h"
#include "engine/world/Component.h"

namespace Dravo {

/// What the phone is connected to.
enum class NetMetricsGameRoom { Gameplay, Metagame };

/// One sample: ping and jitter in milliseconds, packet loss in per cent, rollbacks so far. -1 stands for no value.
using PingerStepEvent = Engine::Event<double, double, double, int>;

/// Keeps the samples of one room until they are reported.
class NetMetricsCollector : public Engine::Component {
public:
    static constexpr int SizeLimit = 8640;

    /// sendData is called when there are more pings than the limit; disconnectionTime gives the value of that name in
    /// the next report.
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
