/*
 * Builds small copies of /proc, /sys and /etc in a temporary folder and checks what MachineInfo
 * concludes from them. The functions under test take the root folder as an argument, so the
 * results don't depend on the computer that runs the tests. Files stay in place within a test, and
 * later steps add to them or replace them.
 */
#include "engine/device/MachineInfo.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {

/// Reads files like those of real computers from a folder of the test.
struct MachineInfoTest : testing::Test {
    const Support::TemporaryFolder root;

    void Write(const std::filesystem::path& name, const std::string& text) const {
        // Creates the folders on the way, also the root itself, which the network test deletes
        // between its cases.
        std::filesystem::create_directories((root / name).parent_path());
        ReplaceFile(root / name, text + "\n");
    }
};

TEST_F(MachineInfoTest, TellsTheVersionOfDistributionsWithoutOne) {
    Write("proc/sys/kernel/osrelease", "6.17.13+deb14-amd64");
    // Without a VERSION_ID the version comes from the kernel's release, cut after its leading
    // numbers: "6.17.13+deb14-amd64" gives "6.17.13". A dot that no number follows is dropped too,
    // so "6.12.-rc1" gives "6.12".
    Write("etc/os-release", "PRETTY_NAME=\"Debian GNU/Linux forky/sid\"");
    EXPECT_EQ(MachineInfo::Read(root).systemVersion, "6.17.13");
    Write("proc/sys/kernel/osrelease", "6.12.-rc1");
    EXPECT_EQ(MachineInfo::Read(root).systemVersion, "6.12");
    Write("etc/os-release", "VERSION_ID=\"13\"");
    EXPECT_EQ(MachineInfo::Read(root).systemVersion, "13");
}

TEST_F(MachineInfoTest, IgnoresTheBatteriesOfOtherDevices) {
    Write("sys/class/power_supply/hidpp_battery_0/type", "Battery");
    // This scope marks the battery of a connected device such as a mouse. It has to be skipped
    // even if it is the only one, and its 20 percent may not affect the result once BAT0 exists.
    Write("sys/class/power_supply/hidpp_battery_0/scope", "Device");
    Write("sys/class/power_supply/hidpp_battery_0/capacity", "20");
    EXPECT_EQ(MachineInfo::BatteryLevel(root), std::nullopt);
    Write("sys/class/power_supply/BAT0/type", "Battery");
    Write("sys/class/power_supply/BAT0/capacity", "50");
    EXPECT_EQ(MachineInfo::BatteryLevel(root), 0.5f);
}

TEST_F(MachineInfoTest, FindsTheConnectionToTheInternet) {
    // Masks in the routing table are hexadecimal. The first one covers all addresses. The second
    // covers half of them, as VPNs use it to take precedence over the default route without
    // replacing it.
    const std::string everywhere = "00000000", half = "00000080";
    struct Device {
        std::string name, state;
        /// Mask of the device's route to address 0. Empty if it has none.
        std::string mask;
    };
    const Device modem{"wwan0", "unknown", everywhere}, vpn{"tun0", "unknown", everywhere};
    struct Case {
        const char* name;
        std::vector<Device> devices;
        NetworkKind expected;
    };
    // A cable counts if its state is "up", even without a route, and doesn't if it is "down", even
    // with one. Devices whose state is "unknown" are judged by their route. A VPN says nothing
    // about the connection itself, so the device beneath it decides: Carrier over a modem, Local
    // over a cable, None if there is nothing else.
    for (const Case& one : std::vector<Case>{
             {"cable", {{"eth0", "up", everywhere}}, NetworkKind::Local},
             {"cable without internet", {{"eth0", "up", ""}}, NetworkKind::Local},
             {"no cable", {{"eth0", "down", everywhere}}, NetworkKind::None},
             {"modem", {{"eth0", "down", ""}, modem}, NetworkKind::Carrier},
             {"modem that isn't used", {{"eth0", "up", everywhere}, modem}, NetworkKind::Local},
             {"phone on a cable", {{"usb0", "unknown", everywhere}}, NetworkKind::Local},
             {"VPN without internet", {{"eth0", "down", ""}, {"tun0", "unknown", half}}, NetworkKind::None},
             {"VPN over a modem", {vpn, modem}, NetworkKind::Carrier},
             {"VPN for half of all addresses over a modem", {{"tun0", "unknown", half}, modem}, NetworkKind::Carrier},
             {"VPN over a cable", {vpn, {"eth0", "up", everywhere}, modem}, NetworkKind::Local}}) {
        std::filesystem::remove_all(root);
        std::string routes = "Iface\tDestination\tGateway \tFlags\tRefCnt\tUse\tMetric\tMask\t\tMTU\tWindow\tIRTT\n";
        for (const Device& device : one.devices) {
            Write("sys/class/net/" + device.name + "/operstate", device.state);
            // The modem is recognised by this entry and not by an "up" state, since it reports
            // "unknown" just like the VPN and the phone.
            Write("sys/class/net/" + device.name + "/uevent", device.name == "wwan0" ? "DEVTYPE=wwan" : "");
            // The device then exists without a row in the routing table.
            if (device.mask.empty()) continue;
            routes += device.name + "\t00000000\t0101A8C0\t0003\t0\t0\t100\t" + device.mask + "\t0\t0\t0   \n";
        }
        Write("proc/net/route", routes);
        EXPECT_EQ(MachineInfo::Network(root), one.expected) << one.name;
        EXPECT_EQ(MachineInfo::HasNetwork(root), one.expected != NetworkKind::None) << one.name;
    }
}

}  // namespace
