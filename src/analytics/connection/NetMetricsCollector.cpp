/*
 * Gathers ping, jitter, loss and rollback samples from the event and asks for a report through
 * sendData once too many pings have piled up. sendData must lead to ClearData, or each later
 * sample asks again.
 */
#include "analytics/connection/NetMetricsCollector.h"

namespace Dravo {

void NetMetricsCollector::Initiate(PingerStepEvent& pingerStepEvent, std::function<void()> send,
                                   std::function<float()> disconnections) {
    sendData = std::move(send);
    disconnectionTime = std::move(disconnections);
    steps = pingerStepEvent.Subscribe([this](double ping, double jitter, double packetLoss, int rollbacks) {
        HandleStep(ping, jitter, packetLoss, rollbacks);
    });
}

void NetMetricsCollector::HandleStep(double ping, double jitter, double packetLoss, int rollbacks) {
    // A ping of 0 discards the whole sample, but -1 only skips the ping.
    if (ping != 0) {
        if (ping >= 0) pings.Add(ping);
        if (jitter >= 0) jitters.Add(jitter);
        if (packetLoss >= 0) packetLosses.Add(packetLoss);
        if (rollbacks >= 0) rollBacks = rollbacks;
    }
    if (pings.Count() > SizeLimit && sendData) sendData();
}

void NetMetricsCollector::ClearData() {
    // rollBacks stays, because it is a running total rather than a list of samples.
    pings.Clear();
    jitters.Clear();
    packetLosses.Clear();
}

}  // namespace Dravo
