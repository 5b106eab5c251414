/*
 * Checks which server address, port and encryption come out of the stored choices. The tests
 * create a world of their own, in which the settings are then read or changed.
 */
#include "core/environment/EnvironmentChooser.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "support/TemporaryFolder.h"

using namespace Stratolance;

TEST(EnvironmentChooser, UsesTheProductionServerByDefault) {
    Engine::World world({.content = "content"});
    // Choosing staging has no effect here: the result below is still production.
    EnvironmentChooser::SetCurrentEnvironment(EnvironmentMode::Stag);
    ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
    EXPECT_EQ(server.quenzaServerURL, MetagameServers::Data().production);
    EXPECT_EQ(server.quenzaServerPort, 3250);
    EXPECT_TRUE(server.quenzaUseSSL);
    EXPECT_EQ(EnvironmentChooser::GetCurrentEnvironmentIdentifier(), "Prod");
}

TEST(EnvironmentChooser, UnderstandsCopiedAddresses) {
    const Support::TemporaryFolder data;
    std::filesystem::create_directories(data / "settings");
    for (const char* copied : {"192.168.1.5:3251", "http://192.168.1.5:3251", " 192.168.1.5:3251 ", "192.168.1.5:3251/",
                               "https://192.168.1.5:3251/ ", "//192.168.1.5:3251"}) {
        // The file must be written before the world is created, and a new world for each spelling
        // keeps the previous address from being used again.
        Engine::ReplaceFile(data / "settings/MetagameServers.json",
                            "{\"production\": \"" + std::string(copied) + "\"}");
        Engine::World world({.data = data});
        const ServerEnvironment server = EnvironmentChooser::CurrentEnvironment();
        // Scheme, spaces and slashes are stripped, and the port after the colon replaces the
        // default one.
        EXPECT_EQ(server.quenzaServerURL, "192.168.1.5") << copied;
        EXPECT_EQ(server.quenzaServerPort, 3251) << copied;
    }
}

TEST(EnvironmentChooser, ConnectsWithoutEncryptionOnlyToThisMachine) {
    Engine::World world;
    ServerEnvironment server = EnvironmentChooser::Environment(EnvironmentMode::Local);
    EXPECT_EQ(server.quenzaServerURL, "localhost");
    EXPECT_FALSE(server.quenzaUseSSL);
    // Set once before the loop: changing the host must leave the port alone.
    EnvironmentChooser::SetLocalServerPort(4000);
    // A host that merely begins with "localhost" is another machine, whereas one that ends in
    // ".localhost" is this one, in capitals too. Other loopback addresses also count as this
    // machine.
    const std::pair<const char*, bool> others[] = {{"192.168.0.7", true},
                                                   {"localhost.example.com", true},
                                                   {"127.0.1.1", false},
                                                   {"[::1]", false},
                                                   {"hangar.LOCALHOST", false}};
    for (auto& [host, encrypted] : others) {
        EnvironmentChooser::SetLocalServerURL(host);
        server = EnvironmentChooser::Environment(EnvironmentMode::Local);
        EXPECT_EQ(server.quenzaServerURL, host);
        EXPECT_EQ(server.quenzaServerPort, 4000);
        EXPECT_EQ(server.quenzaUseSSL, encrypted) << host;
    }
}

TEST(EnvironmentChooser, WritesStagingStacksWithTwoDigits) {
    Engine::World world;
    EXPECT_EQ(EnvironmentChooser::CurrentStack(), "00");
    EnvironmentChooser::SetCurrentStack(7);
    EXPECT_EQ(EnvironmentChooser::CurrentStack(), "07");
    // Two digits are the least, not the most: longer numbers are not cut.
    EnvironmentChooser::SetCurrentStack(123);
    EXPECT_EQ(EnvironmentChooser::CurrentStack(), "123");
}
