/*
 * Runs the counting animation of a text and records each change of the text, frame by frame.
 */
#include "ui/framework/widgets/NumericText.h"

#include <gtest/gtest.h>

#include "engine/world/World.h"

using namespace Stratolance;

TEST(NumericText, CountsUpInAWidget) {
    Engine::World world;
    auto& text = Engine::Entity::Create("score").Add<Engine::Text>();
    auto count = [&](int64_t from, int64_t to) {
        auto routine = text.StartRoutine(TextUtils::AnimateNumericText(&text, from, to, "+", "!", 1));
        // The first text is read before any frame has run, so the routine must already have
        // written it.
        std::vector<std::string> seen{text.GetText()};
        while (routine.Running()) {
            world.RunFrame(0.04);
            if (text.GetText() != seen.back()) seen.push_back(text.GetText());
        }
        return seen;
    };
    EXPECT_EQ(count(100, 100), std::vector<std::string>{"+100!"});
    // One second has 25 frames of 0.04, and 1260 / 25 in whole numbers is 50. That gives 25 texts
    // up to 1,250, and the 26th ends on the target.
    std::vector<std::string> seen = count(0, 1260);
    EXPECT_EQ(seen.size(), 26u);
    EXPECT_EQ(seen.front(), "+50!");
    EXPECT_EQ(seen.back(), "+1,260!");
    // Counting down moves by at least one, and the start value 3 itself is not shown.
    EXPECT_EQ(count(3, 1), (std::vector<std::string>{"+2!", "+1!"}));
}
