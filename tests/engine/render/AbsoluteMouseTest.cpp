/*
 * Checks which input devices count as an absolute mouse, given the text of a device listing.
 * Device writes one entry, and the table pairs entries with the expected answer.
 */
#include "engine/render/AbsoluteMouse.h"

#include <string>

#include <gtest/gtest.h>

namespace {
/// Returns a device as /proc/bus/input/devices lists it.
std::string Device(const std::string& name, const std::string& folder, const std::string& keys,
                   const std::string& axes = "") {
    return "I: Bus=0003 Vendor=0627 Product=0001 Version=0111\nN: Name=\"" + name + "\"\nP: Phys=\nS: Sysfs=" + folder +
           "\nU: Uniq=\nH: Handlers=mouse1 event3 \nB: PROP=0\nB: EV=1f\nB: KEY=" + keys + "\n" +
           (axes.empty() ? "B: REL=1943\n" : "B: ABS=" + axes + "\n") + "B: MSC=10\n\n";
}
}  // namespace

TEST(AbsoluteMouse, IsFoundInVirtualMachinesOnly) {
    struct Row {
        const char *name, *folder, *keys, *axes;
        bool isAbsoluteMouse;
    };
    const std::string keyboard = Device("AT Translated Set 2 keyboard", "/devices/platform/i8042/serio0/input/input0",
                                        "402000000 3803078f800d001 feffffdfffefffff fffffffffffffffe");
    // The three devices to be found list just 3 as their axes. Touchpad, pen and touchscreen have
    // longer values that also end in 3, so the last digit alone can't decide. The last row repeats
    // keys and axes of the first one and differs only in name and folder.
    for (const Row& row : {
             Row{"QEMU QEMU USB Tablet", "/devices/pci0000:00/0000:00:01.2/usb1/1-1/1-1:1.0/input/input4",
                 "1f0000 0 0 0 0", "3", true},
             Row{"QEMU Virtio Tablet", "/devices/pci0000:00/0000:00:05.0/virtio2/input/input5", "30000 1f0000 0 0 0 0",
                 "3", true},
             Row{"VirtualPS/2 VMware VMMouse", "/devices/platform/i8042/serio1/input/input6", "70000 0 0 0 0", "3",
                 true},
             Row{"Logitech G203", "/devices/pci0000:00/0000:00:14.0/usb1/1-2/1-2:1.0/input/input7", "1f0000 0 0 0 0",
                 "", false},
             Row{"SynPS/2 Synaptics TouchPad", "/devices/platform/i8042/serio1/input/input8", "e520 10000 0 0 0 0",
                 "660800011000003", false},
             Row{"Wacom Intuos S Pen", "/devices/pci0000:00/0000:00:14.0/usb1/1-3/1-3:1.0/input/input9",
                 "1c01 70000 0 0 0 0", "1000003", false},
             Row{"ELAN Touchscreen", "/devices/pci0000:00/0000:00:15.0/i2c-1/input/input10", "400 0 0 0 0 0",
                 "260800000000003", false},
             Row{"Keyboard with a volume wheel", "/devices/pci0000:00/0000:00:14.0/usb1/1-4/1-4:1.1/input/input11",
                 "1f0000 0 0 0 0", "10000000000", false},
             Row{"keyd virtual pointer", "/devices/virtual/input/input12", "1f0000 0 0 0 0", "3", false},
         }) {
        const std::string device = Device(row.name, row.folder, row.keys, row.axes);
        // The device stands between two keyboards, so it must be found in the middle of the list,
        // and their lines must not be mixed up with its own.
        EXPECT_EQ(Engine::ListsAbsoluteMouse(keyboard + device + keyboard), row.isAbsoluteMouse) << row.name;
    }
    EXPECT_FALSE(Engine::ListsAbsoluteMouse(""));
}
