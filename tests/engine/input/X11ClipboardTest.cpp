#include "engine/input/X11Clipboard.h"

#include <cstdlib>

#include <gtest/gtest.h>

TEST(X11Clipboard, ReportsAMissingDisplayBeforeItMakesThePicture) {
    ::setenv("DISPLAY", "nowhere.invalid:1", true);
    EXPECT_THROW(Engine::CopyPicture([]() -> std::string { std::abort(); }), std::runtime_error);
}
