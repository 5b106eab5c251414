/*
 * Checks how the operator's text file becomes the message that the game shows. One service object
 * is kept while the file changes, so each answer has to follow the file as it is at that moment.
 */
#include "standins/platform/LocalMessage.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/world/World.h"
#include "libs/emergency/PanicSystem.h"

namespace {

TEST(LocalMessageTest, ServesTheOperatorsMessage) {
    Engine::World world;
    const std::filesystem::path file = world.Options().data / "message.txt";
    Stratolance::LocalMessage message(file);
    const Engine::HttpCall call{.method = "GET"};
    const Engine::Json none;
    // Without a message in the answer, an empty object is read, which leaves the configuration at
    // its defaults.
    const auto told = [&] {
        const auto answer = Engine::ParseJson(message.Answer({call, none, {"config"}, {}})->body);
        return Engine::FromJson<Dravo::PanicSystemConfig>(
            Engine::JsonText(answer.value("DravoPanicMessage", Engine::Json::object())));
    };
    EXPECT_FALSE(told().enabled);
    // The first line is a title only because an empty line follows it. The last line break is
    // dropped.
    Engine::ReplaceFile(file, "Maintenance\n\nWe are back at noon.\nGo out!\n");
    EXPECT_TRUE(told().enabled);
    EXPECT_EQ(told().title, "Maintenance");
    EXPECT_EQ(told().message, "We are back at noon.\nGo out!");
    Engine::ReplaceFile(file, "We are back at noon.\n");
    EXPECT_EQ(told().title, "");
    EXPECT_EQ(told().message, "We are back at noon.");
    EXPECT_FALSE(message.Answer({call, none, {"api", "config"}, {}}));
}

}  // namespace
