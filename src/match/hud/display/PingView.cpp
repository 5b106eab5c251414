/*
 * Writes ping, frame rate and a line of debug figures into labels. The controller's two update
 * methods return before any formatting while the view's container is switched off, so the labels
 * keep their old text until the first update after it is shown.
 */
#include "match/hud/display/PingView.h"

#include "engine/base/Format.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<PingView> registered;

void PingView::Describe(Engine::Fields& fields) {
    fields("viewContainer", viewContainer)("pingLabel", pingLabel)("fpsLabel", fpsLabel);
    fields("debugInfoLabel", debugInfoLabel);
}

void PingView::SetPing(float seconds) {
    // The cast cuts off fractions: 0.0456 seconds gives 45.6 and shows as 45ms.
    pingLabel->SetText(Engine::Format("Ping: {0}ms", int(seconds * 1000)));
}

void PingView::SetFps(int fps) {
    fpsLabel->SetText(Engine::Format("Fps: {0}", fps));
}

void PingViewController::UpdatePingAndFps(float ping, float fps) {
    if (!view->IsVisible()) return;
    view->SetPing(ping);
    view->SetFps(int(fps));
}

void PingViewController::UpdateDebugInfo(const DebugInfo& info) {
    if (!view->IsVisible()) return;
    // Integer division rounds down, so 2047 bytes appear as 1kb.
    constexpr int64_t Kilobyte = 1024;
    view->SetDebugInfo(
        Engine::Format("tick={0}, time={1:N}s, rtt={2}ms, rttStdDev={3}ms, skew={4}ms, loss={5}%, sent={6}kb, "
                       "received={7}kb, rollbacks={8}, fine={9}",
                       info.tick, info.time, info.rtt, info.rttStdDev, info.skew, info.lossPercent,
                       info.bytesSent / Kilobyte, info.bytesReceived / Kilobyte, info.rollbackCount, info.fineCount));
}

}  // namespace Stratolance::Match
