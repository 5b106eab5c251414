/*
 * Checks how the tracking status and the advertising id follow from the device's two answers, and
 * when observers hear of the status. Each case has its own world and compares an early, an ended
 * and a late subscription.
 */
#include "platform/core/trackingtransparency/TrackingTransparencyService.h"

#include <gtest/gtest.h>

#include "engine/base/Uuid.h"
#include "engine/device/Device.h"

using namespace Harrowen::Platform;

TEST(TrackingTransparency, ReflectsTheDevicesSettings) {
    // Without an id the status is Denied even if tracking isn't limited, and the nil UUID is
    // shown. A limited device is denied too, but still shows its id.
    struct {
        const char* id;
        bool isLimited;
        TrackingTransparencyStatus status;
        std::string_view shown;
    } const cases[] = {{"", false, TrackingTransparencyStatus::Denied, Engine::NilUuid},
                       {"ad", true, TrackingTransparencyStatus::Denied, "ad"},
                       {"ad", false, TrackingTransparencyStatus::Granted, "ad"}};
    for (const auto& device : cases) {
        Engine::World world;
        Engine::Device::Of(world).SetClass(
            "PlatformIdentification", [&](std::string_view method, const auto&, const auto&) {
                return method == "getAdId" ? Engine::Json(device.id) : Engine::Json(device.isLimited);
            });
        TrackingTransparencyService service{PlatformThreading()};
        int heard = 0;
        auto count = [&](TrackingTransparencyStatus status) { heard += status == device.status; };
        auto early = service.OnStatusResolved(count);
        {
            // This subscription ends before the status is resolved; if it were still called, heard
            // would be 2.
            auto gone = service.OnStatusResolved(count);
        }
        for (int frame = 0; frame < 3; ++frame) world.RunFrame();
        EXPECT_EQ(heard, 1);
        auto late = service.OnStatusResolved(count);
        EXPECT_EQ(heard, 2);
        EXPECT_EQ(service.AdvertisementId(), device.shown);
    }
}
